#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class CommonPopup;
struct PopupRegistration;

// All that popups can show, page by page: for the commands that check or measure every screen.
namespace PopupTour {
// Calls `visit` for the popup as it opens and then for each of its tabs, also those on the page of another tab. It calls `show`, lets
// frames run and looks.
using Visit = std::function<void(const std::string& page, const std::function<void()>& show)>;
void ForEachPage(const PopupRegistration& popup, const Visit& visit);

constexpr int openingFrames = 16; // until the texts of a page are there, its sizes settled, and what slides in has arrived
void RunFrames(int count);        // time stands still while a request waits for its answer

std::vector<PopupRegistration> Choose(const std::string& only); // the one of this name, or all that have something in them
std::vector<CommonPopup*> Shown(std::string_view name);
void HideOthers(std::string_view name = {}); // and leaves the main screen

std::string ErrorsSince(std::size_t line, const std::string& where); // of the log, from this line on
}
