#include "summons/SummonButton.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/UIButton.h"
#include "quests/TutorialEffect.h"
#include "summons/SummonResultPopup.h"

COMPONENT(SummonButton)

void SummonButton::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name) { Refresh(); }));
}

void SummonButton::SetInfo(AnySummon next, int nextCount)
{
    summon = std::move(next);
    count = nextCount;
    Refresh();
}

void SummonButton::Refresh()
{
    if (!summon)
        return;
    Object().SetActive(summon->IsOffered(count));
    const auto [priceId, amount] = summon->Price(count);
    const bool hasTickets = priceId == summon->TicketId(), isShining = isMain && hasTickets;
    countText->SetText(Format(Text("summon_count"), count));
    redDot->SetActive(hasTickets);

    auto* button = Get<UIButton>();
    button->SetTooDear(false); // the label has its own colour again
    button->SetBaseSprite(isShining ? "pictures/ui/button-gold" : isMain ? "pictures/ui/button-primary" : "pictures/ui/button-secondary");
    countText->color = isShining ? Color(Color32{ 0x4A, 0x2C, 0x05, 255 }) : Color();
    countText->outline = isShining ? 0 : 2.5f;
    price->SetInfo(priceId, amount);

    // The pointer stands at the largest number here for which what pays for the smallest is enough. A single piece isn't worth a
    // touch while he can pay for more, and what a few diamonds bring for certain isn't worth many.
    const auto counts = summon->Counts();
    const bool skipsSingle = counts[0] == 1;
    const Name payment = summon->Price(counts[skipsSingle]).priceId;
    const auto isEnough = [&](int many) { return summon->Price(many).priceId == payment && summon->IsEasilyPaid(many); };
    const bool isSmallEnough = payment != summon->TicketId() && summon->IsPieceNear();
    const bool isBest = isSmallEnough ? count == counts[0] : count == counts[2] ? isEnough(counts[2]) : count == counts[isEnough(counts[1])];
    Get<TutorialEffectGenerator>()->LeadOnlyTo(isBest ? summon->kind.quest : std::nullopt);
}

void SummonButton::OnClick() { SummonResultPopup::Summon(summon, count).Forget(); }
