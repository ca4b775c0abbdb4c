#include "framework/RedDotUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include <algorithm>
#include <unordered_map>

namespace {
constexpr struct {
    std::string_view event;
    int days;
} dayEvents[] = {
    { RedDotUtils::EVENT_PASS_MISSION_DAY, 15 },
    { RedDotUtils::EVENT_NEWBIE_MISSION_DAY, 14 },
    { RedDotUtils::EVENT_COSTUME_PASS_MISSION_DAY, 15 },
    { RedDotUtils::EVENT_COLLECTION_MISSION_DAY, 15 },
};

struct RedDots {
    std::unordered_map<Name, Reactive<bool>> noticeDictionary;

    RedDots()
    {
#define RED_DOT_ENTRY(name, tag) noticeDictionary[tag];
        RED_DOTS(RED_DOT_ENTRY)
#undef RED_DOT_ENTRY
        for (const auto& [event, days] : dayEvents)
            for (int day = 1; day <= days; day++)
                noticeDictionary[RedDotUtils::DayTag(event, day)];
    }
};

// Which dots stand below a menu's.
struct Menu {
    std::string_view dot;
    std::initializer_list<std::string_view> below;
};
using namespace RedDotUtils;
const Menu menus[] = {
    { TRAINING_ANI, { TRAINING_TEMPERING, TRAINING_ALTER, TRAINING_BLOOD, TRAINING_PROMOTION, TRAINING_PERK, NEIDAN_ANY, OFFERING_ANY, ALCHEMY_ANY } },
    { TACTICS_ANI, { SKILL_ANY, PASSIVE_SKILL_ANY, PET_ANY, STELE_ANY, GUARDIAN_ANY, TACTICAL_BUILD_LEVEL_UP_ANY } },
    { SKILL_ANY, { SKILL_ANY_AWAKE, SKILL_ANY_EQUIP } },
    { PASSIVE_SKILL_ANY, { PASSIVE_SKILL_ANY_AWAKE, PASSIVE_SKILL_ANY_EQUIP } },
    { PET_ANY, { PET_ANY_AWAKE, PET_ANY_EQUIP } },
    { STELE_ANY, { STELE_ANY_AWAKE } },
    { GUARDIAN_ANY, { GUARDIAN0_ANY, GUARDIAN1_ANY, GUARDIAN2_ANY, GUARDIAN3_ANY, GUARDIAN4_ANY, GUARDIAN5_ANY, GUARDIAN6_ANY } },
    { EQUIPMENT_ANI, { WEAPON_ANI, ARMOR_ANI, ACCESSORY_ANI, WALLET_ANI, BELL_ANI, SWORD_ANI, ARTIFACT_ANI, WEAPON_MYTH_MAKE, ARMOR_MYTH_MAKE,
                         ACCESSORY_MYTH_MAKE, WALLET_MYTH_MAKE, BELL_MYTH_MAKE, SWORD_MYTH_MAKE } },
    { CONQUEST_ANY, { CONQUEST_COMMON_ANY, CONQUEST_CLAIM_ANY } },
    { CONQUEST_CLAIM_ANY, { CONQUEST_MEDALS, CONQUEST_MISSION_ANY } },
    { CONTENTS_ANI, { CONQUEST_ANY } },
    { MISSION_ANY, { MISSION_REPEAT, MISSION_DAILY, MISSION_WEEKLY } },
    { QUEST_LOG_ANI, { MISSION_ANY, PASS_ANY, BOOK_ANY } },
    { BOOK_ANY, { BOOK_EQUIPMENT, BOOK_EQUIPMENT2, BOOK_MONSTER_KILL } },
    { SHOP_ANI, { SUMMON_ANI, EXCHANGE_ANI, SHOP_EVENT_ANI, SHOP_ITEM_ANI } },
    { SUMMON_ANI, { SUMMON_COMMON_ANI, SUMMON_TACTICS_ANI, SUMMON_EVENT_ANI } },
    { RIGHT_MENU_ANI, { MAIL_ANI, INVENTORY_ANI, NOTICE_ANI } },
    { EVENT_PASS_ANI, { EVENT_PASS_REWARD_RED_DOT, EVENT_PASS_MISSION_RED_DOT } },
    { EVENT_COSTUME_PASS_ANI, { EVENT_COSTUME_PASS_REWARD_RED_DOT, EVENT_COSTUME_PASS_MISSION_RED_DOT } },
    { ATTENDANCE_ANI, { ATTENDANCE_COMMON, ATTENDANCE_EVENT, ATTENDANCE_NEWBIE } },
    { GUILD_ANI, { GUILD_MISSION_REWARD_RED_DOT, GUILD_RANK_REWARD_RED_DOT, GUILD_ATTENDANCE_REWARD, GUILD_RAID_REWARD, GUILD_APPLICANTS } },
    { PROFILE_ANI, { PROFILE_TITLE, PROFILE_ICON, PROFILE_FRAME } },
};

const DeveloperCommand redDot{ "reddot", "[NAME [on|off]]: the red dots that show, or one of them; or sets it",
    [](const Arguments& arguments) {
        std::string text;
        if (arguments.Count() == 0) {
            for (const Name tag : RedDotUtils::NoticeList())
                if (RedDotUtils::GetValue(tag))
                    text += tag.Text() + "\n";
            return text;
        }
        if (!RedDotUtils::Find(arguments.Text(0)))
            throw std::runtime_error("there is no red dot " + arguments.Text(0));
        if (arguments.Count() > 1)
            RedDotUtils::ChangeValue(arguments.Text(0), arguments.Text(1) == "on");
        return std::string(RedDotUtils::GetValue(arguments.Text(0)) ? "on" : "off");
    } };
}

Reactive<bool>* RedDotUtils::Find(Name tag)
{
    auto& dots = State<RedDots>().noticeDictionary;
    const auto found = dots.find(tag);
    return found == dots.end() ? nullptr : &found->second;
}

bool RedDotUtils::GetValue(Name tag)
{
    const Reactive<bool>* dot = Find(tag);
    return dot && *dot;
}

void RedDotUtils::ChangeValue(Name tag, bool value)
{
    Reactive<bool>* dot = Find(tag);
    if (!dot || *dot == value)
        return;
    *dot = value;
    for (const auto& [menu, below] : menus)
        if (std::ranges::find(below, std::string_view(tag.Text())) != below.end())
            ChangeValue(menu, std::ranges::any_of(below, GetValue));
}

void RedDotUtils::Register(Name tag) { State<RedDots>().noticeDictionary[tag]; }

std::vector<Name> RedDotUtils::NoticeList()
{
    std::vector<Name> tags;
    for (const auto& [tag, value] : State<RedDots>().noticeDictionary)
        tags.push_back(tag);
    std::ranges::sort(tags);
    return tags;
}

Name RedDotUtils::DayTag(std::string_view event, int day) { return std::string(event) + std::to_string(day); }

void RedDotUtils::InitRedDots()
{
    // What an event showed for a day of its last round is over.
    for (const auto& [event, days] : dayEvents)
        for (int day = 1; day <= days; day++)
            ChangeValue(DayTag(event, day), false);
    RedDotSources::ForEach([](RedDotSource, auto refresh) { refresh(); });
}

void RedDotUtils::Refresh(RedDotSource source)
{
    if (const auto refresh = RedDotSources::At(source))
        refresh();
}
