#include "presentation/world/LightingManager.h"

#include "core/events/PQEventDispatch.h"
#include "presentation/world/ZoneLighting.h"

namespace Zephrun {
namespace {

Ref<LightingManager> s_lightingManager;

void DestroyLight(Ref<ZoneLighting>& light) {
    if (light) Object::Destroy(&light->Owner());
    light = nullptr;
}

} // namespace

DESCRIBE(LightingManager, Component, m_tunnelLight, Event_StartRunning, Event_TeamSwapCharacterSelected,
         Event_EnterTunnel)

LightingManager* LightingManager::Instance() { return s_lightingManager.Get(); }

void LightingManager::LoadZoneLighting(const ZoneLighting& zoneLight) {
    UnloadZoneLighting();
    m_zoneLight = MakeLight(zoneLight);
}

void LightingManager::OnStart() {
    s_lightingManager = this;
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::TeamSwapCharacterSelected, this);
    PQEventDispatch::RegisterInterest(EventNames::EnterTunnel, this);
    InstantiateTunnelLighting();
}

void LightingManager::InstantiateTunnelLighting() {
    if (m_tunnelLight) m_tunnelLight = MakeLight(*m_tunnelLight);
}

void LightingManager::UnloadZoneLighting() { DestroyLight(m_zoneLight); }
void LightingManager::UnloadTunnelLighting() { DestroyLight(m_tunnelLight); }

ZoneLighting* LightingManager::MakeLight(const ZoneLighting& light) {
    Object& object = light.Owner().Copy(&Owner());
    object.SetActive(false);
    return object.Get<ZoneLighting>();
}

void LightingManager::ChangeLighting(bool toZone) {
    const Ref<ZoneLighting>& off = toZone ? m_tunnelLight : m_zoneLight;
    if (off) off->Owner().SetActive(false);
    m_currentLight = toZone ? m_zoneLight : m_tunnelLight;
    if (!m_currentLight) return;
    m_currentLight->Owner().SetActive(true);
    m_currentLight->Activate();
}

void LightingManager::SetCloudsActive(bool active) {
    if (m_currentLight) m_currentLight->SetCloudsActive(active);
}

} // namespace Zephrun
