#include "engine/Robot.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Drawing.h"
#include "engine/Scene.h"
#include "engine/Suggest.h"
#include "engine/TextLayout.h"
#include <algorithm>
#include <cctype>
#include <stdexcept>
#include <unordered_set>

namespace {
float PixelsPerUnit() { return Screen::Size().x / 1080; }

std::string PathOf(const GameObject& object) { return object.Parent() ? PathOf(*object.Parent()) + "/" + object.name : object.name; }

// "Popup/button": a thing called button somewhere below one called Popup.
bool IsCalled(const GameObject& object, std::string_view name)
{
    const GameObject* at = &object;
    for (bool isFirst = true; !name.empty(); isFirst = false) {
        const std::size_t slash = name.rfind('/');
        const std::string_view step = name.substr(slash == std::string_view::npos ? 0 : slash + 1);
        name = slash == std::string_view::npos ? std::string_view{} : name.substr(0, slash);
        while (!isFirst && at && at->name != step)
            at = at->Parent();
        if (!at || at->name != step)
            return false;
        at = at->Parent();
    }
    return true;
}

void Collect(const std::vector<GameObject*>& objects, const std::function<void(GameObject&)>& visit)
{
    for (GameObject* object : objects) {
        visit(*object);
        Collect(object->Children(), visit);
    }
}

const GameObject* HandlerAbove(const GameObject* object)
{
    for (; object; object = object->Parent())
        if (const auto* handler = object->Get<PointerHandler>(); handler && handler->IsActive())
            return object;
    return nullptr;
}

// The pixels of an element, or of a thing of the world its place.
Box AreaOf(const GameObject& object)
{
    const Canvas* canvas = object.GetInParents<Canvas>(GameObject::Hidden::Include);
    if (canvas && object.Rect()) {
        const Box world = object.Rect()->World();
        const Vec2 upperLeft = canvas->ToPixels().Point({ world.x, world.Max().y }), lowerRight = canvas->ToPixels().Point({ world.Max().x, world.y });
        return { upperLeft.x, upperLeft.y, lowerRight.x - upperLeft.x, lowerRight.y - upperLeft.y };
    }
    const GameObject* camera = State<Scene>().FindByTag("MainCamera");
    const Camera* looking = camera ? camera->Get<Camera>() : nullptr;
    return looking ? Box::Around(looking->ToPixels().Point(object.Position().XY()), {}) : Box{};
}

// Whether a touch on `touched` is one on the element: on a part of it, on what it is a part of, or on the same button.
bool Reaches(const GameObject& touched, const GameObject& element)
{
    return touched.IsBelow(element) || element.IsBelow(touched) || (HandlerAbove(&element) && HandlerAbove(&element) == HandlerAbove(&touched));
}

std::string TextOn(const GameObject& object)
{
    for (const Component* component : object.Components()) {
        const FieldInfo* field = component->Kind().FindField("text");
        if (field && field->type == &detail::FieldTypeOf<std::string>())
            return *static_cast<const std::string*>(field->In(*component));
    }
    return {};
}

std::string FirstTextIn(const GameObject& object)
{
    std::string text = TextOn(object);
    for (auto child = object.Children().begin(); text.empty() && child != object.Children().end(); ++child)
        if ((*child)->IsActive())
            text = FirstTextIn(**child);
    return text;
}

// What the player reads: colours and the marks of typed letters are no part of it.
std::string WithoutColors(const std::string& markup)
{
    std::string text;
    for (std::size_t at = 0; at < markup.size();) {
        const std::string_view rest = std::string_view(markup).substr(at);
        const std::size_t end = rest.starts_with("<color=#") || rest.starts_with("</color>") ? rest.find('>') : std::string_view::npos;
        if (markup[at] == TextLayout::asTyped)
            at++;
        else if (end == std::string_view::npos)
            text += markup[at++];
        else
            at += end + 1;
    }
    return text;
}

void SetText(Widget& widget, std::string markup)
{
    widget.text = WithoutColors(markup);
    widget.markup = std::move(markup);
}

Widget Describe(const GameObject& object)
{
    Widget widget{ PathOf(object), "Area", {}, {}, {}, true, AreaOf(object) };
    for (float* side : { &widget.area.x, &widget.area.y, &widget.area.width, &widget.area.height })
        *side /= PixelsPerUnit();
    const PointerHandler* handler = object.Get<PointerHandler>();
    const Graphic* graphic = object.GetInChildren<Graphic>();
    if (graphic)
        widget.color = graphic->color;
    if (handler) {
        widget.kind = handler->Kind().name;
        const auto graphics = object.GetAllInChildren<Graphic>();
        widget.isEnabled = std::any_of(graphics.begin(), graphics.end(), [](const Graphic* one) { return one->catchesTouches; });
    } else
        for (const Component* component : object.Components())
            if (component != object.Rect()) {
                widget.kind = component->Kind().name;
                break;
            }
    SetText(widget, handler ? FirstTextIn(object) : TextOn(object));
    return widget;
}
}

