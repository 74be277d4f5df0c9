#include "platform/log/Console.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

namespace {

using namespace platform;

TEST(Console, ListenersGetMainThreadLinesWhenVerboseAndAlwaysUncaughtErrors) {
    std::string received;
    const int listener =
        Console::AddListener([&](std::string_view text, std::string_view, Console::Kind kind) {
            received.append(std::to_string(static_cast<int>(kind))).append(text.substr(0, 1));
            Console::Log("from inside");
        });
    Console::Log("a");
    Console::LogWarning("b");
    Console::LogError("c");
    std::thread([] { Console::LogError("d"); }).join();
    Console::SetVerbose(false);
    Console::LogError("e");
    Console::ReportUncaught("f", std::make_exception_ptr(1));
    Console::SetVerbose(true);
    Console::RemoveListener(listener);
    EXPECT_EQ(received, "3a2b0c4f");
}

TEST(Console, HidesAccountsInEveryLine) {
    Console::HideAccount("0123456789");
    Console::HideAccount("e");
    std::string received;
    const int listener = Console::AddListener(
        [&](std::string_view text, std::string_view, Console::Kind) { received.append(text).append("|"); });
    Console::LogError("cannot write /0123456789save: 0123456789");
    Console::ReportUncaught("save", std::make_exception_ptr(std::runtime_error("0123456789")));
    Console::RemoveListener(listener);
    EXPECT_EQ(received, "cannot write /<account>save: <account>|save: std::runtime_error: <account>|");
}

} // namespace
