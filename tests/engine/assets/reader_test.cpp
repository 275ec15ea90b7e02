/*
 * Checks how XML files become linked records and object templates, and which mistakes are told
 * about bad ones. The small classes at the top give the reader fields of many kinds: numbers,
 * lists, owned records and references in both directions. A test hands its texts to Files, loads
 * from the store it returns, and then either follows the references or compares the list of
 * mistakes. In those lists the wording, the line numbers and the order all count.
 */
#include <gmock/gmock.h>

#include "engine/assets/memory_store.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/math/curve.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The names also appear in a mistake's text, "Up" is no Side (None, Left, Right), so a new value
// here changes an expectation below.
ENUM(Side, int32_t, None, Left, Right);

struct Variable : Asset {
    float Initial = 0;
    static void Fields(auto&& f) { f(Member<&Variable::Initial>); }
};
static_assert(Registered<Variable>);

struct Task : Asset {
    Ref<Task> Next;
    // Elements written side by side where a Task is expected are chained through Next, so a file
    // needs to write Next only to lead elsewhere.
    static void Fields(auto&& f) { f(Member<&Task::Next>, LinksList); }
};

struct Wait : Task {
    Ref<Variable> Seconds;
    static void Fields(auto&& f) {
        // Takes over the fields of the base, without which a Wait in a file could have no Next.
        f(Extends<Wait, Task>);
        f(Member<&Wait::Seconds>);
    }
};
static_assert(Registered<Wait>);

struct Branch : Task {
    Ref<Task> True, False;
    static void Fields(auto&& f) {
        f(Extends<Branch, Task>);
        f(Member<&Branch::True>);
        f(Member<&Branch::False>);
    }
};
static_assert(Registered<Branch>);

struct Level {
    int Price = 0;
    // Optional, to tell an empty label from one that is not written: Label="" gives "", a missing
    // attribute gives nullopt.
    std::optional<std::string> Label;
    static void Fields(auto&& f) {
        f(Member<&Level::Price>);
        f(Member<&Level::Label>);
    }
};

/// Plain records of several classes in one list.
struct Effect : Asset {
    float Strength = 1;
    static void Fields(auto&& f) { f(Member<&Effect::Strength>); }
};
static_assert(Registered<Effect>);
struct Glow : Effect {
    Side From = Side::None;
    static void Fields(auto&& f) {
        f(Extends<Glow, Effect>);
        f(Member<&Glow::From>);
    }
};
static_assert(Registered<Glow>);

// Skill and Gun refer to each other, so one of them has to be declared ahead.
struct Gun;

struct Skill : Asset {
    std::string id;
    Ref<Task> Start;
    // What a file gives replaces these defaults and is not added to them: "20 22.5" leaves two
    // values, not five.
    std::vector<float> Ranges{1, 2, 3};
    std::vector<Level> Levels;
    // Holds pointers, so that a Glow in the list keeps its class and its own field From.
    std::vector<Owned<Effect>> Effects;
    Curve Falloff;
    // Needs the namespace because the member has the same name as the class and hides it; Skill in
    // Gun is the same case.
    Ref<Engine::Gun> Gun;
    Ref<SceneObject> Model;
    static void Fields(auto&& f) {
        f(Member<&Skill::id>);
        f(Member<&Skill::Start>);
        f(Member<&Skill::Ranges>);
        f(Member<&Skill::Levels>);
        f(Member<&Skill::Effects>);
        f(Member<&Skill::Falloff>);
        f(Member<&Skill::Gun>);
        f(Member<&Skill::Model>);
    }
};

struct Gun : Component {
    float Range = 5;
    Ref<SceneObject> Muzzle;
    Ref<Gun> Partner;
    Ref<Engine::Skill> Skill;
    static void Fields(auto&& f) {
        f(Member<&Gun::Range>);
        f(Member<&Gun::Muzzle>);
        f(Member<&Gun::Partner>);
        f(Member<&Gun::Skill>);
    }
};
static_assert(Registered<Skill>);
static_assert(Registered<Gun>);

struct Trigger : Component {
    using Requires = Gun;
};
static_assert(Registered<Trigger>);

