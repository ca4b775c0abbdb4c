#pragma once
#include "engine/Label.h"
#include "engine/Tween.h"
#include "framework/PopupManager.h"
#include "framework/ToastPlace.h"
#include <stdexcept>

// Shared messages that callers name instead of a text id; the name is the id.
NAMED_ENUM(LocalString, tosCantConfirm, alreadyClearBoss, cantEnterStage, lack_item, lackItem_2, skillLack, passiveSkillLack, petLack, stele_lack, chapter_name,
    costumeLack, ThisIsMaxLevel, alreadyReceiveReward, cantMerge, suggestMergeAwake, equipAutoSuccess, equipAutoFail, needClearMission, missionNotClear,
    empty_post, IsNotValidDeviceId, notice_refresh_error, connectingCheck, equipment_make_confirm, equipment_awake_warning)

struct ToastOptions {
    ToastPlace place = ToastPlace::middle;
    bool isDone = false; // jade: something has worked; else cinnabar: it can't be, or isn't yet
    bool isNews = false; // nobody has asked: it stays to be read, whatever he does meanwhile
    Name soundLocalId = "Sfx_UI_ToastPopup";
};

// A line that pops in, drifts upwards and fades. A new message replaces the one that it would cover, unless both tell of the same moment:
// then it stands above. There is one of each kind, and a window that opens later ends it. What denied something also ends with his next tap, once
// he has had the time to read it: what he does then may be possible.
class ToastBase : public CommonPopup {
public:
    void SetInfo(const std::string& localId, const ToastOptions& options);
    Box Place() const { return { place.x, place.y, place.width, place.height + drift }; } // that it takes on its way
    void OnSetUp() override;
    void OnEnabled() override;
    void OnFrame() override;
    FIELDS(CommonPopup, toastText, rectTransform, canvasGroup, doneStroke, refusedStroke)

protected:
    // The one instance of a kind, shown again if it has ended.
    template<class T> static Task<Ref<T>> Shared()
    {
        struct Only {
            Ref<T> toast;
        };
        if (!State<Only>().toast) {
            const Ref<T> opened = co_await PopupManager::CreatePopup<T>();
            if (!opened)
                throw std::runtime_error("There is no toast to show");
            State<Only>().toast = opened;
        }
        State<Only>().toast->Object().SetActive(true);
        co_return State<Only>().toast;
    }

private:
    static constexpr float drift = 30; // upwards

    void OnPopup(CommonPopup&);
    void EndEarly();
    void KeepApart();
    LifeTask Sound();

    Needed<Label> toastText;
    Needed<RectTransform> rectTransform;
    Needed<GameObject> doneStroke, refusedStroke;
    Ref<GroupAlpha> canvasGroup;
    Tween seq;
    std::uint64_t toldInFrame = 0;
    double readAt = 0;         // in real seconds
    bool isPassedOver = false; // he has gone on since
    bool isNews = false;
    Name sound; // still to be heard
    Box place;  // where it began
};

class ToastPopup : public ToastBase {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/ToastPopup",
        .depthTag = UIUtils::DEPTH_50,
        .isUnRelease = true,
        .isShowTriggered = false,
        .IsSaveWhenHidePopup = false,
        .CanHideUseBackButton = false };
    static Task<Ref<ToastPopup>> CreatePopup(std::string localId, ToastOptions options = {});
    static Task<Ref<ToastPopup>> CreatePopup(LocalString localString, ToastOptions options = {}) { return CreatePopup(EnumName(localString), options); }
    static Task<> OpenSample() { co_await CreatePopup(LocalString::ThisIsMaxLevel); }
};

// A number or a word that rises and fades: "+120". Taken from the pool, it goes back by itself, also with the screen that it stands on.
class FloatingText : public Component {
public:
    void SetInfo(const std::string& text); // an empty one keeps the text before

    void OnSetUp() override;
    void OnDisabled() override { Object().SetActive(false); }
    FIELDS(Component, floatingRT, text, canvasGroup, speed, duration, fadeInTime)

private:
    Ref<RectTransform> floatingRT;
    Ref<Label> text;
    Ref<GroupAlpha> canvasGroup;
    float speed = 10;        // units a second
    float duration = 1;      // seconds
    float fadeInTime = 0.1f; // of the fading at the end
};
