#include "presentation/camera/CameraProxy.h"

namespace Zephrun {

DESCRIBE(CameraProxy, Component, m_fieldOfView, m_characterFilter)

} // namespace Zephrun
