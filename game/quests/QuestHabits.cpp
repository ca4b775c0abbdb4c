#include "conquest/RankPopup.h"
#include "conquest/RankUtils.h"
#include "device/AdBuffUtils.h"
#include "engine/TextField.h"
#include "player/AutoPlay.h"
#include "quests/GuideQuestUtils.h"
#include "social/ChatUtils.h"
#include "social/NicknameChangePopup.h"

static Task<> ChangeName()
{
    const Ref<NicknameChangePopup> popup = co_await PopupManager::CreatePopup<NicknameChangePopup>();
    popup->Object().GetInChildren<TextField>()->SetText("Wanderer" + std::to_string(GameTime::FrameCount() % 100000));
    popup->OnClickChange();
}

// What a plain player does only because a quest asks for it.
static const Habits::Fill errands{ Habit::Errands,
    +[] {
        static constexpr struct {
            GuideQuestType quest;
            void (*run)();
        } all[] = {
            { GuideQuestType::useChat, +[] { ChatUtils::SendChat("Hello!", 0).Forget(); } },
            { GuideQuestType::visitRanking, +[] { RankPopup::CreatePopup(RankUtils::RankWeeklyStageName).Forget(); } },
            { GuideQuestType::changeNickname, +[] { ChangeName().Forget(); } },
            { GuideQuestType::adBuff, +[] { AdBuffUtils::WatchAd(MetaInfoManager::metaAdBuffInfos[0]); } },
        };
        const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
        if (!quest || GuideQuestUtils::CanReceiveGuideQuestReward(quest))
            return;
        for (const auto& [type, run] : all)
            if (quest->questType == type)
                run();
    } };
