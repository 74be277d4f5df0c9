#pragma once

#include "platform/objects/CallList.h"
#include "platform/objects/Engine.h"

namespace platform {

class ClipHolder;

// Moves everything that plays clips.
class Animation : public EngineModule {
public:
    void Animate() override;

private:
    friend class ClipHolder;

    // The holders that are on.
    struct Playing {
        CallList Holders;
    };
    static CallList& Holders() { return Engine::State<Playing>().Holders; }
};

} // namespace platform
