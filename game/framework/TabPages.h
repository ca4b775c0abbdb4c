#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Template.h"
#include "framework/SwitchComponent.h"
#include <map>

// A popup whose tabs belong to several features names a list of them, and each feature the template of its page, whose root is
// a CaseInitializer. A tab without a page isn't there.
//     using GrowthPages = TabPageList<CharacterTrainingType>;
//     TAB_PAGE(GrowthPages, CharacterTrainingType::Neidan, NeidanCaseInitializer, "templates/mastery/NeidanPage")
template<class Tab> using TabPageList = FeatureCalls<Tab, const char*()>;
#define TAB_PAGE(List, tab, Class, path)                                                   \
    static const List::Fill page##Class{ tab, +[] { return path; } };                      \
    static const NeededTemplates template##Class{ [] { return std::vector{ NeededTemplate::With<Class>(path) }; } };

// Shows one of them; each is made when it is opened for the first time.
class TabPages : public Component {
public:
    void Show(const char* path, const std::string& key);

private:
    std::map<std::string, Ref<CaseInitializer>> made;
};
