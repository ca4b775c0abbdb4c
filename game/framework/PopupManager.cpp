#include "framework/PopupManager.h"
#include "engine/DeveloperCommand.h"
#include "engine/Driver.h"
#include "engine/Input.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LayerManager.h"
#include "framework/UIButton.h"
#include "framework/VResources.h"
#include "framework/Windows.h"
#include <algorithm>
#include <ranges>
#include <stdexcept>

COMPONENT(PopupManager)

static void Raise(EventName name, CommonPopup& popup)
{
    EventUtils::TriggerEventListener(name);
    EventUtils::TriggerEventListener(name, popup);
}

CommonPopup* PopupManager::Find(Test isKind) const
{
    const auto found = std::ranges::find_if(popupList, [&](const auto& popup) { return popup && isKind(*popup); });
    return found == popupList.end() ? nullptr : found->Get();
}

Task<Ref<CommonPopup>> PopupManager::Open(const PopupKind* kind, std::string_view depthTag, Test isKind)
{
    std::shared_ptr<Template> loaded;
    try {
        loaded = co_await VResources::LoadWithIndicatorAsync<Template>(kind->path, kind->isUnRelease);
    } catch (const std::exception& error) {
        Log::Error(std::string("[PopupManager] ") + error.what());
    }
    PopupManager* manager = Instance();
    if (!loaded || !manager)
        co_return nullptr;
    if (kind->staysInFront)
        depthTag = std::max(depthTag, UIUtils::DEPTH_50);
    GameObject* parent = UIUtils::FindDepthParent(depthTag);
    if (!parent)
        throw std::runtime_error("No object of the scene has the tag " + std::string(depthTag));

    CommonPopup* popup = manager->Find(isKind);
    const CommonPopup* const shown = popup && popup->Object().IsActive() ? popup : nullptr;
    if (!popup || (shown && popup->CanDuplicatePopup())) {
        popup = GameUtils::Instance()->CreateObject(&loaded->Model(), parent)->Get<CommonPopup>();
        if (!popup || !isKind(*popup))
            throw std::runtime_error(std::string(kind->path) + " has no such popup at its root");
        manager->popupList.push_back(popup);
    }
    popup->kind = kind;
    if (popup != shown)
        popup->cameAt = GameTime::RealSeconds();
    popup->onCancel = {};
    popup->Object().SetParent(parent);
    popup->Object().SetActive(true);
    popup->Show();
    BringToFront(*popup);
    if (kind->isShowTriggered)
        Raise(EventName::PopupShow, *popup);
    co_return popup;
}

void PopupManager::HidePopup(CommonPopup* popup, PopupHiding hiding)
{
    if (!popup || !popup->Object().IsActive() || std::ranges::find(popupList, Ref<CommonPopup>(popup)) == popupList.end())
        return;
    popup->Hide(hiding.isForceNotSave);
    if (!hiding.sendHidePopupEvent)
        return;
    Raise(EventName::PopupHide, *popup);
    checkFirstAcquisitionShop();
}

void PopupManager::HidePopup(std::string_view className)
{
    for (const auto& popup : std::vector(popupList))
        if (popup && popup->KindName() == className)
            HidePopup(popup.Get());
}

void PopupManager::LeadTo(std::string_view className, std::string tab, std::string subTab)
{
    const PopupRegistration* found = PopupRegistration::Find(className);
    if (!found || refusesLocked(className))
        return;
    for (const auto& popup : std::vector(popupList))
        if (popup && popup->ClosesBeside() && popup->kind->depthTag > found->kind->depthTag)
            HidePopup(popup.Get());
    found->openAt(std::move(tab), std::move(subTab)).Forget();
}

bool PopupManager::IsOnPopup(std::string_view className) const
{
    return std::ranges::any_of(popupList, [&](const auto& popup) { return popup && popup->KindName() == className && popup->Object().IsActive(); });
}

bool PopupManager::IsOnPage(std::string_view className) const { return IsOnPopup(className) || IsInWindowOf(className); }

bool PopupManager::IsInWindowOf(std::string_view className) const
{
    return std::ranges::any_of(popupList, [&](const auto& popup) { return popup && popup->Object().IsActive() && popup->kind->page == className; });
}

std::string_view PopupManager::FindTabOfWindow(std::string_view className) const
{
    const auto window = std::ranges::find_if(
        popupList, [&](const auto& popup) { return popup && popup->Object().IsActive() && popup->kind->page == className && !popup->kind->pageTab.empty(); });
    return window == popupList.end() ? std::string_view() : (*window)->kind->pageTab;
}

