#pragma once

#include "platform/objects/Engine.h"
#include "platform/sound/SoundOutput.h"

namespace platform {

// The engine module that opens the audio device and pauses it while the application is suspended.
class SoundModule : public EngineModule {
public:
    SoundModule() { Engine::State<SoundOutput>().Open(); }

    void Suspend(bool suspended) override { Engine::State<SoundOutput>().SetPaused(suspended); }
};

} // namespace platform
