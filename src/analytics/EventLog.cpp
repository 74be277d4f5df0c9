#include "analytics/EventLog.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "shell/flow/GameFlow.h"

namespace Zephrun {
namespace {

// What is not written yet, by file name.
using PendingTexts = std::map<std::string, std::string, std::less<>>;

struct Deletion {
    bool IsDone = false;
};

std::string& PendingTextOf(std::string_view fileName) {
    PendingTexts& texts = Engine::State<PendingTexts>();
    const auto found = texts.find(fileName);
    return found == texts.end() ? texts[std::string(fileName)] : found->second;
}

std::string PathOf(std::string_view name) { return Format("{0}/{1}", Files::DataFolder(), name); }

// While the game is suspended or quits, a delay does not show, and there may be no later flush.
bool IsFrameTimeCritical() {
    const Engine& engine = Engine::Get();
    return GameFlow::RunInProgress() && !engine.IsSuspended() && !engine.IsQuitting();
}

void Write(std::string_view fileName, std::string& pending) {
    if (pending.empty()) return;
    try {
        Files::Append(PathOf(fileName), pending);
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
    }
    pending.clear();
}

} // namespace

void EventLog::Append(std::string_view fileName, std::string_view text) {
    if (Engine::State<Deletion>().IsDone) return;
    std::string& pending = PendingTextOf(fileName);
    pending.append(Console::WithoutAccounts(text));
    if (!IsFrameTimeCritical()) Write(fileName, pending);
}

bool EventLog::IsEmpty(std::string_view fileName) {
    return PendingTextOf(fileName).empty() && Files::Size(PathOf(fileName)) == 0;
}

void EventLog::Flush() {
    for (auto& [fileName, pending] : Engine::State<PendingTexts>()) Write(fileName, pending);
}

void EventLog::DeleteForGood() {
    Engine::State<Deletion>().IsDone = true;
    Engine::State<PendingTexts>().clear();
    try {
        // Earlier versions renamed full files to "NAME.old".
        for (const std::string& name : Files::List(Files::DataFolder()))
            if (name.find(".log") != name.npos || name.find("_log.txt") != name.npos)
                Files::Delete(PathOf(name));
    } catch (const FileError& error) {
        PQOutput::LogError(error.what());
    }
}

} // namespace Zephrun
