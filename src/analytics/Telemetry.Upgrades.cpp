#include "analytics/Telemetry.h"

namespace Zephrun {

// PENDING: Telemetry. Placeholders.
void Telemetry::A9_SpriteUpgrade(const DurableSpriteInstance& /*sprite*/,
                                 const Vendor::VendorContext* /*vendorContext*/,
                                 std::span<const std::shared_ptr<SpriteInstance>> /*spritesUsed*/) {}
void Telemetry::A9_CharacterUpgrade(const Vendor::VendorContext& /*vendorContext*/) {}
void Telemetry::A10_SpriteUsed(const SpriteInstance& /*sprite*/, A10_SpriteUsedType /*type*/,
                               const Vendor::VendorContext* /*context*/) {}
void Telemetry::A19_SpriteGranted(const SpriteInstance& /*sprite*/, std::string_view /*benefitSource*/) {}

} // namespace Zephrun
