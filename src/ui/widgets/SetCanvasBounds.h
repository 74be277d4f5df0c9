#pragma once

#include "core/Platform.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// Keeps its rectangle inside the screen's safe area, below the notch. Put it on a child that fills a canvas.
class SetCanvasBounds : public Component {
    REFLECTED
public:
    // Distances from the edges of the screen.
    struct Offsets {
        float top = 0;
        float bottom = 0;
        float left = 0;
        float right = 0;
    };
    struct CanvasBoundsChangedEventArgs {
        SetCanvasBounds::Offsets Offsets; // in pixels
    };
    // Something that covers part of the screen for a while, such as a banner.
    struct ICanvasBoundsHandler {
        // The offsets only grow until the initial ones are restored.
        EventList OnCanvasBoundsChanged = EventList::Of<CanvasBoundsChangedEventArgs>();
        EventList OnRestoreInitialCanvasBounds = EventList::Of<>();
    };

    // The fitting works in pixels, and neither reads nor writes these two.
    static inline float TopSafeAreaPercentage = 0;
    static inline float BottomSafeAreaPercentage = 0;

    static void SetCanvasBoundHandler(std::shared_ptr<ICanvasBoundsHandler> handler);

    // In the units of the canvas.
    Offsets GetSafeAreaOffsets() const;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Fit();
    void OnCanvasBoundsChanged(const CanvasBoundsChangedEventArgs& arguments);
    void OnRestoreInitialCanvasBounds();

    Ref<Rectangle> m_cachedRectTransform;
    Area m_lastSafeArea; // in pixels
    bool m_isRegisteredToCanvasBoundsHandlerEvents = false;
};

} // namespace Zephrun
