#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class Cutscene;

// Starts a cutscene with every run that has no boss. Only the first one after the game's start is long.
class IntroCutscene : public MonoSingleton<IntroCutscene> {
    REFLECTED
public:
    bool m_shortVersion = false; // for the next run

protected:
    void OnCreate() override;

private:
    void Event_StartRunning();

    Ref<Cutscene> m_cutsceneTemplate; // on an inactive object
};

} // namespace Zephrun
