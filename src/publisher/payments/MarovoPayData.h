#pragma once

#include "platform/data/Asset.h"
#include "platform/json/JsonTree.h"

#include <map>

namespace Zephrun {

// A payment: an order that the game has started, or a result that the SDK reports.
struct MarovoPayData {
    // Without any fields if the text is not valid JSON.
    static MarovoPayData Parse(std::string_view text);
    // Keeps the fields whose keys are missing.
    void Read(const platform::JsonTree& json);
    platform::JsonTree AsJson() const;
    bool IsSameOrder(const MarovoPayData& other) const {
        return Order_id == other.Order_id && Iap_id == other.Iap_id && Real_Amount == other.Real_Amount;
    }

    std::string Code;
    std::string Order_id;
    std::string Message;
    std::string Iap_id;      // the product's app store id
    std::string Real_Amount; // fen
    bool Paying = false;
};

// Texts by order id. Order ids contain their time, so older orders come first.
using MarovoOrders = std::map<std::string, std::string, std::less<>>;

// The stored form of a table: the i-th key belongs to the i-th value.
struct ZNSerializeDictionary {
    REFLECTED_RECORD
    static std::string DicToJson(const MarovoOrders& table);
    // A damaged text gives an empty table.
    static MarovoOrders DicFromJson(std::string_view text);

    std::vector<std::string> keys;
    std::vector<std::string> values;
};

struct StoreLocalData {
    REFLECTED_RECORD
    std::string id;        // a product of the game
    std::string chinaName; // its id at the payment service
};

// Maps product ids to those of a payment service that has its own.
class MarovoPayAssetConfig : public platform::Asset {
    REFLECTED
public:
    std::vector<StoreLocalData> storeLocalDatas;
};

} // namespace Zephrun
