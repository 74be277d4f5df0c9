#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"
#include "shell/CharacterDefines.h"

namespace platform {
class Image;
}

namespace Zephrun {

class Gradient;

// Tints the image on its object with the colour of the character who starts the run.
class TeamColouriser : public Component {
    REFLECTED
public:
    static constexpr Color s_velkoColour = Color::Rgb(0x002876);
    static constexpr Color s_fenloColour = Color::Rgb(0xF3910A);
    static constexpr Color s_brakkaColour = Color::Rgb(0xE2004F);
    static constexpr Color s_pellaColour = Color::Rgb(0xDD66A1);
    static constexpr Color s_wyndieColour = Color::Rgb(0x406618);

    // Characters without a colour of their own get Velko's.
    static void Colourise(Image& image, CharacterDefines::Type character);

protected:
    void OnEnable() override;
};

// Gives a gradient the two colours that the layout lists for a character.
class TeamColouriserGradient : public Component {
    REFLECTED
public:
    // Colours the gradient on this object.
    void Colourise(CharacterDefines::Type character) const;
    // Does nothing unless both lists have a colour for the character.
    void Colourise(Gradient& gradient, CharacterDefines::Type character) const;

    // Indexed by CharacterDefines::Type.
    std::vector<Color> StartColours = std::vector<Color>(CharacterDefines::TypeCount);
    std::vector<Color> EndColours = std::vector<Color>(CharacterDefines::TypeCount);
};

} // namespace Zephrun
