/*
 * Checks how named styles and colors from a sheet reach the elements of a scene, and how mistakes
 * are reported. The fixture writes a sheet and two templates into a folder of its own; Load then
 * writes a scene with one element, resets the resources and reads everything from there. A changed
 * sheet therefore has to be written before Load. Afterwards the tests look at the loaded
 * components or at the first error that was logged.
 */
#include "platform/data/StyleSheet.h"

#include "platform/animation/Animation.h"
#include "platform/interface/Button.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

class StyleLamp : public Component {
    REFLECTED
public:
    // Called by markup with a color name as its argument. The two fields below take names as well,
    // one as a Color and one as a plain vector.
    void Light(Color color) { m_color = color; }
    Color m_color;
    glm::vec4 m_glow{0};
};
DESCRIBE(StyleLamp, Component, Light, m_color, m_glow)

class Styles : public EngineTest {
protected:
    static constexpr Color red = Color::Rgb(0xFF0000), blue = Color::Rgb(0x0000FF);

    Styles() {
        std::filesystem::create_directories(m_folder / "scenes");
        std::filesystem::create_directories(m_folder / "templates");
        // "cold" changes only the color and the outline of its label; size 21 and the style
        // "plain" come from "hot". A prefix such as "label." addresses the element of that name
        // inside the styled one.
        WriteStyles(R"(<colors red="#FF0000" blue="#0000FF"/>
                       <style name="big" size="50"/>
                       <style name="plain" size="20" bold="true"/>
                       <style name="loud" base="plain" size="30" color="red"/>
                       <style name="hot" color="red" label.style="plain" label.outline="red" label.size="21"/>
                       <style name="cold" base="hot" color="blue" label.outline="blue"/>)");
        std::ofstream(m_folder / "templates/big_button.xml")
            << R"(<button style="hot"><text name="label" style="big"/></button>)";
        std::ofstream(m_folder / "templates/derived.xml") << R"(<use template="big_button"/>)";
    }
    // Runs before `m_folder` is destroyed, so that the resources no longer refer to the folder by
    // then.
    ~Styles() override { Resources::Reset(); }

    void WriteStyles(const std::string& content) {
        std::ofstream(m_folder / "styles.xml") << "<StyleSheet>\n" << content << "</StyleSheet>";
    }
    // The element is on line 2 of the scene's file.
    void Load(const std::string& element) {
        // The old scene is unloaded and gets a frame to go away, so that FindFirst cannot find its
        // components later.
        Scenes::Unload("test");
        RunFrames(1);
        std::ofstream(m_folder / "scenes/test.xml") << "<scene>\n" << element << "</scene>";
        // Makes the sheet and the templates load anew; the folder has to be added again
        // afterwards.
        Resources::Reset();
        Resources::AddFolder(m_folder.Path());
        Scenes::Load("test");
        RunFrames(2);
    }
    void ExpectError(const std::string& place, const std::string& message) {
        const std::vector<std::string> errors = TakeErrors();
        // Leaves the function when there is no error, since the lines below read the first one.
        ASSERT_FALSE(errors.empty()) << message;
        EXPECT_NE(errors[0].find(place), std::string::npos) << errors[0];
        EXPECT_NE(errors[0].find(message), std::string::npos) << errors[0];
    }

    TestFolder m_folder;
};

