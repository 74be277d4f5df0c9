#pragma once

#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "store/Vendor.h"
#include "tests/GameTest.h"

namespace Zephrun {

// A fixture for tests of the store that write their own catalogue.
class VendorTest : public GameTest {
protected:
    // Each product is the attributes and the content of a <VendorProduct>.
    using Products = std::initializer_list<std::pair<std::string, std::string>>;

    void StartWith(Products products, const std::string& otherObjects = {}) {
        std::string scene = "<scene><object><Vendor/>" + otherObjects;
        for (const auto& [attributes, content] : products)
            scene += "<object><VendorProduct " + attributes + ">" + content + "</VendorProduct></object>";
        ReplaceData("scenes/s_vendor.xml", scene + "</object></scene>");
        Start();
    }
    static std::string Items(std::initializer_list<std::pair<std::string_view, int32_t>> items) {
        std::string text = "<m_items>";
        for (const auto& [id, quantity] : items)
            text += Format(R"(<item m_inventoryId="{0}" m_quantity="{1}"/>)", id, quantity);
        return text + "</m_items>";
    }

    static bool Reward(std::string_view product, int32_t quantity = 1,
                       const Vendor::OnPurchaseComplete& callback = {}) {
        PlayerStateWriter writer("Reward");
        return Vendor::RewardContent(Vendor::RewardContext(product, quantity), writer, callback, "Test");
    }
    static const PlayerState& Profile() { return *PlayerState::Instance(); }
};

} // namespace Zephrun
