#include "server/calls/WQNet.h"
#include "analytics/EventLog.h"
#include "core/log/PQOutput.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "shell/PQBuildConfiguration.h"

namespace Zephrun {
namespace {

constexpr std::size_t titleWidth = 73;

constexpr std::string_view logFile = "wqnet_log.txt";

bool HasLog() { return PQBuildConfiguration::IsForDevelopers(); }
std::string LogPath() { return Format("{0}/{1}", Files::DataFolder(), logFile); }

// The server accepts a login from anyone who knows the device's id.
constexpr std::string_view secretKeys[] = {
    R"("authenticationToken")", R"("deviceToken")", R"("recoveryToken")",  R"("receipt")",
    R"("signature")",           R"("deviceId")",    R"("deviceIdBackup")", R"("oldDeviceId")"};

// Returns the position after the string literal that starts at `begin`.
std::size_t EndOfLiteral(std::string_view json, std::size_t begin) {
    std::size_t end = begin + 1;
    while (end < json.size() && json[end] != '"') end += json[end] == '\\' ? 2 : 1;
    return std::min(end + 1, json.size());
}

// Replaces the values of the secret keys by "***". Also masks a value that is cut off.
std::string WithoutSecrets(std::string_view json) {
    std::string masked;
    bool isSecret = false; // the next literal
    for (std::size_t position = 0; position < json.size();) {
        if (json[position] != '"') {
            if (json[position] == ',') isSecret = false; // the value was no string
            masked.push_back(json[position++]);
            continue;
        }
        const std::size_t end = EndOfLiteral(json, position);
        const std::string_view literal = json.substr(position, end - position);
        masked.append(isSecret ? R"("***")" : literal);
        isSecret = !isSecret && std::ranges::count(secretKeys, literal) > 0;
        position = end;
    }
    return masked;
}

// A log that cannot be written must not fail the call that it describes.
template <class Write>
void TryToLog(Write write) {
    if (!HasLog()) return;
    try {
        write();
    } catch (const std::exception& error) {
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

std::string WQNet::LogEntry(std::string_view operation, std::string_view json) {
    std::string title = Format("[{0}] ", operation);
    title.resize(std::max(title.size(), titleWidth), '=');
    return "\n" + title + "\n" + WithoutSecrets(json) + "\n";
}

void WQNet::LogJSON(std::string_view operation, std::string_view json) {
    if (HasLog()) EventLog::Append(logFile, LogEntry(operation, json));
}

void WQNet::RecordJSON(std::string_view requestName, std::string_view json) {
    TryToLog([&] {
        Files::WriteWhole(Format("{0}/json/{1}.json", Files::DataFolder(), requestName),
                          Console::WithoutAccounts(WithoutSecrets(json)) + "\n");
    });
}

std::string WQNet::GetLogFileAsWholeString() {
    if (!HasLog()) return "Use BUILD_DEVELOPMENT";
    EventLog::Flush();
    return Files::ReadText(LogPath()).value_or("");
}

} // namespace Zephrun
