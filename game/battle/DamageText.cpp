#include "battle/DamageText.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "engine/Canvas.h"
#include "engine/Label.h"
#include "engine/Painter.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include "engine/Template.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RandomUtils.h"
#include "framework/UIRoot.h"
#include "player/PlayerUtils.h"
#include <algorithm>
#include <numbers>
#include <tuple>

COMPONENT(DamageText)
COMPONENT(CoversFight)

static constexpr const char* templatePath = "templates/battle/DamageText";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<DamageText>(templatePath) }; } };

static constexpr float goingAt = 0.65f, endOfLife = 0.75f; // seconds
static constexpr float shares[] = { 1, 0.72f, 0.62f };     // of the size, for each piece: at one size, without a gap, "32Oc" reads as 320
static constexpr float longShare = 0.86f;                  // and for all of a number that has a unit

void DamageText::CreateEnemyDamageText(CriticalType criticalType, double damage, Vec3 position)
{
    CreateDamageText(DamageType::Enemy, criticalType, damage, position);
}
void DamageText::CreatePlayerDamageText(double damage, Vec3 position) { CreateDamageText(DamageType::Player, CriticalType::Normal, damage, position); }

void DamageText::CreateDamageText(DamageType damageType, CriticalType criticalType, double value, Vec3 position)
{
    struct Shown {
        Ref<DamageText> text;
    };
    auto& text = State<Shown>().text;
    if (UIRoot::IsSleepModeOn())
        return;
    if (!text)
        text = GameUtils::Instance()->CreateObject<DamageText>(templatePath, nullptr);
    if (text)
        text->Add(
            damageType == DamageType::Player ? heroHurt : static_cast<int>(criticalType), value, position.XY() + RandomUtils::GetRandomVector2({ 0.4f, 0.4f }));
}

void DamageText::OnCreated() { shown.reserve(256); }

void DamageText::OnEnabled()
{
    Graphic::OnEnabled();
    EventUtils::Listen(Shown(), EventName::StageTransition, Handler<>([this] { shown.clear(); }));
}

void DamageText::OnDisabled()
{
    Graphic::OnDisabled();
    shown.clear();
}

// Signs are looked up one by one, and each only once, so that a number needs no search for its text.
static FontFace::Letter ShapeOf(Font& font, TextFace face, std::string_view sign)
{
    struct Known {
        char text[4]{};
        FontFace::Letter letter{};
    };
    struct Signs {
        Font* font = nullptr;
        int version = 0;
        std::vector<Known> known;
    };
    Signs& signs = State<Signs>();
    if (signs.font != &font || signs.version != font.Version())
        signs = { &font, font.Version(), {} };
    Known wanted;
    sign.copy(wanted.text, sizeof wanted.text);
    for (const Known& one : signs.known)
        if (!std::memcmp(one.text, wanted.text, sizeof wanted.text))
            return one.letter;
    if (const Font::Word& word = font.Shape(face, sign); !word.letters.empty())
        wanted.letter = word.letters.front();
    signs.known.push_back(wanted);
    return wanted.letter;
}

// Rises and drifts to the right.
Vec2 DamageText::PlaceOf(const Number& number, float age)
{
    const float left = 1 - std::min(1.0f, age / 0.6f);
    return number.place + Vec2{ age * 0.26f, 0.84f * (1 - left * left) };
}

static Vec2 SizeOf(float size, float width) { return Vec2{ width + 0.2f, 0.9f } * (size * 0.01f); }

Box DamageText::AreaOf(const Number& number, float until)
{
    const Vec2 from = PlaceOf(number, number.age), way = PlaceOf(number, until) - from, size = SizeOf(number.size, number.width);
    return { from.x - size.x / 2, from.y - size.y * 0.1f, size.x + way.x, size.y + way.y };
}

// --- what lies over the fight -----------------------------------------------------------------------------------------

namespace {
struct FightCovers {
    std::vector<const CoversFight*> all;
};
}

void CoversFight::OnEnabled()
{
    State<FightCovers>().all.push_back(this);
    CoversFight::OnParentChanged();
}
void CoversFight::OnDisabled() { std::erase(State<FightCovers>().all, this); }
void CoversFight::OnParentChanged() { canvas = Object().GetInParents<Canvas>(); }

Box CoversFight::Area(const Camera& camera) const
{
    const RectTransform* rect = Object().Rect();
    if (!rect || !canvas)
        return {};
    const Box units = rect->World();
    const Affine toPixels = canvas->ToPixels();
    const Vec2 one = camera.FromPixels(toPixels.Point(units.Min())), other = camera.FromPixels(toPixels.Point(units.Max()));
    constexpr float name = 0.18f; // which reaches beyond its button
    return { std::min(one.x, other.x) - name, std::min(one.y, other.y) - name, std::abs(other.x - one.x) + 2 * name, std::abs(other.y - one.y) + 2 * name };
}

