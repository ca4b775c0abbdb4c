#pragma once
#include <memory>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// The files that templates are written in.
struct MarkupFile {
    std::string name; // inside the content folder
    std::string text;
    pugi::xml_document markup;
    std::string error; // why it can't be read

    static std::unique_ptr<MarkupFile> Read(std::string name); // null: there is no such file
    static std::unique_ptr<MarkupFile> Parse(std::string name, std::string text);
};

// Where something stands: an element, or one of its attributes.
struct MarkupPlace {
    const MarkupFile* file;
    pugi::xml_node node;
    pugi::xml_attribute attribute;
    std::string Text() const; // "templates/popups/MailPopup.xml:12: "
};

// What many templates share: styles, the names of colours and the texts of building blocks. Read once in a run, as State<SharedMarkup>().
class SharedMarkup {
public:
    SharedMarkup();
    const MarkupPlace* Style(std::string_view name) const; // null: there is none
    const std::string* Color(std::string_view name) const; // as #RRGGBB
    std::vector<std::string_view> StyleNames() const;
    const std::optional<std::string>& BlockText(const std::string& file); // empty: there is none

private:
    std::unordered_map<std::string, std::optional<std::string>> blockTexts;
    std::unique_ptr<MarkupFile> styleFile;
    std::unordered_map<std::string_view, MarkupPlace> styles;
    std::unordered_map<std::string_view, std::string> colors;
};

// The building blocks of one template. Parsed they take many times the memory of their texts, and go with it.
class BlockFiles {
public:
    const MarkupFile* Find(const std::string& name); // null: there is none
    static std::vector<std::string> Names();

private:
    std::unordered_map<std::string, std::unique_ptr<MarkupFile>> parsed;
};
