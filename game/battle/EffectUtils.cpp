#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "engine/Context.h"
#include "engine/Figure.h"
#include "engine/Scene.h"
#include "engine/Template.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "framework/SelfDisable.h"
#include "framework/SettingUtils.h"
#include <algorithm>
#include <unordered_map>

COMPONENT(BattleEffect)

static constexpr const char* figureTemplate = "templates/effects/Figure";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<BattleEffect>(figureTemplate) }; } };

void BattleEffect::OnCreated() { figure = Object().GetInChildren<Figure>(GameObject::Hidden::Include); }

void BattleEffect::OnFrame()
{
    if ((isFollowing && !target) || (figure && figure->HasEnded()))
        Object().SetActive(false);
    else if (isFollowing)
        Object().SetPosition(target->Object().Position());
}

class EffectPlayer {
public:
    // Of one kind only so many are seen at once: what a whole crowd suffers is told by their bodies.
    static bool IsFull(const ObjectPoolManager& pools, Name path)
    {
        constexpr std::ptrdiff_t most = 3;
        return std::ranges::count_if(pools.GetObjects(path), [](const Ref<Component>& one) { return one && one->Object().IsActive(); }) >= most;
    }

    static BattleEffect* Make(Name path, Name clip, Vec3 place, EffectUtils::Options options, bool isLooping)
    {
        static const Name general = figureTemplate;
        ObjectPoolManager* pools = ObjectPoolManager::Instance();
        if (!pools || path.IsEmpty())
            return nullptr;
        const bool isFigure = path.Text().starts_with("figures/");
        if (isFigure && !options.follows && IsFull(*pools, path))
            return nullptr;
        auto* effect = pools->CreateObject<BattleEffect>(path, isFigure ? general : path, nullptr);
        if (!effect)
            return nullptr;
        effect->target = options.follows;
        effect->isFollowing = options.follows;
        GameObject& object = effect->Object();
        object.SetPosition(place);
        object.SetLocalScale({ options.isLeft ? -options.scale : options.scale, options.scale, 1 });
        if (isFigure) {
            static const Name field = "Field", hit = "Hit";
            effect->figure->sortingLayer = options.isOnTop || options.follows ? hit : field;
            if (!effect->figure->Data() || effect->figure->Data()->path != path)
                effect->figure->SetFigure(path);
            effect->figure->Play(clip, { .loop = isLooping ? Figure::PlayOptions::Looping : Figure::PlayOptions::Once });
        }
        return effect;
    }
};

static const Name play = "play";

BattleEffect* EffectUtils::Show(Name path, Vec3 place, Options options)
{
    return State<SettingUtils>().simpleEffectOn && !options.isNews ? nullptr : EffectPlayer::Make(path, play, place, options, false);
}

void EffectUtils::ShowHit(Name path, const EnemyControllerBase& enemy)
{
    if (const auto* pools = ObjectPoolManager::Instance(); !pools || EffectPlayer::IsFull(*pools, path)) // also of those with a template of their own
        return;
    Show(path, enemy.Object().Position() + enemy.center + Vec3(RandomUtils::GetRandomVector2({ 0.5f, 0.5f })), { .isOnTop = enemy.isBoss });
}

BattleEffect* EffectUtils::ShowOn(CharacterController& fighter, Name path)
{
    return EffectPlayer::Make(path, play, fighter.Object().Position(), { .follows = &fighter }, true);
}

void EffectUtils::ShowClip(Name folderAndClip, Vec3 place, Options options)
{
    struct Parts {
        Name path, clip;
    };
    static std::unordered_map<Name, Parts> known;
    const auto [found, isNew] = known.try_emplace(folderAndClip);
    if (isNew) {
        const std::string& text = folderAndClip.Text();
        const std::size_t slash = text.find('/');
        found->second = { "figures/effects/" + text.substr(0, slash), slash == std::string::npos ? play : Name(text.substr(slash + 1)) };
    }
    options.isOnTop = true;
    EffectPlayer::Make(found->second.path, found->second.clip, place, options, false);
}

void EffectUtils::EndWithFight()
{
    for (BattleEffect* effect : State<Scene>().FindAll<BattleEffect>())
        effect->EndWithFight();
}

void EffectUtils::AutoDisable(GameObject* effect, float duration)
{
    if (effect)
        effect->GetOrAdd<SelfDisable>().SetDisable(duration);
}
