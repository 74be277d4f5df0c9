#pragma once

#include "platform/Errors.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Random.h"
#include "tests/ErrorLog.h"

#include <gtest/gtest.h>

// A bare engine without modules or a window; the test runs its frames. Any error line in the log fails the
// test, unless the test takes it with TakeErrors().
class EngineTest : public testing::Test {
protected:
    ~EngineTest() override {
        for (const std::string& error : TakeErrors()) ADD_FAILURE() << "unexpected in the log: " << error;
    }

    void RunFrames(int count, double seconds = 1.0 / 60) {
        for (int i = 0; i < count; ++i) m_engine.RunFrame(seconds);
    }
    // Returns the errors that were logged since the last call. They then count as expected.
    std::vector<std::string> TakeErrors() { return m_errors.Take(); }

    ErrorLog m_errors;
    platform::Engine m_engine;
};
