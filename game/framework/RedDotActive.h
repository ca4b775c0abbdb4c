#pragma once
#include "engine/GameObject.h"

// A badge that follows one of the game's red dots:
//     <RoundButton label.text="ui_mail"><with kind="RedDotActive" redDotTag="MailAni" redDotObject="badge"/></RoundButton>
class RedDotActive : public Component {
public:
    void ChangeTag(Name tag); // "Default": it never shows
    void RefreshRedDot(bool isActive);

    void OnEnabled() override { ChangeTag(redDotTag); }
    void OnDisabled() override { redDotDisposable = {}; }
    FIELDS(Component, redDotTag, redDotObject, isOnlyReason)

private:
    Name redDotTag = "Default";
    Needed<GameObject> redDotObject; // the marker; not the object that carries this
    bool isOnlyReason = false;       // to press the button that carries this: it refuses without
    Subscription redDotDisposable;
};
