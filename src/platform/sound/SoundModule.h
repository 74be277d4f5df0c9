#pragma once

#include "platform/objects/Engine.h"
#include "platform/sound/SoundOutput.h"

namespace platform {

// The engine module that opens the audio device, feeds it, and pauses it while the application is suspended.
class SoundModule : public EngineModule {
public:
    void Draw() override {
        // Opening the device loads libraries, which would compete with the work for the first picture.
        if (++m_frames == 2) m_output.BeginOpening();
        m_output.Update();
    }
    void Suspend(bool suspended) override { m_output.SetPaused(suspended); }

private:
    SoundOutput& m_output = Engine::State<SoundOutput>();
    std::uint64_t m_frames = 0;
};

} // namespace platform
