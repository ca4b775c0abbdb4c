#include "engine/TemplateReader.h"
#include "engine/Context.h"
#include "engine/Input.h"
#include "engine/Layout.h"
#include "engine/Loop.h"
#include "engine/Markup.h"
#include "engine/Sides.h"
#include "engine/Suggest.h"
#include <algorithm>
#include <cstring>
#include <deque>
#include <typeinfo>
#include <unordered_map>

namespace {
using Place = MarkupPlace;

std::string Quoted(std::string_view text) { return '"' + std::string(text) + '"'; }

class Reader {
public:
    explicit Reader(TemplateErrors& errors) : errors(errors) {}
    GameObject* Read(const MarkupFile& file, const std::string& name)
    {
        const Scope scope{ &file, nullptr, {}, 0 };
        Element* root = Build(file.markup.document_element(), scope, nullptr);
        if (root) {
            if (!root->hasName)
                root->object->name = name;
            for (const Element& element : elements)
                if (RectTransform* rect = element.object->Rect())
                    element.sides.Apply(*rect);
            BindNames();
            for (const Pending& pending : references)
                BindReference(pending, *root->object);
            for (const Pending& pending : events)
                BindEvent(pending);
            SetUp(*root->object);
            for (const Element& element : elements)
                FindMissingParts(element);
        }
        return root ? root->object : nullptr;
    }

private:
    // A file, or a building block inside it: names are given here, and its user's children have a place in it.
    struct Scope {
        const MarkupFile* file;
        const Scope* user;
        pugi::xml_node use;
        int depth;
        mutable bool hasPlaceForChildren = false;

        bool IsWithin(const Scope& other) const
        {
            for (const Scope* at = this; at; at = at->user)
                if (at == &other)
                    return true;
            return false;
        }
    };
    struct Element {
        GameObject* object;
        const Element* parent;
        const Scope* scope; // where it was named
        pugi::xml_node node;
        const Scope* block = nullptr; // the building block that it uses
        bool hasName = false;
        Sides sides;
        Place Where() const { return { scope->file, node, {} }; }
    };
    // A reference or an event, bound when the whole tree is there.
    struct Pending {
        GameObject* object;
        Component* component;
        const FieldInfo* field;
        std::string value;
        Place place;
    };

    void Fail(const Place& place, const std::string& text) { errors.lines.push_back(place.Text() + text); }

    Element* Build(pugi::xml_node node, const Scope& scope, const Element* parent)
    {
        const std::string tag = node.name();
        const ComponentKind* kind = ComponentKind::Find(tag);
        const bool isPlain = tag == "Object";
        if (!kind && !isPlain && tag != "Area")
            return Use(node, scope, parent);

        // A screen may stand in the world: Area and Canvas are rectangles everywhere.
        const bool hasRect = !isPlain && (!parent || parent->object->Rect() || tag == "Area" || tag == "Canvas");
        GameObject& object = parent ? GameObject::Create(tag, parent->object, hasRect) : GameObject::CreateModel(tag, hasRect);
        Element& element = elements.emplace_back(&object, parent, &scope, node);
        if (kind)
            object.Add(*kind);
        AddFurther(element, node, scope);
        SetAttributes(element, { scope.file, node, {} });
        BuildChildren(node, scope, element);
        return &element;
    }

    // An element that stands for a building block.
    Element* Use(pugi::xml_node node, const Scope& scope, const Element* parent)
    {
        const MarkupFile* block = blocks.Find(node.name());
        const Place place{ scope.file, node, {} };
        if (!block || !block->error.empty() || scope.depth > 20) {
            Fail(place, !block             ? "there is no component or building block " + Quoted(node.name()) + Similar(node.name())
                        : scope.depth > 20 ? "the building block " + Quoted(node.name()) + " uses itself"
                                           : block->error);
            errors.isPartMissing = true;
            return nullptr;
        }
        const Scope& inner = scopes.emplace_back(block, &scope, node, scope.depth + 1);
        Element* element = Build(block->markup.document_element(), inner, parent);
        if (!element)
            return nullptr;
        element->scope = &scope;
        element->node = node;
        element->block = &inner;
        if (!element->hasName)
            element->object->name = node.name();
        AddFurther(*element, node, scope);
        SetAttributes(*element, place);
        if (!inner.hasPlaceForChildren)
            for (const pugi::xml_node child : node)
                if (child.type() == pugi::node_element && std::strcmp(child.name(), "with") != 0) {
                    Fail({ scope.file, child, {} }, block->name + " has no place for children: mark it with <children/>");
                    break;
                }
        return element;
    }

