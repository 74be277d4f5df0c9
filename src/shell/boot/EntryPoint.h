#pragma once

#include "core/Platform.h"

namespace platform {
class InterfaceMaterial;
}

namespace Zephrun {

// Runs the startup sequence: logs in with the publisher, loads the scenes in order, loads the save, opens the
// first pages and requests legal access. Its object survives scene changes.
class EntryPoint : public Component {
    REFLECTED
public:
    // Selects the scenes to load. A development mode skips the scene that is already open.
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
    // Returns 0 until all scenes have been requested, then 1. That happens long before the first page opens.
    static float LoadingProgress() { return Progress().Complete ? 1.0f : 0.0f; }
    static bool LoadingComplete() { return Progress().Complete; }
    // The name of a scene that the game needs and could not load. Normally empty.
    static const std::string& FailedScene() { return Progress().FailedScene; }

    // Callbacks of the publisher's login.
    void LoginSuccess();
    void LoginoutSuccess();
    void LoginError();
    // Called by the button on the retry panel.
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
        std::string FailedScene;
    };
    static LoadingState& Progress() { return Engine::State<LoadingState>(); }

    void Event_LegalAccessGranted() {}

    Routine StartSDK();
    Routine LoadGameScenes(Mode entryMode);
    Routine OfferLogin();
    Routine WaitToLogutOut(float interval);
    Routine PermissionsAndLegalsAsync();
    void NotifyGame();

    Mode m_entryMode = Mode::GuiPage;
    float m_loginDelay = 3;
    // In real seconds, before the first page opens.
    double m_minStartupSeconds = 7;
    // These replace the material of the first image and of the first text below the entry point.
    std::shared_ptr<InterfaceMaterial> m_replacementUIShader;
    std::shared_ptr<InterfaceMaterial> m_replacementFontShader;
    Ref<Object> m_greeting; // shown by the first scene until the boot screen is loaded
    Ref<Object> m_ageContent;
    Ref<Object> m_LoginError;
    Ref<Object> m_MarovoEventSystem;
    bool m_ageContentShown = false;
    bool m_WaitToLogutOut = false;
    double m_startTime = 0; // in real seconds, so a change of the system clock has no effect
};

} // namespace Zephrun
