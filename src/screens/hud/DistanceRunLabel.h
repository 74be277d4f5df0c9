#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Holds the distance text, which GameplayHud writes in every frame and a label binds to.
class DistanceRunLabel : public MonoSingleton<DistanceRunLabel> {
    REFLECTED
public:
    void Deactivate() { Owner().SetActive(false); }

    std::string Distance;
};

} // namespace Zephrun
