#pragma once
#include "engine/GameObject.h"

class RectTransform;

// Where a toast appears: clear of what the player has just touched.
struct ToastPlace {
    float anchorY; // of the screen's height, from below
    float posY;    // from there

    void Put(RectTransform& toast) const; // there, or below what it would cover of those that StayInSight

    static const ToastPlace middle, inHideout, underStage, underTitle, overConsents, overArtifacts, overList, overGrowth, overWorn, overPieces, overMaker;
};
inline constexpr ToastPlace ToastPlace::middle{ 0.5f, 150 };
inline constexpr ToastPlace ToastPlace::inHideout{ 0.5f, 45 };
inline constexpr ToastPlace ToastPlace::overConsents{ 0.5f, 370 };
inline constexpr ToastPlace ToastPlace::underTitle{ 0, 1700 };
inline constexpr ToastPlace ToastPlace::underStage{ 0, 1490 }; // on the main screen, above those who fight
inline constexpr ToastPlace ToastPlace::overArtifacts{ 0, 1600 };
inline constexpr ToastPlace ToastPlace::overList{ 0, 1570 };
inline constexpr ToastPlace ToastPlace::overGrowth{ 0, 1550 }; // what is raised step by step
inline constexpr ToastPlace ToastPlace::overWorn{ 0, 1380 };   // a tap on a place where a piece is worn
inline constexpr ToastPlace ToastPlace::overPieces{ 0, 1350 }; // what a piece can't do
inline constexpr ToastPlace ToastPlace::overMaker{ 0, 1110 };  // of artifacts

// On what a tap changes while a toast tells of it, as the money that was spent.
class StaysInSight : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component)
};
