#include "platform/json/RecordJson.h"
#include "platform/reflection/Describe.h"

#include <gtest/gtest.h>

namespace {

enum class Mood : int8_t { Glad = 1, Sad = -2 };

} // namespace

DESCRIBE_ENUM(Mood, Glad, Sad)

namespace {

using namespace platform;

struct Part {
    REFLECTED_RECORD
    std::string name;
    Mood mood = Mood::Glad;
};
DESCRIBE_RECORD(Part, name, mood)

struct Whole {
    REFLECTED_RECORD
    int64_t id = 7;
    float size = 0.1f;
    bool isOpen = false;
    std::vector<Part> parts;
};
DESCRIBE_RECORD(Whole, id, size, isOpen, parts)

TEST(RecordJson, RoundTrips) {
    const Whole whole{1234567890123, 0.1f, true, {{"a \"b\"", Mood::Sad}, {}}};
    const std::string text = ToJson(whole);
    EXPECT_EQ(text, R"({"id":1234567890123,"size":0.1,"isOpen":true,)"
                    R"("parts":[{"name":"a \"b\"","mood":-2},{"name":"","mood":1}]})");
    Whole back;
    EXPECT_TRUE(ReadJson(text, back));
    EXPECT_EQ(ToJson(back), text);
}

struct Gaps {
    REFLECTED_RECORD
    std::optional<std::string> absent, present;
    float ratio = 0;
};
DESCRIBE_RECORD(Gaps, absent, present, ratio)

TEST(RecordJson, RoundTripsEmptyOptionalsAndInfinity) {
    const std::string text = ToJson(Gaps{{}, "a", std::numeric_limits<float>::infinity()});
    EXPECT_EQ(text, R"({"absent":"","present":"a","ratio":"Infinity"})");
    Gaps back;
    EXPECT_TRUE(ReadJson(text, back));
    EXPECT_EQ(ToJson(back), text);
}

TEST(RecordJson, KeepsFieldsThatAreMissingOrInvalid) {
    Whole whole;
    EXPECT_TRUE(
        ReadJson(R"({"size":"big","unknown":1,"parts":[{"mood":"-2"},{"mood":"Sad"},{"mood":"?"}]})", whole));
    EXPECT_EQ(whole.id, 7);
    EXPECT_EQ(whole.size, 0.1f);
    EXPECT_EQ(whole.parts.at(0).mood, Mood::Sad);
    EXPECT_EQ(whole.parts.at(1).mood, Mood::Sad);
    EXPECT_EQ(whole.parts.at(2).mood, Mood::Glad);
    EXPECT_FALSE(ReadJson("{", whole));
}

} // namespace
