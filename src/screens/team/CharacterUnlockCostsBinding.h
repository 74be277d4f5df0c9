#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"

namespace platform {
class Image;
class InterfaceMaterial;
class Text;
} // namespace platform

namespace Zephrun {

// The price, the unlock level and the locked look of one tile of the character carousel, which sets them.
class CharacterUnlockCostsBinding : public Component {
    REFLECTED
public:
    CharacterDefines::Type Character() const { return m_character; }
    const std::string& GetPurchaseCostText() const { return PurchaseCost; }
    void SetPurchaseCostText(const std::string& text) { PurchaseCost = text; }
    const std::string& GetLevelUnlockedAtText() const { return LevelUnlockedAt; }
    void SetLevelUnlockedAtText(const std::string& text) { LevelUnlockedAt = text; }
    bool GetPurchaseGroupEnable() const { return PurchaseGroupEnable; }
    void SetPurchaseGroupEnable(bool enable) { PurchaseGroupEnable = enable; }
    bool GetIsLocked() const { return IsLocked; }
    // A locked character's picture is grey.
    void SetIsLocked(bool locked);

protected:
    void OnEnable() override;

private:
    CharacterDefines::Type m_character = CharacterDefines::Type::None;
    Ref<Text> m_unlocksText;
    Ref<Image> m_charImage;
    std::shared_ptr<InterfaceMaterial> m_defaultMaterial;
    std::shared_ptr<InterfaceMaterial> m_greyscaleMaterial;

    // The layout binds to these.
    std::string PurchaseCost = "0";
    std::string LevelUnlockedAt = "0";
    bool PurchaseGroupEnable = true;
    bool IsLocked = true;
};

} // namespace Zephrun
