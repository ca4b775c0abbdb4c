#pragma once
#include "engine/GameObject.h"
#include <array>
#include <string_view>

// The seven depths of everything on the screen, drawn from back to front: the main screen's panels at "depth10", layers
// at "depth20", popups at "depth40" unless they say otherwise, messages, toasts and tooltips at "depth50", the spinner at "depth60".
namespace UIUtils {
inline constexpr std::string_view DEPTH_10 = "depth10", DEPTH_20 = "depth20", DEPTH_30 = "depth30", DEPTH_40 = "depth40", DEPTH_50 = "depth50",
                                  DEPTH_60 = "depth60", DEPTH_70 = "depth70";
inline constexpr std::array depthList{ DEPTH_10, DEPTH_20, DEPTH_30, DEPTH_40, DEPTH_50, DEPTH_60, DEPTH_70 };

// The object under which things of a depth are shown; null when the scene has none.
GameObject* FindDepthParent(std::string_view depthTag);
// Final sizes at once, after texts or slots inside the element were set.
void Refresh(GameObject& element);
// A value that has just risen: to 1.15 and back.
void Jump(GameObject& element);
// A seal or stamp that falls on what it closes.
void Stamp(GameObject& element);
}