TEST_F(Styles, SupplyDefaultsInOrderOfPrecedence) {
    const Color none(0, 0, 0, 0);
    // An element's own attribute beats its style, and its style beats what an outer style says
    // about it. So "big" gives the label 50 instead of the 21 from "hot", while the outline, which
    // "big" does not set, still comes from outside. On a template, a new style replaces the one
    // written there: "cold" turns the outline blue. In the last case `label.style` replaces "big"
    // by "loud", hence 30, and `label.outline` beats the blue of "cold".
    const struct {
        const char* Element;
        float Size;
        Color Outline;
    } cases[] = {
        {R"(<text style="loud"/>)", 30, none},
        {R"(<text size="31" style="loud"/>)", 31, none},
        {R"(<button style="hot"><group><text name="label"/></group></button>)", 21, red},
        {R"(<button style="cold"><text name="label" style="big"/></button>)", 50, blue},
        {R"(<button style="cold"><text name="label" style="big" size="9" outline="red"/></button>)", 9, red},
        {R"(<use template="big_button"/>)", 50, red},
        {R"(<use template="big_button" style="cold"/>)", 50, blue},
        {R"(<use template="derived" style="cold"/>)", 50, blue},
        {R"(<use template="big_button" label.outline="red" style="cold" label.style="loud"/>)", 30, red},
    };
    for (const auto& [element, size, outline] : cases) {
        SCOPED_TRACE(element);
        Load(element);
        const Text* text = Scenes::FindFirst<Text>();
        ASSERT_TRUE(text);
        EXPECT_EQ(text->size, size);
        EXPECT_EQ(text->outline, outline);
        // Holds for each case because "plain" is involved in all of them, as a base or as the
        // label's style, and no other style sets this member.
        EXPECT_TRUE(text->bold);
    }
}

TEST_F(Styles, ColorNamesWorkInFieldsCallsClipsAndCode) {
    // Has to come before Load, because the scene contains a ClipPlayer.
    m_engine.AddModule<Animation>();
    // The delimiter "xml" is needed because the call in the markup ends with a parenthesis and a
    // quote, which would close a plain raw string.
    Load(R"xml(<button onClick="this.Light(blue)">
                 <StyleLamp m_color="red" m_glow="blue"/>
                 <ClipPlayer clip="flash" playAutomatically="true"/>
                 <clip name="flash"><keys of="this.color" value="0 red, 0.1 blue"/></clip>
               </button>)xml");
    const StyleLamp* lamp = Scenes::FindFirst<StyleLamp>();
    ASSERT_TRUE(lamp);
    EXPECT_EQ(lamp->m_color, red);
    EXPECT_EQ(lamp->m_glow, blue.ToVector());
    lamp->Get<Button>()->onClick.Raise();
    EXPECT_EQ(lamp->m_color, blue);
    // Has to last longer than the 0.1 seconds at which the clip reaches blue.
    RunFrames(20);
    EXPECT_EQ(lamp->Get<Graphic>()->color, blue);

    EXPECT_EQ(StyleSheet::GetColor("red"), red);
    EXPECT_THROW(StyleSheet::GetColor("rad"), DataError);
}

TEST_F(Styles, UnknownNamesAreReportedWithTheirLineAndTheKnownNames) {
    const std::string styles = "big, plain, loud, hot, cold";
    // Unknown styles and colors are answered with the known names in the order of the sheet. The
    // fourth case names a style that exists but sets a size, which a button does not have.
    const std::pair<const char*, std::string> cases[] = {
        {R"(<text style="lout"/>)", styles},
        {R"(<use template="big_button" style="colt"/>)", styles},
        {R"(<use template="big_button" title.style="big"/>)", "no element \"title\""},
        {R"(<use template="big_button" style="big"/>)", "has a member \"size\""},
        {R"(<text color="rad"/>)", "red, blue"},
        {R"xml(<button onClick="this.Light(rad)"><StyleLamp/></button>)xml", "red, blue"},
    };
    for (const auto& [element, message] : cases) {
        Load(element);
        ExpectError("test.xml:2:", message);
    }
}

TEST_F(Styles, MistakesInTheSheetAreReportedWithTheirLine) {
    // A style is not yet known while it is being defined, so one based on itself counts as
    // missing. A color may not be defined twice either, even in separate elements.
    const std::pair<const char*, const char*> cases[] = {
        {R"(<style name="a" base="a"/>)", "no style \"a\""},
        {R"(<style name="a"/><style name="a"/>)", "defined twice"},
        {R"(<colors red="#FF0000"/><colors red="#FF0001"/>)", "defined twice"},
        {R"(<colors red="FF0000"/>)", "#RRGGBB"},
    };
    for (const auto& [sheet, message] : cases) {
        WriteStyles(sheet);
        Load(R"(<text style="a"/>)");
        ExpectError("styles.xml:2:", message);
    }
}

} // namespace