class ReaderTest : public TestWorld {
protected:
    /// The store that holds these files.
    MemoryStore& Files(std::map<std::string, std::string> files) {
        // The store has to live as long as the assets taken from it are used. A second call in the
        // same test replaces it.
        store_ = std::make_shared<MemoryStore>(std::move(files));
        return *store_;
    }

private:
    std::shared_ptr<MemoryStore> store_;
};

}  // namespace

TEST_F(ReaderTest, ReadsRecordsWithAllKindsOfFields) {
    // Levels are wrapped in an element named after their field, while Glow and Effect stand
    // directly in the Skill and find the list Effects by their class.
    auto& files = Files({{"Skills/Fire.xml", R"(
        <Skill id="Fire" Ranges="20 22.5">
          <Levels>
            <Level Price="150" Label=""/>
            <Level Price="250"/>
          </Levels>
          <Glow From="Left"/>
          <Effect Strength="3"/>
          <Falloff keys="0 1; 1 0"/>
        </Skill>)"}});
    const Skill& fire = *files.Load<Skill>("Skills/Fire");
    EXPECT_EQ(fire.AssetName, "Skills/Fire");
    EXPECT_EQ(fire.id, "Fire");
    EXPECT_THAT(fire.Ranges, ElementsAre(20, 22.5));
    ASSERT_EQ(fire.Levels.size(), 2u);
    EXPECT_EQ(fire.Levels[0].Label, "");
    EXPECT_EQ(fire.Levels[1].Label, std::nullopt);
    ASSERT_EQ(fire.Effects.size(), 2u);
    EXPECT_EQ(dynamic_cast<Glow&>(*fire.Effects[0]).From, Side::Left);
    EXPECT_EQ(fire.Effects[1]->Strength, 3);
    // The curve falls from 1 at 0 to 0 at 1, so a quarter of the way leaves 0.75.
    EXPECT_FLOAT_EQ(fire.Falloff.Evaluate(0.25f), 0.75f);
    EXPECT_EQ(files.Load<Skill>("Skills/Fire"), &fire);
}

TEST_F(ReaderTest, ReadsGraphsWithCyclesAndChainsAsLists) {
    // Start holds three elements and gives the chain begin, Branch, Wait. The last Wait leads on
    // to "end", which lies inside the Branch, and False leads back to "begin", which closes a
    // cycle. Both uses of "#delay" must end at one Variable.
    auto& files = Files({{"Graph.xml", R"(
        <Skill>
          <Start>
            <Wait id="begin">
              <Seconds><Variable id="delay" Initial="2"/></Seconds>
            </Wait>
            <Branch False="#begin">
              <True><Wait id="end" Seconds="#delay"/></True>
            </Branch>
            <Wait Seconds="#delay" Next="#end"/>
          </Start>
        </Skill>)"},
                         {"Other.xml", R"(<Branch True="Graph#end"/>)"}});
    const Ref<Task> begin = files.Load<Skill>("Graph")->Start;
    const auto& first = dynamic_cast<Wait&>(*begin);
    const auto& second = dynamic_cast<Branch&>(*first.Next);
    const auto& last = dynamic_cast<Wait&>(*second.Next);
    EXPECT_EQ(second.False, begin);
    EXPECT_EQ(last.Next, second.True);
    EXPECT_EQ(last.Seconds, first.Seconds);
    EXPECT_EQ(last.Seconds->Initial, 2);
    // A record with an id is named after its file and that id; one without gets its class instead,
    // as the Branch does in the next line.
    EXPECT_EQ(second.True->AssetName, "Graph#end");
    EXPECT_EQ(second.AssetName, "Graph#Branch");
    EXPECT_EQ(files.Load<Branch>("Other")->True, second.True);
}

TEST_F(ReaderTest, ReadsTemplatesWhoseFilesLeadToEachOther) {
    // Tank names Fire, and Fire names both Tank and a part deep inside it, so neither file can be
    // finished entirely before the other is known.
    auto& files = Files({{"Tank.xml", R"(
        <template>
          <object name="Tank" layer="Unit" tag="Player">
            <Gun Muzzle="#turret/muzzle" Skill="Fire"/>
            <object name="turret" position="0 1.8 0" active="false">
              <object name="muzzle"><Gun Range="7" Partner="#Tank"/></object>
            </object>
          </object>
        </template>)"},
                         {"Fire.xml", R"(<Skill Gun="Tank#turret/muzzle" Model="Tank"/>)"}});
    // Asking for a component class gives the Gun of the outermost object, not the one on the
    // muzzle.
    const Gun& gun = *files.Load<Gun>("Tank");
    SceneObject& tank = *gun.Object();
    EXPECT_TRUE(tank.IsTemplate());
    EXPECT_EQ(tank.Layer(), 4);
    EXPECT_EQ(gun.Muzzle->Parent()->LocalPosition(), Vector3(0, 1.8f, 0));
    EXPECT_FALSE(gun.Muzzle->Parent()->ActiveSelf());
    EXPECT_EQ(gun.Skill->Gun->Range, 7);
    // "#Tank" names an object, but the field wants a Gun, so it gets the Gun of that object.
    EXPECT_EQ(gun.Skill->Gun->Partner, &gun);
    EXPECT_EQ(gun.Skill->Model, &tank);

    const SceneObject& copy = *Instantiate(tank);
    // References within the template are turned to the parts of the copy, while those to other
    // assets, such as Skill, stay shared with the template.
    EXPECT_EQ(copy.GetComponent<Gun>()->Muzzle->Root(), &copy);
    EXPECT_EQ(copy.GetComponent<Gun>()->Skill, gun.Skill);
}

TEST_F(ReaderTest, LoadsWhatAReferenceLeadsToWhenItIsUsed) {
    auto& files = Files({{"Tank.xml", R"(<template><object><Gun Skill="Broken"/></object></template>)"},
                         {"Broken.xml", "<Skill Gun='Nowhere'/>"},
                         {"Wrong.xml", "<Skill Start='Broken' Gun='Wrong'/>"}});
    // Tank itself has no mistake, so it loads; its reference to the unreadable Skill just counts
    // as none.
    const Gun* gun = files.Load<Gun>("Tank");
    ASSERT_NE(gun, nullptr);
    EXPECT_EQ(gun->Skill, nullptr);
    // A mistake is told once, at the file that has it. Tank and Wrong both refer to Broken as
    // well, but get no line for that.
    EXPECT_THAT(files.Check(),
                ElementsAre("Broken.xml:1: there is no asset \"Nowhere\"", "Wrong.xml:1: \"Wrong\" is no Gun"));
}

TEST_F(ReaderTest, TellsAllMistakesOfAFileWithTheirLines) {
    auto& files = Files({{"Bad.xml", R"(<template>
  <object name="Tank" layer="Nowhere" size="3">
    <Gun Rnge="3"/>
    <Gun Range="far" Muzzle="#turret"/>
    <Cannon/>
    <Trigger/>
    <Gun Partner="#Tank" Skill="None"/>
    <Skill/>
    <object name="empty"><Trigger/></object>
    <Gun Partner="#empty"/>
  </object>
</template>)"}});
    EXPECT_THAT(files.MistakesIn("Bad"),
                ElementsAre("Bad.xml:2: layer cannot be \"Nowhere\"", "Bad.xml:2: an object has no size",
                            "Bad.xml:3: Gun has no field Rnge", "Bad.xml:4: Range: \"far\" is no float",
                            "Bad.xml:5: there is no class Cannon, or several of that name",
                            "Bad.xml:8: Skill is no component that can be created",
                            "Bad.xml:9: Trigger must stand after a Gun on its object",
                            "Bad.xml:4: nothing here is named \"#turret\"", "Bad.xml:7: there is no asset \"None\"",
                            "Bad.xml:10: \"#empty\" is no Gun"));
    EXPECT_FALSE(files.MistakesIn("Bad").empty()) << "also the second time";
}

TEST_F(ReaderTest, RefusesFilesThatAreNoAssets) {
    auto& files = Files({{"Open.xml", "<Skill>\n<Levels></Skill>"},
                         {"Empty.xml", ""},
                         {"Double.xml", R"(<Skill><Start><Wait id="a"/><Wait id="a"/></Start></Skill>)"},
                         {"Kind.xml", R"(<Skill><Start><Variable/></Start><Glow From="Up"/></Skill>)"}});
    // Only the file and the line are compared here, not the rest of the message.
    EXPECT_THAT(files.MistakesIn("Open"), ElementsAre(HasSubstr("Open.xml:2: ")));
    EXPECT_THAT(files.MistakesIn("Empty"), ElementsAre(HasSubstr("Empty.xml:1: ")));
    EXPECT_THAT(files.MistakesIn("Double"), ElementsAre("Double.xml:1: the id \"a\" is taken"));
    EXPECT_THAT(files.MistakesIn("Kind"), ElementsAre("Kind.xml:1: Variable is no Task",
                                                      "Kind.xml:1: From: \"Up\" is no Side (None, Left, Right)"));
    // A file that does not exist gives null and throws nothing, unlike one with mistakes. A path
    // that leads out of the store is treated alike.
    EXPECT_EQ(files.Load<Skill>("Nothing"), nullptr);
    EXPECT_EQ(files.Load<Gun>("../../etc/passwd"), nullptr);
}

TEST_F(ReaderTest, MakesAButtonInOneLine) {
    // Button has two parameters: text must be given, range falls back to 3. Braces around another
    // name, as in {not this}, stay as they are. In Screen the first button takes its place and a
    // Trigger from a style, and the second overrides name, range and position.
    auto& files = Files({{"Styles.xml", R"(
        <part>
          <style name="long" Range="50"/>
          <style name="left" Partner="#label"/>
        </part>)"},
                         {"Button.xml", R"(
        <template>
          <parameter name="text"/>
          <parameter name="range" value="3"/>
          <include file="Styles"/>
          <object name="Button">
            <Gun Range="{range}" Partner="#label"/>
            <object name="label" tag="{text}, {not this}"><Gun id="own" style="long"/></object>
          </object>
        </template>)"},
                         {"Screen.xml", R"(
        <template>
          <style name="low" layer="UI" position="0 -9 0"><Trigger/></style>
          <object name="Screen">
            <object template="Button" id="play" text="Play" style="low"/>
            <object template="Button" name="Quit" text="Quit" range="4" position="0 50 0">
              <Gun Muzzle="#Screen"/>
              <Gun Range="9"/>
            </object>
          </object>
        </template>)"},
                         {"Wrong.xml", R"(
        <template>
          <object><object template="Button" colour="red"/><Gun style="short"/><object template="None"/></object>
        </template>)"}});
    const std::vector<SceneObject*> buttons = files.Load<SceneObject>("Screen")->Children();
    ASSERT_EQ(buttons.size(), 2u);
    const SceneObject &play = *buttons[0], &quit = *buttons[1];
    // The id given where the template is used finds the copy, although its name is still that of
    // the template.
    EXPECT_EQ(files.Load<SceneObject>("Screen#play"), &play);
    EXPECT_EQ(play.Name(), "Button");
    EXPECT_EQ(play.LocalPosition().Y, -9);
    EXPECT_TRUE(play.GetComponent<Trigger>());
    EXPECT_EQ(play.Children()[0]->Tag(), "Play, {not this}");
    // The 50 comes from the style "long", which Button gets through its include of Styles.
    EXPECT_EQ(play.Children()[0]->GetComponent<Gun>()->Range, 50);
    EXPECT_EQ(play.GetComponent<Gun>()->Partner->Object(), play.Children()[0]);

    EXPECT_EQ(quit.Name(), "Quit");
    EXPECT_EQ(quit.LocalPosition().Y, 50);
    ASSERT_EQ(quit.Components().size(), 2u) << "the first changes that of the template, the second is new";
    // The first Gun element sets only Muzzle, so the 4 passed as range and the Partner from the
    // template remain.
    EXPECT_EQ(quit.GetComponents<Gun>()[0]->Range, 4);
    // "#Screen" is looked up in the file that writes it, while "#label" in Button leads to the
    // label of the button concerned.
    EXPECT_EQ(quit.GetComponents<Gun>()[0]->Muzzle, quit.Parent());
    EXPECT_EQ(quit.GetComponents<Gun>()[0]->Partner->Object(), quit.Children()[0]);
    EXPECT_EQ(quit.GetComponents<Gun>()[1]->Range, 9);

    EXPECT_THAT(files.MistakesIn("Wrong"),
                ElementsAre("Wrong.xml:3: \"Button\" needs the attribute text", "Wrong.xml:3: an object has no colour",
                            "Wrong.xml:3: there is no style \"short\"", "Wrong.xml:3: there is no asset \"None\""));
}

TEST_F(ReaderTest, ARecordWrittenInPlaceBeatsTheOneThatAStyleNames) {
    // The style and the Variable are both called "usual" without getting in each other's way.
    // "styled" takes Seconds from the style and shares that Variable; "own" writes a Variable in
    // place and keeps it.
    auto& files = Files({{"Graph.xml", R"(
        <Skill>
          <style name="usual" Seconds="#usual"/>
          <Start>
            <Wait><Seconds><Variable id="usual" Initial="1"/></Seconds></Wait>
            <Wait id="styled" style="usual"/>
            <Wait id="own" style="usual"><Seconds><Variable Initial="2"/></Seconds></Wait>
          </Start>
        </Skill>)"}});
    EXPECT_EQ(files.Load<Wait>("Graph#styled")->Seconds->Initial, 1);
    EXPECT_EQ(files.Load<Wait>("Graph#own")->Seconds->Initial, 2);
}

TEST_F(ReaderTest, AListMayReplaceThatOfAStyle) {
    // The outer Skill element is the field of Gun, the inner one the record. Its style brings two
    // Glows, but the one written in the record replaces them, so one is left and not three.
    auto& files = Files({{"Gun.xml", R"(<template>
        <style name="glowing"><Glow/><Glow/></style>
        <object><Gun><Skill><Skill style="glowing"><Glow Strength="3"/></Skill></Skill></Gun></object>
        </template>)"}});
    const auto& effects = files.Load<SceneObject>("Gun")->GetComponent<Gun>()->Skill->Effects;
    ASSERT_EQ(effects.size(), 1u);
    EXPECT_EQ(effects[0]->Strength, 3);
}

TEST_F(ReaderTest, NoticesFilesThatContainThemselves) {
    // The files reach themselves by four ways: an include, an include below another object, a
    // template and a style. One mistake each is expected, so reading must stop at the first
    // repetition.
    auto& files = Files({{"Include.xml", R"(<template><include file="Include"/><object/></template>)"},
                         {"Deep.xml", R"(<template><object><include file="DeepPart"/></object></template>)"},
                         {"DeepPart.xml", R"(<part><object><include file="DeepPart"/></object></part>)"},
                         {"Template.xml", R"(<template><object><object template="Template"/></object></template>)"},
                         {"Style.xml", R"(<template><style name="a" style="a"/><object style="a"/></template>)"}});
    for (const char* id : {"Include", "Deep", "Template", "Style"}) {
        EXPECT_THAT(files.MistakesIn(id), ElementsAre(HasSubstr("contains itself"))) << id;
    }
}

TEST_F(ReaderTest, GivesUpOnIncludesThatDouble) {
    std::map<std::string, std::string> texts{{"Bomb.xml", R"(<template><include file="0"/><object/></template>)"},
                                             {"40.xml", "<part/>"}};
    // Each part includes the next one twice, so "40" would be read 2^40 times, about a million
    // million. No file contains itself here, which leaves only a limit on the number of elements
    // to end it.
    for (int i = 0; i < 40; ++i) {
        const std::string next = "<include file='" + std::to_string(i + 1) + "'/>";
        texts[std::to_string(i) + ".xml"] = "<part>" + next + next + "</part>";
    }
    EXPECT_THAT(Files(texts).MistakesIn("Bomb"), ElementsAre(HasSubstr("too many elements")));
}

}  // namespace Engine
