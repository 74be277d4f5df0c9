#pragma once

#include "platform/objects/CallList.h"
#include "platform/objects/Engine.h"

namespace platform {

class ClipHolder;

// The engine module that advances every enabled ClipHolder once per frame.
class Animation : public EngineModule {
public:
    void Animate() override;

private:
    friend class ClipHolder;

    // The enabled holders.
    struct Playing {
        CallList Holders;
    };
    static CallList& Holders() { return Engine::State<Playing>().Holders; }
};

} // namespace platform
