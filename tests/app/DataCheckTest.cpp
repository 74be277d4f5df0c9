/*
 * Writes small data folders with one fault each and checks that DataCheck stops with an error that
 * begins with the broken file and, where there is one, the line. The fixture writes into a
 * temporary folder and registers it with Resources, which is shared by the whole process and has
 * to be reset between cases.
 */
#include "app/DataCheck.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {
namespace {

class DataCheckTest : public EngineTest {
protected:
    // Resources would otherwise still know the folder after m_folder has deleted it.
    ~DataCheckTest() override { Resources::Reset(); }

    void Write(const std::string& file, std::string_view content) const {
        Files::MakeFolder(std::filesystem::path(m_folder / file).parent_path());
        Files::WriteWhole(m_folder / file, content);
    }

    const TestFolder m_folder;
};

TEST_F(DataCheckTest, NamesTheBrokenFileAndItsLine) {
    const std::string good = "<object>\n  <object name='lamp'/>\n</object>";
    Write("templates/lamp.xml", good);
    Write("scenes/start.xml", "<scene><use template='lamp'/></scene>");
    // Fault is what follows the file's path in the message. The first row cuts the good template
    // after 20 characters, in the middle of its second line, hence ":2: ".
    const struct {
        std::string File;
        std::string_view Content;
        std::string_view Fault;
    } cases[] = {
        {"Track/Main/Jog.xml", std::string_view(good).substr(0, 20), ":2: "},
        {"templates/weather/dust.xml", "<object>\n<particls/></object>", ":2: <particls> is neither"},
        {"scenes/s_missions.xml", "<scene>\n\n<object position='1 2'/></scene>", ":3: \"1 2\" is not"},
        {"models/tree.xml", "<Model>\n<cone/></Model>", ":2: <cone> is not a shape"},
        {"pictures/sun.svg", "<svg>\n</svg>", ":1: an SVG needs a width"},
        {"styles.xml", "<StyleSheet>\n<colours/></StyleSheet>", ":2: expected <colors>"},
        {"Legals/Version.json", "{\"L\":1,", ": the file is not valid JSON"},
    };
    for (const auto& [file, content, fault] : cases) {
        Write(file, content);
        // Forgets what was read for the row before, and its folder with it.
        Resources::Reset();
        Resources::AddFolder(m_folder.Path());
        std::string message;
        try {
            // Reads one piece at a time until a fault throws. If none does, the message stays
            // empty and the comparison fails.
            for (DataCheck check(m_folder.Path(), "start"); !check.IsComplete();) check.ReadNext();
        } catch (const Error& error) {
            message = error.what();
        }
        EXPECT_TRUE(message.starts_with((m_folder / file) + std::string(fault))) << file << ": " << message;
        // The next row must find its own fault and not this one.
        Files::Delete(m_folder / file);
    }
}

// The page names the picture, but the picture's own line is wrong.
TEST_F(DataCheckTest, FindsTheFaultBehindAnother) {
    // The height has no quotes, and the scene that uses the picture is itself well formed.
    Write("pictures/sun.svg", "<svg width='8'\n height=8/>");
    Write("scenes/start.xml", "<image sprite='sun'/>");
    Resources::AddFolder(m_folder.Path());
    DataCheck check(m_folder.Path(), "start");
    try {
        check.ReadNext();
        ADD_FAILURE() << "the scene was read";
    } catch (const Error& error) {
        EXPECT_TRUE(std::string_view(error.what()).starts_with(m_folder / "pictures/sun.svg:"))
            << error.what();
    }
}

} // namespace
} // namespace Zephrun
