/*
 * Collects the quoted words of C++ files and the attribute values of XML templates, each with its
 * place and what it is given to. ReadCodeNames walks the folders and passes .cpp and .h files to
 * ReadCode, which scans the text once with a stack of open brackets, and .xml files to
 * ReadTemplate, which goes down the tree of nodes. Both append to one vector and keep only what
 * IsName accepts, so text with spaces or dots drops out.
 */
#include "tools/CodeNames.h"
#include "engine/Content.h"
#include "engine/Markup.h"
#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <utility>

namespace {
bool IsName(std::string_view text) // of a row or a file
{
    // all_of is true for an empty text, so that case is ruled out first.
    return !text.empty()
        && std::ranges::all_of(text, [](unsigned char letter) { return std::isalnum(letter) || letter == '_' || letter == '/' || letter == '-'; });
}

// Reads code just as far as needed to know which bracket a text stands in.
void ReadCode(const std::string& file, const std::string& code, std::vector<CodeName>& names)
{
    // One entry for each bracket still open: the word right before it, or "" if there was none. In
    // Foo({ "a" }) the brace has no word of its own, so "a" gets an empty user, not Foo.
    std::vector<std::string> users; // of the open brackets
    std::string word;               // the last one
    int line = 1;
    for (std::size_t at = 0; at < code.size(); at++) {
        const char letter = code[at];
        line += letter == '\n';
        if (std::isspace(static_cast<unsigned char>(letter)))
            continue;
        if (letter == '/' && code[at + 1] == '/') {
            // Stops one short, so that the loop steps onto the line's end and counts it. Without a
            // further line, npos - 1 steps to npos and ends the loop.
            at = code.find('\n', at) - 1;
        } else if (letter == '"' || letter == '\'') {
            const std::size_t start = at + 1;
            // A backslash skips the letter after it, so \" does not end the text. Characters in
            // single quotes take the same way, which keeps a '(' from counting as a bracket.
            while (++at < code.size() && code[at] != letter)
                at += code[at] == '\\';
            const std::string text = code.substr(start, at - start);
            if (letter == '"' && IsName(text))
                names.push_back({ file + ":" + std::to_string(line), word.ends_with('=') || users.empty() ? word : users.back(), text });
        } else if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '_') {
            // Colons belong to the word, so ToastPopup::CreatePopup stays whole.
            const auto end = std::find_if(
                code.begin() + static_cast<std::ptrdiff_t>(at), code.end(), [](unsigned char c) { return !std::isalnum(c) && c != '_' && c != ':'; });
            const std::size_t size = static_cast<std::size_t>(end - code.begin()) - at;
            const bool isMember = at > 0 && code[at - 1] == '.' && end != code.end() && *end == '('; // date.Text("yyyy") is not Text("ui_ok")
            word = (isMember ? "." : "") + code.substr(at, size);
            at += size - 1;
        } else if (letter == '(' || letter == '{' || letter == '[')
            users.push_back(std::exchange(word, ""));
        else if ((letter == ')' || letter == '}' || letter == ']') && !users.empty()) {
            // What follows a closed bracket is not given to the word before it.
            users.pop_back();
            word.clear();
        } else if (letter == '=' && !word.empty())
            word += letter;
        else if (letter != '?' && letter != ':')
            word.clear();
    }
}

void ReadTemplate(const MarkupFile& file, pugi::xml_node node, std::vector<CodeName>& names)
{
    for (const pugi::xml_attribute attribute : node.attributes())
        if (IsName(attribute.value())) {
            // Cuts the last two characters of MarkupPlace::Text(); if that ending changes its
            // length, this number must follow.
            std::string place = MarkupPlace{ &file, node, attribute }.Text();
            names.push_back({ place.substr(0, place.size() - 2), attribute.name(), attribute.value() });
        }
    for (const pugi::xml_node child : node.children())
        ReadTemplate(file, child, names);
}
}

std::vector<CodeName> ReadCodeNames(const std::string& folder)
{
    std::vector<CodeName> names;
    // canonical throws when there is no templates folder. Places in code are told from the
    // project's folder, those in templates from the content folder.
    const std::filesystem::path content = std::filesystem::canonical(Content::Path("templates")).parent_path(), project = content.parent_path();
    for (const std::filesystem::path& place :
        folder.empty() ? std::vector{ project / "game", content / "templates" } : std::vector<std::filesystem::path>{ folder })
        for (const auto& entry : std::filesystem::recursive_directory_iterator(place)) {
            const auto& file = entry.path();
            if (file.extension() == ".cpp" || file.extension() == ".h") {
                std::ifstream stream(file);
                ReadCode(std::filesystem::relative(file, project), { std::istreambuf_iterator<char>(stream), {} }, names);
            } else if (file.extension() == ".xml")
                if (const auto markup = MarkupFile::Read(std::filesystem::relative(file, content)))
                    ReadTemplate(*markup, markup->markup, names);
        }
    return names;
}
