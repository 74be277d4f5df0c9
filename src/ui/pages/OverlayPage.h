#pragma once

#include "ui/pages/GuiPage.h"

namespace Zephrun {

// A page that can be open together with any number of others: the HUD of a run, banners, backgrounds. Only
// OverlaySystem shows and hides it.
class OverlayPage : public GuiPage {
    REFLECTED
public:
    // Selects the layer and the camera that draw the page.
    enum class OverlayTarget : int32_t { Background = 0, Menu = 1, Dialog = 2 };

    void Close() override;

    OverlayTarget Target() const { return m_overlayTarget; }
    void SetTarget(OverlayTarget target);

    void FinishLayout() override;

protected:
    GuiPageTransition* GetTransition() const override;
    std::string_view CameraTagForCanvas() const override;

private:
    OverlayTarget m_overlayTarget = OverlayTarget::Background;
    bool m_useFadeTransition = true;
};

} // namespace Zephrun
