#pragma once
#include "engine/Template.h"
#include "framework/CommonPopup.h"
#include "framework/SingletonBehaviour.h"
#include <string>
#include <vector>

inline FeatureCall<void()> checkFirstAcquisitionShop{ "checkFirstAcquisitionShop" }; // opens an offer that waits for its moment
inline FeatureCall<void()> askToQuit{ "askToQuit" };                                 // on the main screen only

struct PopupHiding {
    bool isForceNotSave = false; // also for a kind that saves when it closes
    bool sendHidePopupEvent = true;
};

// Opens, hides and finds every popup. A hidden one is kept and shown again by the next opening of its kind.
//     const Ref<HelpPopup> popup = co_await PopupManager::CreatePopup<HelpPopup>();
class PopupManager : public SingletonBehaviour<PopupManager> {
public:
    // The popup is on top of its depth and its opening motion has begun; the caller fills it now. With the template in the
    // cache that happens within the call. Empty when there is no template.
    template<class T>
    static Task<Ref<T>> CreatePopup(std::string_view depthTag = T::kind.depthTag)
    {
        const Ref<CommonPopup> popup = co_await Open(&T::kind, depthTag, IsKind<T>);
        co_return static_cast<T*>(popup.Get());
    }
    // The same, and its SetInfo gets the arguments.
    template<class T, class... Args>
    static Task<Ref<T>> ShowPopup(Args... args)
    {
        const Ref<T> popup = co_await CreatePopup<T>();
        if (popup)
            popup->SetInfo(std::move(args)...);
        co_return popup;
    }
    static Task<> UntilHidden(Ref<CommonPopup> popup); // at once for one that doesn't show
    // Nothing happens for a popup that doesn't show.
    void HidePopup(CommonPopup* popup, PopupHiding hiding = {});
    void HidePopup(std::string_view className); // for those who don't know the class
    template<class T> void HidePopup(PopupHiding hiding = {}) { HidePopup(FindPopup<T>(), hiding); }
    // From a button of one to another: what would cover that one closes. A menu that is still locked stays so, and says what opens it.
    void LeadTo(std::string_view className, std::string tab = {}, std::string subTab = {});

    template<class T> T* FindPopup() const { return static_cast<T*>(Find(IsKind<T>)); } // shown or hidden
    template<class T> bool IsExistPopup() const { return FindPopup<T>(); }
    template<class T> bool IsOnPopup() const { return FindPopup<T>() && FindPopup<T>()->Object().IsActive(); }
    bool IsOnPopup(std::string_view className) const;
    bool IsOnPage(std::string_view className) const;                    // or in a window that belongs to it
    bool IsInWindowOf(std::string_view className) const;                // one that belongs to it lies over that page
    std::string_view FindTabOfWindow(std::string_view className) const; // to which that window belongs; empty: to none
    bool IsOnPopup() const { return !popupList.empty(); }               // any was ever created
    bool IsPageOpen() const { return StandsBeforeFight(true); }         // a menu's page or a window stands before the fight; the bar at the foot doesn't count
    bool IsPlayerElsewhere() const { return StandsBeforeFight(false); } // the same without questions and messages, after which he looks at the fight again
    const std::vector<Ref<CommonPopup>>& Popups() const { return popupList; }

    static void Preload(Name filePath);
    static Task<> PreloadAsync(Name filePath);
    void PopupAllDestroy();

    // The back key closes the topmost popup that allows it; on the main screen with none left it asks whether to quit.
    void ClickBackButton();
    void SetBackSystemBlock(bool isBlock) { backSystemGlobalBlock = isBlock; }
    bool BackSystemGlobalBlock() const { return backSystemGlobalBlock; }
    void OnFrame() override;

private:
    using Test = bool (*)(CommonPopup&);
    template<class T> static bool IsKind(CommonPopup& popup) { return dynamic_cast<T*>(&popup); }
    static Task<Ref<CommonPopup>> Open(const PopupKind* kind, std::string_view depthTag, Test isKind);
    CommonPopup* Find(Test isKind) const;
    bool StandsBeforeFight(bool areMessagesCounted) const; // anything does

    std::vector<Ref<CommonPopup>> popupList; // in order of creation
    bool backSystemGlobalBlock = false;
};

// Every popup class by its name: what opens it from a button, a link or a script. That is its own CreatePopup(), or where this needs
// to be told what to show, `static Task<> OpenSample()` with plausible contents. One whose pages come from other features says with
// `static bool HasPages()` whether there is anything in it.
struct PopupRegistration {
    std::string_view name;
    const PopupKind* kind;
    Task<> (*open)();
    Task<> (*openAt)(std::string tab, std::string subTab); // the same for one that has no tabs
    Task<Ref<CommonPopup>> (*create)();                    // without any contents
    bool (*hasPages)();

    static const std::vector<PopupRegistration>& All();          // by name
    static const PopupRegistration* Find(std::string_view name); // null also for one without anything in it
    static bool Add(PopupRegistration registration);
    template<class T>
    static Task<> Open()
    {
        if constexpr (requires { T::OpenSample(); })
            co_await T::OpenSample();
        else if constexpr (requires { T::CreatePopup(); })
            co_await T::CreatePopup();
        else
            co_await PopupManager::CreatePopup<T>();
    }
    template<class T>
    static Task<> OpenAt(std::string tab, std::string subTab)
    {
        if constexpr (requires { T::CreatePopup(tab, subTab); })
            co_await T::CreatePopup(std::move(tab), std::move(subTab));
        else if constexpr (requires { T::CreatePopup(tab); })
            co_await T::CreatePopup(std::move(tab));
        else
            co_await Open<T>();
    }
    template<class T>
    static Task<Ref<CommonPopup>> Create()
    {
        co_return co_await PopupManager::CreatePopup<T>();
    }
    template<class T>
    static bool HasPages()
    {
        if constexpr (requires { T::HasPages(); })
            return T::HasPages();
        return true;
    }
};
#define POPUP(Class)                                                                                                     \
    COMPONENT(Class)                                                                                                     \
    static const bool isPopup##Class = PopupRegistration::Add({ #Class, &Class::kind, &PopupRegistration::Open<Class>, &PopupRegistration::OpenAt<Class>, \
                                                                &PopupRegistration::Create<Class>, &PopupRegistration::HasPages<Class> }); \
    static const NeededTemplates template##Class{ [] { return std::vector{ NeededTemplate::With<Class>(Class::kind.path) }; } };
