#pragma once

#include "ui/pages/GuiPage.h"

namespace Zephrun {

// A page of which any number can be open at once: displays of a run, banners, backgrounds. Shown and hidden
// by the OverlaySystem alone.
class OverlayPage : public GuiPage {
    REFLECTED
public:
    // The layer and the camera that it is drawn with.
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
