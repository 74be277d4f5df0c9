#include "content/rings/Settings.h"

#include "core/objects/Assets.h"
#include "platform/objects/Engine.h"

namespace Zephrun {
namespace {

struct RingSettingsCache {
    std::shared_ptr<Settings> s_instance;
};

template <class T>
T EntryForRingType(const std::vector<T>& values, Ring::Type type) {
    const auto index = static_cast<std::size_t>(type);
    return index < values.size() ? values[index] : T(0);
}

} // namespace

DESCRIBE_ASSET(Settings, Asset, m_ringSpacing, m_ringYOffset, m_streakCullDistance, m_ringCullDistance,
               m_ringScale, m_animationSpeed)

const Settings& Settings::Instance() {
    std::shared_ptr<Settings>& instance = Engine::State<RingSettingsCache>().s_instance;
    if (!instance) instance = Assets::Load<Settings>();
    if (!instance) {
        instance = std::make_shared<Settings>();
        instance->Reset();
    }
    return *instance;
}

void Settings::Reset() {
    m_ringSpacing = 0.75f;
    m_ringYOffset = 0.4f;
    m_ringScale.assign(Ring::TypeLength, glm::vec3(1));
    m_animationSpeed.assign(Ring::TypeLength, 25.0f);
}

glm::vec3 Settings::Scale(Ring::Type type) { return EntryForRingType(Instance().m_ringScale, type); }

float Settings::AnimationSpeed(Ring::Type type) {
    return EntryForRingType(Instance().m_animationSpeed, type);
}

} // namespace Zephrun