    void BuildChildren(pugi::xml_node node, const Scope& scope, const Element& parent)
    {
        for (const pugi::xml_node child : node) {
            if (child.type() != pugi::node_element || !std::strcmp(child.name(), "with"))
                continue;
            if (std::strcmp(child.name(), "children") != 0)
                Build(child, scope, &parent);
            else if (scope.user) {
                scope.hasPlaceForChildren = true;
                BuildChildren(scope.use, *scope.user, parent);
            }
        }
    }

    void AddFurther(Element& element, pugi::xml_node node, const Scope& scope)
    {
        for (const pugi::xml_node with : node.children("with")) {
            const Place place{ scope.file, with, {} };
            const char* name = with.attribute("kind").value();
            const ComponentKind* kind = ComponentKind::Find(name);
            if (!kind) {
                Fail(place, "there is no component " + Quoted(name) + Similar(name));
                continue;
            }
            const auto& all = element.object->Components();
            Component& added = element.object->Add(*kind);
            const auto isAlike = [&added](const Component* other) { return other != &added && typeid(*other) == typeid(added); };
            if (dynamic_cast<const PointerHandler*>(&added) && std::ranges::any_of(all, isAlike)) // both would answer a tap
                Fail(place, "there is " + Quoted(name) + " already: set its fields at the element itself");
            for (const pugi::xml_attribute attribute : with.attributes()) {
                const Place at{ scope.file, with, attribute };
                if (const std::string_view field = attribute.name(); field == "enabled") {
                    bool isOn = true;
                    Convert(attribute.value(), isOn, at);
                    added.SetOn(isOn);
                } else if (field != "kind" && !SetField(*element.object, added, field, attribute.value(), at))
                    Fail(at, std::string(name) + " has no field " + Quoted(field) + SimilarField({ &added }, field));
            }
        }
    }

    // --- attributes

    // Those of an element and, before them, of its styles. "name.attribute" reaches into the building block that it uses.
    void SetAttributes(Element& element, const Place& place)
    {
        std::vector<std::pair<Element*, Sides>> said;
        SetStyles(element, place.node.attribute("style").value(), place, said, 0);
        SetAttributes(element, place, said, 0);
        for (auto& [target, sides] : said) {
            if (sides.x.IsTooMuch() || sides.y.IsTooMuch())
                Fail(place, target->object->name + " has two sides and a size; one of the three is too much");
            target->sides.Take(sides);
            if (sides.x.IsSized())
                Fit(*target->object, &SizeFitter::width, sides.x.isFitted);
            if (sides.y.IsSized())
                Fit(*target->object, &SizeFitter::height, sides.y.isFitted);
        }
    }

    static void Fit(GameObject& object, bool SizeFitter::* side, bool isFitted)
    {
        if (isFitted || object.Get<SizeFitter>())
            object.GetOrAdd<SizeFitter>().*side = isFitted;
    }

    void SetAttributes(Element& element, const Place& place, std::vector<std::pair<Element*, Sides>>& said, int depth)
    {
        std::vector<std::pair<Element*, const char*>> renamed;
        for (const pugi::xml_attribute attribute : place.node.attributes()) {
            std::string_view name = attribute.name();
            if (name == "style" || (depth && name == "name"))
                continue;
            const Place at{ place.file, place.node, attribute };
            Element* target = &element;
            if (const std::size_t dot = name.rfind('.'); dot != std::string_view::npos) {
                target = Inside(element, name.substr(0, dot), at);
                name = name.substr(dot + 1);
            }
            if (!target)
                continue;
            if (name == "name" && target != &element)
                renamed.emplace_back(target, attribute.value()); // until then the block's own name serves
            else if (name == "style")
                SetStyles(*target, attribute.value(), at, said, depth);
            else
                SetAttribute(*target, name, attribute.value(), at, said);
        }
        for (const auto& [target, name] : renamed) {
            target->object->name = name;
            target->scope = element.scope;
        }
    }