void DamageText::FindCovers()
{
    covers.clear();
    if (const PlayerController* hero = State<PlayerValues>().playerController.Get()) {
        constexpr Box own{ -2.2f, -0.5f, 4.4f, 3.9f }; // with his blade, his life below and his pets above him
        const Vec2 place = hero->Object().Position().XY();
        covers.push_back({ place.x + own.x, place.y + own.y, own.width, own.height });
    }
    constexpr Box face{ -1, 0.4f, 2, 1.8f }; // of a boss, seen from his middle
    for (const EnemyControllerBase* enemy : State<EnemyField>().enemies)
        if (enemy->isBoss) {
            const Vec2 middle = (enemy->Object().Position() + enemy->center).XY();
            covers.push_back({ middle.x + face.x, middle.y + face.y, face.width, face.height });
        }
    if (!camera)
        camera = State<Scene>().Find<Camera>();
    if (!camera)
        return;
    const Vec2 upperLeft = camera->FromPixels({}), lowerRight = camera->FromPixels(Screen::Size());
    sight = { upperLeft.x, lowerRight.y, lowerRight.x - upperLeft.x, upperLeft.y - lowerRight.y };
    for (const CoversFight* one : State<FightCovers>().all)
        covers.push_back(one->Area(*camera));
}

bool DamageText::IsCut(const Box& area) const
{
    return !sight.Contains(area.Min()) || !sight.Contains(area.Max()) || std::ranges::any_of(covers, [&](const Box& cover) { return cover.Overlaps(area); });
}

// Out of one after the other, by the shortest way that stays in sight.
void DamageText::PushOut(Number& number) const
{
    constexpr float gap = 0.02f;
    const auto beyond = [this](const Box& area) { // how far it has to come back
        const Vec2 low = sight.Min() - area.Min() + Vec2{ gap, gap }, high = area.Max() - sight.Max() + Vec2{ gap, gap };
        return Vec2{ std::max(0.0f, low.x) - std::max(0.0f, high.x), std::max(0.0f, low.y) - std::max(0.0f, high.y) };
    };
    number.place += beyond(AreaOf(number, goingAt));
    for (const Box& cover : covers) {
        const Box area = AreaOf(number, goingAt);
        if (!cover.Overlaps(area))
            continue;
        const Vec2 low = cover.Min() - area.Max(), high = cover.Max() - area.Min();
        Vec2 ways[] = { { low.x - gap, 0 }, { high.x + gap, 0 }, { 0, low.y - gap }, { 0, high.y + gap } };
        std::ranges::sort(ways, {}, &Vec2::SqrLength);
        const auto* way =
            std::ranges::find_if(ways, [&](Vec2 by) { return beyond({ area.x + by.x, area.y + by.y, area.width, area.height }).SqrLength() < gap * gap; });
        if (way != std::end(ways))
            number.place += *way;
    }
}

// --- which ones are shown ---------------------------------------------------------------------------------------------

// Only so many of a kind can be read at once. The oldest leaves for the next one as soon as it was read, before that only a
// smaller one for a larger; where several suffer the same side by side, one number tells it.
bool DamageText::MakeRoom(int look, double value, Vec2 place)
{
    const int readable = look == heroHurt ? 1 : 2;
    constexpr float readingTime = 0.3f, beside = 4;
    Number *oldest = nullptr, *smallest = nullptr;
    int count = 0;
    for (Number& one : shown) {
        if (one.look != look || one.age >= goingAt)
            continue;
        if (one.value == value && one.age < readingTime && (one.place - place).SqrLength() < beside * beside)
            return false;
        oldest = oldest ? oldest : &one;
        smallest = smallest && smallest->value <= one.value ? smallest : &one;
        count++;
    }
    if (count < readable)
        return true;
    Number& leaving = oldest->age < readingTime ? *smallest : *oldest;
    if (leaving.age < readingTime && leaving.value >= value)
        return false;
    leaving.age = goingAt;
    return true;
}

// Beside the others, so that each can be read; where all is full it sends away weaker ones. False: there is no room, or one doesn't
// see whom it belongs to.
bool DamageText::FindPlace(Number& number)
{
    if (!sight.Contains(number.place))
        return false;
    const Vec2 size = SizeOf(number.size, number.width);
    const auto meets = [&](const Number& other) {
        const Vec2 above = PlaceOf(other, other.age), room = (size + SizeOf(other.size, other.width)) * 0.5f; // the later one rises after it
        const float nearest = std::clamp(number.place.y, other.place.y, above.y);
        return std::abs(above.x - number.place.x) < room.x && std::abs(nearest - number.place.y) < room.y;
    };
    const auto hides = [&](const Number& other) { return other.age < goingAt && meets(other); };
    const auto takePlace = [&] { // at once: two that lie over each other can't be read
        for (Number& other : shown)
            if (meets(other))
                other.age = endOfLife;
        return true;
    };
    PushOut(number);
    const Vec2 first = number.place;
    for (const Vec2 way : { Vec2{ 0, 0 }, { 0, -1 }, { 0, 1 }, { 0.9f, 0.5f }, { -0.9f, 0.5f }, { 0.9f, -0.5f }, { -0.9f, -0.5f } }) {
        number.place = first + Vec2{ way.x * size.x, way.y * size.y };
        if (!IsCut(AreaOf(number, goingAt)) && std::ranges::none_of(shown, hides))
            return takePlace();
    }
    number.place = first;
    const auto isWeaker = [&](const Number& other) { return std::tie(other.look, other.value) < std::tie(number.look, number.value); };
    if (IsCut(AreaOf(number, goingAt)) || std::ranges::any_of(shown, [&](const Number& other) { return !isWeaker(other) && hides(other); }))
        return false;
    return takePlace();
}

