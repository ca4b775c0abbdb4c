#pragma once
#include "framework/PopupManager.h"

class Camera;
class Label;

// What somebody says, in a balloon with a tail that points at him: type 1 for speaking, 2 for shouting. There is one balloon at
// a time, and it stays until its owner hides it.
class DialogBoxPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/DialogBoxPopup", .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false };
    // `anchoredPos` is the balloon's foot, seen from the middle of the screen; `arrowX` is how far beside it the tail hangs.
    static Task<Ref<DialogBoxPopup>> CreatePopup(int dialogType, std::string localId, Vec2 anchoredPos, float arrowX);
    static Task<> OpenSample();

    void SetInfo(int dialogType, const std::string& localId, Vec2 anchoredPos, float arrowX);
    // From now on it moves with the speaker and the camera; `margin` leads from him to the balloon's foot, in the world.
    void Follow(GameObject& speaker, Vec2 margin);

    void OnLateFrame() override;
    FIELDS(CommonPopup, dialog1_Gbj, dialog2_Gbj, dialog1_RT, dialog2_RT, arrow1_RT, arrow2_RT, dialog1_Text, dialog2_Text)

private:
    struct Balloon {
        Ref<GameObject> object;
        Ref<RectTransform> place, arrow;
        Ref<Label> text;
    };
    Balloon Find(int dialogType) const;

    Needed<GameObject> dialog1_Gbj, dialog2_Gbj;
    Needed<RectTransform> dialog1_RT, dialog2_RT, arrow1_RT, arrow2_RT;
    Needed<Label> dialog1_Text, dialog2_Text;

    Balloon shown;
    float tailX = 0; // of the line that is shown
    Ref<GameObject> speaker;
    Vec2 margin;
    Ref<Camera> camera;
};
