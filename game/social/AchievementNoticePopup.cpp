#include "social/AchievementNoticePopup.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"

POPUP(AchievementNoticePopup)

Task<> AchievementNoticePopup::OpenSample()
{
    co_await CreatePopup(Format(Text("equip_broadcast"), "WandererOfThePines", Text("rarity_myth"), "FFF1C4", "6FF5E4"));
}

void AchievementNoticePopup::SetInfo(const std::string& noticeMsg)
{
    constexpr float start = -502, end = -472;
    Object().SetActive(true);
    noticeText->SetText(noticeMsg);
    SoundManager::PlayUI("Sfx_UI_AchievementNoticePopup");
    RectTransform& rect = *box->Object().Rect();
    rect.SetAnchoredPosition({ 0, start });
    box->Object().SetLocalScale({ 0, 0, 1 });
    box->alpha = 0;
    motion.Kill();
    motion =
        Tween::Start(Shown())
            .Append(To::Scale(box->Object(), { 1, 1, 1 }, 0.3f, Ease::OutBack))
            .Join(To::Alpha(*box, 1, 0.15f))
            .Append(To::AnchoredY(rect, end, 2.5f))
            .Insert(2.3f, To::Alpha(*box, 0, 0.5f))
            .Unscaled()
            .OnComplete([this] { PopupManager::Instance()->HidePopup(this); });
}
