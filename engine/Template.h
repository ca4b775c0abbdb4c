#pragma once
#include "engine/Asset.h"
#include "engine/GameObject.h"
#include <string>
#include <vector>

// A tree of objects as a designer wrote it, ready to be copied: a screen, a slot, an enemy, an effect. The file is
// content/<path>.xml; content/templates/README.md describes its markup.
//
//     if (const auto slot = Assets::Load<Template>("templates/slots/ItemSlot"))
//         slot->Model().Copy(&list);
//
// Mistakes in a file are logged with file and line, all of them at once. When a part is missing the program ends; else what is right is there.
class Template : public Asset {
public:
    static std::shared_ptr<Template> Read(Name path);
    explicit Template(GameObject& model) : model(model) {}
    ~Template() override;

    const GameObject& Model() const { return *model; }

private:
    Ref<GameObject> model;
};

// A template that code or a table asks for, with the component that its root must carry. Whoever names such paths lists them
// beside that place, so that a missing or wrong file is found before a player opens the screen:
//     static const NeededTemplates effects{ [] { return std::vector{ NeededTemplate::With<SelfDisable>(touchEffectPath) }; } };
struct NeededTemplate {
    Name path;
    std::string_view component;
    bool (*fits)(const GameObject& root);
    template<class T> static NeededTemplate With(Name path)
    {
        return { path, detail::TypeName<T>(), [](const GameObject& root) { return root.Get<T>() != nullptr; } };
    }
};
class NeededTemplates {
public:
    explicit NeededTemplates(std::vector<NeededTemplate> (*list)());
    // Reads all of them and every other file in content/templates. What is wrong, a line each.
    static std::vector<std::string> Check();
};