void Robot::Frames(int count)
{
    while (count-- > 0)
        runFrame();
}

void Robot::Advance(double seconds) { Frames(static_cast<int>(std::lround(seconds * 60))); }

bool Robot::Sees(std::string_view name) const
{
    bool isSeen = false;
    Collect(State<Scene>().Roots(), [&](GameObject& object) { isSeen |= object.IsActive() && IsCalled(object, name); });
    return isSeen;
}

void Robot::WaitFor(std::string_view name, double seconds)
{
    for (int left = static_cast<int>(std::lround(seconds * 60)); !Sees(name); left--) {
        if (left <= 0)
            throw std::runtime_error("\"" + std::string(name) + "\" did not appear");
        runFrame();
    }
}

// The element that is meant, and the pixel in its middle.
std::string Robot::Touch(std::string_view name, Vec2& pixels)
{
    std::vector<std::string_view> known;
    const GameObject* covered = nullptr;
    const Graphic* cover = nullptr;
    bool isHidden = false;
    const GameObject* taking = nullptr;
    std::vector<const Graphic*> order; // of drawing
    for (const Drawing::Item& item : Drawing::Items())
        order.push_back(item.graphic);
    std::ptrdiff_t topmost = -1;
    Collect(State<Scene>().Roots(), [&](GameObject& object) {
        known.push_back(object.name);
        if (!IsCalled(object, name))
            return;
        if (!object.IsActive() || !object.Rect()) {
            isHidden = true;
            return;
        }
        const Vec2 middle = AreaOf(object).Middle();
        const Graphic* touched = Drawing::Touched(middle);
        if (!touched || !Reaches(touched->Object(), object)) {
            covered = &object;
            cover = touched;
        } else if (const auto place = std::find(order.begin(), order.end(), touched) - order.begin(); place > topmost) {
            topmost = place;
            pixels = middle;
            taking = HandlerAbove(&touched->Object());
            taking = taking ? taking : &touched->Object();
        }
    });
    if (taking)
        return PathOf(*taking);
    const std::string quoted = '"' + std::string(name) + '"';
    if (!covered)
        throw std::runtime_error(
            isHidden ? quoted + " is there but hidden" : "nothing is called " + quoted + DidYouMean(name.substr(name.rfind('/') + 1), known));
    const auto graphics = covered->GetAllInChildren<Graphic>();
    if (std::none_of(graphics.begin(), graphics.end(), [](const Graphic* one) { return one->catchesTouches; }))
        throw std::runtime_error(quoted + " takes no touches now");
    throw std::runtime_error(quoted + (cover ? " is covered by " + PathOf(cover->Object()) : " lies outside the screen or its list"));
}

std::string Robot::Tap(std::string_view name)
{
    Vec2 pixels;
    std::string taken = Touch(name, pixels);
    Input::Press(pixels);
    runFrame();
    Input::Lift();
    runFrame();
    return taken;
}

