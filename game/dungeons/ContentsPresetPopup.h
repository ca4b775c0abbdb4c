#pragma once
#include "displays/EquipSlot.h"
#include "framework/PopupManager.h"

class CollectedPieces;
class Image;
class Label;
class SpriteChanger;
class TacticsTabs;
class UITabGroupBase;
class UIToggle;
struct MetaContentsInfo;
struct MetaTacticsInfo;
enum class TacticsType : int;

// What a preset wears of one kind. A tap on a piece tells all about it, one on an empty place leads to all that can fill it, one on a
// padlock says what opens it.
class PresetPieceSlot : public EquipSlot {
public:
    void SetInfo(const CollectedPieces& rules, const MetaTacticsInfo* worn, bool isOpen);
    FIELDS(EquipSlot)
};
class PresetPieces : public Component {
public:
    void SetInfo(int presetId);

    void OnEnabled() override;
    FIELDS(Component, pieces, slots)

private:
    void Refresh();
    TacticsType pieces{};
    Needed<SlotGenerator> slots;
    int preset = -1;
};

// The preset of a dungeon, or that of the road's bosses: all that it wears, what it is weak against there, and the pages on which it is
// changed.
class ContentsPresetPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/dungeons/ContentsPresetPopup" };
    static Task<Ref<ContentsPresetPopup>> CreatePopup(const MetaContentsInfo* row) { return PopupManager::ShowPopup<ContentsPresetPopup>(row); }
    static Task<Ref<ContentsPresetPopup>> CreatePopup(std::string preset); // "100": of the road's bosses
    static Task<> OpenSample() { co_await CreatePopup("100"); }

    static bool HasFighters(int preset);       // a skill, passive, pet or guardian; without any it doesn't stay on
    void SetInfo(const MetaContentsInfo* row); // null: the road's bosses
    void OnClickContents(int step);            // the next or the one before that has a preset
    void OnClickCopy(int stagePreset);         // asks first
    void OnClickEdit(std::string tab);         // of its pages; empty: the last one
    void OnClickCancelButton() override;       // out of the pages first

    void OnCreated() override;
    void OnEnabled() override;
    void Hide(bool isForceNotSave) override;
    FIELDS(CommonPopup, scene, titleText, icon, weaknessGbj, _weaknesses, selectGbj, onOffGbj, usePresetToggle, pieces, guardianIcon, guardianFree,
        guardianLock, optionTabGroup, perkTabGroup, copyButtons, editButton, setPanel)
    OPERATIONS(ContentsPresetPopup, CommonPopup, OnClickContents, OnClickCopy, OnClickEdit)

private:
    void ShowPreset(const MetaContentsInfo* row);
    void Refresh();
    void RefreshGuardian();
    void CopyStagePreset(int stagePreset);
    void TellChange();
    void SwitchOffWithoutFighters();
    static bool HasAnything(int stagePreset); // that a copy takes over

    Needed<Image> scene;
    Needed<Label> titleText;
    Needed<SpriteChanger> icon, guardianIcon;
    Needed<GameObject> weaknessGbj, selectGbj, onOffGbj, guardianFree, guardianLock;
    Needed<SlotGenerator> _weaknesses;
    Needed<UIToggle> usePresetToggle;
    std::vector<Ref<PresetPieces>> pieces;
    Needed<UITabGroupBase> optionTabGroup, perkTabGroup; // keys count from 1
    std::vector<Ref<UIButton>> copyButtons;              // of each stage preset
    Needed<UIButton> editButton;
    Needed<TacticsTabs> setPanel;
    const MetaContentsInfo* metaInfo = nullptr;
    int preset = -1;
};
