#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/EventNames.h"

namespace Zephrun {

// What a magnet attracts. `Rings` means gold rings only.
enum class MagneticObject : int32_t { Rings = 0, All = 1 };

// Pulls the nearby rings to the runner while the magnet power-up lasts.
// PENDING: Magnetizer. The characters' own magnets (m_characterSetups), which work during a dash, are
// missing.
class Magnetizer : public MonoSingleton<Magnetizer> {
    REFLECTED
public:
    using MagneticObject = Zephrun::MagneticObject;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_OnMagnetActivated(MagneticObject magneticObjects);
    void Event_OnMagnetEnded() { m_activeAsPowerup = false; }
    void Event_StartRunning() { m_activeAsPowerup = false; }
    void Event_EndRunning(PlayerStateWriter&, const std::string&) { m_activeAsPowerup = false; }
    void Event_OnRevive() { m_activeAsPowerup = false; }

    float m_magnetDistance = 15;
    float m_magnetTimeToReach = 0.5f;

    bool m_activeAsPowerup = false;
    MagneticObject m_magnetizerMagneticObjects = MagneticObject::Rings;
};

} // namespace Zephrun
