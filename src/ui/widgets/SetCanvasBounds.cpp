/*
 * Converts pixel offsets from the screen's edges into anchors, so that a rectangle covers the rest
 * of the screen. The offsets are engine state shared by these components: the first one created
 * under a canvas seeds them from the notch, and the handler's events widen or restore them. Each
 * component checks the result every frame and touches its rectangle only when the area has
 * changed.
 */
#include "ui/widgets/SetCanvasBounds.h"

#include "platform/interface/Canvas.h"
#include "platform/objects/Engine.h"
#include "platform/window/Screen.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {

DESCRIBE(SetCanvasBounds, Component)

namespace {

// Shared by all pages. The offsets are in pixels.
struct ScreenBounds {
    float s_topOffset = 0;
    float s_bottomOffset = 0;
    float s_leftOffset = 0;
    float s_rightOffset = 0;
    SetCanvasBounds::Offsets s_initialOffset;
    std::shared_ptr<SetCanvasBounds::ICanvasBoundsHandler> s_canvasBoundsHandler;
    bool s_isSetup = false;
};

} // namespace

void SetCanvasBounds::SetCanvasBoundHandler(std::shared_ptr<ICanvasBoundsHandler> handler) {
    Engine::State<ScreenBounds>().s_canvasBoundsHandler = std::move(handler);
}

void SetCanvasBounds::OnCreate() {
    m_cachedRectTransform = Get<Rectangle>();
    ScreenBounds& bounds = Engine::State<ScreenBounds>();
    // A component outside a canvas leaves s_isSetup false, so a later one can still do the setup.
    // After that the notch is not read again, which would overwrite the initial offsets.
    if (!bounds.s_isSetup && Owner().GetInAncestors<Canvas>()) {
        const ZNPhoneNotchInfo& notch = MarovoSDKUtil::Instance().ZNPhoneNotchInfo();
        if (notch.Enable && notch.Is_Notch_Screen)
            bounds.s_topOffset = static_cast<float>(notch.Notch_Height);
        bounds.s_initialOffset = {bounds.s_topOffset, bounds.s_bottomOffset, bounds.s_leftOffset,
                                  bounds.s_rightOffset};
        bounds.s_isSetup = true;
    }
    Fit();
}

void SetCanvasBounds::OnFrame() {
    ICanvasBoundsHandler* handler = Engine::State<ScreenBounds>().s_canvasBoundsHandler.get();
    // The handler may be set after this component was created, so registering waits for it here.
    // The && skips the exchange while there is none, and the flag then prevents a second
    // registration.
    if (handler && !std::exchange(m_isRegisteredToCanvasBoundsHandlerEvents, true)) {
        handler->OnCanvasBoundsChanged.Add(this, &SetCanvasBounds::OnCanvasBoundsChanged);
        handler->OnRestoreInitialCanvasBounds.Add(this, &SetCanvasBounds::OnRestoreInitialCanvasBounds);
    }
    Fit();
}

void SetCanvasBounds::Fit() {
    const ScreenBounds& bounds = Engine::State<ScreenBounds>();
    const glm::vec2 screen = Screen::Size();
    const Area safeArea{{bounds.s_leftOffset, bounds.s_bottomOffset},
                        screen - glm::vec2(bounds.s_rightOffset, bounds.s_topOffset)};
    if (safeArea == m_lastSafeArea || !m_cachedRectTransform) return;
    m_lastSafeArea = safeArea;
    // Anchors are fractions: on a screen 2000 pixels high, a top offset of 100 puts the upper
    // anchor at 1900 / 2000 = 0.95.
    m_cachedRectTransform->SetAnchors(safeArea.Min / screen, safeArea.Max / screen);
}

void SetCanvasBounds::OnCanvasBoundsChanged(const CanvasBoundsChangedEventArgs& arguments) {
    ScreenBounds& bounds = Engine::State<ScreenBounds>();
    // A 60 pixel banner over a 100 pixel notch leaves the offset at 100, as the two overlap.
    bounds.s_topOffset = std::max(bounds.s_topOffset, arguments.Offsets.top);
    bounds.s_bottomOffset = std::max(bounds.s_bottomOffset, arguments.Offsets.bottom);
    bounds.s_leftOffset = std::max(bounds.s_leftOffset, arguments.Offsets.left);
    bounds.s_rightOffset = std::max(bounds.s_rightOffset, arguments.Offsets.right);
    Fit();
}

void SetCanvasBounds::OnRestoreInitialCanvasBounds() {
    ScreenBounds& bounds = Engine::State<ScreenBounds>();
    bounds.s_topOffset = bounds.s_initialOffset.top;
    bounds.s_bottomOffset = bounds.s_initialOffset.bottom;
    bounds.s_leftOffset = bounds.s_initialOffset.left;
    bounds.s_rightOffset = bounds.s_initialOffset.right;
    Fit();
}

SetCanvasBounds::Offsets SetCanvasBounds::GetSafeAreaOffsets() const {
    if (!m_cachedRectTransform) return {};
    const glm::vec2 lower = m_cachedRectTransform->AnchorMin();
    const glm::vec2 upper = m_cachedRectTransform->AnchorMax();
    // Takes the rectangle to fill its anchors exactly, so dividing by their span gives the full
    // size. A height of 950 between 0 and 0.95 gives 1000, and so a top offset of 50.
    const glm::vec2 full = m_cachedRectTransform->Size() / (upper - lower);
    return {.top = full.y * (1 - upper.y),
            .bottom = full.y * lower.y,
            .left = full.x * lower.x,
            .right = full.x * (1 - upper.x)};
}

} // namespace Zephrun
