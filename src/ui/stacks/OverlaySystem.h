#pragma once

#include "ui/pages/OverlayPage.h"

#include <functional>

namespace Zephrun {

class Event;

// The overlay pages, any number at once. Each may be asked to show or to hide at any time, also while it
// fades or loads: the last request holds.
class OverlaySystem {
public:
    // Runs before the page shows.
    using OnLoaded = std::function<void(OverlayPage& page)>;

    static OverlaySystem* Instance();

    void ShowPage(OverlayPageIdentifier identifier, const Value& parameters = {}) {
        ShowPage(identifier, {}, parameters);
    }
    void ShowPage(OverlayPageIdentifier identifier, OnLoaded callback, const Value& parameters = {});
    void ShowPage(OverlayPage& page, const Value& parameters = {});
    void HidePage(OverlayPageIdentifier identifier);
    void HidePage(OverlayPage& page);

    // From the beginning of its showing to the request to hide it.
    bool IsOpen(OverlayPageIdentifier identifier) const;
    bool IsOpen(const OverlayPage& page) const;
    bool AnyOpen() const;

    // What a run shows is loaded ahead and stays. None: a run without a live event.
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
    std::vector<Ref<OverlayPage>> m_pendingClosures; // still opening
    std::vector<PendingShow> m_pendingShows;         // still closing
    std::vector<PageId> m_hiddenBeforeLoaded;
};

} // namespace Zephrun
