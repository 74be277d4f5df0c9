#pragma once

#include "platform/objects/Engine.h"
#include "platform/sound/SoundOutput.h"

namespace platform {

// Opens the loudspeaker, and keeps it silent while the application is suspended.
class SoundModule : public EngineModule {
public:
    SoundModule() { Engine::State<SoundOutput>().Open(); }

    void Suspend(bool suspended) override { Engine::State<SoundOutput>().SetPaused(suspended); }
};

} // namespace platform
