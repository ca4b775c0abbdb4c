#include "app/TestScene.h"
#include "engine/AnimationController.h"
#include "engine/Collider.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Figure.h"
#include "engine/Joystick.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include "engine/Template.h"
#include "framework/ObjectPoolManager.h"
#include "framework/TargetFollower.h"
#include <random>

namespace {
constexpr const char *scenePath = "templates/test/TestScene", *foePath = "templates/test/Foe", *hitPath = "templates/test/Hit", *numberPath = "templates/test/Number";
void Face(GameObject& body, float way)
{
    if (way != 0)
        body.SetLocalScale({ way < 0 ? -1.0f : 1.0f, 1, 1 });
}

// Runs to the hero, falls after four blows, and is handed out again somewhere else.
class TestFoe : public Component {
public:
    Ref<GameObject> hero;
    int life = 0;

    void OnEnabled() override
    {
        life = 4;
        Get<Figure>()->Play("run");
    }
    void OnStep() override
    {
        if (!hero || life <= 0)
            return;
        const Vec3 place = Object().Position(), goal = hero->Position() + Vec3{ place.x < hero->Position().x ? -1.6f : 1.6f, 0 };
        Object().SetPosition(MoveTowards(place, goal, 0.03f));
        Face(Object(), hero->Position().x - place.x);
        Get<Figure>()->sortingOrder = static_cast<int>(place.y * -100);
    }
    void Suffer()
    {
        auto& pools = *ObjectPoolManager::Instance();
        if (auto* effect = pools.CreateObject<TargetFollower>(hitPath, hitPath, nullptr))
            effect->target = &Object();
        if (auto* number = pools.CreateObject<TargetFollower>(numberPath, numberPath, nullptr)) {
            number->target = &Object();
            number->Get<Label>()->SetText(std::to_string(100 + life * 7));
        }
        if (--life == 0)
            Fall();
    }

private:
    LifeTask Fall()
    {
        Get<Figure>()->Play("death_01");
        co_await GameTime::Delay(1.3);
        Object().SetActive(false);
    }
};

class TestScene : public Component {
public:
    Ref<GameObject> hero, texts;
    Ref<Joystick> stick;
    Ref<Label> hitsText, foesText;

    void ShowTexts() { texts->SetActive(true); }
    void HideTexts() { texts->SetActive(false); }
    void StandStill() { GameTime::SetScale(GameTime::Scale() > 0 ? 0 : 1); }

    void OnCreated() override
    {
        hero->Get<Figure>()->onEvent.Add([this](const Figure::Happening& happening) {
            if (happening.name == Name("hit"))
                Strike();
        });
        SendFoes();
        FightOn();
    }
    void OnStep() override
    {
        // Left alone, he walks in a circle.
        time += static_cast<float>(GameTime::Delta());
        Vec2 way = stick->Direction();
        if (way == Vec2{})
            way = Vec2{ std::cos(time * 0.7f), std::sin(time * 0.7f) } * 0.35f;
        const Vec3 place = hero->Position() + Vec3{ way * 0.09f };
        hero->SetPosition({ std::clamp(place.x, -4.5f, 4.5f), std::clamp(place.y, -4.0f, 1.0f) });
        Face(*hero, way.x);
        hero->Get<Figure>()->sortingOrder = static_cast<int>(hero->Position().y * -100);
        hero->Get<AnimationController>()->SetFloat("Speed", way.Length());
    }
    FIELDS(Component, hero, texts, stick, hitsText, foesText)
    OPERATIONS(TestScene, Component, ShowTexts, HideTexts, StandStill)

private:
    LifeTask SendFoes()
    {
        for (;;) {
            if (foes - fallen < 6)
                if (auto* foe = ObjectPoolManager::Instance()->CreateObject<TestFoe>(foePath, foePath, nullptr)) {
                    foe->hero = hero;
                    std::uniform_real_distribution<float> height(-4, 1);
                    foe->Object().SetPosition({ foes++ % 2 ? 6.5f : -6.5f, height(random) });
                }
            co_await GameTime::Delay(0.6);
        }
    }
    LifeTask FightOn()
    {
        for (;;) {
            Show();
            Collider* near[1];
            if (!Overlap::Circle(hero->Position().XY(), 2.4f, "Enemy", near).empty())
                hero->Get<AnimationController>()->SetTrigger("Attack");
            co_await GameTime::Delay(0.45);
        }
    }
    void Strike()
    {
        Collider* hit[8];
        for (Collider* body : Overlap::Circle(hero->Position().XY() + Vec2{ 0, 1 }, 2.2f, "Enemy", hit))
            if (auto* foe = body->Get<TestFoe>(); foe && foe->life > 0) {
                foe->Suffer();
                hits++;
                fallen += foe->life == 0;
            }
        Show();
    }
    void Show()
    {
        hitsText->SetText("Blows <color=#FFDF8C>" + std::to_string(hits) + "</color>");
        foesText->SetText("Fallen <color=#FF9A82>" + std::to_string(fallen) + "</color>");
    }

    std::minstd_rand random{ 7 };
    float time = 0;
    int foes = 0, hits = 0, fallen = 0;
};

COMPONENT(TestFoe)
COMPONENT(TestScene)

const NeededTemplates templates{ [] {
    return std::vector{ NeededTemplate::With<TestScene>(scenePath), NeededTemplate::With<TestFoe>(foePath),
        NeededTemplate::With<TargetFollower>(hitPath), NeededTemplate::With<TargetFollower>(numberPath) };
} };

const DeveloperCommand testScene{ "testscene", "a hero among foes, to try things out", [](const Arguments&) { StartTestScene(); } };
}

void StartTestScene()
{
    const auto scene = Assets::Load<Template>(scenePath);
    if (!scene)
        return;
    GameObject* camera = State<Scene>().FindByTag("MainCamera");
    GameObject& made = scene->Model().Copy(nullptr);
    if (camera)
        made.FindChild("Camera")->Destroy();
}
