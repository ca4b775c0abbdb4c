#include "engine/Markup.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include <algorithm>
#include <cstring>
#include <filesystem>

static std::string LineOf(const MarkupFile& file, std::ptrdiff_t offset)
{
    const auto line = 1 + std::count(file.text.begin(), file.text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(file.text)), '\n');
    return file.name + ":" + std::to_string(line) + ": ";
}

std::string MarkupPlace::Text() const
{
    std::ptrdiff_t at = node.offset_debug();
    if (attribute)
        at = static_cast<std::ptrdiff_t>(file->text.find(attribute.name(), static_cast<std::size_t>(at) + std::strlen(node.name())));
    return LineOf(*file, at);
}

std::unique_ptr<MarkupFile> MarkupFile::Read(std::string name)
{
    auto text = Content::ReadText(name);
    return text ? Parse(std::move(name), std::move(*text)) : nullptr;
}

std::unique_ptr<MarkupFile> MarkupFile::Parse(std::string name, std::string text)
{
    auto file = std::make_unique<MarkupFile>();
    file->name = std::move(name);
    file->text = std::move(text);
    const auto result = file->markup.load_buffer(file->text.data(), file->text.size());
    if (!result)
        file->error = LineOf(*file, result.offset) + result.description();
    return file;
}

SharedMarkup::SharedMarkup() : styleFile(MarkupFile::Read("templates/styles.xml"))
{
    if (!styleFile)
        return;
    if (!styleFile->error.empty())
        Log::Error(styleFile->error);
    for (const pugi::xml_node node : styleFile->markup.document_element()) {
        const MarkupPlace place{ styleFile.get(), node, {} };
        if (!std::strcmp(node.name(), "colors"))
            for (const pugi::xml_attribute color : node.attributes())
                colors[color.name()] = color.value();
        else if (node.type() == pugi::node_element && !styles.emplace(node.attribute("name").value(), place).second)
            Log::Error(place.Text() + "the style " + node.attribute("name").value() + " is there already");
    }
}

const MarkupPlace* SharedMarkup::Style(std::string_view name) const
{
    const auto found = styles.find(name);
    return found == styles.end() ? nullptr : &found->second;
}

const std::string* SharedMarkup::Color(std::string_view name) const
{
    const auto found = colors.find(name);
    return found == colors.end() ? nullptr : &found->second;
}

std::vector<std::string_view> SharedMarkup::StyleNames() const
{
    std::vector<std::string_view> names;
    for (const auto& [name, place] : styles)
        names.push_back(name);
    return names;
}

const std::optional<std::string>& SharedMarkup::BlockText(const std::string& file)
{
    const auto [place, isNew] = blockTexts.try_emplace(file);
    if (isNew)
        place->second = Content::ReadText(file);
    return place->second;
}

const MarkupFile* BlockFiles::Find(const std::string& name)
{
    const auto [place, isNew] = parsed.try_emplace(name);
    if (const std::string file = "templates/parts/" + name + ".xml"; isNew)
        if (const auto& text = State<SharedMarkup>().BlockText(file))
            place->second = MarkupFile::Parse(file, *text);
    return place->second.get();
}

std::vector<std::string> BlockFiles::Names()
{
    std::vector<std::string> names;
    std::error_code error;
    for (const auto& file : std::filesystem::directory_iterator(Content::Path("templates/parts"), error))
        names.push_back(file.path().stem());
    return names;
}
