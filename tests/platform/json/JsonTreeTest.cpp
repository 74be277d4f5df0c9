/*
 * Checks reading, rejecting and writing JSON. Parse returns a tree or nothing, and the nodes are
 * then read by key as text; the writer has to give an exact layout that can be parsed again to the
 * same result.
 */
#include "platform/json/JsonTree.h"

namespace platform {
namespace {

TEST(JsonTree, ReadsNodesByTheirKey) {
    const std::optional<JsonTree> tree =
        JsonTree::Parse(R"( {"open_id" : "a\"\u00e9\ud83d\ude00\n\/", "n": -12,
        "half": 2.5E1, "yes": true, "none": null, "data": [{"id": "1"}, [], "x"], "n": 13} )");
    ASSERT_TRUE(tree);
    EXPECT_EQ(tree->Text("open_id"), "a\"é😀\n/");
    // The key occurs twice, as -12 and 13, and the last one wins.
    EXPECT_EQ(tree->Text("n"), "13");
    // Numbers keep the spelling of the source and are not converted.
    EXPECT_EQ(tree->Text("half"), "2.5E1");
    EXPECT_EQ(tree->Text("yes"), "true");
    EXPECT_EQ(tree->Find("none")->GetKind(), JsonTree::Kind::Null);
    EXPECT_EQ(tree->Find("missing"), nullptr);
    EXPECT_EQ(tree->Text("missing"), "");

    const JsonTree* const data = tree->Find("data");
    ASSERT_EQ(data->Members().size(), 3u);
    EXPECT_EQ(data->Members()[0].Value.Text("id"), "1");
    EXPECT_EQ(data->Members()[2].Value.Text(), "x");
    // Elements of an array have no key, and an empty key does not find them either.
    EXPECT_EQ(data->Find(""), nullptr);
}

TEST(JsonTree, RejectsInvalidJson) {
    // Deep enough to exhaust the stack if the parser followed each level without a limit.
    const std::string nested(100000, '[');
    std::string tooMany = "[";
    for (int i = 0; i < 600'000; ++i) tooMany += "0,";
    // Closes a list of 600,001 zeros. Its syntax is correct, so it is refused for its size alone.
    tooMany += "0]";
    for (const std::string& text :
         {std::string(), std::string("order 12"), std::string("{"), std::string("{\"a\"}"),
          std::string("{\"a\":1,}"), std::string("[1 2]"), std::string("[1,]"), std::string("{} x"),
          std::string("\"a"), std::string("\"\\"), std::string("\"\\q\""), std::string("\"\\u12\""),
          std::string("\"\\u12g4\""), std::string("+1"), std::string("-"), std::string("True"), nested,
          tooMany}) {
        EXPECT_FALSE(JsonTree::Parse(text)) << text.substr(0, 20);
    }
    // Every truncation of a valid document is invalid.
    const std::string whole = R"({"a":["\u00e9\ud83d\ude00", true, null, -1.5e3], "b":{"c":"\\"}})";
    // The outer brace is closed by the very last character, so each shorter piece is incomplete.
    // The lengths include cuts inside escapes, between the two halves of a surrogate pair and
    // within words and numbers.
    for (std::size_t length = 0; length < whole.size(); ++length) {
        EXPECT_FALSE(JsonTree::Parse(whole.substr(0, length))) << length;
    }
    EXPECT_TRUE(JsonTree::Parse(whole));
}

TEST(JsonTree, WritesThePublishersFormat) {
    JsonTree balance(JsonTree::Kind::Object);
    balance.Add("id", "1");
    balance.Add("num", "250");
    JsonTree list(JsonTree::Kind::Array);
    list.Add(balance);
    list.Add("a\"\\\n\x01/é");
    JsonTree tree(JsonTree::Kind::Object);
    tree.Add("paying", "false");
    tree.Add("info", list);
    // Spaces count here: they follow each comma and stand inside the brackets of an array, but not
    // inside the braces of an object. Control characters are escaped, while the slash and the
    // accented letter stay as they are.
    EXPECT_EQ(tree.Write(), R"({"paying":"false", "info":[ {"id":"1", "num":"250"}, "a\"\\\n\u0001/é" ]})");
    EXPECT_EQ(JsonTree::Parse(tree.Write())->Write(), tree.Write());
}

} // namespace
} // namespace platform
