#include "app/GameHost.h"

#include "core/Platform.h"
#include "core/save/SaveCipher.h"
#include "platform/Errors.h"
#include "platform/animation/Animation.h"
#include "platform/data/Resources.h"
#include "platform/device/Device.h"
#include "platform/device/Quality.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/fonts/Font.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/input/Input.h"
#include "platform/input/Typing.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/log/Console.h"
#include "platform/objects/Guarded.h"
#include "platform/objects/Layers.h"
#include "platform/objects/Time.h"
#include "platform/physics/Physics.h"
#include "platform/sound/SoundModule.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemDialogPainter.h"
#include "platform/window/SystemDialogs.h"
#include "platform/world/World.h"
#include "profile/PlayerStateManager.h"
#include "server/ServerDispatch.h"
#include "shell/LayerNames.h"
#include "shell/PQBuildConfiguration.h"
#include "shell/boot/EntryPoint.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/CultureHack.h"
#include "standins/PublisherStandIn.h"
#include "standins/server/StandInServer.h"

namespace Zephrun {
namespace {

// Returns the nearest folder `name` that holds `content`, beside the executable or one of its ancestors.
std::filesystem::path FindAboveExecutable(const std::string& name, std::string_view content) {
    std::filesystem::path folder = std::filesystem::canonical("/proc/self/exe").parent_path();
    while (!std::filesystem::exists(folder / name / content)) {
        if (folder == folder.root_path()) throw Error("The folder \"" + name + "\" of the game is missing.");
        folder = folder.parent_path();
    }
    return folder / name;
}

// A value that cannot be used would otherwise show only later on, for example as an endless loading page.
void CheckSettings() {
    const auto require = [](std::string_view key, bool isValid, std::string_view requirement) {
        if (!isValid) SettingsFile::Fail(key, requirement);
    };
    for (const char* const key : {"save.passPhrase", "save.defaultPassPhrase"}) {
        require(key, SettingsFile::Get(key).size() >= SaveCipher::ShortestPassPhrase,
                "needs at least 10 characters");
    }
    for (const char* const key : {"save.initialisationVector", "textCipher.key"})
        require(key, SettingsFile::Get(key).size() == Aes128::BlockSize, "needs exactly 16 characters");
    constexpr const char* abTestKey = "abTest.key";
    const std::size_t size = SettingsFile::Get(abTestKey).size();
    require(abTestKey, size == 0 || size == Aes128::BlockSize, "needs exactly 16 characters, or none");
}

// A phone suspends its games before it sleeps. Here only a gap in the machine's uptime shows afterwards that
// it has slept. Without this, a run would go on before its player is back.
void SuspendIfMachineSlept(Engine& engine) {
    struct LastCall {
        TimeSpan Uptime = Time::Uptime();
    };
    constexpr std::chrono::seconds longestFrame(10);
    const TimeSpan now = Time::Uptime();
    if (now - std::exchange(Engine::State<LastCall>().Uptime, now) > longestFrame) engine.SetSuspended(true);
}

bool IsOnAnotherMachine(std::string_view server) {
    return !server.empty() && server != "none" && !server.starts_with("127.") &&
           !server.starts_with("localhost");
}

} // namespace

GameHost::GameHost(Renderer* renderer, bool hasSound) {
    SettingsFile::Load(FindData() / "settings.xml");
    CheckSettings();
    AddDataFolders();
    Layers::SetNames(LayerNames::All);
    CultureHackRuntime::FixCulture();
    PublisherStandIn::Register();
    Font::Require();
    if (hasSound) m_engine.AddModule<SoundModule>();
    m_engine.AddModule<Physics>();
    m_engine.AddModule<Animation>();
    if (renderer) m_engine.AddModule<WorldDrawing>(*renderer);
    m_engine.AddModule<InterfaceModule>(renderer);
    if (renderer) Screen::SetCapture([renderer] { return renderer->ReadScreen(); });
}

GameHost::~GameHost() {
    m_engine.Quit();
    Resources::Reset();
}

std::filesystem::path GameHost::FindData() { return FindAboveExecutable("data", "settings.xml"); }

std::filesystem::path GameHost::FindGeneratedData() { return FindAboveExecutable("generated", "sounds"); }

void GameHost::AddDataFolders() {
    Resources::AddFolder(FindGeneratedData());
    Resources::AddFolder(FindData());
    if (PQBuildConfiguration::IsForDevelopers()) Resources::AddFolder(FindData() / "development");
}

void GameHost::Launch(std::string_view scene) {
    const std::string server = SettingsFile::Get("gameServer.host");
    if (server.empty()) StartServer();
    if (IsOnAnotherMachine(server)) Device::FollowNetwork(server); // otherwise the game needs no network
    m_hasLaunchFailed = !Scenes::Load(scene, [this](const Scene* loaded) { m_hasLaunchFailed = !loaded; });
}

void GameHost::StartServer() {
    std::string folder = SettingsFile::Get("standInServer.folder");
    if (folder.empty()) folder = Files::DataFolder() + "/server";
    const auto contentPath = [](const char* setting) {
        const std::string file = SettingsFile::Get(setting);
        return file.empty() ? "" : (FindData() / file).string();
    };
    try {
        m_server = std::make_unique<StandInServer>(
            StandInServer::Options{folder, contentPath("standInServer.content"), PublisherStandIn::AppKey(),
                                   contentPath("standInServer.events")});
        m_server->ConnectGame();
        ServerDispatch::SetAccountDeletion([this](int64_t playerId) {
            try {
                m_server->DeleteAccount(playerId);
                PublisherStandIn::ForgetPaidOrders();
                return true;
            } catch (const Error& error) {
                Console::LogError(error.what());
                return false;
            }
        });
    } catch (const DataError&) {
        throw;
    } catch (const Error& error) { // the game is also playable offline
        Console::LogError(error.what());
    }
}

Touches& GameHost::TouchTarget() {
    SystemDialogs& dialogs = SystemDialogs::Get();
    return dialogs.Current() ? dialogs.TouchInput() : Input::Device();
}

void GameHost::HandleInput(bool isBackPressed, bool isHidden) {
    SystemDialogs& dialogs = SystemDialogs::Get();
    if (dialogs.Current())
        dialogs.Update(isBackPressed);
    else if (isBackPressed && Typing::CaretPosition())
        Typing::Press({Keystroke::Action::Cancel});
    else if (isBackPressed)
        PublisherStandIn::PressBack();
    SuspendIfMachineSlept(m_engine);
    m_engine.SetSuspended(isHidden || dialogs.Current());
}

void GameHost::RunFrame(double realSeconds) {
    // Thrown a frame later, because DataCheck may find the reason first.
    if (m_hasLaunchFailed) throw Error("The game cannot begin without its first scene.");
    m_engine.RunFrame(realSeconds);
    // The menus would still open, but the first run would crash.
    if (const std::string& scene = EntryPoint::FailedScene(); !scene.empty())
        throw DataError(
            Format("{0}/scenes/{1}.xml: the file is missing or broken", FindData().string(), scene));
}

// The run would otherwise be uploaded at the next start. If the player has used another device by then,
// one of the two profiles is lost.
bool GameHost::IsReadyToQuit() {
    struct Upload {
        double Deadline = 0;
    };
    double& deadline = Engine::State<Upload>().Deadline;
    if (deadline == 0 && GameFlow::RunInProgress()) {
        constexpr double longestUpload = 0.2; // in seconds; soon after that the results would open
        deadline = Time::Real() + longestUpload;
        RunGuarded("GameFlow.EndRunBeforeQuit", &GameFlow::EndRunBeforeQuit);
    }
    return Time::Real() >= deadline || !ServerDispatch::IsServerOnline() ||
           !PlayerStateManager::Instance()->HasTransactionsPending();
}

Pixels GameHost::Photograph(Renderer& renderer) {
    WorldDrawing world(renderer);
    InterfaceModule interface(&renderer);
    SystemDialogPainter dialogPainter;
    renderer.SetSamples(Quality::MsaaSamples());
    // The first pass requests previews of large pictures, the second their full size, and the third shows it.
    for (int pass = 0; pass < 3; ++pass) {
        Workers::Get().Wait();
        renderer.BeginFrame(Screen::Size());
        if (SystemDialogs::Get().Current()) {
            dialogPainter.Draw(SystemDialogs::Get(), renderer);
        } else {
            world.Draw();
            interface.Draw();
        }
    }
    return renderer.ReadScreen();
}

} // namespace Zephrun
