/*
 * Passes log messages to the console, and errors and breadcrumbs to PQVessaCore while that system
 * exists. Messages for PQVessaCore go through Console::WithoutAccounts first, whereas the console
 * gets them as they are.
 */
#include "core/log/PQOutput.h"

#include "core/device/PQVessaCore.h"
#include "core/log/PQOutputPlugin.h"
#include "platform/objects/Engine.h"
#include "shell/PQBuildConfiguration.h"

namespace Zephrun {

namespace {

PQOutputPluginAndroid s_outputPlugin;

// Returns null before the game's scenes are loaded and after they are unloaded.
PQVessaCore* VessaCore() { return Engine::Exists() ? ProcessManager::GetSystemSafe<PQVessaCore>() : nullptr; }

} // namespace

void PQOutput::SetUpConsole() {
    Console::SetVerbose(PQBuildConfiguration::IsForDevelopers());
    // Must follow SetVerbose, because IsDevelopmentBuild reads the flag set there.
    s_outputPlugin.InternalSetDevelopmentBuild(IsDevelopmentBuild());
}

void PQOutput::Log(std::string_view message) { Console::Log(message); }
void PQOutput::LogWarning(std::string_view message) { Console::LogWarning(message); }

void PQOutput::LogError(std::string_view message) {
    // The console comes first and needs no core, so errors during startup and exit are still
    // logged.
    Console::LogError(message);
    if (PQVessaCore* core = VessaCore()) core->LogError(Console::WithoutAccounts(message), 0);
}

void PQOutput::Breadcrumb(std::string_view message) {
    // Without a core the breadcrumb is dropped, not kept for later.
    if (PQVessaCore* core = VessaCore()) core->Breadcrumb(Console::WithoutAccounts(message));
}

void PQOutput::DevBreadcrumb(std::string_view message) {
    if (PQVessaCore* core = VessaCore()) core->DevBreadcrumb(Console::WithoutAccounts(message));
}

void PQOutput::TestNativeLogError() { s_outputPlugin.InternalTestNativeLogError(); }

} // namespace Zephrun