bool PopupManager::StandsBeforeFight(bool areMessagesCounted) const
{
    return std::ranges::any_of(popupList, [=](const auto& popup) {
        if (!popup || !popup->Object().IsActive() || popup->KindName() == "MainUIButtonPopup" || passesBy(*popup))
            return false;
        const PopupKind& kind = *popup->kind;
        const bool isPage = kind.depthTag == UIUtils::DEPTH_30 || kind.depthTag == UIUtils::DEPTH_40;
        if (areMessagesCounted)
            return isPage;
        const bool isOffer = kind.depthTag == UIUtils::DEPTH_50 && kind.CanHideUseBackButton && IsWindow(*popup); // or what he won while he was away
        return (isPage || isOffer) && !IsMessage(*popup);
    });
}

Task<> PopupManager::UntilHidden(Ref<CommonPopup> popup)
{
    co_await GameTime::Until([popup] { return !popup || !popup->Object().IsActive(); });
}

void PopupManager::Preload(Name filePath) { VResources::Load<Template>(filePath); }
Task<> PopupManager::PreloadAsync(Name filePath) { co_await VResources::LoadAsync<Template>(filePath); }

void PopupManager::PopupAllDestroy()
{
    for (const auto& popup : std::exchange(popupList, {}))
        if (popup)
            popup->Object().Destroy();
}

void PopupManager::ClickBackButton()
{
    if (backSystemGlobalBlock)
        return;
    // "depth70" is never reached.
    for (const std::string_view depthTag : UIUtils::depthList | std::views::take(6) | std::views::reverse) {
        const GameObject* parent = UIUtils::FindDepthParent(depthTag);
        if (!parent)
            continue;
        for (CommonPopup* popup : parent->GetAllInChildren<CommonPopup>() | std::views::reverse) {
            if (auto* cover = popup->Object().GetInChildren<BackPresses>())
                return cover->Press();
            if (popup->IsBlockBackButton())
                return;
            if (popup->CanHideUseBackButton())
                return popup->OnClickCancelButton();
        }
    }
    askToQuit();
}

void PopupManager::OnFrame()
{
    if (Input::IsBackDown())
        ClickBackButton();
}

static std::vector<PopupRegistration>& Registered()
{
    static std::vector<PopupRegistration> all;
    return all;
}

const std::vector<PopupRegistration>& PopupRegistration::All() { return Registered(); }

const PopupRegistration* PopupRegistration::Find(std::string_view name)
{
    const auto found = std::ranges::find(Registered(), name, &PopupRegistration::name);
    return found != Registered().end() && found->hasPages() ? &*found : nullptr;
}

bool PopupRegistration::Add(PopupRegistration registration)
{
    auto& all = Registered();
    all.insert(std::ranges::upper_bound(all, registration.name, {}, &PopupRegistration::name), registration);
    return true;
}

// Lets the button that it stands in lead to another popup: <with kind="OpensPopup" popup="ShopPopup" tab="Summon" subTab="Tactics"/>
class OpensPopup : public Component {
public:
    void OnCreated() override
    {
        Get<UIButton>()->onClick.Add([this] { PopupManager::Instance()->LeadTo(popup, tab, subTab); });
    }
    FIELDS(Component, popup, tab, subTab)

private:
    std::string popup, tab, subTab;
};
COMPONENT(OpensPopup)

static const Fill popupsForDriver{ openPopups,
    +[] {
        std::vector<OpenPopup> open;
        for (const std::string_view depthTag : UIUtils::depthList)
            if (const GameObject* parent = UIUtils::FindDepthParent(depthTag))
                for (CommonPopup* popup : parent->GetAllInChildren<CommonPopup>())
                    open.push_back({ std::string(popup->KindName()), std::string(depthTag) });
        return open;
    } };

static const DeveloperCommand openByName{ "open", "NAME [TAB [INNER TAB]]: opens any popup by its class name, with plausible contents",
    [](const Arguments& arguments) {
        const PopupRegistration* popup = PopupRegistration::Find(arguments.Text(0));
        if (!popup)
            throw std::runtime_error("There is no popup " + arguments.Text(0));
        (arguments.Count() > 1 ? popup->openAt(arguments.Text(1), arguments.Text(2, "")) : popup->open()).Forget();
    } };
