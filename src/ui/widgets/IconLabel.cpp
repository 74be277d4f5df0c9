/*
 * Places the icon, the gap and the label's text as one centered row, by narrowing and shifting the
 * label and then placing the icon beside its text.
 */
#include "ui/widgets/IconLabel.h"

#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(IconLabel, Layout, m_icons, m_label, m_spacing)

void IconLabel::LayOut() {
    if (!m_label) return;
    const auto icon = std::ranges::find_if(
        m_icons, [](const Ref<Rectangle>& one) { return one && one->Owner().IsActive(); });
    const float iconWidth = icon == m_icons.end() ? 0 : (*icon)->Size().x + m_spacing;

    auto& label = *m_label->Get<Rectangle>();
    label.SetSizeOffset({Get<Rectangle>()->Size().x - iconWidth, label.SizeOffset().y});
    // In a width of 100, an icon of 20 with spacing 6 leaves the label 74, shifted by 13. With
    // centered text 40 wide, the icon goes to -23, and the row runs from -33 to 33.
    label.SetAnchoredPosition({iconWidth / 2, label.AnchoredPosition().y});
    if (icon != m_icons.end())
        (*icon)->SetAnchoredPosition({-(m_label->Width() + m_spacing) / 2, (*icon)->AnchoredPosition().y});
}

} // namespace Zephrun
