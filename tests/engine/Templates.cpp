#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/Template.h"
#include <cstdio>
#include <cstring>
#include <doctest/doctest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
NAMED_ENUM(Mood, Calm, Wild)

class Lamp : public Component {
public:
    std::string text;
    Color color;
    float glow = 1;
    Mood mood = Mood::Calm;
    Ref<GameObject> holder;
    Event<> onClick;
    int setUps = 0;

    void OnSetUp() override { setUps++; }
    FIELDS(Component, text, color, glow, mood, holder, onClick, setUps)
};
class House : public Component {
public:
    Ref<Lamp> door;
    std::vector<Ref<Lamp>> rooms;
    Ref<GameObject> street;
    int lit = 0;

    void Light(int count) { lit += count; }
    void Close() { lit = 0; }
    FIELDS(Component, door, rooms, street)
    OPERATIONS(House, Component, Light, Close)
};
class Stove : public Component {
public:
    Needed<Lamp> fire;
    FIELDS(Component, fire)
};
COMPONENT(Stove)
class Flames : public Component {
public:
    Ref<Lamp> flame;
    FIELDS(Component, flame)
    OPERATIONS(Flames, Component, Close)
    void Close() {}
};
COMPONENT(Flames)
COMPONENT(Lamp)
COMPONENT(House)

struct Fixture {
    Context context;
    Fixture()
    {
        Log::SetEcho(false);
        Content::Replace("templates/styles.xml", R"(<styles>
  <colors gold="#D8A23C"/>
  <style name="warm" color="gold" glow="0.5"/>
  <style name="wild" style="warm" mood="Wild"/>
</styles>)");
        Content::Replace("templates/parts/Lantern.xml", R"(<Lamp width="100" height="40" left="10" onClick="Close">
  <Lamp name="flame" glow="3"/>
  <Area name="shelf" top="5" height="20"><children/></Area>
</Lamp>)");
    }
    GameObject& Load(std::string markup)
    {
        Content::Replace("templates/Test.xml", markup);
        loaded = Assets::Load<Template>("templates/Test");
        REQUIRE(loaded);
        return loaded->Model().Copy(nullptr);
    }
    // Of a program that ends over the template.
    std::vector<std::string> LastWords(const std::string& markup)
    {
        int words[2];
        REQUIRE(pipe(words) == 0);
        const pid_t program = fork();
        if (program == 0) {
            dup2(words[1], STDERR_FILENO);
            Load(markup);
            _exit(0);
        }
        close(words[1]);
        int end = 0;
        waitpid(program, &end, 0);
        CHECK(WEXITSTATUS(end) == 1);
        std::vector<std::string> lines;
        std::FILE* const read = fdopen(words[0], "r");
        for (char line[300]; std::fgets(line, sizeof line, read);)
            lines.emplace_back(line, std::strlen(line) - 1);
        std::fclose(read);
        return lines;
    }
    std::vector<std::string> Errors() const
    {
        std::vector<std::string> errors;
        for (const Log::Line& line : Log::Lines())
            if (line.level == Log::Level::Error)
                errors.push_back(line.text);
        return errors;
    }
    std::shared_ptr<Template> loaded;
};
}

TEST_CASE_FIXTURE(Fixture, "A template binds names, references, events and styles, and its building blocks can be filled and changed")
{
    GameObject& street = GameObject::Create("Street");
    GameObject& made = Load(R"xml(<House street="scene:Street" size="600 800">
  <Lantern name="door" text="open" flame.text="hot" flame.style="wild" click="Light(2); Light(3)" width="120">
    <Lamp name="rooms" text="first" holder="door"/>
  </Lantern>
  <Area margin="10 20 30 40">
    <Lamp name="rooms" color="#102030" active="false"/>
    <with kind="Lamp" text="beside" enabled="no"/>
  </Area>
</House>)xml");
    CHECK(Errors().empty());
    House& house = *made.Get<House>();
    CHECK(house.street.Get() == &street);
    REQUIRE(house.door);
    CHECK(house.door->text == "open");
    CHECK(house.door->setUps == 1);
    REQUIRE(house.rooms.size() == 2);
    CHECK(house.rooms[0]->holder.Get() == &house.door->Object());
    CHECK(house.rooms[0]->Object().Parent()->name == "shelf");
    CHECK_FALSE(house.rooms[1]->Object().IsActive());

    const Lamp& flame = *made.FindChild("flame")->Get<Lamp>();
    CHECK(flame.text == "hot");
    CHECK(flame.mood == Mood::Wild);
    CHECK(flame.glow == 0.5f);
    CHECK(flame.color == Color(Color32{ 0xD8, 0xA2, 0x3C }));

    house.door->onClick(); // the block's own call, then those of its user
    CHECK(house.lit == 5);

    CHECK(house.door->Object().Rect()->World() == Box{ -290, -20, 120, 40 });
    CHECK(made.FindChild("shelf")->Rect()->World() == Box{ -290, -5, 120, 20 });
    CHECK(made.Children()[1]->Rect()->World() == Box{ -290, -360, 560, 740 });
}