    void SetStyles(Element& element, std::string_view names, const Place& place, std::vector<std::pair<Element*, Sides>>& said, int depth)
    {
        const SharedMarkup& shared = State<SharedMarkup>();
        while (!names.empty()) {
            const std::string_view name = names.substr(0, names.find(' '));
            names.remove_prefix(std::min(names.size(), name.size() + 1));
            const Place* style = shared.Style(name);
            if (!style) {
                Fail(place, "there is no style " + Quoted(name) + DidYouMean(name, shared.StyleNames()));
                continue;
            }
            if (depth > 20)
                return Fail(place, "the style " + Quoted(name) + " builds on itself");
            SetStyles(element, style->node.attribute("style").value(), *style, said, depth + 1);
            SetAttributes(element, *style, said, depth + 1);
        }
    }

    // The element that a building block calls so, or one further inside: "yesButton.label".
    Element* Inside(Element& user, std::string_view path, const Place& place)
    {
        const Scope* block = user.block;
        if (!block) {
            Fail(place, Quoted(path) + " could only stand inside a building block");
            return nullptr;
        }
        Element* at = &user;
        std::vector<std::string_view> known;
        while (!path.empty()) {
            const std::string_view name = path.substr(0, path.find('.'));
            path.remove_prefix(std::min(path.size(), name.size() + 1));
            std::vector<Element*> own, deeper;
            for (Element& element : elements) {
                if (&element == at || !element.hasName || !element.scope->IsWithin(*block) || !element.object->IsBelow(*at->object))
                    continue;
                known.push_back(element.object->name);
                if (element.object->name == name)
                    (element.scope == block ? own : deeper).push_back(&element);
            }
            const auto& found = own.empty() ? deeper : own;
            if (found.size() != 1) {
                Fail(place, found.empty()
                                ? std::string(block->file->name) + " has nothing called " + Quoted(name) + DidYouMean(name, known)
                                : std::string(block->file->name) + " has several called " + Quoted(name) + "; put the name of the element around it before it");
                return nullptr;
            }
            at = found.front();
        }
        return at;
    }

    void SetAttribute(Element& element, std::string_view name, const char* value, const Place& place, std::vector<std::pair<Element*, Sides>>& said)
    {
        GameObject& object = *element.object;
        if (name == "name") {
            object.name = value;
            element.hasName = true;
        } else if (name == "active") {
            bool isActive = true;
            Convert(value, isActive, place);
            object.SetActive(isActive);
        } else if (name == "tag")
            object.tag = value;
        else if (name == "layer")
            object.layer = value;
        else if (name == "scale") {
            Vec3 scale{ 1, 1, 1 };
            Convert(value, scale, place);
            object.SetLocalScale(scale);
        } else if (name == "rotation") { // one number turns in the plane
            Vec3 degrees;
            if (float angle = 0; FromText(value, angle))
                degrees.z = angle;
            else
                Convert(value, degrees, place);
            object.SetLocalRotation(degrees);
        } else if (name == "pos" && !object.Rect()) {
            Vec3 position;
            Convert(value, position, place);
            object.SetLocalPosition(position);
        } else if (object.Rect() && SetSide(element, name, value, place, said))
            return;
        else {
            for (Component* component : object.Components())
                if (SetField(object, *component, name, value, place))
                    return;
            std::string kinds;
            for (const Component* component : object.Components())
                if (component != object.Rect())
                    kinds += (kinds.empty() ? "" : ", ") + std::string(component->Kind().name);
            Fail(place, (kinds.empty() ? object.name : kinds) + " has no field " + Quoted(name) + SimilarField(object.Components(), name));
        }
    }

    bool SetSide(Element& element, std::string_view name, std::string_view value, const Place& place, std::vector<std::pair<Element*, Sides>>& said)
    {
        auto found = std::find_if(said.begin(), said.end(), [&](const auto& entry) { return entry.first == &element; });
        if (found == said.end())
            found = said.insert(said.end(), { &element, {} });
        const auto result = found->second.Set(name, value);
        if (result == Sides::Unreadable)
            Fail(place, Quoted(value) + " is no value for " + Quoted(name));
        return result != Sides::Unknown;
    }

