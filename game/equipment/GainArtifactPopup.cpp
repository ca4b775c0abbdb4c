#include "equipment/GainArtifactPopup.h"
#include "data/EquipmentTables.h"
#include "displays/RevealMotion.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "equipment/ArtifactSlot.h"
#include "framework/LocalUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "player/ItemUtils.h"
#include <algorithm>

POPUP(GainArtifactPopup)

static ArtifactRarity RarityOf(RarityType shown) { return { static_cast<int>(shown) * 4 }; }

Task<Ref<GainArtifactPopup>> GainArtifactPopup::CreatePopup(ArtifactUtils::ArtifactList artifactInfos, Handler<> onClickCancel)
{
    std::vector<Group> groups;
    for (const ServerArtifactInfo* artifact : artifactInfos) {
        const RarityType rarity = ArtifactRarity{ artifact->rarity }.Shown();
        const auto found = std::ranges::find_if(groups, [&](const Group& group) { return group.artifactId == artifact->artifactId && group.rarity == rarity; });
        if (found == groups.end())
            groups.push_back({ artifact->artifactId, rarity, 1 });
        else
            found->count++;
    }
    if (groups.empty())
        co_return nullptr;
    std::ranges::stable_sort(groups, {}, &Group::rarity);
    co_return co_await PopupManager::ShowPopup<GainArtifactPopup>(std::move(groups), std::move(onClickCancel));
}

Task<> GainArtifactPopup::OpenSample()
{
    using enum RarityType;
    const std::vector<Group> groups{ { 6, Rare, 3 }, { 4, Rare, 2 }, { 2, Elite, 2 }, { 5, Hero, 2 }, { 3, Epic, 1 }, { 1, Epic, 1 }, { 4, Legend, 1 } };
    co_await PopupManager::ShowPopup<GainArtifactPopup>(groups, Handler<>());
}

void GainArtifactPopup::Show()
{
    CommonPopup::Show();
    SoundManager::PlayUI("Sfx_UI_GainItemPopup");
}

void GainArtifactPopup::SetInfo(std::vector<Group> groups, Handler<> onClickCancel)
{
    SetOnCancel(std::move(onClickCancel));
    int count = 0;
    for (const Group& group : groups)
        count += group.count;
    countText->SetText(Format(Text("artifact_gained"), count));

    std::vector<RevealMotion*> pieces;
    const auto await = [&](RevealMotion& piece, const Group& group) {
        piece.Object().GetInChildren<ArtifactSlot>()->SetInfo(group.artifactId, RarityOf(group.rarity), group.count);
        piece.Await(group.rarity);
        pieces.push_back(&piece);
    };
    const Group best = groups.back();
    groups.pop_back();
    slotGenerator->Show<RevealMotion>(groups, await);
    await(*bestMotion, best);

    const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, best.rarity);
    const MetaArtifactInfo* row = ArtifactUtils::FindMetaArtifactInfo(best.artifactId);
    nameText->SetText((rarity ? Text(rarity->rarityNameId) + " " : "") + (row ? Text(row->localId) : ""));
    nameText->color = (rarity ? Color(rarity->rarityTextColor) : Color()).WithAlpha(0);
    UIUtils::Refresh(slotGenerator->Object());
    Reveal(std::move(pieces));
}

LifeTask GainArtifactPopup::Reveal(std::vector<RevealMotion*> pieces)
{
    gainItemCTS.Renew();
    const CancelToken token = gainItemCTS.Token();
    Get<GreatMoment>()->Clear();
    for (RevealMotion* piece : pieces) {
        const RarityType rarity = piece->Rarity();
        const bool isBest = piece == pieces.back(), isGreat = rarity >= RarityType::Legend;
        if (!isBest)
            ScrollRectUtils::ScrollToCenter_Vertical(piece->Object().GetInParents<ScrollView>(), piece->Object().Rect());
        if (isGreat) {
            piece->Announce();
            if (co_await GameTime::Delay(GreatMoment::omenSeconds, token) == Wait::Cancelled)
                co_return;
        }
        piece->Reveal();
        if (isBest)
            nameText->SetAlpha(1);
        if (isGreat || (isBest && rarity >= RarityType::Epic))
            Get<GreatMoment>()->Play(rarity);
        const double seconds = rarity == RarityType::Myth ? 0.3 : rarity == RarityType::Legend ? 0.2 : rarity == RarityType::Epic ? 0.15 : 0.05;
        if (co_await GameTime::Delay(seconds, token) == Wait::Cancelled)
            co_return;
    }
}
