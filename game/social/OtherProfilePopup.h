#pragma once
#include "engine/Json.h"
#include "framework/PopupManager.h"

class BuyItemSlot;
class HeroDisplay;
class Label;
class ProfileDisplay;
class SlotGenerator;

// What the server tells of another player.
struct ServerUserProfileInfo {
    explicit ServerUserProfileInfo(const Json& data);

    // A thing that he wears, by its id in the tables.
    struct Piece {
        Name dataId;
        int level = 0, awakening = 0;
    };

    std::string nickname, guild_name;
    int player_stage = 0, player_level = 0;
    double combat_score = 0;
    FIELDS_ROOT(nickname, guild_name, player_stage, player_level, combat_score)

    int title = -1, icon = -1, frame = -1;
    int weaponCostume = -1, armorCostume = -1; // -1: the usual look
    std::vector<Piece> skill, passiveSkill, pet, equipment, stele, guardian;
};

// A thing in another player's profile: its picture, its level, and how far it is awakened. A tap tells what it does at that.
class OtherProfileSlot : public Component {
public:
    void SetInfo(const ServerUserProfileInfo::Piece& piece);
    void ShowCard();
    FIELDS(Component, item, levelText, awakenText, cardButton)
    OPERATIONS(OtherProfileSlot, Component, ShowCard)

private:
    ServerUserProfileInfo::Piece piece;
    Needed<GameObject> cardButton; // of those that have a card
    Needed<BuyItemSlot> item;
    Needed<Label> levelText, awakenText;
};

// Another player: his hero, what he wears, and what one may do about him.
class OtherProfilePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/social/OtherProfilePopup" };
    // By the name in a ranking, a guild or a line of the chat; -1: it was no line, and there is no rank.
    static Task<> Open(std::string nickname, int chatId = -1, int rank = -1);
    static Task<> OpenSample();

    void SetInfo(const ServerUserProfileInfo& info, int chatId, int rank);
    void OnClickBlock();
    void OnClickUnblock();
    void OnClickReport();
    FIELDS(CommonPopup, heroView, profileDisplay, nicknameText, levelText, titleText, rankText, combatText, stageText, guildText, skills, passives, pets,
        equipments, steles, guardians, blockButton, unblockButton, reportButton)
    OPERATIONS(OtherProfilePopup, CommonPopup, OnClickBlock, OnClickUnblock, OnClickReport)

private:
    void RefreshButtons();

    Needed<HeroDisplay> heroView;
    Needed<ProfileDisplay> profileDisplay;
    Needed<Label> nicknameText, levelText, titleText, rankText, combatText, stageText, guildText;
    Needed<SlotGenerator> skills, passives, pets, equipments, steles, guardians;
    Needed<GameObject> blockButton, unblockButton, reportButton;
    std::string nickname;
    int chatId = -1;
};
