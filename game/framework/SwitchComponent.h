#pragma once
#include "engine/GameObject.h"
#include <string>
#include <vector>

// Pages of a popup: a SwitchComponent shows the one of its children whose key is set, and the page fills itself.

// Base of what fills a page, each time it is shown.
class CaseInitializer : public Component {
public:
    virtual void Init(std::string key) = 0;
};

class CaseComponent : public Component {
public:
    const std::string& GetKey() const { return key; }
    void Refresh(const std::string& key);

    void OnSetUp() override;
    FIELDS(Component, key, caseInitializer)

private:
    std::string key;
    Ref<CaseInitializer> caseInitializer;
};

class SwitchComponent : public Component {
public:
    void SetCase(std::string key); // the empty text means the first page; a key without a page hides all
    const std::string& GetCurrentCaseKey() const { return currentKey; }
    const std::vector<Ref<CaseComponent>>& GetCaseComponents() const { return caseComponents; }
    void ResetCase(); // after pages were added

    void SetChildDisable();
    void SetChildEnable();
    void SetChildOnlyFirstEnable();

    void OnCreated() override { ResetCase(); }
    FIELDS(Component, isSliding)
    OPERATIONS(SwitchComponent, Component, SetCase)

private:
    std::vector<Ref<CaseComponent>> caseComponents;
    std::string currentKey;
    bool isSliding = false; // a new page comes from the side where its tab lies
};
