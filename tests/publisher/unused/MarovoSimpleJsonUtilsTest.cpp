#include "publisher/unused/MarovoSimpleJsonUtils.h"

#include <gtest/gtest.h>

namespace {

using Json = Zephrun::MarovoSimpleJsonUtils;
using platform::JsonTree;
using List = std::vector<std::string>;

TEST(PublisherJsonLists, TakeAnyNodeForAnArray) {
    const JsonTree tree = *JsonTree::Parse(R"({"list":["b",1,"b"],"empty":[],"text":"a"})");
    EXPECT_EQ(Json::CreateList(tree.Find("list")), (List{"b", "1", "b"}));
    EXPECT_EQ(Json::CreateHashSet(tree.Find("list")), (std::set<std::string>{"1", "b"}));
    EXPECT_EQ(Json::CreateList(tree.Find("text")), List{"a"});
    EXPECT_EQ(Json::CreateList(tree.Find("empty")), List());
    EXPECT_EQ(Json::CreateList(tree.Find("missing")), std::nullopt);
    EXPECT_EQ(Json::CreateHashSet(tree.Find("missing")), std::nullopt);

    EXPECT_EQ(Json::CreateJsonArray(List{"a", "b"})->Write(), R"([ "a", "b" ])");
    EXPECT_FALSE(Json::CreateJsonArray({}));
}

} // namespace
