#pragma once
#include "framework/LayerManager.h"

class Figure;
class LabelParser;
class UIButton;

// What a new player sees first: a comic of three pages. A tap turns the page, the last one leads to the intro.
class PrologueLayer : public CommonLayer {
public:
    static Task<Ref<PrologueLayer>> ChangeLayer();
    Name FilePath() const override { return FILE_PATH; }
    void EnterLayer() override;

    void NextStep();
    void OnClickNext();
    void FinishPrologue();

    void OnCreated() override;
    void OnFrame() override;
    FIELDS(CommonLayer, comicAnimation, btn, wordsText, nextHint)

private:
    static constexpr const char* FILE_PATH = "templates/layers/PrologueLayer";
    static Task<> OpenIntro();

    Needed<Figure> comicAnimation; // each page is one of its clips
    Needed<UIButton> btn;          // as large as the page
    Needed<LabelParser> wordsText; // below the panels
    Needed<GameObject> nextHint;   // where to tap
    int step = 0;                  // the page that is shown
    float remainTouchLockTime = 0; // seconds
};
