#include "engine/Loop.h"
#include "engine/Template.h"
#include "framework/ObjectPoolManager.h"
#include "framework/ToastPopup.h"
#include "framework/VResources.h"
#include <doctest/doctest.h>

namespace {
class Spark : public Component {
public:
    int created = 0, enabled = 0;
    void OnCreated() override { created++; }
    void OnEnabled() override { enabled++; }
};

struct Fixture {
    Context context;
    ObjectPoolManager& pool;
    GameObject& stage;
    Fixture() : pool((Log::SetEcho(false), *ObjectPoolManager::Instance())), stage(GameObject::Create("stage"))
    {
        GameObject& model = GameObject::CreateModel("spark");
        model.Add<Spark>();
        VResources::CachingAsset("spark", true, std::make_shared<Template>(model));
    }
    Spark* Take() { return pool.CreateObject<Spark>("spark", "spark", &stage); }
};
}

TEST_CASE_FIXTURE(Fixture, "Freed objects are handed out again, the last one first, enabled before the caller has them")
{
    Spark *a = Take(), *b = Take();
    CHECK(a != b);
    a->Object().SetActive(false);
    b->Object().SetActive(false);
    CHECK(Take() == b);
    CHECK(b->enabled == 2);
    CHECK(b->created == 1);
    CHECK(Take() == a);
    CHECK(Take() != a);
    CHECK(pool.GetObjects("spark").size() == 3);
}

TEST_CASE_FIXTURE(Fixture, "An object that only its parent hides, or that was taken into use again, is not free")
{
    Spark* a = Take();
    stage.SetActive(false);
    CHECK(Take() != a);
    stage.SetActive(true);
    a->Object().SetActive(false);
    a->Object().SetActive(true); // its entry in the free list is stale now
    CHECK(Take() != a);
    a->Object().Destroy();
    pool.LogPoolStatus("spark");
    CHECK(Log::Lines().back().text == "[ObjectPoolManager] [spark] Total:3 | Active:2 | Inactive:0 | Destroyed:1");
}

TEST_CASE_FIXTURE(Fixture, "A number that rises goes back with the screen it stands on")
{
    GameObject& model = GameObject::CreateModel("number");
    model.Add<RectTransform>();
    model.Add<FloatingText>();
    const auto take = [&] { return pool.CreateObject<FloatingText>("number", &model, &stage); };
    FloatingText* number = take();
    number->SetInfo("+1");
    stage.SetActive(false);
    stage.SetActive(true);
    CHECK_FALSE(number->Object().IsActive());
    CHECK(take() == number);
}

TEST_CASE_FIXTURE(Fixture, "Prewarmed objects are created only when first handed out")
{
    pool.PrewarmObjectPool<Spark>("spark", "spark", 3);
    auto* waiting = dynamic_cast<Spark*>(pool.FindObjectPool("spark"));
    CHECK(waiting->created == 0);
    CHECK(Take()->created == 1);
    pool.PrewarmObjectPool<Spark>("spark", "spark", 3);
    CHECK(pool.GetObjects("spark").size() == 3);
    pool.ClearObjectPool("spark");
    CHECK(pool.GetObjects("spark").empty());
}
