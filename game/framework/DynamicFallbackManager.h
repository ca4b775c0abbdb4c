#pragma once
#include "engine/Font.h"
#include "framework/SingletonBehaviour.h"

// Gives the font of all texts the letters that fit the player's language.
class DynamicFallbackManager : public SingletonBehaviour<DynamicFallbackManager> {
public:
    static std::string GetCurrentCountryCode(); // "ko"
    static std::string GetFontName();
    void UpdateFallback01(const std::string& langCode);
    void UpdateFallbackOrder(const std::string& langCode) { UpdateFallback01(langCode); }

    void OnCreated() override;
    void OnEnabled() override;

private:
    FontRef mainFont;
};
