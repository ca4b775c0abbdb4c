#pragma once
#include "data/MasteryTables.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "framework/SwitchComponent.h"

class GroupAlpha;
class GrowthButton;
class GrowthSlot;
class Image;
class Label;
class Particles;

// Where the hero sits and his pearl grows. Each level of an option sends light through his body; the next neidan forms in a flash.
class NeidanCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void OnClickNeidanOptionBtn();
    void OnClickNeidanListBtn();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, nameplate, neidanNameText, neidanStatText, baseOptionCards, neidanBaseOptions, coreGlow, pearl, neidanSprite, meridians, flash,
        sparks, levelUpBtn, levelUpRedDotGbj, coreColors)
    OPERATIONS(NeidanCaseInitializer, CaseInitializer, OnClickNeidanOptionBtn, OnClickNeidanListBtn)

private:
    void ShowCore();
    void RunLight();
    LifeTask Form();

    Needed<GameObject> nameplate;
    Needed<Label> neidanNameText, neidanStatText;
    std::vector<Ref<GroupAlpha>> baseOptionCards; // both columns
    std::vector<Ref<GrowthSlot>> neidanBaseOptions;
    Needed<Image> coreGlow, pearl, neidanSprite, meridians, flash;
    Needed<Particles> sparks;
    Needed<GrowthButton> levelUpBtn; // of the neidan itself
    Needed<GameObject> levelUpRedDotGbj;
    std::vector<Color> coreColors; // the pearl's, from the first neidan to the last
    Tween light, forming;
    int shownNeidanId = -1;
    bool isForming = false;
};