    // False when the component has no such field. "click" is short for "onClick".
    bool SetField(GameObject& object, Component& component, std::string_view name, const char* value, const Place& place)
    {
        const FieldInfo* field = component.Kind().FindField(name);
        if (!field) {
            std::string event = "on" + std::string(name);
            event[2] = static_cast<char>(std::toupper(static_cast<unsigned char>(event[2])));
            field = component.Kind().FindField(event);
            if (!field || !field->type->event)
                return false;
        }
        if (field->type->event)
            events.push_back({ &object, &component, field, value, place });
        else if (field->type->bind)
            references.push_back({ &object, &component, field, value, place });
        else if (!field->type->read)
            Fail(place, Quoted(name) + " can't be set by a template");
        else if (!field->type->read(value, field->In(component))) {
            const std::string* color = State<SharedMarkup>().Color(value);
            if (!color || !field->type->read(*color, field->In(component)))
                Fail(place, Quoted(value) + " is no value for " + Quoted(name) + (field->type->values ? "; it takes " + std::string(field->type->values) : ""));
        }
        return true;
    }

    template<class T>
    void Convert(std::string_view text, T& value, const Place& place)
    {
        if (!FromText(text, value))
            Fail(place, Quoted(text) + " is no value for " + Quoted(place.attribute.name()));
    }

    // --- what refers to other elements

    // An element becomes the field of its name in the nearest component at or above it that has one. Names given by the user
    // of a building block count more than those inside it.
    void BindNames()
    {
        std::unordered_map<const void*, const Element*> bound;
        std::vector<const Element*> idle;
        for (const Element& element : elements) {
            if (!element.hasName)
                continue;
            const Element* at = &element;
            while (at && !BindName(element, *at, bound))
                at = at->parent;
            if (!at && element.scope->depth == 0)
                idle.push_back(&element);
        }
        for (const Element* element : idle)
            FindSlip(*element, bound);
    }
    // A slip of the pen in a name stays unseen where something inside a building block has the right one by chance.
    void FindSlip(const Element& element, const std::unordered_map<const void*, const Element*>& bound)
    {
        std::vector<std::string_view> filledFromWithin;
        for (const Element* at = element.parent; at; at = at->parent)
            for (Component* component : at->object->Components())
                for (const FieldInfo& field : component->Kind().Fields())
                    if (const auto found = bound.find(field.In(*component)); found != bound.end() && found->second->scope->depth > 0)
                        filledFromWithin.push_back(field.name);
        if (const std::string meant = DidYouMean(element.object->name, filledFromWithin); !meant.empty())
            Fail(element.Where(), Quoted(element.object->name) + " fills no field" + meant);
    }
    bool BindName(const Element& element, const Element& at, std::unordered_map<const void*, const Element*>& bound)
    {
        const auto name = [&] { return Quoted(element.object->name); };
        for (Component* component : at.object->Components()) {
            const FieldInfo* field = component->Kind().FindField(element.object->name);
            if (!field || !field->type->bind)
                continue;
            void* place = field->In(*component);
            if (field->type->isBound) {
                const Element*& before = bound[place];
                if (before && before->scope->depth < element.scope->depth)
                    return true;
                if (before && before->scope->depth == element.scope->depth)
                    return Fail(element.Where(),
                               "two elements are called " + name() + ", and " + std::string(component->Kind().name) + " has one field for them"
                                   + (element.scope->depth ? "; say which building block's is meant: " + element.object->name + ".name=" + name() : "")),
                           true;
                if (field->type->bind(*element.object, place))
                    return before = &element, true;
            } else if (field->type->bind(*element.object, place))
                return true;
            // Inside a building block a name may happen to be the same.
            if (element.scope->depth == 0)
                return Fail(element.Where(), name() + " is of another kind than " + std::string(component->Kind().name) + "." + std::string(field->name)), true;
        }
        return false;
    }

    // An attribute that names one element, or several for a list: the nearest of that name. "scene:Joystick" is looked for
    // in the scene when a copy is made.
    void BindReference(const Pending& pending, GameObject& root)
    {
        void* place = pending.field->In(*pending.component);
        std::string_view names = pending.value;
        while (!names.empty()) {
            const std::string_view name = names.substr(0, names.find(','));
            names.remove_prefix(std::min(names.size(), name.size() + 1));
            names.remove_prefix(std::min(names.size(), names.find_first_not_of(' ')));
            if (name.starts_with("scene:")) {
                root.BindToScene(*pending.component, *pending.field, std::string(name.substr(6)));
                continue;
            }
            GameObject* found = nullptr;
            for (GameObject* at = pending.object; at && !found; at = at->Parent())
                found = at->name == name ? at : at->FindChild(name);
            if (!found)
                Fail(pending.place, "there is no element called " + Quoted(name));
            else if (!pending.field->type->bind(*found, place))
                Fail(pending.place,
                    Quoted(name) + " is of another kind than " + std::string(pending.component->Kind().name) + "." + std::string(pending.field->name));
        }
    }

