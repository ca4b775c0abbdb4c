#include "framework/ObjectPoolManager.h"
#include "engine/Template.h"
#include "framework/GameUtils.h"
#include "framework/VResources.h"
#include <algorithm>

COMPONENT(PooledObjectTracker)
COMPONENT(ObjectPoolManager)

// --- the tracker -----------------------------------------------------------------------------------------------------

void PooledObjectTracker::Init(ObjectPoolManager* pool, Name key, Component* component)
{
    owner = pool;
    poolKey = key;
    self = component;
    queued = false;
}

void PooledObjectTracker::Detach()
{
    owner = nullptr;
    queued = false;
}

void PooledObjectTracker::OnDisabled()
{
    if (owner && !Object().IsActiveSelf() && !queued) // not only a parent that was hidden
        owner->NotifyTrackerDisabled(this);
}

void ObjectPoolManager::NotifyTrackerDisabled(PooledObjectTracker* tracker)
{
    if (isApplicationQuit || !tracker || tracker->poolKey.IsEmpty() || !objectPools.Contains(tracker->poolKey))
        return;
    freeLists[tracker->poolKey].push_back(tracker);
    tracker->queued = true;
}

// --- handing out -----------------------------------------------------------------------------------------------------

Component* ObjectPoolManager::FindObjectPool(Name key)
{
    auto* pool = objectPools.Find(key);
    if (!pool)
        return nullptr;
    for (auto& free = freeLists[key]; !free.empty();) {
        const Ref<PooledObjectTracker> tracker = free.back();
        free.pop_back();
        if (!tracker || !std::exchange(tracker->queued, false) || tracker->poolKey != key)
            continue;
        if (Component* idle = tracker->Self(); idle && !idle->Object().IsActiveSelf())
            return idle;
    }
    for (std::size_t i = pool->size(); i-- > 0;) {
        if (Component* pooled = (*pool)[i].Get(); !pooled)
            pool->erase(pool->begin() + i);
        else if (!pooled->Object().IsActiveSelf())
            return pooled;
    }
    return nullptr;
}

PooledObjectTracker& ObjectPoolManager::Register(Name key, Component& component)
{
    objectPools[key].push_back(component);
    PooledObjectTracker& tracker = component.Object().GetOrAdd<PooledObjectTracker>();
    tracker.Init(this, key, &component);
    return tracker;
}

Component* ObjectPoolManager::Make(Name key, const GameObject& model, GameObject* parent, FitsKind fits, const std::string& lack)
{
    Component* component = fits(*GameUtils::Instance()->CreateObject(&model, parent));
    if (component)
        Register(key, *component);
    else
        Log::Error("[ObjectPoolManager] " + lack);
    return component;
}

Component* ObjectPoolManager::Create(Name key, Name path, GameObject* parent, FitsKind fits)
{
    if (isApplicationQuit)
        return nullptr;
    objectPools[key];
    if (Component* idle = FindObjectPool(key)) {
        idle->Object().SetParent(parent);
        idle->Object().SetActive(true);
        return fits(idle->Object());
    }
    const auto loaded = VResources::Load<Template>(path);
    if (!loaded) {
        Log::Error("[ObjectPoolManager] Failed to create object from path: " + path.Text());
        return nullptr;
    }
    return Make(key, loaded->Model(), parent, fits, "resultComponent is null");
}

Component* ObjectPoolManager::Create(Name key, const GameObject* model, GameObject* parent, FitsKind fits)
{
    if (isApplicationQuit)
        return nullptr;
    if (!model) {
        Log::Error("[ObjectPoolManager] Cannot create object with key '" + key.Text() + "': the template object passed is missing");
        return nullptr;
    }
    objectPools[key];
    if (Component* idle = FindObjectPool(key)) {
        idle->Object().SetActive(true);
        idle->Object().SetParent(parent);
        return fits(idle->Object());
    }
    return Make(key, *model, parent, fits, "resultComponent is null");
}

Task<Ref<Component>> ObjectPoolManager::CreateAsync(Name key, Name path, Ref<GameObject> parent, FitsKind fits)
{
    ObjectPoolManager* pool = Instance();
    if (!pool || pool->isApplicationQuit)
        co_return nullptr;
    pool->objectPools[key];
    if (Component* idle = pool->FindObjectPool(key)) {
        idle->Object().SetParent(parent.Get());
        idle->Object().SetActive(true);
        co_return fits(idle->Object());
    }
    const auto loaded = co_await VResources::LoadAsync<Template>(path);
    if (!loaded) {
        Log::Error("[ObjectPoolManager] Failed to create object from path: " + path.Text());
        co_return nullptr;
    }
    pool = Instance();
    co_return pool ? pool->Make(key, loaded->Model(), parent.Get(), fits, "Failed to get component from object, path: " + path.Text()) : nullptr;
}

