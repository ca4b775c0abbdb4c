#pragma once
#include <string>
#include <vector>

// A word in quotes, of the game's code or of a template, with what it is given to: a call, a field, an attribute.
//     game/start/TosPopup.cpp:31    ToastPopup::CreatePopup(tosNotAgreed
//     templates/popups/TosPopup.xml:9    label.text(ui_ok
struct CodeName {
    std::string place, user, name;
    std::string Text() const { return user + "(" + name; }
};
std::vector<CodeName> ReadCodeNames(const std::string& folder); // without one in the game's code and all templates
