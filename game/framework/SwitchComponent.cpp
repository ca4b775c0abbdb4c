#include "framework/SwitchComponent.h"
#include "framework/SlideMotion.h"

static constexpr float slideWay = 40;

COMPONENT(CaseComponent)
COMPONENT(SwitchComponent)

void CaseComponent::OnSetUp()
{
    if (!caseInitializer)
        caseInitializer = Get<CaseInitializer>();
}

void CaseComponent::Refresh(const std::string& shownKey)
{
    const bool isShown = shownKey == key;
    Object().SetActive(isShown);
    if (isShown && caseInitializer)
        caseInitializer->Init(key);
}

void SwitchComponent::ResetCase()
{
    caseComponents.clear();
    for (GameObject* child : Object().Children())
        if (auto* page = child->Get<CaseComponent>())
            caseComponents.push_back(page);
}

void SwitchComponent::SetCase(std::string key)
{
    if (caseComponents.empty()) // it wasn't created yet
        ResetCase();
    if (caseComponents.empty())
        return;
    const std::string before = std::exchange(currentKey, key.empty() ? caseComponents.front()->GetKey() : key);
    float from = 0;
    for (const auto& page : std::vector(caseComponents)) {
        if (!page)
            continue;
        page->Refresh(currentKey);
        if (page->GetKey() == currentKey && isSliding && before != currentKey && !before.empty())
            page->Object().GetOrAdd<SlideMotion>().From(from > 0 ? from : -slideWay);
        if (page->GetKey() == before)
            from = slideWay; // those behind it come from the right
    }
}

void SwitchComponent::SetChildDisable()
{
    for (GameObject* child : std::vector(Object().Children()))
        child->SetActive(false);
}

void SwitchComponent::SetChildEnable()
{
    for (GameObject* child : std::vector(Object().Children()))
        child->SetActive(true);
}

void SwitchComponent::SetChildOnlyFirstEnable()
{
    SetChildEnable();
    bool isFirst = true;
    for (GameObject* child : std::vector(Object().Children()))
        if (child->Get<CaseComponent>())
            child->SetActive(std::exchange(isFirst, false));
}
