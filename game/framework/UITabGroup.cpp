#include "framework/UITabGroup.h"
#include "framework/TabStrip.h"
#include "framework/UIUtils.h"
#include <algorithm>

COMPONENT(UITabGroupBase)
COMPONENT(UITabGroupSmooth)

void UITabGroupBase::SetChildTabList()
{
    tabList.clear();
    for (UITabBase* tab : Object().GetAllInChildren<UITabBase>(GameObject::Hidden::Include))
        if (tab->IsOn()) {
            tab->SetTabGroup(this);
            tabList.push_back(tab);
        }
}

void UITabGroupBase::OnStarted()
{
    if (std::ranges::none_of(tabList, [](const auto& tab) { return tab->IsSelect(); }))
        Init();
}

void UITabGroupBase::Init(TabStart start)
{
    SetChildTabList();
    if (tabList.empty())
        return;
    if (start.needFirstKeyInit)
        key = tabList.front()->GetKey();
    InitSelection();
}

void UITabGroupBase::InitAt(const std::string& asked)
{
    if (!asked.empty() && !Refuses(asked))
        key = asked;
    Init();
}

void UITabGroupBase::InitSelection()
{
    const auto first = std::ranges::find_if(tabList, [](const auto& tab) { return tab->IsVisible(); });
    const std::string chosen = IsTabVisible(key) || first == tabList.end() ? key : (*first)->GetKey();
    SetTab(chosen, { .isForceRefresh = true });
}

bool UITabGroupBase::Refuses(const std::string& asked)
{
    if (!IsDisableKey(asked))
        return false;
    if (callbackDisableTab)
        callbackDisableTab(asked);
    return true;
}

bool UITabGroupBase::Select(const std::string& asked, bool isForceRefresh)
{
    UITabBase* tab = FindTab(asked);
    if (!tab || tab->IsDisable() || (tab->IsSelect() && !isForceRefresh))
        return false;
    const Ref<UITabBase> before = FindTab(key);
    key = asked;
    for (const auto& each : std::vector(tabList))
        if (each)
            each->SetTab(each->GetKey() == key);
    if (before && before.Get() != tab && before->Object().Rect())
        tab->SlideMarkFrom(*before);
    if (pages)
        pages->SetCase(key);
    if (auto* strip = Get<TabStrip>())
        strip->Reveal(tab->Object());
    return true;
}

void UITabGroupBase::SetTab(const std::string& asked, TabChoice choice)
{
    const std::string chosen = asked; // it may be the key of a tab that a callback changes
    if (Refuses(chosen))
        return;
    if (choice.isNotify && callbackCheckCondition && !callbackCheckCondition(chosen)) {
        if (callbackCheckConditionFailed)
            callbackCheckConditionFailed();
        return;
    }
    if (Select(chosen, choice.isForceRefresh) && choice.isNotify && callbackSetTab)
        callbackSetTab(chosen);
}

void UITabGroupBase::SetCheckCondition(std::function<bool(const std::string&)> checkCondition, Handler<> onFailed)
{
    callbackCheckCondition = std::move(checkCondition);
    callbackCheckConditionFailed = std::move(onFailed);
}

void UITabGroupBase::SetDisableKey(const std::string& asked, bool isRefused)
{
    std::erase(disabledTabKeys, asked);
    if (isRefused)
        disabledTabKeys.push_back(asked);
    if (UITabBase* tab = FindTab(asked))
        tab->ShowLock();
}

bool UITabGroupBase::IsDisableKey(const std::string& asked) const { return std::ranges::find(disabledTabKeys, asked) != disabledTabKeys.end(); }

UITabBase* UITabGroupBase::FindTab(const std::string& asked) const
{
    const auto found = std::ranges::find_if(tabList, [&](const auto& tab) { return tab && tab->GetKey() == asked; });
    return found == tabList.end() ? nullptr : found->Get();
}

void UITabGroupBase::SetTabVisible(const std::string& asked, bool isVisible)
{
    if (UITabBase* tab = FindTab(asked))
        tab->SetVisible(isVisible);
}

bool UITabGroupBase::IsTabVisible(const std::string& asked) const
{
    const UITabBase* tab = FindTab(asked);
    return tab && tab->IsVisible();
}

void UITabGroupBase::SetTitleColor(const std::string& selectedTabKey, Color selectedTabTitleColor, Color otherTabTitleColor)
{
    for (const auto& tab : tabList)
        if (tab)
            tab->SetTitleColor(tab->GetKey() == selectedTabKey ? selectedTabTitleColor : otherTabTitleColor);
}

void UITabGroupSmooth::InitSelection()
{
    UIUtils::Refresh(Object());
    if (const UITabBase* tab = FindTab(key); tab && handleTransform)
        handleTransform->Object().SetPosition(tab->Object().Position());
    UITabGroupBase::InitSelection();
}

void UITabGroupSmooth::SetTab(const std::string& asked, TabChoice choice)
{
    constexpr float seconds = 0.1f;
    const std::string chosen = asked, previous = key;
    if (Refuses(chosen) || !Select(chosen, choice.isForceRefresh))
        return;
    if (handleTransform && chosen != previous) {
        sequence.Kill();
        sequence = Tween::Start(Alive()).Append(To::Position(handleTransform->Object(), FindTab(chosen)->Object().Position(), seconds, Ease::Linear));
    }
    if (choice.isNotify && callbackSetTab)
        callbackSetTab(chosen);
}
