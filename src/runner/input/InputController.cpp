#include "runner/input/InputController.h"

#include "runner/input/SimpleGestureMonitor.h"

namespace Zephrun {

DESCRIBE(InputController, Component, m_doubleTapTimeLimit)

void InputController::OnStart() {
    SimpleGestureMonitor::Instance().DoubleTapTimeLimit = m_doubleTapTimeLimit;
}

void InputController::OnFrame() { SimpleGestureMonitor::Instance().Update(); }

} // namespace Zephrun
