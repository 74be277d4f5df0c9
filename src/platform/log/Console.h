#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace platform {

// The program's log. Lines are written to standard error and passed to the listeners.
class Console {
public:
    enum class Kind { Error = 0, Assertion = 1, Warning = 2, Log = 3, Exception = 4 };
    using Listener = std::function<void(std::string_view text, std::string_view stack, Kind kind)>;

    static void Log(std::string_view text) { Write(Kind::Log, text); }
    static void LogWarning(std::string_view text) { Write(Kind::Warning, text); }
    static void LogError(std::string_view text) { Write(Kind::Error, text); }
    static void LogException(const std::exception& error) { Write(Kind::Exception, error.what()); }

    // Logs an uncaught exception. `where` names the hook, call or routine that it escaped from.
    static void ReportUncaught(std::string_view where, std::exception_ptr error);

    // From now on, every line shows "<account>" in place of this id. A login or a path can bring it into any
    // message. An id of less than 8 characters is ignored, because it could be part of ordinary words.
    static void HideAccount(const std::string& id);
    // Hides the ids in a text that is reported elsewhere too.
    static std::string WithoutAccounts(std::string_view text);

    // Prints one sentence for the user, in every build: what the machine lacks and what to do about it.
    static void NotifyUser(std::string_view text);

    // When verbose logging is off, only errors are written, and listeners receive only uncaught exceptions.
    static void SetVerbose(bool verbose);
    static bool IsVerbose();

    // Listeners are called in the order they were added, and only for lines logged on the main thread. Lines
    // logged from inside a listener are not passed to listeners.
    static int AddListener(Listener listener);
    static void RemoveListener(int id);
    // The number of error lines so far, including those that reached no listener.
    static std::size_t ErrorCount();

private:
    static void Write(Kind kind, std::string_view text);
};

} // namespace platform
