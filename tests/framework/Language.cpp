#include "data/MetaInfoManager.h"
#include "data/TextTables.h"
#include "engine/StartOptions.h"
#include "framework/LabelParser.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "tests/TestGame.h"

TEST_CASE("Texts follow the language, which is kept, and an id without a text shows itself")
{
    TestGame game;
    MetaInfoManager::Load({ &MetaInfoManager::META_LOCALIZING_INFO },
        { { "LocalizingInfo", R"([{"localId":"Yes","ko":"예","en":"Yes","ja":"はい","zhs":"是","zht":"是的","th":"ใช่","vi":"Có","id":""}])" } });
    auto& label = game.Add<Label>(game.screen, "label", { 0, 0, 300, 100 });
    auto& parser = label.Object().Add<LabelParser>();
    parser.SetText("Y es");
    CHECK(label.Text() == "예");

    struct {
        int number;
        const char *code, *text;
    } cases[] = {
        { 10, "en", "Yes" },
        { 14, "en", "Yes" },
        { 6, "zhs", "是" },
        { 41, "zht", "是的" },
        { 20, "id", "" },
        { 36, "th", "ใช่" },
    };
    for (const auto& [number, code, text] : cases) {
        CAPTURE(number);
        std::string told;
        const Subscription listening = LocalUtils::OnLanguageChanged([&](const std::string& heard) { told = heard; });
        LocalUtils::SetLanguageType(static_cast<SystemLanguage>(number));
        CHECK(told == code);
        CHECK(LocalUtils::GetLocalText("Yes") == text);
        CHECK(SaveUtils::Get("selectLanguageKey", 0) == number);
    }
    CHECK(LocalUtils::GetLocalText("a finished text") == "a finished text");

    State<StartOptions>().language = "ja"; // for this run, whatever was chosen before
    LocalUtils::InitLanguageType();
    CHECK(LocalUtils::GetLocalText("Yes") == "はい");
    CHECK(SaveUtils::Get("selectLanguageKey", 0) == 36);
    LocalUtils::SetLanguageType(SystemLanguage::English); // until he chooses another one
    LocalUtils::InitLanguageType();
    CHECK(LocalUtils::GetLocalText("Yes") == "Yes");
}
