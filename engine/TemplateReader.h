#pragma once
#include <string>
#include <vector>

class GameObject;
struct MarkupFile;

// What is wrong with a template, with the places.
struct TemplateErrors {
    std::vector<std::string> lines;
    bool isPartMissing = false; // a building block, or an element that a component can't do without
};

// Builds the model of a template from its markup. Null when not even the outermost element makes sense. The root bears the
// given name if it has no other.
GameObject* BuildTemplate(const MarkupFile& file, const std::string& name, TemplateErrors& errors);
