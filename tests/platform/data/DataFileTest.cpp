/*
 * Checks that elements may be nested 64 deep and that the first one beyond is reported with its
 * file and line.
 */
#include "platform/data/DataFile.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"

namespace platform {
namespace {

TEST(DataFile, RejectsDeepNestingWithFileAndLine) {
    const TestFolder folder;
    const std::string path = folder / "deep.xml";
    const auto errorAtDepth = [&](int depth) -> std::string {
        std::string xml;
        for (int i = 0; i < depth; ++i) xml += "<object>\n";
        xml += "text";
        for (int i = 0; i < depth; ++i) xml += "</object>";
        Files::WriteWhole(path, xml);
        try {
            const DataFile file(path);
            return "";
        } catch (const DataError& error) {
            return error.what();
        }
    };
    EXPECT_EQ(errorAtDepth(64), "");
    for (const int depth : {65, 200'000})
        EXPECT_EQ(errorAtDepth(depth), path + ":65: elements are nested more than 64 levels deep");
}

} // namespace
} // namespace platform
