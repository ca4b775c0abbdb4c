#include "data/MetaInfoManager.h"
#include "engine/Audio.h"
#include "engine/Content.h"
#include "framework/SoundManager.h"
#include "framework/SoundPlayer.h"
#include "tests/TestGame.h"

namespace {
struct Sounds : TestGame {
    SoundManager& manager;
    Sounds() : manager(*SoundManager::Instance())
    {
        for (const char* name : { "a", "b", "road", "boss" })
            Content::Replace(std::string("sounds/test/") + name + ".sound", "SFX1");
    }
    std::string Heard() // the clips since the last time
    {
        std::string clips;
        for (const Audio::Played& one : Audio::TakePlayed())
            clips += one.sound.Text().substr(one.sound.Text().rfind('/') + 1) + " ";
        return clips;
    }
    void Effect(const char* name, Name tag) { manager.PlayWithFilePath(std::string("sounds/test/") + name, tag, 1, true); }
    void Music(const char* name, Name tag) { manager.PlayBgmWithFilePath(std::string("sounds/test/") + name, tag, 1); }
};
}

TEST_CASE_FIXTURE(Sounds, "Ten equal blows at once are heard as one; other sounds as often as they are played")
{
    for (int i = 0; i < 10; i++)
        Effect("a", "Battle"), Effect("b", "UI");
    CHECK(Heard() == "a b b b b b b b b b b ");
    Advance(0.2);
    Effect("a", "Battle");
    CHECK(Heard() == "a ");
}

TEST_CASE_FIXTURE(Sounds, "Switches and volumes silence what they are for")
{
    struct {
        bool onlyUI, isUIOn;
        float effects, voices;
        const char* heard;
    } cases[] = {
        { false, true, 1, 1, "a a a " },
        { true, true, 1, 1, "a " },
        { false, false, 1, 1, "a a " },
        { false, true, 0, 1, "a " },
        { false, true, 1, 0, "a a " },
    };
    for (const auto& [onlyUI, isUIOn, effects, voices, heard] : cases) {
        CAPTURE(heard);
        manager.SetOnlyUIOn(onlyUI), manager.SetUISoundOn(isUIOn);
        manager.SetEffVolume(effects), manager.SetVoiceVolume(voices);
        for (const char* tag : { "UI", "Default", "Voice" })
            Effect("a", tag);
        CHECK(Heard() == heard);
    }
}

TEST_CASE_FIXTURE(Sounds, "Top music silences the other, which is back after it; the latest request wins")
{
    Music("road", "BGM");
    Music("boss", "TOP BGM");
    Music("a", "BGM");        // waits
    Music("boss", "TOP BGM"); // goes on
    CHECK(Heard() == "road boss ");
    manager.OffTopBgm();
    CHECK(Heard() == "a ");

    Assets::SetDelay(0.5);
    Music("b", "BGM"); // has to be loaded
    Advance(0.2);
    Music("a", "BGM"); // at once
    Music("boss", "TOP BGM");
    manager.OffTopBgm();
    Advance(1);
    Assets::SetDelay(0);
    CHECK(Heard() == "boss a ");

    Music("boss", "TOP BGM");
    manager.SetBGMVolume(0, false);
    for (AudioSource* source : manager.Object().GetAllInChildren<AudioSource>())
        CHECK((source->label == "effects" || source->label == "voice" || source->Volume() == 0));
}

TEST_CASE_FIXTURE(Sounds, "The fight is silent as long as a page lies over it or the screen sleeps")
{
    Content::Replace("templates/test/Page.xml", "<PageSound/>");
    GameObject &hall = Show<PageSound>("templates/test/Page").Object(), &window = Show<PageSound>("templates/test/Page").Object();
    Effect("a", "Battle");
    hall.SetActive(false);
    Effect("a", "Battle");
    manager.SetOnlyUIOn(true);
    manager.SetOnlyUIOn(false);
    Effect("a", "Battle");
    CHECK(Heard() == "");
    window.SetActive(false);
    Effect("a", "Battle");
    CHECK(Heard() == "a ");
    manager.SetOnlyUIOn(true);
    window.SetActive(true);
    window.SetActive(false);
    Effect("b", "Battle");
    CHECK(Heard() == "");
}

TEST_CASE_FIXTURE(Sounds, "Of two pages with music the one that stays is heard, and the road after both")
{
    MetaInfoManager::LoadContent();
    Music("road", "BGM");
    Content::Replace("templates/test/Hall.xml", "<PageSound music=\"Bgm_Guild\"/>");
    Content::Replace("templates/test/Hideout.xml", "<PageSound music=\"Bgm_Ajito\"/>");
    GameObject &hall = Show<PageSound>("templates/test/Hall").Object(), &hideout = Show<PageSound>("templates/test/Hideout").Object();
    CHECK(Heard() == "road Bgm_Guild Bgm_Hideout ");
    hideout.SetActive(false);
    CHECK(Heard() == "Bgm_Guild ");
    hall.SetActive(false);
    CHECK(Heard() == "road ");
}

TEST_CASE_FIXTURE(Sounds, "A looper counts its sounds and ends when it is hidden")
{
    Content::Replace("templates/test/Drum.xml", R"(<SoundLooper soundSequence="sounds/test/a 0.5" loopCount="3"/>)");
    auto& looper = Show<SoundLooper>("templates/test/Drum");
    GameObject& object = looper.Object();
    looper.Play();
    Advance(2);
    CHECK(Heard() == "a a a ");
    object.SetActive(false);
    object.SetActive(true);
    looper.Play();
    Advance(0.6);
    object.SetActive(false);
    Advance(1);
    CHECK(Heard() == "a a ");
}
