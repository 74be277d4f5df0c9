#include "publisher/payments/MarovoPayData.h"

#include "platform/json/RecordJson.h"
#include "platform/reflection/Describe.h"
#include "platform/text/Parse.h"

namespace Zephrun {

DESCRIBE_RECORD(ZNSerializeDictionary, keys, values)
DESCRIBE_RECORD(StoreLocalData, id, chinaName)
DESCRIBE_ASSET(MarovoPayAssetConfig, platform::Asset, storeLocalDatas)

using platform::JsonTree;

MarovoPayData MarovoPayData::Parse(std::string_view text) {
    MarovoPayData payment;
    if (const std::optional<JsonTree> json = JsonTree::Parse(text)) payment.Read(*json);
    return payment;
}

void MarovoPayData::Read(const JsonTree& json) {
    const auto read = [&](std::string_view key, std::string& field) {
        if (json.Find(key)) field = json.Text(key);
    };
    read("code", Code);
    read("cp_order_id", Order_id);
    read("message", Message);
    read("iap_id", Iap_id);
    read("realAmount", Real_Amount);
    if (json.Find("paying")) Paying = platform::ParseBool(json.Text("paying")).value_or(false);
}

JsonTree MarovoPayData::AsJson() const {
    JsonTree json(JsonTree::Kind::Object);
    json.Add("code", Code);
    json.Add("cp_order_id", Order_id);
    json.Add("message", Message);
    json.Add("iap_id", Iap_id);
    json.Add("realAmount", Real_Amount);
    json.Add("paying", Paying ? "true" : "false");
    return json;
}

std::string ZNSerializeDictionary::DicToJson(const MarovoOrders& table) {
    ZNSerializeDictionary stored;
    for (const auto& [key, value] : table) {
        stored.keys.push_back(key);
        stored.values.push_back(value);
    }
    return platform::ToJson(stored);
}

MarovoOrders ZNSerializeDictionary::DicFromJson(std::string_view text) {
    ZNSerializeDictionary stored;
    platform::ReadJson(text, stored);
    MarovoOrders table;
    for (std::size_t i = 0; i < std::min(stored.keys.size(), stored.values.size()); ++i)
        table.emplace(stored.keys[i], stored.values[i]);
    return table;
}

} // namespace Zephrun
