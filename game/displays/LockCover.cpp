#include "displays/LockCover.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "player/ContentsLockUtils.h"

COMPONENT(LockCover)

void LockCover::OnEnabled()
{
    if (!lockId)
        return;
    EventUtils::Listen(Shown(), EventName::RefreshContentLock, { this, &LockCover::Refresh });
    Refresh();
}

void LockCover::SetLock(Name id)
{
    lockId = id;
    SetText(ContentsLockUtils::CanEnterContents(id) ? "" : ContentsLockUtils::GetLockText(id));
}

void LockCover::SetText(const std::string& reason)
{
    _lockText->SetText(reason);
    Object().SetActive(!reason.empty());
}

void LockCover::ClickLock() { ToastPopup::CreatePopup(lockId ? ContentsLockUtils::GetLockMsg(lockId) : _lockText->Text()).Forget(); }
