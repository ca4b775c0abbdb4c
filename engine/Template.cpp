#include "engine/Template.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Markup.h"
#include "engine/TemplateReader.h"
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>

namespace {
// The template as far as it makes sense, and what is wrong with it.
std::shared_ptr<Template> Load(Name path, TemplateErrors& errors)
{
    const auto file = MarkupFile::Read(path.Text() + ".xml");
    if (!file)
        return nullptr;
    if (!file->error.empty()) {
        errors.lines.push_back(file->error);
        return nullptr;
    }
    GameObject* model = BuildTemplate(*file, path.Text().substr(path.Text().rfind('/') + 1), errors);
    return model ? std::make_shared<Template>(*model) : nullptr;
}

using NeededList = std::vector<NeededTemplate> (*)();
std::vector<NeededList>& NeededLists()
{
    static std::vector<NeededList> lists;
    return lists;
}
}

std::shared_ptr<Template> Template::Read(Name path)
{
    TemplateErrors errors;
    auto loaded = Load(path, errors);
    if (errors.isPartMissing)
        Log::SetEcho(true);
    for (const std::string& error : errors.lines)
        Log::Error(error);
    if (errors.isPartMissing) // whoever uses the template would reach for it, and the program fall without a word
        std::_Exit(1);
    return loaded;
}

Template::~Template()
{
    if (model)
        model->Destroy();
}

NeededTemplates::NeededTemplates(std::vector<NeededTemplate> (*list)()) { NeededLists().push_back(list); }

std::vector<std::string> NeededTemplates::Check()
{
    TemplateErrors errors;
    std::vector<std::string>& wrong = errors.lines;
    for (const std::string& name : BlockFiles::Names())
        if (ComponentKind::Find(name))
            wrong.push_back("templates/parts/" + name + ".xml is never read: a component has this name, too");
    if (!wrong.empty())
        return wrong; // a template that means the block would fall
    std::map<Name, std::shared_ptr<Template>> loaded;
    const auto load = [&](Name path) {
        const auto [place, isNew] = loaded.try_emplace(path);
        if (isNew)
            place->second = Load(path, errors);
        return place->second;
    };
    for (const NeededList list : NeededLists())
        for (const NeededTemplate& needed : list())
            if (const auto found = load(needed.path); !found)
                wrong.push_back(needed.path.Text() + " is missing; its root needs the component " + std::string(needed.component));
            else if (!needed.fits(found->Model()))
                wrong.push_back(needed.path.Text() + " lacks the component " + std::string(needed.component) + " at its root");

    // Building blocks are checked where they are used: their buttons may call what only their users have.
    const std::filesystem::path folder = Content::Path("templates");
    std::error_code error;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder, error))
        if (file.path().extension() == ".xml" && file.path().filename() != "styles.xml" && file.path().parent_path().filename() != "parts")
            load(("templates" / std::filesystem::relative(file.path(), folder).replace_extension()).string());
    std::sort(wrong.begin(), wrong.end()); // a mistake in a block shows in each use
    wrong.erase(std::unique(wrong.begin(), wrong.end()), wrong.end());
    return wrong;
}
