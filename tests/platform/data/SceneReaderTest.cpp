/*
 * Writes small scenes, templates and assets to a temporary folder, loads them, and checks the
 * objects that come out or the errors that are reported. The classes at the top give the reader
 * something to fill, and the DESCRIBE macros make their members known to it by name. Every test
 * goes through Load(), which writes the scene, points Resources at the folder, asks for the scene
 * and runs a frame. Errors in the files do not reach the tests as exceptions; they are collected
 * and fetched with TakeErrors().
 */
#include "platform/data/SceneReader.h"
#include "platform/data/Resources.h"
#include "platform/objects/EventList.h"
#include "tests/platform/EngineTest.h"

#include <filesystem>
#include <fstream>

namespace {

enum class Side { Left, Right };

} // namespace

DESCRIBE_ENUM(Side, Left, Right)

namespace {

using namespace platform;

struct Level {
    REFLECTED_RECORD
    float m_speed = 0;
    Side m_side = Side::Left;
};
DESCRIBE_RECORD(Level, m_speed, m_side)

class Ladder : public Asset {
    REFLECTED
public:
    std::vector<Level> m_levels;
    std::vector<int> m_numbers;
    std::shared_ptr<Ladder> m_base;
};
DESCRIBE_ASSET(Ladder, Asset, m_levels, m_numbers, m_base)

class Lamp : public Component {
    REFLECTED
public:
    void Switch(bool on) { m_isOn = on; }
    void Dim(float by, Side side) { m_light -= side == Side::Right ? by : 0; }
    std::string Label() const { return m_label; }
    // The brackets show whether a value came in through this setter or was written straight to the
    // field.
    void SetLabel(const std::string& label) { m_label = "<" + label + ">"; }

    // Not described below, so a scene can change it only by calling Switch().
    bool m_isOn = false;
    float m_light = 1;
    std::string m_label;
    glm::vec4 m_color{0};
    Ref<Lamp> m_next;
    std::vector<Ref<Object>> m_objects;
    std::vector<Level> m_levels;
    std::shared_ptr<Ladder> m_ladder;
    EventList m_onBurnt = EventList::Of<>();
};
// Error messages list the members in this order, and ReportsErrorsWithFileAndLine relies on it.
// Label() and SetLabel() together appear as one member, Label.
DESCRIBE(Lamp, Component, Switch, Dim, Label, SetLabel, m_light, m_color, m_next, m_objects, m_levels,
         m_ladder, m_onBurnt)

class RedLamp : public Lamp {
    REFLECTED
};
DESCRIBE(RedLamp, Lamp)

[[maybe_unused]] const bool isKind =
    SceneReader::AddKind({.Element = "lantern", .Components = {&Lamp::s_class}, .Finish = [](Object& object) {
                              // Runs once the children of the element exist; without one the scene
                              // is rejected.
                              if (object.Children().empty()) throw DataError("a lantern needs a hook");
                          }});

// Load() writes its argument as the scene "test" and loads it.
class SceneReading : public EngineTest {
protected:
    SceneReading() {
        std::filesystem::create_directories(m_folder / "scenes");
        std::filesystem::create_directories(m_folder / "templates");
    }
    // Resources outlives the test, so it has to forget the folder before the folder goes.
    ~SceneReading() override {
        Resources::Reset();
        std::filesystem::remove_all(m_folder);
    }

