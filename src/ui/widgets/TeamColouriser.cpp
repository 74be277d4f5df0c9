/*
 * Maps a character to colours in two ways: constants in the code tint an image, and lists from the
 * layout colour a gradient. The image takes its character from the player's state whenever the
 * component is enabled, while the gradient changes only when Colourise is called.
 */
#include "ui/widgets/TeamColouriser.h"

#include "platform/interface/Image.h"
#include "platform/objects/Object.h"
#include "profile/PlayerState.h"
#include "ui/effects/Gradient.h"

namespace Zephrun {

DESCRIBE(TeamColouriser, Component)
DESCRIBE(TeamColouriserGradient, Component, StartColours, EndColours)

void TeamColouriser::OnEnable() {
    constexpr int runningSlot = 1;
    const PlayerState* profile = PlayerState::Instance();
    auto* image = Get<Image>();
    if (profile && image) Colourise(*image, profile->GetCharacterSlot(runningSlot));
}

void TeamColouriser::Colourise(Image& image, CharacterDefines::Type character) {
    using enum CharacterDefines::Type;
    image.color = character == Fenlo    ? s_fenloColour
                  : character == Brakka ? s_brakkaColour
                  : character == Pella  ? s_pellaColour
                  : character == Wyndie ? s_wyndieColour
                                        : s_velkoColour;
}

void TeamColouriserGradient::Colourise(CharacterDefines::Type character) const {
    if (auto* gradient = Get<Gradient>()) Colourise(*gradient, character);
}

void TeamColouriserGradient::Colourise(Gradient& gradient, CharacterDefines::Type character) const {
    // A negative value would become a huge index here, so the one comparison below covers both
    // ends. Both lists are checked before either colour is set, so the gradient never ends up half
    // changed.
    const auto index = static_cast<std::size_t>(character);
    if (index >= StartColours.size() || index >= EndColours.size()) return;
    gradient.SetStartColour(StartColours[index]);
    gradient.SetEndColour(EndColours[index]);
}

} // namespace Zephrun
