#include "core/unused/collections/DictionaryWithDefault.h"
#include "core/unused/collections/ReadOnlyWrapper.h"
#include "core/unused/values/ValueObject.h"
#include "core/values/Pair.h"

#include <gtest/gtest.h>

#include <set>

namespace {

using namespace Zephrun;

TEST(Collections, DictionariesReturnDefaultsForMissingKeys) {
    const DictionaryWithDefault<std::string, int> counts{{"a", 1}, {"b", 2}};
    EXPECT_EQ(counts["b"] + counts["missing"], 2);
    EXPECT_EQ(counts.size(), 2u);
    EXPECT_EQ(*counts.FindValue([](int count) { return count > 1; }), 2);
    EXPECT_EQ(counts.FindValue([](int count) { return count > 2; }), nullptr);

    DictionaryWithNew<std::string, int> inserting;
    ++DictionaryExtensions::TryGetOrNew(inserting, "a");
    for (const int value : {4, 5}) DictionaryExtensions::AddOrReplace(inserting, "b", value);
    EXPECT_EQ(DictionaryExtensions::GetValues(inserting), (std::vector{1, 5}));
}

TEST(Collections, ReadOnlyWrapperIgnoresIndicesOutOfRange) {
    ReadOnlyWrapper<int> list;
    const std::vector<int>& seen = list.ReadOnlyCollection();
    list.AddRange(std::array{3, 1, 3});
    list.AddUnique(1);
    list.AddUnique(2);
    for (const int32_t outOfRange : {-1, list.Count()}) {
        EXPECT_EQ(list.Get(outOfRange), 0);
        list.Set(outOfRange, 9);
        list.RemoveAt(outOfRange);
    }
    list.Remove(7);
    list.Remove(3);
    EXPECT_EQ(seen, (std::vector{1, 3, 2}));
    list.Sort(std::greater());
    EXPECT_EQ(seen, (std::vector{3, 2, 1}));
    for (const std::size_t capacity : {100, 3}) {
        list.SetCapacity(capacity);
        EXPECT_EQ(list.Capacity(), capacity);
    }
}

TEST(Collections, SearchesReturnTheFirstMatchOrNull) {
    const auto itself = [](int32_t score) { return score; };
    const std::vector scores{INT32_MIN, 3, -2, 2};
    EXPECT_EQ(CollectionUtils::BestMatch(scores, itself), &scores[2]);
    EXPECT_EQ(CollectionUtils::BestMatch(std::array{INT32_MAX}, itself), nullptr);
    EXPECT_EQ(ReadOnlyListExtensions::Find(scores, [](int32_t score) { return score > 0; }), &scores[1]);
    EXPECT_FALSE(ArrayExtensions::IsArrayValid(std::array<const int32_t*, 2>{scores.data(), nullptr}));
}

TEST(Collections, ShuffleWithAGeneratorProducesEveryPermutation) {
    std::mt19937 random(1);
    std::set<std::vector<int>> orders;
    for (int i = 0; i < 100; ++i) {
        std::vector list{1, 2, 3};
        ListExtensions::Shuffle(list, random);
        orders.insert(list);
    }
    EXPECT_EQ(orders.size(), 6u);
}

TEST(Collections, SharedPairIsOverwrittenAndBoxedValueStartsAtZero) {
    const Pair<int, bool>& shared = Pair<int, bool>::Instance(1, false);
    Pair<int, bool>::Instance(2, true);
    EXPECT_EQ(shared.First, 2);
    EXPECT_EQ(QuaternionObject().Value, glm::quat(0, 0, 0, 0));
}

} // namespace
