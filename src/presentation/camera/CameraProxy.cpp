#include "presentation/camera/CameraProxy.h"

#include "platform/interface/Canvas.h"
#include "platform/window/Screen.h"

namespace Zephrun {

DESCRIBE(CameraProxy, Component, m_fieldOfView, m_characterFilter)

float CameraProxy::getFieldOfView() const {
    constexpr float narrowestAspect = Canvas::ReferenceSize.x / Canvas::ReferenceSize.y;
    if (Screen::Aspect() >= narrowestAspect) return m_fieldOfView;
    const float halfHeight = std::tan(glm::radians(m_fieldOfView) / 2) * narrowestAspect / Screen::Aspect();
    return glm::degrees(2 * std::atan(halfHeight));
}

} // namespace Zephrun
