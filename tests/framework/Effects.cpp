#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "engine/Template.h"
#include "framework/ParticleAutoPlay.h"
#include "framework/SelfDisable.h"
#include "framework/TargetFollower.h"
#include <doctest/doctest.h>

TEST_CASE("An effect follows its target, ends with it, and counts its time anew at each showing")
{
    Context context;
    const auto frames = [](int count) {
        while (count--)
            Loop::RunFrame(1.0 / 60);
    };
    GameObject &target = GameObject::Create("target"), &effect = GameObject::Create("effect");
    effect.SetActive(false);
    SelfDisable& life = effect.Add<SelfDisable>();
    life.duration = 0.5f, life.isPlayAuto = true;
    TargetFollower& follower = effect.Add<TargetFollower>();
    follower.target = target, follower.margin = { 0, 2.3f };

    effect.SetActive(true);
    frames(20);
    effect.SetActive(false);
    effect.SetActive(true);
    target.SetPosition({ 4, 1 });
    frames(20);
    CHECK(effect.IsActive());
    CHECK(effect.Position() == Vec3{ 4, 3.3f });
    frames(12);
    CHECK_FALSE(effect.IsActive());

    effect.SetActive(true);
    target.SetActive(false);
    frames(1);
    CHECK_FALSE(effect.IsActive());
    effect.SetActive(true);
    life.SetDisable(0);
    CHECK_FALSE(effect.IsActive());
}

TEST_CASE("An effect with a delay waits for all of it at each showing")
{
    Context context;
    const auto frames = [](int count) {
        while (count--)
            Loop::RunFrame(1.0 / 60);
    };
    Content::Replace("templates/test/Burst.xml", R"(<Object><with kind="ParticleAutoPlay" delay="1"/><Object name="holderGbj"/></Object>)");
    GameObject& effect = Assets::Load<Template>("templates/test/Burst")->Model().Copy(nullptr);
    const GameObject& shown = *effect.FindChild("holderGbj");
    frames(40);
    effect.SetActive(false);
    effect.SetActive(true);
    frames(40);
    CHECK_FALSE(shown.IsActive());
    frames(25);
    CHECK(shown.IsActive());
}
