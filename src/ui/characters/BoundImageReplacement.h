#pragma once

#include "ui/characters/BoundPropertyModifier.h"

namespace platform {
class Image;
}

namespace Zephrun {

class PropertyBinding;

// For some characters, shows another picture in place of the one that its image is bound to.
class BoundImageReplacement : public BoundPropertyModifier {
    REFLECTED
public:
    struct ImageReplacement {
        REFLECTED_RECORD
        CharacterDefines::Type m_character = CharacterDefines::Type::None; // only a label
        std::shared_ptr<platform::Picture> m_sprite;                       // null keeps the bound picture
    };

    using BoundPropertyModifier::OnCharacterChange;
    void OnCharacterChange(CharacterDefines::Type character) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { EnableBinding(true); }

private:
    void EnableBinding(bool enabled) const;

    std::vector<ImageReplacement> m_replacements{CharacterDefines::TypeCount}; // indexed by type
    // Both default to the first such component of this object.
    Ref<PropertyBinding> m_propertyBinding;
    Ref<Image> m_image;
};

} // namespace Zephrun
