#include "framework/DynamicFallbackManager.h"
#include "engine/Preferences.h"
#include "framework/LocalUtils.h"

COMPONENT(DynamicFallbackManager)

namespace {
struct FontSet {
    const char *code, *path, *name;
    const char* letters; /* the forms of Han letters */
};
constexpr FontSet others{ "", "fonts/latin", "Vevaraduder_Set_02", "en" };
constexpr FontSet sets[] = {
    { "ko", "fonts/east", "Vevaraduder_Set_01", "ko" },
    { "th", "fonts/thai", "Vevaraduder_Set_04", "th" },
    { "ja", "fonts/east", "Vevaraduder_Set_03", "ja" },
    { "zhs", "fonts/east", "Vevaraduder_Set_03", "zh-Hans" },
    { "zht", "fonts/east", "Vevaraduder_Set_03", "zh-Hant" },
    { "vi", "fonts/latin", "Vevaraduder_Set_02", "vi" },
};

const FontSet& SetOf(std::string_view code)
{
    for (const FontSet& set : sets)
        if (set.code == code)
            return set;
    return others;
}
}

std::string DynamicFallbackManager::GetCurrentCountryCode()
{
    const int saved = Preferences::Device().Get("selectLanguageKey", -1);
    return LocalUtils::GetShortCode(saved == -1 ? Device::Language() : static_cast<SystemLanguage>(saved));
}

std::string DynamicFallbackManager::GetFontName() { return SetOf(GetCurrentCountryCode()).name; }

void DynamicFallbackManager::OnCreated()
{
    SingletonBehaviour::OnCreated();
    mainFont = Assets::Load<Font>("fonts/main");
    UpdateFallback01(GetCurrentCountryCode());
}

void DynamicFallbackManager::OnEnabled()
{
    Shown().Keep(LocalUtils::OnLanguageChanged([this](const std::string& code) { UpdateFallbackOrder(code); }));
}

void DynamicFallbackManager::UpdateFallback01(const std::string& langCode)
{
    if (!mainFont)
        return;
    const FontSet& set = SetOf(langCode);
    const int texts = mainFont->SetFallbacks({ Assets::Load<Font>(set.path) }, set.letters);
    Log::Info("[Fallback] " + langCode + "에 맞춰 폴백 순서를 변경했습니다. (" + std::to_string(texts) + "개 텍스트 갱신)");
}
