#include "start/PrologueLayer.h"
#include "engine/Figure.h"
#include "engine/Template.h"
#include "framework/FadePopup.h"
#include "framework/LabelParser.h"
#include "framework/SoundManager.h"
#include "framework/UIButton.h"
#include "start/IntroLayer.h"
#include "start/LoadingLayer.h"

COMPONENT(PrologueLayer)

static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<PrologueLayer>("templates/layers/PrologueLayer") }; } };

Task<Ref<PrologueLayer>> PrologueLayer::ChangeLayer()
{
    const Ref<CommonLayer> layer = co_await LayerManager::Instance()->ChangeLayer(FILE_PATH);
    co_return dynamic_cast<PrologueLayer*>(layer.Get());
}

void PrologueLayer::OnCreated()
{
    btn->onClick.Add({ this, &PrologueLayer::OnClickNext });
    comicAnimation->onEvent.Add([](const Figure::Happening& happening) {
        if (happening.name == "sound")
            SoundManager::PlayUI(happening.argument);
    });
}

void PrologueLayer::EnterLayer()
{
    step = 0;
    NextStep();
    SoundManager::Instance()->PlayBgmWithLocalId("Bgm_Prologue", "BGM");
}

void PrologueLayer::OnFrame() { remainTouchLockTime -= static_cast<float>(GameTime::Delta()); }

void PrologueLayer::OnClickNext()
{
    if (remainTouchLockTime <= 0)
        NextStep();
}

void PrologueLayer::NextStep()
{
    constexpr int pages = 3;
    if (++step > pages) {
        if (step == pages + 1) // the curtain needs a moment, in which further taps may come
            FinishPrologue();
        return;
    }
    const std::string page = "cut_0" + std::to_string(step);
    comicAnimation->Play(page, { .loop = Figure::PlayOptions::Once });
    wordsText->SetText("prologue_" + page);
    for (GameObject* each : { &wordsText->Object(), nextHint.Get() }) { // they appear anew
        each->SetActive(false);
        each->SetActive(true);
    }
    remainTouchLockTime = 0.5f;
}

void PrologueLayer::FinishPrologue() { OpenIntro().Forget(); }

Task<> PrologueLayer::OpenIntro()
{
    if (const Ref<FadePopup> curtain = co_await FadePopup::CreatePopup(UIUtils::DEPTH_50))
        co_await curtain->FadeOut();
    co_await IntroLayer::ChangeLayer();
}
