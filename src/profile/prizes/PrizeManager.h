#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace platform {
class Picture;
}

namespace Zephrun {

// Grants prizes and knows how they look.
// PENDING: PrizeManager. Placeholder: it grants nothing, and no prize has a picture or a name.
class PrizeManager {
public:
    // Null or empty for a product that is no prize box.
    static std::shared_ptr<platform::Picture> ProductIdToPrizeImage(std::string_view /*productId*/) {
        return nullptr;
    }
    static std::string ProductIdToPrizeText(std::string_view /*productId*/) { return {}; }
};

} // namespace Zephrun
