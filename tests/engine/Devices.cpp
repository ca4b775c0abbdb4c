#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/StartOptions.h"
#include <doctest/doctest.h>
#include <filesystem>

TEST_CASE("A device keeps its id; another one can be played")
{
    std::string folder = "/tmp/quorvane-test-XXXXXX";
    REQUIRE(mkdtemp(folder.data()));
    const auto startWith = [&](const char* device) {
        const Context context;
        State<StartOptions>().dataFolder = folder;
        State<StartOptions>().deviceId = device;
        const std::string id = Device::Id();
        Loop::Quit();
        Loop::RunFrame(0.01);
        return id;
    };
    const std::string id = startWith("");
    CHECK(id.size() == 32);
    CHECK(startWith("second") == "second");
    CHECK(startWith("") == id);
    std::filesystem::remove_all(folder);
}

TEST_CASE("A system's locale is one of the game's languages or an unknown one")
{
    struct {
        const char* locale;
        SystemLanguage language;
    } cases[] = {
        { "ko", SystemLanguage::Korean },
        { "ko_KR.UTF-8", SystemLanguage::Korean },
        { "kok_IN", SystemLanguage::Unknown },
        { "C.UTF-8", SystemLanguage::English },
        { "zh_TW.UTF-8", SystemLanguage::ChineseTraditional },
        { "zh_CN", SystemLanguage::ChineseSimplified },
        { "zh", SystemLanguage::Chinese },
        { "", SystemLanguage::Unknown },
    };
    for (const auto& [locale, language] : cases) {
        CAPTURE(locale);
        CHECK(Device::LanguageOf(locale) == language);
    }
}

TEST_CASE("Only web pages and mails are opened, and the log keeps their secrets")
{
    const Context context;
    Log::SetEcho(false);
    for (const char* address : { "https://example.com/shop?token=secret", "HTTP://example.com", "mailto:help@example.com" }) {
        CAPTURE(address);
        CHECK(Device::OpenAddress(address));
    }
    CHECK(Log::Lines().front().text == "[Device] Opens https://example.com/shop");
    for (const char* address : { "file:///etc/passwd", "javascript:alert(1)", "https:evil", "http://a b", "mailto:", "-x", "", "http" }) {
        CAPTURE(address);
        CHECK_FALSE(Device::OpenAddress(address));
    }
}

TEST_CASE("The network can be taken away")
{
    const Context context;
    DeveloperCommand::Run("network none");
    CHECK(Device::GetReachability() == Reachability::None);
    DeveloperCommand::Run("network carrier");
    CHECK(Device::GetReachability() == Reachability::Carrier);
}
