/*
 * Registers the pack classes and their two enums for reflection; SpritePack lists its public data
 * fields but not its private manager index.
 */
#include "content/sprites/SpritePack.h"

DESCRIBE_ENUM(Zephrun::SpritePack::PackPaymentTypes, Free, Rings, KorrinRings, Money)
DESCRIBE_ENUM(Zephrun::SpritePack::PackValues, Low, Med, High)

namespace Zephrun {

DESCRIBE(SpritePack, Component, PackName, PackDescription, AvailableInStore, PackCurrency, PackCost,
         NumberOfRandomisedSprites, DurableConsumeableRatio, PackValue, PreDefinedSprites)
DESCRIBE(SpritePackManager, MonoSingleton<SpritePackManager>)
DESCRIBE(SpritePackButtonBinding, Component)
DESCRIBE(SpriteColourHelper, Component)
DESCRIBE(SpriteColourModifierHelper, Component)

} // namespace Zephrun
