/*
 * Writes log lines to standard error, counts the errors and passes lines on to listeners. Write
 * and ReportUncaught follow the same path: mask the account ids, print, then notify. The output
 * and the account list share a mutex, which is released before the listeners run, so a listener
 * may log without a deadlock. NotifyUser goes around this path and just prints.
 */
#include "platform/log/Console.h"

#include "platform/MainThread.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cxxabi.h>
#include <execinfo.h>
#include <map>
#include <mutex>
#include <typeinfo>
#include <vector>

namespace platform {
namespace {

// Guards standard error and s_accounts. It is not recursive, so code that holds it must not call
// another function that locks it.
std::mutex s_outputMutex;
std::atomic<std::size_t> s_errorCount = 0;
bool s_isVerbose = true;
// Used only on the main thread, since NotifyListeners returns before touching it on others.
bool s_isInListener = false;
std::vector<std::string> s_accounts;
int s_lastListener = 0;
// Ids increase, so the map's order is the order of adding. The map has no lock: add and remove
// listeners on the main thread.
std::map<int, Console::Listener> s_listeners;

bool IsError(Console::Kind kind) { return kind != Console::Kind::Log && kind != Console::Kind::Warning; }

std::string CurrentStack() {
    void* frames[24];
    const int count = backtrace(frames, 24);
    // backtrace_symbols returns a single allocated block, or null on failure, so one free releases
    // all the names.
    std::unique_ptr<char*, decltype(&free)> names(backtrace_symbols(frames, count), &free);
    std::string stack;
    // Starts at 1 to leave out the frame of this function.
    for (int i = 1; names && i < count; ++i) stack.append(names.get()[i]).push_back('\n');
    return stack;
}

void NotifyListeners(Console::Kind kind, std::string_view text) {
    if (!IsMainThread() || s_listeners.empty() || s_isInListener) return;
    s_isInListener = true;
    // Capturing a stack trace is slow, so only errors get one.
    const std::string stack = IsError(kind) ? CurrentStack() : std::string();
    // Iterates over a copy, so a listener may add or remove listeners. One removed during the
    // round is still called in it.
    for (const auto& [id, listener] : std::map(s_listeners)) {
        try {
            // An exception that left this loop would skip the reset of s_isInListener, and
            // listeners would receive nothing more.
            listener(text, stack, kind);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "[exception] in a log listener: %s\n", error.what());
        }
    }
    s_isInListener = false;
}

void Print(Console::Kind kind, std::string_view text) {
    // Indexed by the value of Kind, so the order must match the enumeration.
    static constexpr const char* names[] = {"error", "assertion", "warning", "log", "exception"};
    if (IsError(kind)) ++s_errorCount;
    const std::lock_guard lock(s_outputMutex);
    // The precision is needed because a string_view may have no terminating null.
    std::fprintf(stderr, "[%s] %.*s\n", names[static_cast<int>(kind)], static_cast<int>(text.size()),
                 text.data());
}

} // namespace

void Console::Write(Kind kind, std::string_view text) {
    if (!s_isVerbose && !IsError(kind)) return;
    const std::string line = WithoutAccounts(text);
    Print(kind, line);
    if (s_isVerbose) NotifyListeners(kind, line);
}

void Console::HideAccount(const std::string& id) {
    constexpr std::size_t shortest = 8;
    const std::lock_guard lock(s_outputMutex);
    if (id.size() >= shortest && std::ranges::find(s_accounts, id) == s_accounts.end())
        s_accounts.push_back(id);
}

std::string Console::WithoutAccounts(std::string_view text) {
    constexpr std::string_view mask = "<account>";
    std::string result(text);
    const std::lock_guard lock(s_outputMutex);
    for (const std::string& id : s_accounts) {
        // Continues after the inserted mask: an id found at 3 is replaced by 9 characters, and the
        // search resumes at 12.
        for (std::size_t at = 0; (at = result.find(id, at)) != result.npos; at += mask.size())
            result.replace(at, id.size(), mask);
    }
    return result;
}

void Console::NotifyUser(std::string_view text) {
    const std::lock_guard lock(s_outputMutex);
    std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
}

void Console::ReportUncaught(std::string_view where, std::exception_ptr error) {
    std::string text(where);
    try {
        // Rethrowing is how the exception behind the pointer can be examined. The pointer must not
        // be null.
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        int status = 0;
        // The demangled name is allocated with malloc, hence free. It is null if demangling fails,
        // and a general word is used then.
        std::unique_ptr<char, decltype(&free)> type(
            abi::__cxa_demangle(typeid(known).name(), nullptr, nullptr, &status), &free);
        text.append(": ").append(type ? type.get() : "exception").append(": ").append(known.what());
    } catch (...) {
        text.append(": an exception that is not a std::exception");
    }
    text = WithoutAccounts(text);
    // Bypasses Write, so listeners also hear of uncaught exceptions when verbose logging is off.
    Print(Kind::Exception, text);
    NotifyListeners(Kind::Exception, text);
}

std::size_t Console::ErrorCount() { return s_errorCount; }

void Console::SetVerbose(bool verbose) { s_isVerbose = verbose; }
bool Console::IsVerbose() { return s_isVerbose; }

int Console::AddListener(Listener listener) {
    // The first id is 1, so callers can use 0 for no listener.
    s_listeners.emplace(++s_lastListener, std::move(listener));
    return s_lastListener;
}

void Console::RemoveListener(int id) { s_listeners.erase(id); }

} // namespace platform