    // The stream is a temporary, so the file is closed and complete when this returns.
    void Write(const std::string& path, const std::string& text) { std::ofstream(m_folder / path) << text; }
    void Load(const std::string& scene) {
        Write("scenes/test.xml", scene);
        Resources::Reset();
        Resources::AddFolder(m_folder);
        // A broken scene passes here too: its errors come out through TakeErrors(), and IsLoaded()
        // stays false.
        EXPECT_TRUE(Scenes::Load("test"));
        RunFrames(1);
    }

    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("scene-reading-" + std::to_string(getpid()));
};

// The limits on elements in a file and on templates in templates multiply.
TEST_F(SceneReading, SurvivesTheDeepestChainOfTemplates) {
    for (int i = 1; i <= 32; ++i) {
        std::string xml = i < 32 ? "<use template='" + std::to_string(i + 1) + "'/>" : "<object/>";
        // 63 wrappers and the innermost element make 64 levels, the most a file may have. As each
        // use element is replaced by the root of the next template, the 32 files give 32 * 63 + 1
        // = 2017 nested objects.
        for (int depth = 1; depth < 64; ++depth) xml = "<object>" + xml + "</object>";
        Write("templates/" + std::to_string(i) + ".xml", xml);
    }
    Load("<scene><use template='1'/></scene>");
    EXPECT_TRUE(Scenes::IsLoaded("test"));
}

TEST_F(SceneReading, RejectsAssetsThatReferToEachOther) {
    Write("a.xml", "<Ladder m_base='b'/>");
    Write("b.xml", "<Ladder m_base='a'/>");
    Load("<scene><object><Lamp m_ladder='a'/></object></scene>");
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_FALSE(errors.empty());
    EXPECT_NE(errors[0].find("a.xml:1: the asset refers to itself"), std::string::npos) << errors[0];
    EXPECT_FALSE(Scenes::IsLoaded("test"));

    // No Reset() comes between, so the failed load must not leave anything behind that blocks the
    // next one.
    Write("b.xml", "<Ladder/>");
    EXPECT_TRUE(Resources::Load<Ladder>("a"));
}

TEST_F(SceneReading, CreatesObjectsWithFieldsAndReferences) {
    Write("ladder.xml",
          R"xml(<Ladder m_numbers="1, 2,3"><m_levels><item m_speed="14"/></m_levels></Ladder>)xml");
    Write("templates/lamp.xml", R"xml(
        <object><Lamp m_light="0.5"/><object name="shade"><Lamp m_next="object"/></object></object>)xml");
    // The first object refers to the second, which comes later in the file, so a name must not
    // have to be known yet when it is read. On the use element, plain attributes go to the root of
    // the template, and shade.m_light goes to its child "shade".
    Load(R"xml(<scene>
        <object name="first" position="0 1 2" tag="lamp">
          <Lamp m_light="2" m_color="#FF0000" m_next="second" m_objects="this, second" Label="text" m_ladder="ladder"
                m_onBurnt="second.Switch(true); second.Lamp.Dim(0.25, Right); second.SetActive(false)">
            <m_levels><item m_speed="1.5" m_side="Right"/><item/></m_levels>
          </Lamp>
        </object>
        <use template="lamp" name="second" active="true" shade.m_light="7"/>
        <lantern class="RedLamp" name="third" m_light="3"><m_levels><item m_speed="4"/></m_levels><object/></lantern>
      </scene>)xml");

    Object& first = *Scenes::FindObject("first");
    Lamp& lamp = *first.Get<Lamp>();
    Lamp& second = *Scenes::FindObject("second")->Get<Lamp>();
    EXPECT_EQ(first.Position(), glm::vec3(0, 1, 2));
    EXPECT_EQ(lamp.m_color, glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(lamp.m_label, "<text>");
    EXPECT_EQ(lamp.m_next, &second);
    EXPECT_EQ(lamp.m_objects, (std::vector<Ref<Object>>{&first, &second.Owner()}));
    ASSERT_EQ(lamp.m_levels.size(), 2u);
    EXPECT_EQ(lamp.m_levels[0].m_side, Side::Right);
    ASSERT_TRUE(lamp.m_ladder);
    EXPECT_EQ(lamp.m_ladder->m_numbers, (std::vector<int>{1, 2, 3}));
    EXPECT_EQ(lamp.m_ladder->m_levels[0].m_speed, 14);
    EXPECT_EQ(second.Owner().Children()[0]->Get<Lamp>()->m_light, 7);
    // The class attribute puts a RedLamp where the kind has a Lamp. The attributes and lists of
    // the lantern element go to that component.
    const RedLamp& third = *Scenes::FindObject("third")->Get<RedLamp>();
    EXPECT_EQ(third.m_light, 3);
    ASSERT_EQ(third.m_levels.size(), 1u);
    EXPECT_EQ(third.m_levels[0].m_speed, 4);

    // The calls run on the second object: Switch(true) turns its lamp on, Dim(0.25, Right) lowers
    // m_light from the template's 0.5 to 0.25, and SetActive(false) goes to the object itself.
    lamp.m_onBurnt.Raise();
    EXPECT_TRUE(second.m_isOn);
    EXPECT_EQ(second.m_light, 0.25f);
    EXPECT_FALSE(second.Owner().IsActive());
}

TEST_F(SceneReading, ReportsErrorsWithFileAndLine) {
    Write("templates/loop.xml", "<object><use template='loop'/></object>");
    const std::pair<const char*, const char*> cases[] = {
        {"<object><Lampp/></object>",
         "test.xml:2: <Lampp> is neither a component class nor a kind of object"},
        {"<object><Lamp light='1'/></object>",
         "test.xml:2: Lamp has no member \"light\"; it has Label, m_light, m_color"},
        {"<object><Lamp m_light='bright'/></object>", "test.xml:2: \"bright\" is not a number"},
        {"<object><Lamp m_next='nobody'/></object>", "test.xml:2: there is no object \"nobody\""},
        {"<object name='a'/><object><Lamp m_next='a'/></object>", "test.xml:2: \"a\" has no Lamp"},
        {"<object><Lamp m_onBurnt='this.Swich()'/></object>",
         "has a matching member \"Swich\"; candidates: Switch, Label"},
        {"<object><Lamp m_onBurnt='this.Switch()'/></object>", "test.xml:2: Switch needs a constant"},
        {"<object><Lamp m_onBurnt='this.Dim(1, Up)'/></object>", "expects one of Left, Right"},
        {"<object><Lamp><m_levels><item m_side='Up'/></m_levels></Lamp></object>",
         "\"Up\" is not one of Left, Right"},
        {"<object><Lamp m_ladder='nothing'/></object>", "\"nothing\" is not the path of a Ladder"},
        {"<object>m_light='1'</object>", "test.xml:2: \"m_light='1'\" is not part of any element"},
        {"<use template='nothing'/>", "there is no template \"templates/nothing\""},
        {"<use template='loop'/>", "loop.xml:1: the template \"templates/loop\" uses itself"},
        {"<lantern/>", "test.xml:2: a lantern needs a hook"},
        {"<lantern class='Ladder'/>", "\"Ladder\" is not a subclass of a component of <lantern>"},
        {"<object", "test.xml:2: "},
    };
    for (const auto& [scene, error] : cases) {
        Load("<scene>\n" + std::string(scene) + "</scene>");
        const std::vector<std::string> errors = TakeErrors();
        ASSERT_EQ(errors.size(), 1u) << scene;
        EXPECT_NE(errors[0].find(error), std::string::npos) << errors[0];
        EXPECT_FALSE(Scenes::IsLoaded("test"));
    }
}

TEST_F(SceneReading, UnloadsTheOldestCopyImmediately) {
    Load("<object name='page'/>");
    const Ref<Object> oldest = Scenes::FindObject("page");
    Scenes::Load("test");
    Scenes::Load("test");
    RunFrames(1);
    // With the one from Load() there are three copies, so three calls succeed and the fourth finds
    // nothing. No frame runs in between, because the object has to be gone at once.
    EXPECT_TRUE(Scenes::Unload("test"));
    EXPECT_FALSE(oldest);
    EXPECT_TRUE(Scenes::Unload("test"));
    EXPECT_TRUE(Scenes::Unload("test"));
    EXPECT_FALSE(Scenes::Unload("test"));
    EXPECT_FALSE(Scenes::Load("unknown"));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(SceneReading, AThrowingLoadCallbackDoesNotStopLoading) {
    Load("<object/>");
    // The exception becomes one reported error; this copy and the one requested after it still
    // load.
    Scenes::Load("test", [](const Scene*) { throw Error("broken"); });
    Scenes::Load("test");
    RunFrames(1);
    EXPECT_EQ(TakeErrors().size(), 1u);
    // Three copies of "test", and one scene that this test did not load itself.
    EXPECT_EQ(Scenes::All().size(), 1u + 3);
}

TEST_F(SceneReading, RejectsPathsOutsideTheDataFolder) {
    Write("inside.txt", "text");
    Load("<object/>");
    EXPECT_EQ(Resources::LoadText("inside"), "text");
    EXPECT_FALSE(Resources::LoadText(std::string(5000, 'x')));
    // This path leads back to the existing file, yet it is refused because it leaves the folder on
    // its way.
    EXPECT_FALSE(Resources::LoadText("../" + m_folder.filename().string() + "/inside"));
    EXPECT_FALSE(Resources::LoadText((m_folder / "inside").string()));
}

} // namespace
