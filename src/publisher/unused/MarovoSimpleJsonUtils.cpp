/*
 * Turns any JSON node into an array and reads the elements as texts. CreateHashSet builds on
 * CreateList, which builds on EnsureJsonArray, so a null node gives nullopt through all three.
 */
#include "publisher/unused/MarovoSimpleJsonUtils.h"

namespace Zephrun {

using platform::JsonTree;

std::optional<JsonTree> MarovoSimpleJsonUtils::EnsureJsonArray(const JsonTree* node) {
    if (!node) return {};
    if (node->GetKind() == JsonTree::Kind::Array) return *node;
    JsonTree array(JsonTree::Kind::Array);
    array.Add(*node);
    return array;
}

std::optional<JsonTree> MarovoSimpleJsonUtils::CreateJsonArray(std::span<const std::string> items) {
    // CreateList gives an empty list for an empty array, so that list does not convert back to an
    // array.
    if (items.empty()) return {};
    JsonTree array(JsonTree::Kind::Array);
    for (const std::string& item : items) array.Add(JsonTree(item));
    return array;
}

std::optional<std::vector<std::string>> MarovoSimpleJsonUtils::CreateList(const JsonTree* node) {
    const std::optional<JsonTree> array = EnsureJsonArray(node);
    if (!array) return {};
    std::vector<std::string> texts;
    texts.reserve(array->Members().size());
    for (const JsonTree::Member& element : array->Members()) texts.push_back(element.Value.Text());
    return texts;
}

std::optional<std::set<std::string>> MarovoSimpleJsonUtils::CreateHashSet(const JsonTree* node) {
    const std::optional<std::vector<std::string>> texts = CreateList(node);
    // The set sorts the texts and drops duplicates: "b", "a", "b" becomes "a", "b".
    return texts ? std::optional(std::set(texts->begin(), texts->end())) : std::nullopt;
}

} // namespace Zephrun
