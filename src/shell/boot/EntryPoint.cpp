/*
 * Drives startup as a chain of routines and callbacks. OnStart registers the publisher's login
 * callbacks and, after a delay, shows the login; a success loads the scenes, an error offers a
 * retry. Once the scenes, the sprite database, the minimum time and the age rating allow it,
 * NotifyGame loads the save, opens the first pages and asks for legal access. The loading state is
 * kept in engine state rather than in the component, so the static getters work without an
 * instance.
 */
#include "shell/boot/EntryPoint.h"

#include "content/sprites/SpriteDatabase.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "debug/EditorLoader.h"
#include "platform/files/SettingsFile.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "publisher/session/MarovoPlugin.h"
#include "server/ServerDispatch.h"
#include "shell/PQBuildConfiguration.h"
#include "shell/SceneNames.h"
#include "shell/text/PQLanguageStrings.h"
#include "track/builder/TracksManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/scene/GuiInitializer.h"
#include "ui/stacks/DialogSystem.h"

DESCRIBE_ENUM(Zephrun::EntryPoint::Mode, Common, Game, UI, Dev_Character, Dev_Zone, GuiPage, Boot, Editor)

namespace Zephrun {

DESCRIBE(EntryPoint, Component, m_entryMode, m_loginDelay, m_minStartupSeconds, m_replacementUIShader,
         m_replacementFontShader, m_greeting, m_ageContent, m_LoginError, m_MarovoEventSystem, LoginAgain,
         ShowAgeContent, HideAgeContent, Event_LegalAccessGranted)

void EntryPoint::OnCreate() {
    // The first entry point wins. A later one destroys itself and leaves the shared reference
    // alone.
    Ref<EntryPoint>& instance = Progress().Instance;
    if (instance) return Object::Destroy(this);
    instance = this;
}

void EntryPoint::OnEnable() { PQEventDispatch::RegisterInterest(EventNames::LegalAccessGranted, this); }
void EntryPoint::OnDisable() { PQEventDispatch::UnregisterInterest(EventNames::LegalAccessGranted, this); }

void EntryPoint::OnStart() {
    Scenes::MakePersistent(Owner());
    // The callbacks hold a Ref instead of a bare this, since the plugin may call them long after
    // this method returns.
    const Ref<EntryPoint> self = this;
    MarovoPlugin::Instance().Init([self] { self->LoginSuccess(); }, [self] { self->LoginoutSuccess(); },
                                  [self] { self->LoginError(); });
    const auto replaceMaterial = [](Graphic* first, const std::shared_ptr<InterfaceMaterial>& replacement) {
        if (first && replacement) first->material = replacement;
    };
    replaceMaterial(Owner().GetInSubtree<Image>(), m_replacementUIShader);
    replaceMaterial(Owner().GetInSubtree<Text>(), m_replacementFontShader);
    // Taken before the login delay, so the minimum startup time includes it. With the defaults,
    // login is requested after 3 seconds; if everything is ready at 5 the first page still waits
    // until 7, but if it is ready at 9 there is no extra wait.
    m_startTime = Time::Real();
    StartRoutine(StartSDK());
}

Routine EntryPoint::StartSDK() {
    co_await Seconds(m_loginDelay);
    MarovoPlugin::Instance().ShowLogin();
}

// --- Publisher login callbacks ---

void EntryPoint::LoginSuccess() {
    MarovoPlugin::Instance().StartToFetchAd(false, true, true, 2.0f, true, 1024, 200);
    StartRoutine(LoadGameScenes(m_entryMode));
}

void EntryPoint::LoginError() { StartRoutine(OfferLogin()); }

// After the start, the panel must not cover a run.
Routine EntryPoint::OfferLogin() {
    while (MarovoPlugin::Instance().IsInitFinish() && !ServerDispatch::CanShowDialog()) co_await NextFrame();
    // Reached at once while initialization is unfinished; afterwards only when a dialog may be
    // shown.
    m_MarovoEventSystem->SetActive(true);
    m_LoginError->SetActive(true);
}

void EntryPoint::LoginAgain() {
    m_MarovoEventSystem->SetActive(false);
    m_LoginError->SetActive(false);
    MarovoPlugin::Instance().ShowLogin();
}

void EntryPoint::LoginoutSuccess() {
    // The exchange sets the flag and returns its old value, so repeated logouts during the wait
    // start one routine and open one dialog.
    if (!std::exchange(m_WaitToLogutOut, true)) StartRoutine(WaitToLogutOut(1));
}

// The logout dialog needs the page system, so this waits until the first page is open.
Routine EntryPoint::WaitToLogutOut(float interval) {
    while (!MarovoPlugin::Instance().IsInitFinish()) co_await Seconds(interval);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::ZNLogutOut);
    // Cleared only after the dialog has been requested, so that a later logout can open it again.
    m_WaitToLogutOut = false;
}

