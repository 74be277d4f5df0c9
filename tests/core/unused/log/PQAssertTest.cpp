#include "core/unused/log/PQAssert.h"

#include "core/device/PQVessaCore.h"
#include "core/unused/log/PQDebug.h"
#include "core/unused/log/PQProfile.h"
#include "core/unused/log/vxAssert.h"
#include "tests/platform/EngineTest.h"

#include <limits>

namespace {

using namespace Zephrun;
using Lines = std::vector<std::string>;

class Assertions : public EngineTest {};

TEST_F(Assertions, LogFailuresAndContinue) {
    Object& door = Object::Make("door");
    PQAssert::True(true, "holds");
    PQAssert::NotInvalid(door, "holds");
    PQAssert::Warn(false, "only a warning");
    EXPECT_EQ(TakeErrors(), Lines{});

    PQAssert::True(false, "is shut", &door);
    EXPECT_EQ(TakeErrors(), (Lines{"Assert failed on object door", "is shut"}));
    constexpr float infinite = std::numeric_limits<float>::infinity();
    PQAssert::NotInvalid(glm::vec3(0, infinite, -infinite), "no place");
    EXPECT_EQ(TakeErrors(), Lines{"no place"});
}

TEST_F(Assertions, CanBeInterceptedByACallback) {
    std::string received;
    vxAssert::SetConditionalDelegate([&](std::string_view message, const Entity*) {
        received += message;
        return message == "report";
    });
    vxAssert::True(false, "quiet");
    vxAssert::True(false, "report");
    vxAssert::SetConditionalDelegate({});
    vxAssert::True(false, "alone");
    EXPECT_EQ(received, "quietreport");
    EXPECT_EQ(TakeErrors(), (Lines{"report", "alone"}));
}

TEST_F(Assertions, NestedProfileSectionsLogInnermostFirst) {
    Lines lines;
    const int listener = Console::AddListener(
        [&](std::string_view text, std::string_view, Console::Kind) { lines.emplace_back(text); });
    PQProfile::Begin("load");
    PQProfile::Begin();
    PQProfile::End("inner");
    PQProfile::End("outer");
    PQProfile::End("one too many");
    Console::RemoveListener(listener);
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_EQ(lines[0], "load");
    EXPECT_TRUE(lines[1].starts_with("[") && lines[1].ends_with("s] - inner")) << lines[1];
    EXPECT_TRUE(lines[2].ends_with("s] - outer")) << lines[2];
    EXPECT_EQ(lines[3], "[stack mismatch] - one too many");
}

TEST(PQDebug, FormatsMemorySizes) {
    const std::pair<int64_t, std::string_view> cases[] = {
        {512, "512B"},          {1024, "1024B"},     {1536, "1.50KB"},
        {1 << 20, "1024.00KB"}, {5 << 20, "5.00MB"}, {(int64_t{3} << 30) + 1, "3.00GB"},
    };
    for (const auto& [size, text] : cases) EXPECT_EQ(PQDebug::FormatMemorySize(size), text);
}

} // namespace