// Under an inactive root the creation and enabled hooks wait until an object is handed out.
void ObjectPoolManager::Prewarm(Name key, Name path, int count, GameObject* parent, FitsKind fits)
{
    if (isApplicationQuit || key.IsEmpty() || path.IsEmpty() || count < 1)
        return;
    const int needed = count - static_cast<int>(objectPools[key].size());
    if (needed < 1)
        return;
    const auto loaded = VResources::Load<Template>(path);
    if (!loaded) {
        Log::Error("[ObjectPoolManager] Failed to prewarm object from path: " + path.Text());
        return;
    }
    if (!prewarmRoot) {
        prewarmRoot = GameObject::Create("ObjectPoolManager_PrewarmRoot", &Object());
        prewarmRoot->SetActive(false);
    }
    for (int i = 0; i < needed; i++) {
        GameObject* made = GameUtils::Instance()->CreateObject(&loaded->Model(), prewarmRoot.Get());
        Component* component = fits(*made);
        if (!component) {
            Log::Error("[ObjectPoolManager] Failed to get component while prewarming, path: " + path.Text());
            made->Destroy();
            continue;
        }
        PooledObjectTracker& tracker = Register(key, *component);
        made->SetActive(false);
        if (!tracker.queued)
            NotifyTrackerDisabled(&tracker);
        if (parent)
            made->SetParent(parent);
    }
}

// --- looking and clearing --------------------------------------------------------------------------------------------

const std::vector<Ref<Component>>& ObjectPoolManager::GetObjects(Name key) const
{
    static const std::vector<Ref<Component>> none;
    const auto* pool = objectPools.Find(key);
    return pool ? *pool : none;
}

Component* ObjectPoolManager::FindActiveObjectPool(Name key) const
{
    for (const auto& pooled : GetObjects(key))
        if (pooled && pooled->Object().IsActiveSelf())
            return pooled.Get();
    return nullptr;
}

bool ObjectPoolManager::IsActiveObjectPool(Name key) const
{
    return std::ranges::any_of(GetObjects(key), [](const auto& pooled) { return pooled && pooled->Object().IsActive(); });
}

static void Detach(const Ref<Component>& pooled)
{
    if (pooled)
        if (auto* tracker = pooled->Get<PooledObjectTracker>())
            tracker->Detach();
}

void ObjectPoolManager::RemoveObjectPool(Name key, Component* component)
{
    auto* pool = objectPools.Find(key);
    if (isApplicationQuit || !pool || pool->empty())
        return;
    if (const auto found = std::ranges::find(*pool, Ref<Component>(component)); found != pool->end())
        pool->erase(found);
    Detach(component);
}

void ObjectPoolManager::ClearObjectPool(Name key, bool)
{
    auto* pool = objectPools.Find(key);
    if (isApplicationQuit || !pool || pool->empty())
        return;
    for (const auto& pooled : std::exchange(*pool, {}))
        if (pooled) {
            Detach(pooled);
            pooled->Object().Destroy();
        }
    objectPools.Remove(key);
    freeLists.erase(key);
}

void ObjectPoolManager::ClearAllObjectPool()
{
    std::vector<Name> keys;
    for (const auto& [key, pool] : objectPools)
        keys.push_back(key);
    for (const Name key : keys)
        ClearObjectPool(key);
}

void ObjectPoolManager::ClearObjectPool()
{
    if (isApplicationQuit)
        return;
    for (const auto& [key, pool] : objectPools)
        std::ranges::for_each(pool, Detach);
    objectPools.Clear();
    freeLists.clear();
}

ObjectPoolManager::Counts ObjectPoolManager::Count(const std::vector<Ref<Component>>& pool)
{
    Counts counts{ .total = static_cast<int>(pool.size()) };
    for (const auto& pooled : pool)
        (!pooled ? counts.destroyed : pooled->Object().IsActiveSelf() ? counts.active : counts.inactive)++;
    return counts;
}

OrderedMap<Name, int> ObjectPoolManager::GetActiveCountAll() const
{
    OrderedMap<Name, int> counts;
    for (const auto& [key, pool] : objectPools)
        counts[key] = Count(pool).active;
    return counts;
}

static std::string CountsText(int total, int active, int inactive, int destroyed)
{
    return " Total:" + std::to_string(total) + " | Active:" + std::to_string(active) + " | Inactive:" + std::to_string(inactive)
         + " | Destroyed:" + std::to_string(destroyed);
}

void ObjectPoolManager::LogPoolStatus() const
{
    constexpr int manyActive = 20;
    int sum = 0;
    Log::Info("===== [ObjectPoolManager] Pool Status =====");
    for (const auto& [key, pool] : objectPools) {
        const Counts c = Count(pool);
        sum += c.total;
        Log::Info("  [" + key.Text() + "]" + CountsText(c.total, c.active, c.inactive, c.destroyed) + (c.destroyed ? " [!Destroyed]" : "")
                  + (c.active > manyActive ? " [!TooManyActive]" : ""));
    }
    Log::Info("  Pool Keys: " + std::to_string(objectPools.Count()) + " | Total Objects: " + std::to_string(sum));
    Log::Info(std::string(44, '='));
}

void ObjectPoolManager::LogPoolStatus(Name key) const
{
    if (!objectPools.Contains(key))
        return Log::Info("[ObjectPoolManager] Key '" + key.Text() + "' not found in pool");
    const Counts c = Count(GetObjects(key));
    Log::Info("[ObjectPoolManager] [" + key.Text() + "]" + CountsText(c.total, c.active, c.inactive, c.destroyed));
}

void ObjectPoolManager::OnQuit()
{
    SingletonBehaviour::OnQuit();
    isApplicationQuit = true;
}
