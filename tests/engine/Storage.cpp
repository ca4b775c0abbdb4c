#include "engine/Context.h"
#include "engine/Files.h"
#include "engine/KeptJson.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Preferences.h"
#include "engine/StartOptions.h"
#include <doctest/doctest.h>
#include <filesystem>
#include <limits>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
struct DataFolder {
    std::string path = "/tmp/quorvane-test-XXXXXX";
    DataFolder() { REQUIRE(mkdtemp(path.data())); }
    ~DataFolder() { std::filesystem::remove_all(path); }
};

// One start of the program on a folder.
struct Run {
    Context context;
    explicit Run(const DataFolder& folder)
    {
        Log::SetEcho(false);
        State<StartOptions>().dataFolder = folder.path;
    }
};
}

TEST_CASE("Preferences come back after a restart as they were set")
{
    const DataFolder folder;
    const std::string text = "한글 \"quoted\"\n";
    {
        const Run run(folder);
        auto& preferences = Preferences::Player();
        preferences.Set("yes", true);
        preferences.Set("int", -5);
        preferences.Set("long", std::numeric_limits<std::int64_t>::max());
        preferences.Set("float", 0.1f);
        preferences.Set("text", text);
        Preferences::Device().Set("language", 23);
        Loop::Quit();
        Loop::RunFrame(0.01);
    }
    {
        const Run run(folder);
        auto& preferences = Preferences::Player();
        CHECK(preferences.Get("yes", false));
        CHECK(preferences.Get("int", 0) == -5);
        CHECK(preferences.Get<std::int64_t>("long") == std::numeric_limits<std::int64_t>::max());
        CHECK(preferences.Get("long", 7) == 7);
        CHECK(preferences.Get("float", 0.0f) == 0.1f);
        CHECK(preferences.Get<std::string>("text") == text);
        CHECK(preferences.Get("missing", 1.5f) == 1.5f);
        preferences.DeleteAll();
        preferences.Save();
    }
    const Run run(folder);
    CHECK_FALSE(Preferences::Player().Has("yes"));
    CHECK(Preferences::Device().Get("language", 0) == 23);
}

TEST_CASE("A change is written within a second, and at once when the program is paused")
{
    const DataFolder folder;
    const Run run(folder);
    const auto onDisk = [] { return Preferences("preferences.json").Get("count", 0); };
    Preferences::Player().Set("count", 1);
    for (int i = 0; i < 60; i++)
        Loop::RunFrame(1.0 / 60);
    CHECK(onDisk() == 1);
    Preferences::Player().Set("count", 2);
    Loop::SetPaused(true);
    Loop::RunFrame(0.1);
    CHECK(onDisk() == 2);
}

TEST_CASE("Killed in the middle of writing, the program finds the former file whole")
{
    const DataFolder folder;
    const Run run(folder);
    const std::string versions[] = { std::string(4'000'000, 'a'), std::string(4'000'000, 'b') };
    REQUIRE(Files::Write("file", versions[0]));
    for (int i = 0; i < 12; i++) {
        const pid_t child = fork();
        if (child == 0)
            for (int count = 1;; count++)
                Files::Write("file", versions[count % 2]);
        usleep(5'000 + i * 700);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const auto found = Files::Read("file");
        CHECK((found == versions[0] || found == versions[1]));
    }
}

TEST_CASE("A store that can't be read costs its values, not the program")
{
    const DataFolder folder;
    const Run run(folder);
    REQUIRE(Files::Write("preferences.json", "{\"a\":1"));
    CHECK(Preferences::Player().Get("a", 0) == 0);
    CHECK(Files::Read("preferences.json.broken") == "{\"a\":1");
    CHECK(Log::Count(Log::Level::Error) == 1);
}

TEST_CASE("A kept file that can't be read counts as none, and the log says so once")
{
    const DataFolder folder;
    const Run run(folder);
    CHECK(ReadKeptJson("payments.json").IsMissing());
    CHECK(Log::Count(Log::Level::Error) == 0);
    REQUIRE(Files::Write("payments.json", "[1,"));
    CHECK(ReadKeptJson("payments.json").IsMissing());
    CHECK(ReadKeptJson("payments.json").IsMissing());
    CHECK(Log::Count(Log::Level::Error) == 1);
    CHECK(Files::Read("payments.json.broken") == "[1,");
}

TEST_CASE("Files stay inside the data folder")
{
    const DataFolder folder;
    const Run run(folder);
    const std::string bytes("a\0b\r\n", 5);
    CHECK(Files::Write("GameData/B.json", bytes));
    CHECK(Files::Write("GameData/A.json", ""));
    CHECK(Files::Write("GameData/C.txt", "c"));
    CHECK(Files::Read("GameData/B.json") == bytes);
    CHECK(Files::List("GameData", ".json") == std::vector<std::string>{ "GameData/A.json", "GameData/B.json" });
    for (const char* name : { "../outside", "GameData/../../outside", "/tmp/outside", "" }) {
        CAPTURE(name);
        CHECK_FALSE(Files::Write(name, "x"));
        CHECK_FALSE(Files::Read(name));
        CHECK_FALSE(Files::Delete(name));
    }
    CHECK(Files::Delete("GameData/B.json"));
    CHECK_FALSE(Files::Read("GameData/B.json"));
}
