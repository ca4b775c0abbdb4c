#pragma once
#include <string>
#include <vector>

class GameObject;
struct MarkupFile;

// Builds the model of a template from its markup. Null when not even the outermost element makes sense; all mistakes are
// added to `errors`, with their places. The root bears the given name if it has no other.
GameObject* BuildTemplate(const MarkupFile& file, const std::string& name, std::vector<std::string>& errors);
