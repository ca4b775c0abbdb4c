#pragma once
#include "engine/Label.h"

// Covers what the player hasn't opened yet and says what opens it; a tap says it again. With the id of a lock it goes by itself:
//     <LockCover lockId="MainUI_RightMenu_Guild"/>
class LockCover : public Component {
public:
    void SetLock(Name lockId);               // a row of "ContentsLockInfo"
    void SetText(const std::string& reason); // a lock of another kind; without a reason it is open
    void ClickLock();

    void OnEnabled() override;
    FIELDS(Component, _lockText, lockId)
    OPERATIONS(LockCover, Component, ClickLock)

private:
    void Refresh() { SetLock(lockId); }
    Needed<Label> _lockText;
    Name lockId;
};
