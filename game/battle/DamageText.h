#pragma once
#include "battle/Hit.h"
#include "engine/Font.h"
#include "engine/Graphic.h"

class Camera;
class Canvas;
class Label;

// On whatever of the main screen lies over the fight, while it is there: numbers keep clear of it.
class CoversFight : public Component {
public:
    Box Area(const Camera& camera) const; // in the world

    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override;
    FIELDS(Component)

private:
    const Canvas* canvas = nullptr; // on which it is shown
};

// The numbers that fly up from hits. One component draws them all, so a hit only leaves a few letters here. Only so many
// stand there that each can be read, and a large one ("58Qa 853T") is read by its first figures and their unit: what follows is
// smaller. None is cut by the hero or the main screen: it finds a place beside them, and leaves when they come over it. How each kind looks is shown by the
// hidden labels of its template: a common hit, the four critical ones, and one that the hero takes.
// Whoever calls asks first whether the player wants numbers (SettingUtils::damageTextOn).
class DamageText : public Graphic {
public:
    static void CreateEnemyDamageText(CriticalType criticalType, double damage, Vec3 position);
    static void CreatePlayerDamageText(double damage, Vec3 position);

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnLateFrame() override;
    void OnDisabled() override;
    int Count() const { return static_cast<int>(shown.size()); }
    FIELDS(Graphic, looks)

private:
    enum class DamageType { Player, Enemy };
    static constexpr int heroHurt = enumCount<CriticalType>; // the look after those of the critical types
    static void CreateDamageText(DamageType damageType, CriticalType criticalType, double value, Vec3 position);

    enum Piece { Figures, Unit, Rest }; // "58", "Qa" and " 853T"
    struct Letter {
        FontFace* face;
        std::uint32_t glyph;
        float x;
        Piece piece;
    };
    struct Number {
        int look; // its place in `looks`
        double value;
        Vec2 place;
        float age = 0;
        int letterCount = 0;
        Letter letters[16];
        float size = 0;  // of the font
        float width = 0; // in parts of it
    };
    static Vec2 PlaceOf(const Number& number, float age);
    static Box AreaOf(const Number& number, float until); // from now to that age
    void FindCovers();
    bool IsCut(const Box& area) const;
    void PushOut(Number& number) const;
    bool FindPlace(Number& number);
    bool MakeRoom(int look, double value, Vec2 place);
    void Add(int look, double value, Vec2 place);
    void DrawNumber(const Number& number, Painter& painter, const Affine& place, Color tint) const;

    std::vector<Ref<Label>> looks;
    Ref<Camera> camera;
    Box sight{ -1e6f, -1e6f, 2e6f, 2e6f }; // of the camera, in this frame
    std::vector<Box> covers;               // the hero, faces of bosses, and what lies over the fight
    std::vector<Number> shown;             // the weaker kinds first, so that they lie below; each kind from the oldest to the latest
};
