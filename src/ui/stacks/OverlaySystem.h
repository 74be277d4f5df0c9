#pragma once

#include "ui/pages/OverlayPage.h"

#include <functional>

namespace Zephrun {

class Event;

// Shows and hides overlay pages, of which any number can be open. Requests are accepted at any time, even
// while the page fades or loads; the last request wins.
class OverlaySystem {
public:
    // Runs before the page is shown.
    using OnLoaded = std::function<void(OverlayPage& page)>;

    static OverlaySystem* Instance();

    void ShowPage(OverlayPageIdentifier identifier, const Value& parameters = {}) {
        ShowPage(identifier, {}, parameters);
    }
    void ShowPage(OverlayPageIdentifier identifier, OnLoaded callback, const Value& parameters = {});
    void ShowPage(OverlayPage& page, const Value& parameters = {});
    void HidePage(OverlayPageIdentifier identifier);
    void HidePage(OverlayPage& page);

    // True from the start of the page's show until a hide is requested.
    bool IsOpen(OverlayPageIdentifier identifier) const;
    bool IsOpen(const OverlayPage& page) const;
    bool AnyOpen() const;

    // Preloads the overlays of a run and keeps them loaded. Pass null for a run without a live event.
    void LoadInGameOverlays(const Event* currentEvent) const;
    static bool ShouldLoadInGame(OverlayPageIdentifier identifier, const Event* currentEvent);

private:
    struct PendingShow {
        Ref<OverlayPage> Page;
        Value Parameters;
    };

    void StartHiding(OverlayPage& page);
    void PageOpenedHandler();
    void PageClosedHandler(GuiPage& page);

    std::vector<Ref<OverlayPage>> m_openPages;
    std::vector<Ref<OverlayPage>> m_pendingClosures; // to hide once they have opened
    std::vector<PendingShow> m_pendingShows;         // to show once they have closed
    std::vector<PageId> m_hiddenBeforeLoaded;
};

} // namespace Zephrun
