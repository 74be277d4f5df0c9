#pragma once

#include "content/abilities/AbilitySetup.h"
#include "core/systems/MonoSingleton.h"
#include "shell/EventNames.h"

namespace Zephrun {

// What a magnet attracts. `Rings` means gold rings only.
enum class MagneticObject : int32_t { Rings = 0, All = 1 };

// Pulls the nearby rings to the runner while the magnet power-up lasts. Some characters also have a magnet of
// their own, which works during a dash, except in tunnels.
class Magnetizer : public MonoSingleton<Magnetizer> {
    REFLECTED
public:
    using MagneticObject = Zephrun::MagneticObject;

    struct MagnetizerCharacterSetup : AbilitySetup {
        REFLECTED_RECORD
        bool Active() const { return m_active; }
        void SetActive(bool active) { m_active = active; }

        MagneticObject m_magneticObjects = MagneticObject::Rings;
        float m_atractionTimeToReachCharacter = 0.5f;
        float m_atractionDistance = 15;
        bool m_active = false;
    };

    // The attraction time of the running character's own magnet, or 1. The argument is ignored.
    float GetAttractionTime(CharacterDefines::Type characterType);
    std::optional<std::string> GetName(CharacterDefines::Type character) const {
        return AbilitySetup::FindName(m_characterSetups, character);
    }
    void UpdateStrings(const PQLanguageStrings& languageStrings);

    std::vector<MagnetizerCharacterSetup> m_characterSetups;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_OnMagnetActivated(MagneticObject magneticObjects);
    void Event_OnMagnetEnded() { m_activeAsPowerup = false; }
    void Event_OnDashActivated();
    void Event_OnDashEnded();
    void Event_EnterTunnel();
    void Event_ExitTunnel();
    void Event_StartRunning() { TurnOff(); }
    void Event_EndRunning(PlayerStateWriter&, const std::string&) { TurnOff(); }
    void Event_OnRevive() { TurnOff(); }

    // The running character's first setup, enabled or not. May be null.
    MagnetizerCharacterSetup* CurrentSetup();
    void TurnOff();

    float m_magnetDistance = 15;
    float m_magnetTimeToReach = 0.5f;

    bool m_activeAsPowerup = false;
    MagneticObject m_magnetizerMagneticObjects = MagneticObject::Rings;
};

} // namespace Zephrun
