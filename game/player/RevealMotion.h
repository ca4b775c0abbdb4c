#pragma once
#include "data/SharedEnums.h"
#include "engine/Tween.h"

// A piece that was won and shows itself, with the sound and the light of its rarity.
class RevealMotion : public Component {
public:
    void Await(RarityType rarity); // its place is there, and nothing in it
    void Announce();               // something rare lies in it
    void Reveal();
    RarityType Rarity() const { return rarity; }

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
    static Color ColorOf(RarityType rarity);

    void Clear();
    void Play(RarityType rarity);

    FIELDS(Component, rays, sky, sheet)

private:
    Needed<Graphic> rays, sky;
    Needed<GameObject> sheet;
    Tween light, shake;
};
