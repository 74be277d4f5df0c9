#include "analytics/EventLog.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "shell/flow/GameFlow.h"

namespace Zephrun {
namespace {

struct LogFile {
    std::string PendingText;
    bool HasFailed = false; // the last write failed, which has been reported
};
using LogFiles = std::map<std::string, LogFile, std::less<>>;

LogFile& FileOf(std::string_view name) {
    LogFiles& files = Engine::State<LogFiles>();
    const auto found = files.find(name);
    return found == files.end() ? files[std::string(name)] : found->second;
}

std::string PathOf(std::string_view name) { return Format("{0}/{1}", Files::DataFolder(), name); }

// While the game is suspended or quits, a delay does not show, and there may be no later flush.
bool IsFrameTimeCritical() {
    const Engine& engine = Engine::Get();
    return GameFlow::IsRunInProgress() && !engine.IsSuspended() && !engine.IsQuitting();
}

void Write(std::string_view name, LogFile& file) {
    if (file.PendingText.empty()) return;
    try {
        Files::Append(PathOf(name), file.PendingText);
        file.HasFailed = false;
    } catch (const FileError& error) {
        if (!std::exchange(file.HasFailed, true)) PQOutput::LogError(error.what());
    }
    file.PendingText.clear();
}

} // namespace

void EventLog::Append(std::string_view fileName, std::string_view text) {
    LogFile& file = FileOf(fileName);
    file.PendingText.append(text);
    if (!IsFrameTimeCritical()) Write(fileName, file);
}

bool EventLog::IsEmpty(std::string_view fileName) {
    return FileOf(fileName).PendingText.empty() && Files::Size(PathOf(fileName)) == 0;
}

void EventLog::Flush() {
    for (auto& [name, file] : Engine::State<LogFiles>()) Write(name, file);
}

} // namespace Zephrun
