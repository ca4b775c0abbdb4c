#pragma once
#include "engine/Graphic.h"
#include <algorithm>

class Figure;
class FigureRim;
class GroundShadow;

// On the child that shows a fighter's body: what stands nearer is drawn later and a little larger. He comes into the fight by
// rising from the ground, as a picture does in a book that is opened, and leaves it so; a hit shows by a flash and a jolt that throws him back.
// A line of the ground's colour parts him from those behind, so that each can be told apart in a heap.
class FighterLook : public Component {
public:
    bool isHero = false;  // he lies over all others, as his template says, and his rim reddens when he is hit
    bool isOnTop = false; // a boss: neither his men nor skills cover him, and he has a rim, which flares up before his strongest blow

    // Under a hail of blows he flashes now and then, else he would be white all the time.
    void Flash(float strength = 1)
    {
        if (flashTime <= -flashRest)
            flashTime = flashSeconds, flashStrength = strength;
    }
    void Jolt()
    {
        if (joltTime <= 0)
            joltTime = joltSeconds;
    }
    void Fold(float share) { folded = std::clamp(share, 0.0f, 1.0f); } // of one who has fallen; the living stand over him
    void Reset();                                                      // for a new life
    float Breadth() const;                                             // of the body, 1 is usual

    void OnSetUp() override;
    void OnCreated() override;
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override;
    FIELDS(Component, isHero, figure, rim, shadow)

private:
    static constexpr float flashSeconds = 0.16f, flashRest = 0.24f, joltSeconds = 0.18f, riseSeconds = 0.3f;
    Needed<Figure> figure;
    Needed<FigureRim> rim;
    Needed<GroundShadow> shadow;
    bool IsDown() const { return folded >= 0; }
    float Threat() const; // 0 to 1

    Color ownColor, crowdColor; // those who look alike differ a little in tone, so that they can be told apart in a heap
    Color calmRim;
    float calmLine = 0;
    float flashTime = -flashRest; // left; below 0 he has to wait for the next one
    float joltTime = 0;           // left
    float riseTime = 0;           // left
    float folded = -1;            // below 0 he stands
    float flashStrength = 1;
};

// What the boss of a stage wears behind his head, so that one knows the lord of his kind at once. On a figure below his own.
class BossBanners : public Component {
public:
    float length = 1; // so that they stand out above him

    void OnSetUp() override;
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override;
    FIELDS(Component, length, figure, wearer)

private:
    Needed<Figure> figure, wearer;
};

// On a figure that is no fighter: of its layer, what stands nearer covers it, as with them.
class AmongFighters : public Component {
public:
    void OnSetUp() override;
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override;
    FIELDS(Component, figure)

private:
    Needed<Figure> figure;
};

// The more there are around the hero, the further they step back from him, and all over the field from a boss who has brought them.
class CrowdMist : public Graphic {
public:
    void OnLateFrame() override;
    void Draw(Painter& painter, const Affine& place, Color tint) override;
    FIELDS(Graphic)

private:
    float density = 0, veil = 0; // around him and everywhere, 0 to 1
};
