/*
 * Fills the gallery with a swatch for each color of the current style sheet, then loads the
 * interface scene and opens two overlay pages once it is there.
 */
#include "debug/StyleGallery.h"

#include "platform/data/StyleSheet.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(StyleGallery, Component, Buy, m_swatch, m_purchases)

void StyleGallery::OnStart() {
    AddSwatches();
    Scenes::Load("s_gui", [](const Scene*) {
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::menu_background);
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::info);
    });
}

void StyleGallery::AddSwatches() {
    // Holding the pointer keeps the sheet alive for the whole loop.
    const std::shared_ptr<const StyleSheet> sheet = StyleSheet::Current();
    for (const auto& [name, color] : sheet->Colors()) {
        Object& swatch = m_swatch->Copy(m_swatch->Parent());
        swatch.FindDescendant("sample")->Get<Image>()->color = color;
        swatch.FindDescendant("label")->Get<Text>()->text = name;
        // Copies are switched on only after they are filled, so the template itself can stay
        // inactive.
        swatch.SetActive(true);
    }
}

} // namespace Zephrun
