#include "core/json/JSONSerializer.h"

#include "platform/Errors.h"
#include "tests/AllocationCount.h"

namespace {

using namespace Zephrun;

TEST(JSONHashtable, ReplacesAValueOnlyWithTheSameType) {
    const JSONPtr<JSONHashtable> table = JSONHashtable::Create();
    table->Add("number", 5);
    const IJsonObject* const node = table->Get("number");
    table->Add("number", 7u);
    EXPECT_EQ(table->Get("number"), node);
    EXPECT_THROW(table->Add("number", "text"), TypeMismatchError);
    EXPECT_THROW(table->Add("number", JSONHashtable::Create()), DuplicateKeyError);
    EXPECT_EQ(table->GetInt("number"), 7);
    table->Add("null", JSONPtr<IJsonObject>());
    EXPECT_THROW(table->Add("null", 1), DuplicateKeyError);
    table->Add("no text", std::optional<std::string>());
    table->Add("empty", "");
    EXPECT_EQ(JSONSerializer::Encode(*table->Clone()),
              R"({"number":7, "null":null, "no text":"null", "empty":""})");
}

TEST(JSONHashtable, ConvertsItsValues) {
    const JSONPtr<IJsonObject> root = JSONSerializer::Decode(
        R"({"large":4294967297, "half":0.5, "text":" TRUE ", "object":{"a":1}, "list":[1, "x"], "none":null})");
    const auto& table = dynamic_cast<const JSONHashtable&>(*root);
    EXPECT_EQ(table.GetInt("large"), 1);
    EXPECT_EQ(table.GetLong("large"), 4294967297);
    EXPECT_EQ(table.GetDouble("large"), 4294967297.0);
    EXPECT_EQ(table.GetInt("half", 3), 3);
    EXPECT_EQ(table.TryGet<float>("half"), 0.5f);
    EXPECT_TRUE(table.GetBool("text"));
    EXPECT_THROW(table.GetArray("list")->TryGet<bool>(1), FormatError);
    EXPECT_EQ(table.TryGet<std::string>("half"), std::nullopt);
    EXPECT_EQ(table.GetObject("object")->GetInt("a"), 1);
    EXPECT_EQ(table.GetObject("list"), nullptr);
    EXPECT_EQ(ConvertTo<std::string>(table.GetArray("list")->Get(1)), "x");
    EXPECT_TRUE(table.ContainsKey("none") && !table.Get("none"));
    EXPECT_FALSE(table.ContainsKey("missing"));
}

TEST(JSONHashtable, AcceptsListsOfValues) {
    const JSONPtr<JSONHashtable> table = JSONHashtable::Create();
    table->Add("list", std::vector<std::string>{"a", "b"});
    table->Add("after", std::string("text"));
    table->Add("list", std::array{1.5f, 2.0f});
    table->Add("flags", std::vector<bool>{true, false});
    EXPECT_EQ(JSONSerializer::Encode(*table), R"({"list":[1.5, 2], "after":"text", "flags":[true, false]})");
    EXPECT_EQ(table->GetArray("list")->TryGet<double>(1), 2.0);
    EXPECT_EQ(table->GetArray("list")->TryGet<double>(2), std::nullopt);
    EXPECT_THROW(table->GetArray("list")->Get(2), OutOfRangeError);
    EXPECT_THROW(table->Add("after", std::vector{1}), TypeMismatchError);
    table->GetArray("list")->Set(1, NodeOf("x"));
    EXPECT_EQ(JSONSerializer::Encode(*table->Get("list")), R"([1.5, "x"])");
    EXPECT_THROW(table->GetArray("list")->Set(2, nullptr), OutOfRangeError);
}

TEST(JSONHashtable, ASpawnedNodeIsEmpty) {
    ObjectPool<JSONString>::Despawn(JSONString::Create("full").release());
    EXPECT_EQ(JSONString::Spawn()->Value(), std::nullopt);
}

TEST(JSONHashtable, CloneMakesADeepCopy) {
    constexpr std::string_view text = R"({"a":[1, null, {"b":0.5}], "c":null, "d":"x", "e":true})";
    JSONPtr<IJsonObject> original = JSONSerializer::Decode(text);
    const JSONPtr<IJsonObject> copy = original->Clone();
    original.reset();
    EXPECT_EQ(JSONSerializer::Encode(*copy), text);
}

TEST(JSONHashtable, BuildsFromWarmPoolsWithoutAllocating) {
    std::string text;
    const auto build = [&] {
        const JSONPtr<JSONHashtable> event = JSONHashtable::Create();
        event->Add("name", "run_start");
        event->Add("time", 1.5);
        JSONPtr<JSONHashtable> details = JSONHashtable::Create();
        details->Add("level", 7);
        event->Add("details", std::move(details));
        text.clear();
        event->Encode(text);
    };
    for (int i = 0; i < 10; ++i) build();
    const AllocationCount allocations;
    build();
    EXPECT_EQ(allocations.SinceStart(), 0);
    EXPECT_EQ(text, R"({"name":"run_start", "time":1.5, "details":{"level":7}})");
}

TEST(ObjectPool, ReusesTheLastDespawnedObjectFirst) {
    static int created = 0;
    struct Item {
        int m_number = ++created;
    };
    using Pool = ObjectPool<Item>;
    EXPECT_FALSE(Pool::IsInitialised());
    Pool::InitialisePool(2);
    EXPECT_TRUE(Pool::IsInitialised());
    Item* const first = Pool::Spawn();
    Item* const second = Pool::Spawn();
    Item* const third = Pool::Spawn();
    EXPECT_EQ(Pool::UsedObjectCount(), 3);
    EXPECT_EQ(created, 3);
    for (Item* thing : {first, third, second, second}) Pool::Despawn(thing);
    EXPECT_EQ(Pool::UsedObjectCount(), 0);
    EXPECT_EQ(Pool::Spawn(), second);
    EXPECT_EQ(Pool::Spawn(), third);
    EXPECT_EQ(Pool::Spawn(), first);

    Item foreign;
    Pool::Despawn(&foreign);
    Pool::Despawn(nullptr);
    EXPECT_EQ(Pool::UsedObjectCount(), 3);
    Pool::DespawnEntirePool();
    for (Item* thing : {first, third, second}) EXPECT_EQ(Pool::Spawn(), thing);
}

} // namespace
