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

static ArtifactRarity WithoutGrade(RarityType shown) { return { static_cast<int>(shown) * 4 }; }

Task<Ref<GainArtifactPopup>> GainArtifactPopup::CreatePopup(ArtifactUtils::ArtifactList artifactInfos, Handler<> onClickCancel)
{
    if (artifactInfos.empty())
        co_return nullptr;
    std::ranges::stable_sort(artifactInfos, {}, &ServerArtifactInfo::rarity);
    const ServerArtifactInfo& best = *artifactInfos.back(); // the same that stood at the maker
    artifactInfos.pop_back();
    std::vector<Group> groups;
    for (const ServerArtifactInfo* artifact : artifactInfos) {
        const ArtifactRarity rarity = WithoutGrade(ArtifactRarity{ artifact->rarity }.Shown());
        const auto found =
            std::ranges::find_if(groups, [&](const Group& group) { return group.artifactId == artifact->artifactId && group.rarity.value == rarity.value; });
        if (found == groups.end())
            groups.push_back({ artifact->artifactId, rarity, 1 });
        else
            found->count++;
    }
    groups.push_back({ best.artifactId, { best.rarity }, 1 });
    co_return co_await PopupManager::ShowPopup<GainArtifactPopup>(std::move(groups), std::move(onClickCancel));
}

Task<> GainArtifactPopup::OpenSample()
{
    const std::vector<Group> groups{ { 6, { 8 }, 3 }, { 4, { 8 }, 2 }, { 2, { 12 }, 2 }, { 5, { 16 }, 2 }, { 3, { 20 }, 1 }, { 1, { 20 }, 1 },
        { 4, { 26 }, 1 } };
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
    countText->SetText(Format(Text("artifact_gained"), FormatNumber(count, "N0")));

    awaited.clear();
    const auto await = [this](RevealMotion& piece, const Group& group) {
        piece.Object().GetInChildren<ArtifactSlot>()->SetInfo(group.artifactId, group.rarity, group.count);
        piece.Await(group.rarity.Shown());
        awaited.push_back(&piece);
    };
    const Group best = groups.back();
    groups.pop_back();
    slotGenerator->Show<RevealMotion>(groups, await);
    await(*bestMotion, best);

    const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, best.rarity.Shown());
    const MetaArtifactInfo* row = ArtifactUtils::FindMetaArtifactInfo(best.artifactId);
    nameText->SetText(ArtifactUtils::GetRarityText(best.rarity) + " " + (row ? Text(row->localId) : ""));
    nameText->color = (rarity ? Color(rarity->rarityTextColor) : Color()).WithAlpha(0);
    UIUtils::Refresh(slotGenerator->Object());
    Reveal();
}

LifeTask GainArtifactPopup::Reveal()
{
    gainItemCTS.Renew();
    const CancelToken token = gainItemCTS.Token();
    Get<GreatMoment>()->Clear();
    while (!awaited.empty()) {
        RevealMotion& piece = *awaited.front();
        const RarityType rarity = piece.Rarity();
        if (awaited.size() > 1)
            ScrollRectUtils::ScrollToCenter_Vertical(piece.Object().GetInParents<ScrollView>(), piece.Object().Rect());
        if (rarity >= RarityType::Legend) {
            piece.Announce();
            if (co_await GameTime::Delay(GreatMoment::omenSeconds, token) == Wait::Cancelled)
                co_return;
        }
        RevealNext();
        const double seconds = rarity == RarityType::Myth ? 0.3 : rarity == RarityType::Legend ? 0.2 : rarity == RarityType::Epic ? 0.15 : 0.05;
        if (co_await GameTime::Delay(seconds, token) == Wait::Cancelled)
            co_return;
    }
}

void GainArtifactPopup::RevealNext()
{
    RevealMotion& piece = *awaited.front();
    awaited.pop_front();
    piece.Reveal();
    if (awaited.empty()) {
        nameText->SetAlpha(1);
        slotGenerator->Object().GetInParents<ScrollView>()->ReturnToStart();
    }
    if (piece.Rarity() >= RarityType::Legend || (awaited.empty() && piece.Rarity() >= RarityType::Epic))
        Get<GreatMoment>()->Play(piece.Rarity());
}

// While pieces still come, a touch shows the rest.
void GainArtifactPopup::OnClickCancelButton()
{
    if (awaited.empty())
        return CommonPopup::OnClickCancelButton();
    gainItemCTS.Renew();
    while (!awaited.empty())
        RevealNext();
}
