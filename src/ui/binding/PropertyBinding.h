#pragma once

#include "ui/binding/PropertyReference.h"

namespace Zephrun {

// Keeps one member equal to another. In a layout file, an attribute value in braces creates a binding:
// text="{page.Title}". For other settings, write it as an element:
//
//     <PropertyBinding source="page.Rings" target="this.text" update="OnEnable"/>
class PropertyBinding : public Component {
    REFLECTED
public:
    enum class Direction : int32_t { SourceUpdatesTarget = 0, TargetUpdatesSource = 1, BiDirectional = 2 };
    enum class UpdateCondition : int32_t {
        OnStart = 0,
        OnUpdate = 1,
        OnLateUpdate = 2,
        OnFixedUpdate = 3,
        OnEnable = 4
    };

    void UpdateTarget();

    PropertyReference source;
    PropertyReference target;
    Direction direction = Direction::SourceUpdatesTarget;
    UpdateCondition update = UpdateCondition::OnUpdate;

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnStep() override;
    void OnFrame() override;
    void OnLate() override;

private:
    void UpdateBoth();

    bool m_hasStarted = false;
    Value m_value;
    Value mLastValue; // the value both sides last had; BiDirectional only
};

} // namespace Zephrun
