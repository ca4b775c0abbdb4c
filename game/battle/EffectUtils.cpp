#include "battle/EffectUtils.h"
#include "battle/CharacterController.h"
#include "engine/Figure.h"
#include "engine/Template.h"
#include "framework/ObjectPoolManager.h"
#include "framework/SelfDisable.h"
#include "framework/SettingUtils.h"
#include <algorithm>
#include <unordered_map>

COMPONENT(BattleEffect)

static constexpr const char* figureTemplate = "templates/effects/Figure";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<BattleEffect>(figureTemplate) }; } };

void BattleEffect::OnCreated() { figure = Object().GetInChildren<Figure>(GameObject::Hidden::Include); }

// How many are seen at once.
struct ShownEffects { int count = 0; };

void BattleEffect::OnEnabled() { State<ShownEffects>().count++; }
void BattleEffect::OnDisabled()
{
    State<ShownEffects>().count--;
    isFollowing = false;
}

void BattleEffect::OnFrame()
{
    if ((isFollowing && !target) || (figure && figure->HasEnded()))
        Object().SetActive(false);
    else if (isFollowing)
        Object().SetPosition(target->Object().Position());
}

class EffectPlayer {
public:
    static BattleEffect* Make(Name path, Name clip, Vec3 place, EffectUtils::Options options, bool isLooping)
    {
        static const Name general = figureTemplate;
        ObjectPoolManager* pools = ObjectPoolManager::Instance();
        if (!pools || path.IsEmpty())
            return nullptr;
        const bool isFigure = path.Text().starts_with("figures/");
        auto* effect = pools->CreateObject<BattleEffect>(path, isFigure ? general : path, nullptr);
        if (!effect)
            return nullptr;
        effect->target = options.follows;
        effect->isFollowing = options.follows;
        GameObject& object = effect->Object();
        object.SetPosition(place);
        // Where many flash at once, each takes itself back, so that the fighters stay in sight.
        constexpr float bright = 8, least = 0.35f;
        const float share = options.follows ? 1 : std::clamp(bright / static_cast<float>(State<ShownEffects>().count), least, 1.0f);
        if (effect->figure)
            effect->figure->SetAlpha(share);
        object.SetLocalScale({ options.isLeft ? -options.scale : options.scale, options.scale, 1 });
        if (isFigure) {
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
    return State<SettingUtils>().simpleEffectOn ? nullptr : EffectPlayer::Make(path, play, place, options, false);
}

BattleEffect* EffectUtils::ShowOn(CharacterController& fighter, Name path)
{
    return EffectPlayer::Make(path, play, fighter.Object().Position(), { .follows = &fighter }, true);
}

void EffectUtils::ShowClip(Name folderAndClip, Vec3 place, Options options)
{
    struct Parts { Name path, clip; };
    static std::unordered_map<Name, Parts> known;
    const auto [found, isNew] = known.try_emplace(folderAndClip);
    if (isNew) {
        const std::string& text = folderAndClip.Text();
        const std::size_t slash = text.find('/');
        found->second = { "figures/effects/" + text.substr(0, slash), slash == std::string::npos ? play : Name(text.substr(slash + 1)) };
    }
    EffectPlayer::Make(found->second.path, found->second.clip, place, options, false);
}

int EffectUtils::CountShown() { return State<ShownEffects>().count; }

void EffectUtils::AutoDisable(GameObject* effect, float duration)
{
    if (effect)
        effect->GetOrAdd<SelfDisable>().SetDisable(duration);
}