// --- Scene loading ---

Routine EntryPoint::LoadGameScenes(Mode entryMode) {
    // Requests a scene unless the entry mode is in the list of exceptions, which names the modes
    // that start with that scene already open.
    const auto load = [entryMode](std::string_view scene, std::initializer_list<Mode> except = {}) {
        if (std::ranges::count(except, entryMode) != 0) return;
        // Captures the name by value. The view stays valid for a late callback because the scene
        // names are static constants.
        const auto check = [scene](const Scene* loaded) {
            if (!loaded) Progress().FailedScene = scene;
        };
        // A request that is refused immediately goes through the same check as a load that fails
        // later. Loading continues either way, and the last failure recorded is the one that
        // remains.
        if (!Scenes::Load(scene, check)) check(nullptr);
    };
    co_await NextFrame();
    load(SceneNames::s_boot, {Mode::Boot});
    while (!PQLanguageStrings::IsLoaded()) co_await NextFrame();

    load(SceneNames::s_common, {Mode::Common});
    // Set before the tracks scene is requested, so that the value is in place when that scene
    // loads.
    TracksManager::GeneratingFromEditor() = entryMode == Mode::Editor;
    load(SceneNames::s_tracks, {Mode::Editor});
    load(SceneNames::s_sprites);
    load(SceneNames::s_vendor);
    load(SceneNames::s_gui, {Mode::UI});
    load(SceneNames::s_game, {Mode::Game, Mode::Editor});
    load(SceneNames::s_missions);
    load(SceneNames::s_daily_login_bonuses);
    load(SceneNames::s_prizes);
    // Only Editor mode looks for a loader, and without one the step is skipped.
    if (EditorLoader* editor = entryMode == Mode::Editor ? EditorLoader::Find() : nullptr) {
        Routine loading = editor->LoadScene();
        co_await loading;
    }
    Progress().Complete = true;

    co_await NextFrame(); // the scenes are loaded after this frame
    if (m_greeting) m_greeting->SetActive(false);

    while (m_ageContentShown || Time::Real() - m_startTime < m_minStartupSeconds) co_await NextFrame();
    while (!SpriteDatabase::Instance() || !SpriteDatabase::Instance()->IsLoaded()) co_await NextFrame();
    NotifyGame();
}

void EntryPoint::NotifyGame() {
    // A development build sets its own client version before the save is loaded.
    if (PQBuildConfiguration::Current() == PQBuildConfiguration::Build::Development) {
        PQPropertyStore::SetClientVersion(1);
    }
    PQPropertyStore::SetKey(SettingsFile::Get("save.passPhrase"));
    PQPropertyStore::Load();
    // Sent when the save has been loaded but no page is open; the second event follows once the
    // pages have been opened. Listeners depend on this order to choose between the two.
    PQEventDispatch::GenerateEvent(EventNames::InitialGameLoadCompletePreGui);
    GuiInitializer::OpenPages();
    PQEventDispatch::GenerateEvent(EventNames::InitialGameLoadComplete);
    StartRoutine(PermissionsAndLegalsAsync());
}

Routine EntryPoint::PermissionsAndLegalsAsync() {
    if (ZephrunLegalPlugin* legal = ZephrunLegalPlugin::Instance()) legal->RequestLegalModuleAccess();
    // The co_return makes this a coroutine; without it the function would have no return value.
    co_return;
}

// --- Age rating ---

void EntryPoint::ShowAgeContent() {
    if (m_ageContent) m_ageContent->SetActive(true);
    // Set even if there is no object to show, so the first page waits for HideAgeContent in that
    // case too.
    m_ageContentShown = true;
}

void EntryPoint::HideAgeContent() {
    if (m_ageContent) m_ageContent->SetActive(false);
    m_ageContentShown = false;
}

} // namespace Zephrun
