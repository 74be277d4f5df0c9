#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Takes the game from its first scene to its first page: publisher login, the scenes in their order, the save
// store, the pages, the legal request. Its object outlives every scene.
class EntryPoint : public Component {
    REFLECTED
public:
    // Which of the game's scenes are loaded; the development modes leave out one that stands already.
    enum class Mode : int32_t {
        Common = 0,
        Game = 1,
        UI = 2,
        Dev_Character = 3,
        Dev_Zone = 4,
        GuiPage = 5,
        Boot = 6,
        Editor = 7
    };

    static EntryPoint* Instance() { return Progress().Instance.Get(); }
    // 0 until all scenes are asked for, then 1. Long before the first page stands.
    static float LoadingProgress() { return Progress().Complete ? 1.0f : 0.0f; }
    static bool LoadingComplete() { return Progress().Complete; }

    // The publisher's login answers with these.
    void LoginSuccess();
    void LoginoutSuccess();
    void LoginError();
    // The button of the retry panel.
    void LoginAgain();

    // The age rating may be shown while the game loads; the first page waits until it is hidden.
    void ShowAgeContent();
    void HideAgeContent();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

private:
    struct LoadingState {
        Ref<EntryPoint> Instance;
        bool Complete = false;
    };
    static LoadingState& Progress() { return Engine::State<LoadingState>(); }

    void Event_LegalAccessGranted() {}

    Routine StartSDK();
    Routine LoadGameScenes(Mode entryMode);
    Routine WaitToLogutOut(float interval);
    Routine PermissionsAndLegalsAsync();
    void NotifyGame();

    Mode m_entryMode = Mode::GuiPage;
    Ref<Object> m_greeting; // what the first scene shows until the boot screen stands
    Ref<Object> m_ageContent;
    Ref<Object> m_LoginError;
    Ref<Object> m_MarovoEventSystem;
    bool m_ageContentShown = false;
    bool m_WaitToLogutOut = false;
    double m_startTime = 0; // real seconds, which no clock change can stretch
};

} // namespace Zephrun
