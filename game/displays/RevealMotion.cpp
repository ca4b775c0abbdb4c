/*
 * Takes a won piece from its empty place to its full show, and stages the light, sparks and
 * shaking of a great one. Await comes first, because it stores the rarity that Reveal later needs
 * for the sound and the remaining glow; Announce may come between them. These steps share one
 * tween and one glow, so each kills the tween before it sets its own starting values.
 */
#include "displays/RevealMotion.h"
#include "framework/SaveUtils.h"
#include "framework/SoundManager.h"
#include "player/ItemUtils.h"

COMPONENT(RevealMotion)
COMPONENT(GreatMoment)

void RevealMotion::Await(RarityType next)
{
    rarity = next;
    motion.Kill();
    contents->alpha = 0;
    contents->catchesTouches = false; // it would tell what is coming
    glow->color = GreatMoment::ColorOf(rarity).WithAlpha(0);
}

void RevealMotion::Announce()
{
    // Light and size grow together for 0.4 seconds, so they are done when omenSeconds, 0.45, is
    // over.
    motion.Kill();
    glow->Object().SetLocalScale({ 0.5f, 0.5f, 1 });
    motion = Tween::Start(Shown()).Append(To::Alpha(*glow, 1, 0.4f, Ease::InQuad)).Join(To::Scale(glow->Object(), 1.5f, 0.4f, Ease::InQuad));
    SoundManager::PlayUI("Sfx_UI_Summon_Omen");
}

void RevealMotion::PlaySound(RarityType rarity)
{
    // The rarity's number is the index, so the names have to stand in the order of RarityType and
    // grow with it.
    static const Name sounds[] = { "Sfx_UI_Reveal_Common", "Sfx_UI_Reveal_Uncommon", "Sfx_UI_Reveal_Rare", "Sfx_UI_Reveal_Elite", "Sfx_UI_Reveal_Hero",
        "Sfx_UI_Reveal_Epic", "Sfx_UI_Reveal_Legend", "Sfx_UI_Reveal_Myth" };
    SoundManager::PlayUI(sounds[static_cast<int>(rarity)]);
}

void RevealMotion::Reveal()
{
    motion.Kill();
    contents->alpha = 1;
    contents->catchesTouches = true;
    contents->Object().SetLocalScale({ 1.25f, 1.25f, 1 });
    glow->color.a = 0.9f;
    glow->Object().SetLocalScale({ 1, 1, 1 });
    // The contents shrink back from 1.25 to 1 while the glow fades more slowly: to nothing below
    // Epic, to a lasting 0.35 from Epic on.
    motion = Tween::Start(Shown()).Append(To::Scale(contents->Object(), 1, 0.14f)).Join(To::Alpha(*glow, rarity >= RarityType::Epic ? 0.35f : 0, 0.5f));
    PlaySound(rarity);
}

// --- a great one ------------------------------------------------------------------------------------------------------

Color GreatMoment::ColorOf(RarityType rarity)
{
    const MetaItemRarityInfo* row = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, rarity);
    return row ? Color(row->raritySlotColor) : Color();
}

bool GreatMoment::Meet(std::string_view what)
{
    // Asking uses the answer up: the first call stores the key, and the next one for the same
    // player and thing gets false.
    const std::string key = SaveUtils::PlayerKey("met_" + std::string(what));
    if (SaveUtils::HasKey(key))
        return false;
    SaveUtils::Set(key, 1);
    return true;
}

void GreatMoment::Clear()
{
    sparks->Clear();
    // Only the light is stopped. A shake that still runs goes on to its end, so that the sheet
    // isn't left out of place.
    light.Kill();
    rays->color.a = sky->color.a = 0;
}

void GreatMoment::Play(RarityType rarity)
{
    // Up in 0.1 seconds, held for 0.8, down in 0.4. The sky goes out, but the rays stay at 0.45
    // until Clear or the next Play.
    light.Kill();
    rays->color = sky->color = ColorOf(rarity).WithAlpha(0);
    light =
        Tween::Start(Shown())
            .Append(To::Alpha(*rays, 0.95f, 0.1f))
            .Join(To::Alpha(*sky, rarity == RarityType::Myth ? 0.6f : 0.3f, 0.1f))
            .Interval(0.8f)
            .Append(To::Alpha(*rays, 0.45f, 0.4f))
            .Join(To::Alpha(*sky, 0, 0.4f));
    sparks->Restart();
    if (!shake.IsPlaying()) // else the sheet would come to rest where this one has pushed it
        shake = Tween::Start(Alive()).Append(To::Shake(*sheet, 0.8f, { .strength = 22, .vibrations = 32, .randomness = 60 }));
}
