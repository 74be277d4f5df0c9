#pragma once

#include "platform/Errors.h"
#include "platform/log/Console.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Random.h"

#include <gtest/gtest.h>

// A fixture with a headless engine whose frames the test runs manually. Any logged error fails the test
// unless TakeErrors() collects it.
class EngineTest : public testing::Test {
protected:
    EngineTest() {
        m_listener = platform::Console::AddListener(
            [this](std::string_view text, std::string_view, platform::Console::Kind kind) {
                if (kind != platform::Console::Kind::Log && kind != platform::Console::Kind::Warning)
                    m_errors.emplace_back(text);
            });
    }
    ~EngineTest() override {
        for (const std::string& error : m_errors) ADD_FAILURE() << "unexpected in the log: " << error;
        platform::Console::RemoveListener(m_listener);
    }

    void RunFrames(int count, double seconds = 1.0 / 60) {
        for (int i = 0; i < count; ++i) m_engine.RunFrame(seconds);
    }
    // Returns the errors logged so far and marks them as expected.
    std::vector<std::string> TakeErrors() { return std::exchange(m_errors, {}); }

    int m_listener = 0;
    std::vector<std::string> m_errors;
    platform::Engine m_engine;
};