std::string Robot::TapAt(Vec2 place, double holdSeconds)
{
    const Vec2 pixels = place * PixelsPerUnit();
    const Graphic* touched = Drawing::Touched(pixels);
    const GameObject* handler = touched ? HandlerAbove(&touched->Object()) : nullptr;
    std::string taken = handler ? PathOf(*handler) : touched ? PathOf(touched->Object()) : "";
    Input::Press(pixels);
    Advance(std::max(holdSeconds, 1.0 / 60));
    Input::Lift();
    runFrame();
    return taken;
}

std::string Robot::Hold(std::string_view name, double seconds)
{
    Vec2 pixels;
    std::string taken = Touch(name, pixels);
    Input::Press(pixels);
    Advance(std::max(seconds, 1.0 / 60));
    Input::Lift();
    runFrame();
    return taken;
}

std::string Robot::Drag(std::string_view name, Vec2 by, double holdSeconds)
{
    constexpr int steps = 12;
    Vec2 pixels;
    std::string taken = Touch(name, pixels);
    Input::Press(pixels);
    runFrame();
    for (int step = 1; step <= steps; step++) {
        Input::Move(pixels + by * (PixelsPerUnit() * static_cast<float>(step) / steps));
        runFrame();
    }
    Advance(holdSeconds);
    Input::Lift();
    runFrame();
    return taken;
}

void Robot::Type(std::string_view name, std::string_view text)
{
    Tap(name);
    if (!Input::Focused())
        throw std::runtime_error('"' + std::string(name) + "\" takes no text");
    Input::KeyDown(Key::End);
    Input::KeyUp(Key::End);
    Input::Type(text);
    runFrame();
}

void Robot::Press(Key key, double seconds)
{
    Input::KeyDown(key);
    Advance(std::max(seconds, 1.0 / 60));
    Input::KeyUp(key);
    runFrame();
}

Widget Robot::Read(std::string_view name) const
{
    std::vector<std::string_view> known;
    GameObject* found = nullptr;
    bool isHidden = false;
    // The last in the tree is drawn over the others.
    Collect(State<Scene>().Roots(), [&](GameObject& object) {
        known.push_back(object.name);
        if (!IsCalled(object, name))
            return;
        isHidden |= !object.IsActive();
        found = object.IsActive() ? &object : found;
    });
    if (!found)
        throw std::runtime_error(
            '"' + std::string(name) + (isHidden ? "\" is there but hidden" : "\" isn't there" + DidYouMean(name.substr(name.rfind('/') + 1), known)));
    Widget widget = Describe(*found);
    SetText(widget, FirstTextIn(*found));
    return widget;
}

std::vector<Widget> Robot::List(std::string_view pattern) const
{
    const auto contains = [pattern](const std::string& text) {
        const auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
        return std::search(text.begin(), text.end(), pattern.begin(), pattern.end(), isSame) != text.end();
    };
    std::vector<Widget> list;
    std::unordered_set<const GameObject*> listed;
    const auto add = [&](const GameObject& object) {
        if (!listed.insert(&object).second)
            return;
        Widget widget = Describe(object);
        // Frames and backgrounds that nobody gave a name are left out.
        if ((object.name == widget.kind && widget.text.empty()) || (!contains(widget.path) && !contains(widget.text)))
            return;
        const Box screen{ 0, 0, 1080, Screen::Size().y / PixelsPerUnit() };
        if (widget.area.Overlaps(screen))
            list.push_back(std::move(widget));
    };
    for (const Drawing::Item& item : std::vector(Drawing::Items())) {
        const GameObject& object = item.graphic->Object();
        const GameObject* handler = HandlerAbove(&object); // which may be seen by its parts only, as a check box
        if (item.alpha > 0 && handler && item.graphic->catchesTouches)
            add(*handler);
        if (item.graphic->color.a * item.alpha > 0)
            add(object);
    }
    return list;
}