void DamageText::Add(int look, double value, Vec2 place)
{
    if (look >= static_cast<int>(looks.size()) || !looks[look])
        return;
    if (!MakeRoom(look, value, place))
        return;
    Number number{ look, value, place };
    Font& font = looks[look]->UsedFont();
    Piece piece = Figures;
    const std::string text = NumberUtils::ComputeNumberString(value, 2);
    for (std::size_t at = 0; at < text.size() && number.letterCount < 16;) {
        const unsigned char first = text[at];
        const std::size_t length = first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
        const bool isFigure = first >= '0' && first <= '9';
        if (piece == Figures && !isFigure) {
            constexpr float gap = 0.1f;
            piece = Unit;
            number.width += gap;
        }
        if (piece == Unit && (isFigure || first == ' '))
            piece = Rest;
        if (const FontFace::Letter shape = ShapeOf(font, looks[look]->face, std::string_view(text).substr(at, length)); shape.face) {
            number.letters[number.letterCount++] = { shape.face, shape.glyph, number.width, piece };
            number.width += shape.advance * shares[piece];
        }
        at += length;
    }
    number.size = looks[look]->FontSize() * (piece != Figures ? longShare : 1);
    if (!FindPlace(number))
        return;
    const auto below = std::ranges::find_if(shown, [&](const Number& other) { return other.look > look; });
    shown.insert(below, number);
}

void DamageText::OnLateFrame()
{
    const float passed = static_cast<float>(GameTime::Delta());
    FindCovers();
    std::erase_if(shown, [&](Number& number) { return (number.age += passed) >= endOfLife || IsCut(AreaOf(number, number.age)); });
}

void DamageText::Draw(Painter& painter, const Affine& place, Color tint)
{
    for (const Number& number : shown)
        DrawNumber(number, painter, place, tint);
}

void DamageText::DrawNumber(const Number& number, Painter& painter, const Affine& place, Color tint) const
{
    const Label& look = *looks[number.look];
    const float age = number.age, size = number.size;

    // Pops up, settles, and fades.
    const bool isCritical = number.look > 0 && number.look < heroHurt;
    const float most = isCritical ? 1.3f : 1.15f;
    const float pop = age < 0.07f ? Lerp(0.6f, most, age / 0.07f) : age < 0.14f ? Lerp(most, 1.0f, (age - 0.07f) / 0.07f) : 1;
    const Vec2 at = PlaceOf(number, age);
    const float alpha = std::clamp((endOfLife - age) / (endOfLife - goingAt), 0.0f, 1.0f) * tint.a;
    const float lean = std::tan(look.lean * std::numbers::pi_v<float> / 180);
    const Affine drawnIn = place * Affine{ pop * 0.01f, 0, lean * pop * 0.01f, pop * 0.01f, at.x, at.y };

    const float sharpness = painter.Sharpness(place) * 0.01f, unit = 1 / sharpness;
    int quarters[std::size(shares)];
    std::ranges::transform(shares, quarters, [&](float share) { return std::max(4, static_cast<int>(std::lround(size * share * sharpness * 4))); });
    const int edge = std::max(2, static_cast<int>(std::lround(look.outline * size / look.FontSize() * sharpness * 4)));
    const Color32 ink = painter.Ink(look.outlineColor.WithAlpha(alpha)), upper = painter.Ink(look.color.WithAlpha(alpha)),
                  lower = painter.Ink(look.lowColor.WithAlpha(alpha));
    for (const int edgeQuarters : { edge, 0 }) // all edges lie under all letters
        for (int i = 0; i < number.letterCount; i++) {
            const auto& [face, index, x, piece] = number.letters[i];
            FontFace::Strike& strike = face->At(quarters[piece], edgeQuarters);
            const FontFace::Glyph& glyph = strike.At(index, 0);
            const Atlas::Entry* spot = strike.Draw(painter.Textures(), glyph, index, 0);
            if (!spot)
                continue;
            const Box area{ (x - number.width / 2) * size + glyph.left * unit, (glyph.top - spot->height) * unit, spot->width * unit, spot->height * unit };
            painter.DrawSpot(*spot, drawnIn, area, edgeQuarters ? ink : piece ? lower : upper, edgeQuarters ? ink : lower);
        }
}
