#include "profile/prizes/SpriteDropAvailabilityHelper.h"

#include "profile/prizes/SpriteDropManager.h"

namespace Zephrun {

DESCRIBE(SpriteDropAvailabilityHelper, Component, m_onSpriteDropReady, m_onSpriteDropNotReady)

bool SpriteDropAvailabilityHelper::IsReady() {
    return SpriteDropManager::NotNull() && SpriteDropManager::Instance()->IsSpriteDropReady();
}

void SpriteDropAvailabilityHelper::OnEnable() {
    Component::OnEnable();
    Report(IsReady());
}

void SpriteDropAvailabilityHelper::OnFrame() {
    Component::OnFrame();
    if (const bool isReady = IsReady(); isReady != m_spriteDropReadyPreviously) Report(isReady);
}

void SpriteDropAvailabilityHelper::Report(bool isReady) {
    m_spriteDropReadyPreviously = isReady;
    (isReady ? m_onSpriteDropReady : m_onSpriteDropNotReady).Raise();
}

} // namespace Zephrun
