#include "presentation/world/ZoneLighting.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "platform/world/Camera.h"
#include "platform/world/World.h"
#include "presentation/camera/CameraController.h"
#include "presentation/world/GlobalBendShader.h"
#include "runner/character/Team.h"

namespace Zephrun {
namespace {

// The instances now in the world, shared by all lighting sets.
Ref<Object> s_currentEffectObject;
Ref<Object> s_currentCloudsObject;

const ShaderName ambientLight("_Ambient");
const ShaderName skyTint("_SkyTint");

glm::vec4 ShownColour(const ShaderName& name) {
    const glm::vec4* shown = World::Globals().Find(name);
    return shown ? *shown : glm::vec4(1);
}

void Remove(Ref<Object>& object) {
    if (!object) return;
    object->SetActive(false);
    Object::Destroy(object.Get());
    object = nullptr;
}

void SetAtOrigin(Object& object, Object& parent) {
    object.SetParent(&parent);
    object.SetLocalPosition(glm::vec3(0));
    object.SetLocalRotation({1, 0, 0, 0});
}

} // namespace

DESCRIBE_RECORD(ZoneLighting::LightingData, m_supportedDevices, m_ambientLightColor, m_fogLightColor,
                m_skyTint, m_transitionLerpTime, m_fogStartDistance, m_fogFadeDistance)
DESCRIBE(ZoneLighting, Component, m_environmentalEffect, m_clouds, m_lightingData, Event_StartRunning)

void ZoneLighting::Activate() {
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this, PQEventDispatch::Priority::Lowest);
    if (const LightingData* data = FindMostSuitableLighting()) StartRoutine(TransitionLighting(*data));
    Remove(s_currentEffectObject);
    Remove(s_currentCloudsObject);
    if (m_environmentalEffect) CreateEffect();
    if (m_clouds) CreateClouds();
}

void ZoneLighting::CreateEffect() {
    s_currentEffectObject = m_environmentalEffectObject = &m_environmentalEffect->Copy();
    if (Camera* camera = CameraController::FindMainCamera())
        SetAtOrigin(*m_environmentalEffectObject, camera->Owner());
    m_environmentalEffectObject->SetActive(true);
}

void ZoneLighting::CreateClouds() {
    s_currentCloudsObject = &m_clouds->Copy();
    s_currentCloudsObject->SetActive(false);
    s_currentCloudsObject->PrepareSubtree(); // so that showing them allocates nothing
    m_areCloudsPlaced = false;
}

const ZoneLighting::LightingData* ZoneLighting::FindMostSuitableLighting() const {
    const auto device = static_cast<int32_t>(SupportedDevices::getCurrentDeviceType());
    const auto found = std::ranges::find_if(
        m_lightingData, [&](const LightingData& data) { return data.m_supportedDevices.IsIndexSet(device); });
    return found == m_lightingData.end() ? nullptr : &*found;
}

Routine ZoneLighting::TransitionLighting(LightingData data) {
    const glm::vec4 ambient = ShownColour(ambientLight), sky = ShownColour(skyTint);
    const GlobalBendShader* bend = GlobalBendShader::Instance();
    const Color fog = bend->FogColour();
    const float start = bend->FogStartDistance(), fade = bend->FogFadeDistance();
    const Ref<Camera> camera = CameraController::FindMainCamera();
    for (float t = 0; t <= 1;) {
        co_await NextFrame();
        t = data.m_transitionLerpTime > 0 ? t + Time::Delta() / data.m_transitionLerpTime : 2;
        const float part = std::min(t, 1.0f);
        World::Globals().Set(ambientLight, glm::mix(ambient, data.m_ambientLightColor.ToVector(), part));
        World::Globals().Set(skyTint, glm::mix(sky, data.m_skyTint.ToVector(), part));
        GlobalBendShader& bendShader = *GlobalBendShader::Instance();
        bendShader.SetFogColour(Lerp(fog, data.m_fogLightColor, part));
        bendShader.SetFogStartDistance(std::lerp(start, data.m_fogStartDistance, part));
        bendShader.SetFogFadeDistance(std::lerp(fade, data.m_fogFadeDistance, part));
        if (camera) camera->background = bendShader.FogColour();
    }
}

// Attaches the clouds to the running character as soon as there is one.
void ZoneLighting::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (m_areCloudsPlaced || !character || !m_clouds || !s_currentCloudsObject) return;
    SetAtOrigin(*s_currentCloudsObject, character->Owner());
    m_areCloudsPlaced = true;
}

void ZoneLighting::SetCloudsActive(bool active) {
    if (s_currentCloudsObject) s_currentCloudsObject->SetActive(active);
}

void ZoneLighting::Event_StartRunning() {
    if (!s_currentCloudsObject) m_areCloudsPlaced = false;
}

} // namespace Zephrun
