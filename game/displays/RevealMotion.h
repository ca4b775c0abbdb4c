#pragma once
#include "data/SharedEnums.h"
#include "engine/Particles.h"
#include "engine/Tween.h"

// A piece that was won and shows itself, with the sound and the light of its rarity.
class RevealMotion : public Component {
public:
    void Await(RarityType rarity); // its place is there, and nothing in it
    void Announce();               // something rare lies in it
    void Reveal();
    RarityType Rarity() const { return rarity; }
    static void PlaySound(RarityType rarity);

    FIELDS(Component, contents, glow)

private:
    Needed<GroupAlpha> contents;
    Needed<Graphic> glow;
    RarityType rarity{};
    Tween motion;
};

// The moment of a great one, on the popup that shows it: rays and sky take its colour, and the sheet shakes.
class GreatMoment : public Component {
public:
    static constexpr double omenSeconds = 0.45; // between the announcement and the piece
    static constexpr double mythSeconds = 1.1;  // that the rest waits for a mythic one
    static Color ColorOf(RarityType rarity);
    static bool Meet(std::string_view what); // true once for each player: what he meets for the first time is told at length

    void Clear();
    void Play(RarityType rarity);

    FIELDS(Component, rays, sky, sheet, sparks)

private:
    Needed<Graphic> rays, sky;
    Needed<GameObject> sheet;
    Needed<Particles> sparks;
    Tween light, shake;
};
