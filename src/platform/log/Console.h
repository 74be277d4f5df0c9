#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace platform {

// The program's log. Lines go to the standard error stream and to the listeners.
class Console {
public:
    enum class Kind { Error = 0, Assertion = 1, Warning = 2, Log = 3, Exception = 4 };
    using Listener = std::function<void(std::string_view text, std::string_view stack, Kind kind)>;

    static void Log(std::string_view text) { Write(Kind::Log, text); }
    static void LogWarning(std::string_view text) { Write(Kind::Warning, text); }
    static void LogError(std::string_view text) { Write(Kind::Error, text); }
    static void LogAssertion(std::string_view text) { Write(Kind::Assertion, text); }
    static void LogException(const std::exception& error) { Write(Kind::Exception, error.what()); }

    // For an error that no code caught. `where` names the hook, call or routine that it left.
    static void ReportUncaught(std::string_view where, std::exception_ptr error);

    // One sentence for whoever has started the program, in every build: what the machine lacks, and what to
    // do.
    static void NotifyUser(std::string_view text);

    // While this is off only errors are written, and listeners hear only of those that nobody caught.
    static void SetVerbose(bool verbose);

    // Listeners are called on the main thread, in the order in which they came. What is logged inside one
    // reaches none.
    static int AddListener(Listener listener);
    static void RemoveListener(int id);

private:
    static void Write(Kind kind, std::string_view text);
};

} // namespace platform
