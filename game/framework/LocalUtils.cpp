#include "framework/LocalUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/StartOptions.h"
#include "framework/EventUtils.h"
#include "framework/LabelParser.h"
#include "framework/LayerManager.h"
#include "framework/NumberUtils.h"
#include "framework/SaveUtils.h"
#include "framework/UIRoot.h"
#include <algorithm>
#include <stdexcept>

namespace {
constexpr std::string_view SELECT_LANGUAGE_KEY = "selectLanguageKey";

struct LanguageState {
    SystemLanguage current = SystemLanguage::Korean;
    Listeners<std::string> changed;
    Listeners<> complete;
};

struct Spoken {
    SystemLanguage language;
    const char *code, *culture;
};
constexpr Spoken spoken[] = {
    { SystemLanguage::English, "en", "en-US" },
    { SystemLanguage::Chinese, "zhs", "zh-Hans" },
    { SystemLanguage::Indonesian, "id", "id-ID" },
    { SystemLanguage::Japanese, "ja", "ja-JP" },
    { SystemLanguage::Korean, "ko", "ko-KR" },
    { SystemLanguage::Thai, "th", "th-TH" },
    { SystemLanguage::Vietnamese, "vi", "vi-VN" },
    { SystemLanguage::ChineseSimplified, "zhs", "zh-Hans" },
    { SystemLanguage::ChineseTraditional, "zht", "zh-Hant" },
};

const Spoken* Find(SystemLanguage language)
{
    const auto found = std::ranges::find(spoken, language, &Spoken::language);
    return found == std::end(spoken) ? nullptr : found;
}

const Spoken& Of(SystemLanguage language)
{
    const Spoken* found = Find(language);
    return found ? *found : spoken[0];
}

// The program was started with a language, which wins over the saved one.
bool IsForThisRun() { return !State<StartOptions>().language.empty(); }

void TellLanguage()
{
    LanguageState& state = State<LanguageState>();
    state.changed(LocalUtils::GetLanguageTypeToString());
    state.complete();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefrechChangeLanguage);
}

const Fill languageOfNumbers{ currentLanguage, &LocalUtils::CurrLanguage };
}

std::string LocalUtils::GetLocalText(std::string_view localId)
{
    const Name id = Name::Existing(localId); // a text that isn't an id must not be kept as one
    const std::string* text = id.IsEmpty() ? nullptr : findLocalText(id, CurrLanguage());
    return text ? *text : std::string(localId);
}

SystemLanguage LocalUtils::CurrLanguage() { return State<LanguageState>().current; }
std::string LocalUtils::GetShortCode(SystemLanguage language) { return Of(language).code; }
std::string LocalUtils::GetCultureString(SystemLanguage language) { return Of(language).culture; }
std::string LocalUtils::GetLanguageTypeToString() { return GetShortCode(CurrLanguage()); }
bool LocalUtils::IsGreaterChina() { return GetLanguageTypeToString().starts_with("zh"); }
bool LocalUtils::IsLocalizationOther() { return Find(CurrLanguage()); }

std::string LocalUtils::GetSelectedLanguageTypeString()
{
    SystemLanguage language = Device::Language();
    if (!IsForThisRun()) {
        language = static_cast<SystemLanguage>(SaveUtils::Get(SELECT_LANGUAGE_KEY, static_cast<int>(language)));
        SaveUtils::Set(SELECT_LANGUAGE_KEY, static_cast<int>(language));
    }
    State<LanguageState>().current = language;
    return GetShortCode(language);
}

void LocalUtils::InitLanguageType()
{
    GetSelectedLanguageTypeString();
    IsForThisRun() ? TellLanguage() : SetLanguageType(CurrLanguage());
}

void LocalUtils::SetLanguageType(SystemLanguage language)
{
    State<StartOptions>().language.clear(); // whoever chooses means more than this run
    State<LanguageState>().current = language;
    // The second store survives a sign-out.
    for (Preferences* store : { &Preferences::Player(), &Preferences::Device() }) {
        store->Set(SELECT_LANGUAGE_KEY, static_cast<int>(language));
        store->Save();
    }
    TellLanguage();
}

void LocalUtils::RefreshLanguage()
{
    const UIRoot* root = State<Scene>().Find<UIRoot>();
    if (!root)
        return;
    for (LabelParser* parser : root->Object().GetAllInChildren<LabelParser>(GameObject::Hidden::Include))
        parser->Refresh();
    for (StringFormatter* formatter : root->Object().GetAllInChildren<StringFormatter>(GameObject::Hidden::Include))
        formatter->RefreshOriginFormat();
}

Subscription LocalUtils::OnLanguageChanged(std::function<void(std::string)> listener) { return State<LanguageState>().changed.Add(std::move(listener)); }
Subscription LocalUtils::OnComplete(std::function<void()> listener) { return State<LanguageState>().complete.Add(std::move(listener)); }

static const DeveloperCommand switchLanguage{ "language", "CODE: en, ko, ja, zhs, zht, th, vi or id",
    [](const Arguments& arguments) {
        const auto found = std::ranges::find(spoken, arguments.Text(0), [](const Spoken& one) { return std::string(one.code); });
        if (found == std::end(spoken))
            throw std::runtime_error("The game speaks en, ko, ja, zhs, zht, th, vi and id");
        LocalUtils::SetLanguageType(found->language);
        LocalUtils::RefreshLanguage();
    } };

static const DeveloperCommand showText{ "text", "KEY: a text in the present language",
    [](const Arguments& arguments) { return LocalUtils::GetLocalText(arguments.Text(0)); } };
