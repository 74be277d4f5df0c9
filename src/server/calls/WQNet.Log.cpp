#include "server/calls/WQNet.h"
#include "core/log/PQOutput.h"
#include "platform/files/Files.h"
#include "shell/PQBuildConfiguration.h"

#include <regex>

namespace Zephrun {
namespace {

constexpr std::size_t titleWidth = 73;

constexpr bool HasLog() {
    return PQBuildConfiguration::Current() != PQBuildConfiguration::Build::Distribution;
}
std::string LogPath() { return Files::DataFolder() + "/wqnet_log.txt"; }

// A log that cannot be written must not fail the call that it describes.
template <class Write>
void TryToLog(Write write) {
    if (!HasLog()) return;
    try {
        write();
    } catch (const Error& error) {
        PQOutput::LogError(error.what());
    }
}

} // namespace

void WQNet::InitLogJSON() {
    TryToLog([] {
        Files::WriteWhole(LogPath(), Format("Log started at {0}\nBaseURL: {1}\n",
                                            Time::LocalNow().ToText("h:mm:ss tt"), BaseURL()));
        Files::MakeFolder(Files::DataFolder() + "/json");
    });
}

void WQNet::LogJSON(std::string_view operation, std::string_view json) {
    TryToLog([&] {
        std::string title = Format("[{0}] ", operation);
        title.resize(std::max(title.size(), titleWidth), '=');
        Files::Append(LogPath(), "\n" + title + "\n" + WithoutSecrets(json) + "\n");
    });
}

void WQNet::RecordJSON(std::string_view requestName, std::string_view json) {
    TryToLog([&] {
        Files::WriteWhole(Format("{0}/json/{1}.json", Files::DataFolder(), requestName),
                          WithoutSecrets(json) + "\n");
    });
}

std::string WQNet::GetLogFileAsWholeString() {
    if (!HasLog()) return "Use BUILD_DEVELOPMENT";
    return Files::ReadText(LogPath()).value_or("");
}

std::string WQNet::WithoutSecrets(std::string_view json) {
    static const std::regex secret(
        R"re(("(?:authenticationToken|deviceToken|recoveryToken|receipt|signature)"\s*:\s*)"(?:[^"\\]|\\.)*")re",
        std::regex::optimize);
    return std::regex_replace(std::string(json), secret, "$1\"***\"");
}

} // namespace Zephrun