TEST_CASE_FIXTURE(Fixture, "Every mistake in a template is reported at once, with its line and what was probably meant; a missing part ends the program")
{
    const std::vector<std::string> errors = LastWords(R"xml(<House>
  <Lamp name="door" colour="#102030"/>
  <Lamp name="door"
        glow="bright"/>
  <Lampp/>
  <Lamp style="warn" click="Lihgt(2)" mood="Angry"/>
  <Lamp click="Light"/>
  <Lantern flme.glow="1" left="1" right="2" width="3"/>
  <Stove/>
  <ScrollView><with kind="ScrollView"/></ScrollView>
</House>)xml");
    const char* expected[] = {
        R"(templates/Test.xml:2: Lamp has no field "colour"; did you mean color?)",
        R"(templates/Test.xml:4: "bright" is no value for "glow")",
        R"(templates/Test.xml:5: there is no component or building block "Lampp"; did you mean Lamp?)",
        R"(templates/Test.xml:6: there is no style "warn"; did you mean warm?)",
        R"(templates/Test.xml:6: "Angry" is no value for "mood"; it takes Calm, Wild)",
        R"(templates/Test.xml:8: templates/parts/Lantern.xml has nothing called "flme"; did you mean flame?)",
        R"(templates/Test.xml:8: Lantern has two sides and a size; one of the three is too much)",
        R"(templates/Test.xml:10: there is "ScrollView" already: set its fields at the element itself)",
        R"(templates/Test.xml:3: two elements are called "door", and House has one field for them)",
        R"(templates/Test.xml:6: nothing at or above "Lamp" has an operation "Lihgt"; did you mean Light?)",
        R"(templates/Test.xml:7: House.Light needs an argument)",
        R"(templates/Test.xml:9: Stove needs an element called "fire")",
    };
    REQUIRE(errors.size() == std::size(expected));
    for (std::size_t i = 0; i < errors.size(); i++)
        CHECK(errors[i] == std::string("error: ") + expected[i]);
}

TEST_CASE_FIXTURE(Fixture, "Names inside building blocks fill fields too, and their user decides between several")
{
    const char* single = R"xml(<House><Area name="hall"><Lantern flame.name="door"/></Area><Lantern/></House>)xml";
    CHECK(Load(single).Get<House>()->door->glow == 3);
    CHECK(Errors().empty());
    Content::Replace("templates/Two.xml", R"xml(<Flames><Lantern/><Lantern/></Flames>)xml");
    CHECK(Assets::Load<Template>("templates/Two"));
    REQUIRE(Errors().size() == 1);
    CHECK(
        Errors()[0]
        == R"(templates/parts/Lantern.xml:2: two elements are called "flame", and Flames has one field for them; say which building block's is meant: flame.name="flame")");
}

TEST_CASE_FIXTURE(Fixture, "Things of the world have no rectangle, nor have those inside them")
{
    GameObject& made = Load(R"xml(<Object pos="1 2" tag="Stage"><with kind="House"/><Lamp pos="0 3 1" rotation="90" scale="2"/></Object>)xml");
    CHECK(Errors().empty());
    CHECK(made.Rect() == nullptr);
    const GameObject& lamp = made.Get<House>()->Object().Children()[0]->Get<Lamp>()->Object();
    CHECK(lamp.Position() == Vec3{ 1, 5, 1 });
    CHECK(lamp.LocalRotation() == Vec3{ 0, 0, 90 });
}
