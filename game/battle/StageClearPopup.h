#pragma once
#include "framework/PopupManager.h"

class Image;
class Label;
class Particles;

// The banner over a boss that has fallen, and with him a stage or something greater. It stays until the next fight begins.
class StageClearPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/battle/StageClearPopup",
        .depthTag = UIUtils::DEPTH_10,
        .isShowTriggered = false,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };
    static Task<> CreatePopup(int stageLevel);
    static Task<> CreatePopup(std::string name, std::string part = {}); // of what is won
    static Task<> OpenSample() { return CreatePopup(7); }

    FIELDS(CommonPopup, _chapterNumAndNameText, _stageText, _uiParticle)

private:
    Needed<Label> _chapterNumAndNameText, _stageText;
    Needed<Particles> _uiParticle;
};

// Announces a boss, and goes by itself.
class BossAppearPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/battle/BossAppearPopup",
        .depthTag = UIUtils::DEPTH_10,
        .isShowTriggered = false,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };
    static Task<> CreatePopup(std::string bossName, Name face, bool isFirst); // the first of his kind darkens the field
    static Task<> OpenSample() { return CreatePopup("Fox blade", "pictures/faces/fox_blade", true); }

    void Show() override;
    FIELDS(CommonPopup, _nameText, face, dark, stroke)

private:
    LifeTask HideLater();
    Needed<Image> face;
    Needed<GameObject> dark, stroke;
    Needed<Label> _nameText;
};
