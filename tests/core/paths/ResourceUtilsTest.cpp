/*
 * Checks splitting, joining and relating of slash-separated paths with tables of inputs and
 * expected results.
 */
#include "core/paths/ResourceUtils.h"

#include "core/unused/paths/FileUtilities.h"

#include <gtest/gtest.h>

namespace {

using namespace Zephrun;
using PathCase = std::array<std::string_view, 3>;

TEST(ResourceUtils, SplitAndJoinPaths) {
    for (const auto& [whole, expectedPath, expectedName] :
         {PathCase{"a/b/c", "a/b", "c"}, PathCase{"/file", "", "/file"}, PathCase{"file", "", "file"}}) {
        std::string path(whole), name;
        // The path is both input and output, so the split must not overwrite it before it has been
        // read. "/file" counts as a name without a path, so joining restores it.
        ResourceUtils::SplitPathAndName(path, path, name);
        EXPECT_EQ(path, expectedPath);
        EXPECT_EQ(name, expectedName);
        EXPECT_EQ(ResourceUtils::CombinePaths(path, name), whole);
    }
    EXPECT_EQ(ResourceUtils::CombinePaths("a/", "b"), "a/b");
    EXPECT_EQ(ResourceUtils::CombinePaths("a", ""), "a");
    EXPECT_EQ(ResourceUtils::GetResourceLeafName("/file"), "file");
    EXPECT_EQ(FileUtilities::GetPathWithLocalFileUri("/data/x"), "file:///data/x");
    EXPECT_EQ(FileUtilities::GetPathWithLocalFileUri("C:/x"), "file:///C:/x");
}

TEST(ResourceUtils, ComputeRelativePaths) {
    // The last part of the start is dropped, so from "a/b/c.txt" one step up from a/b leads to
    // "../d.txt". Case is ignored. Without a common beginning the target comes back unchanged; the
    // two Chinese characters share their first UTF-8 bytes, but that does not count as one.
    const PathCase cases[] = {
        {"a/b/c.txt", "a/d.txt", "../d.txt"},
        {"a/b", "A/B", ""},
        {"a/x", "a/", "./"},
        {"a/b", "c/d", "c/d"},
        {"", "a", "a"},
        {"ab/c", "ad/e", "../ad/e"},
        {"跑/a", "路/a", "路/a"},
    };
    for (const auto& [from, to, relativePath] : cases)
        EXPECT_EQ(ResourceUtils::GetPathDifference(from, to), relativePath) << from;
}

} // namespace
