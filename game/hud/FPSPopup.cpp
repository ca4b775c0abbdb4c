#include "hud/FPSPopup.h"
#include "battle/PlayerStatUtils.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/NumberUtils.h"
#include "player/PlayerUtils.h"

POPUP(FPSPopup)

void FPSPopup::Show()
{
    CommonPopup::Show();
    Watch().Forget();
}

LifeTask FPSPopup::Watch()
{
    constexpr double seconds = 0.5;
    for (;;) {
        const auto frames = GameTime::FrameCount();
        const double start = GameTime::RealSeconds();
        co_await GameTime::DelayReal(seconds);
        const PlayerValues& player = State<PlayerValues>();
        const auto amount = [](double value) { return NumberUtils::ComputeNumberString(value, 1); };
        fpsText->SetText(FormatNumber(static_cast<double>(GameTime::FrameCount() - frames) / (GameTime::RealSeconds() - start), "0"));
        hpText->SetText(amount(player.Hp) + "/" + amount(player.MaxHp));
        healText->SetText(amount(PlayerStatUtils::HealOnHit.ComputeValue()));
    }
}