    // "OnBuy" or "Select(2)", several with ";", of the nearest component at or above the element that has such an operation.
    void BindEvent(const Pending& pending)
    {
        std::string_view calls = pending.value;
        while (!calls.empty()) {
            const std::string_view call = calls.substr(0, calls.find(';'));
            calls.remove_prefix(std::min(calls.size(), call.size() + 1));
            calls.remove_prefix(std::min(calls.size(), calls.find_first_not_of(' ')));
            const std::size_t open = call.find('(');
            const std::string_view name = call.substr(0, open);
            const std::string argument(open == std::string_view::npos ? "" : call.substr(open + 1, call.rfind(')') - open - 1));
            std::vector<std::string_view> known;
            const auto [target, operation] = FindOperation(*pending.object, name, known);
            if (!operation)
                Fail(pending.place, "nothing at or above " + Quoted(pending.object->name) + " has an operation " + Quoted(name) + DidYouMean(name, known));
            else if (!operation->accepts(argument))
                Fail(pending.place, std::string(target->Kind().name) + "." + std::string(name)
                                        + (argument.empty() ? " needs an argument" : " doesn't take " + Quoted(argument)));
            else
                pending.field->type->event(pending.field->In(*pending.component))->boundCalls.push_back({ target, operation, argument });
        }
    }
    static std::pair<Component*, const OperationInfo*> FindOperation(const GameObject& from, std::string_view name, std::vector<std::string_view>& known)
    {
        for (const GameObject* at = &from; at; at = at->Parent())
            for (Component* component : at->Components()) {
                if (const OperationInfo* operation = component->Kind().FindOperation(name))
                    return { component, operation };
                for (const OperationInfo& other : component->Kind().operations)
                    known.push_back(other.name);
            }
        return {};
    }

    void FindMissingParts(const Element& element)
    {
        for (const Component* component : element.object->Components())
            for (const FieldInfo& field : component->Kind().Fields())
                if (field.type->isNeeded && !field.type->isBound(field.In(*component))) {
                    Fail(element.Where(), std::string(component->Kind().name) + " needs an element called " + Quoted(field.name));
                    errors.isPartMissing = true;
                }
    }

    static void SetUp(GameObject& object)
    {
        // A set-up may add components and children; those have their turn too.
        for (std::size_t i = 0; i < object.Components().size(); i++)
            Loop::Guard(object.Components()[i]->Kind().name, [&] { object.Components()[i]->OnSetUp(); });
        for (std::size_t i = 0; i < object.Children().size(); i++)
            SetUp(*object.Children()[i]);
    }

    // --- help

    static std::string Similar(std::string_view name)
    {
        std::vector<std::string_view> known{ "Object", "Area" };
        for (const ComponentKind* kind : ComponentKind::All())
            known.push_back(kind->name);
        const std::vector<std::string> names = BlockFiles::Names();
        known.insert(known.end(), names.begin(), names.end());
        return DidYouMean(name, known);
    }
    static std::string SimilarField(const std::vector<Component*>& components, std::string_view name)
    {
        std::vector<std::string_view> known{ "name", "active", "tag", "layer", "style", "left", "right", "top", "bottom", "width", "height", "size", "margin",
            "pos", "pivot", "scale", "rotation" };
        for (const Component* component : components)
            for (const FieldInfo& field : component->Kind().Fields())
                known.push_back(field.name);
        return DidYouMean(name, known);
    }

    TemplateErrors& errors;
    BlockFiles blocks;
    std::deque<Element> elements; // in tree order
    std::deque<Scope> scopes;
    std::vector<Pending> references, events;
};
}

GameObject* BuildTemplate(const MarkupFile& file, const std::string& name, TemplateErrors& errors)
{
    Reader reader(errors);
    return reader.Read(file, name);
}
