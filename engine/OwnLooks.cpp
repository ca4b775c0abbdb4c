#include "engine/OwnLooks.h"
#include "engine/Content.h"
#include "engine/Markup.h"
#include "engine/Picture.h"
#include <algorithm>
#include <array>
#include <filesystem>

static bool IsOwnLook(std::string_view name, std::string_view value)
{
    name.remove_prefix(name.rfind('.') + 1);
    if (name == "picture" && value.starts_with("pictures/ui/")) {
        const PictureRef picture = Assets::Load<Picture>(value);
        return picture && picture->HasBorders();
    }
    return name == "fontSize" || (value.starts_with('#') && (name == "color" || name.ends_with("Color")));
}

static void Collect(const MarkupFile& file, pugi::xml_node node, std::vector<std::string>& found)
{
    for (const pugi::xml_attribute attribute : node.attributes())
        if (IsOwnLook(attribute.name(), attribute.value()))
            found.push_back(
                MarkupPlace{ &file, node, attribute }.Text() + attribute.name() + "=\"" + attribute.value() + "\" belongs into a style or a shared block");
    for (const pugi::xml_node child : node.children())
        Collect(file, child, found);
}

std::vector<std::string> FindOwnLooks()
{
    constexpr std::array elsewhere{ "parts", "gallery", "effects", "enemies", "hero", "scene" }; // blocks, samples, things of the world
    std::vector<std::string> found;
    const std::filesystem::path content = std::filesystem::path(Content::Path("templates")).parent_path();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content / "templates")) {
        const std::string folder = entry.path().parent_path().filename();
        if (entry.path().extension() == ".xml" && folder != "templates" && std::ranges::find(elsewhere, folder) == elsewhere.end())
            if (const auto file = MarkupFile::Read(std::filesystem::relative(entry.path(), content)))
                Collect(*file, file->markup, found);
    }
    std::ranges::sort(found);
    return found;
}
