#include "engine/DeveloperCommand.h"
#include "engine/Driver.h"
#include "engine/Image.h"
#include "engine/Json.h"
#include "engine/Task.h"
#include "engine/Widgets.h"
#include "tests/TestGame.h"

namespace {
int answersToCome = 0;
const DeveloperCommand add{ "add", "A B: their sum",
    [](const Arguments& a) { return a.Text(2, "") + std::to_string(static_cast<int>(a.Number(0) + a.Number(1))); } };
}

TEST_CASE("Each command is answered by one line that says what came of it or what would have helped")
{
    TestGame game;
    Driver driver([] { Loop::RunFrame(1.0 / 60); });
    game.Add<Image>(game.screen, "buyButton", { 100, 200, 300, 100 }).Object().Add<PushButton>();
    struct {
        const char* command;
        const char* answer;
    } cases[] = {
        { "tap buyButton", R"({"ok":true,"took":"Screen/buyButton"})" },
        { "tap 150 250", R"({"ok":true,"took":"Screen/buyButton"})" },
        { "tap buyBotton", R"({"ok":false,"error":"nothing is called \"buyBotton\"; did you mean buyButton?"})" },
        { "read buyButton",
            R"({"ok":true,"path":"Screen/buyButton","kind":"PushButton","text":"","color":"#FFFFFFFF","enabled":true,"x":100,"y":200,"width":300,"height":100})" },
        { "do add 3 4 \"the sum is \"", R"({"ok":true,"answer":"the sum is 7"})" },
        { "do add 3 four", R"({"ok":false,"error":"\"four\" is no number; add A B: their sum"})" },
        { "do addd 3 4", R"({"ok":false,"error":"there is no command \"addd\"; did you mean add?"})" },
        { "advnce 3", R"({"ok":false,"error":"there is no command \"advnce\"; \"help\" lists them; did you mean advance?"})" },
        { "  # a remark", "" },
        { " ", R"({"ok":true})" },
    };
    for (const auto& [command, answer] : cases) {
        CAPTURE(command);
        CHECK(driver.Answer(command) == answer);
    }
    CHECK(driver.FailureCount() == 4);
}

TEST_CASE("Virtual time stands still while a request waits for its answer, and quitting waits for the last save")
{
    TestGame game;
    int frames = 0;
    Driver driver([&] { frames++, Loop::RunFrame(1.0 / 60); });
    const Fill lateServer{ awaitAnswers, +[](double) { return answersToCome > 0 && answersToCome-- > 0; } };
    answersToCome = 20;
    driver.Answer("advance 2 frames nowait");
    CHECK(answersToCome == 20);
    driver.Answer("advance 1");
    CHECK(answersToCome == 0);
    CHECK(GameTime::RealSeconds() == doctest::Approx(62.0 / 60));
    Loop::BeforeQuit([&] { return frames >= 100; });
    CHECK(driver.Answer("quit") == R"({"ok":true})");
    CHECK(frames == 100);
    CHECK(Loop::IsQuitting());
}
