#include "ui/binding/PropertyBinding.h"

#include "platform/Errors.h"
#include "platform/data/SceneReader.h"

DESCRIBE_ENUM(Zephrun::PropertyBinding::Direction, SourceUpdatesTarget, TargetUpdatesSource, BiDirectional)
DESCRIBE_ENUM(Zephrun::PropertyBinding::UpdateCondition, OnStart, OnUpdate, OnLateUpdate, OnFixedUpdate,
              OnEnable)

namespace Zephrun {

DESCRIBE(PropertyBinding, Component, UpdateTarget, source, target, direction, update)

namespace {

void Bind(const SceneReader::Binding& binding) {
    if (!binding.Source)
        throw DataError("\"" + std::string(binding.SourceMember) + "\" is not object.Member");
    // What switches an object off must not stand on it, or nothing would switch it on again.
    const bool isSwitch = binding.TargetMember == "active" && binding.On.Parent();
    auto& added = (isSwitch ? *binding.On.Parent() : binding.On).Add<PropertyBinding>();
    added.source.Set(binding.Source, binding.SourceMember);
    added.target.Set(&binding.Target, binding.TargetMember);
}

[[maybe_unused]] const bool isBinder = (SceneReader::SetBinder(Bind), true);

} // namespace

void PropertyBinding::UpdateTarget() {
    if (!source.IsValid() || !target.IsValid()) return;
    if (direction == Direction::BiDirectional) return UpdateBoth();
    const bool toTarget = direction == Direction::SourceUpdatesTarget;
    (toTarget ? source : target).Get(m_value);
    (toTarget ? target : source).Set(m_value);
}

// Whichever has changed since the last time; the source, when both have.
void PropertyBinding::UpdateBoth() {
    if (source.GetPropertyType() != target.GetPropertyType()) return;
    source.Get(m_value);
    if (mLastValue.IsNone() || m_value != mLastValue) {
        mLastValue = m_value;
        target.Set(m_value);
        return;
    }
    target.Get(m_value);
    if (m_value == mLastValue) return;
    mLastValue = m_value;
    source.Set(m_value);
}

void PropertyBinding::OnEnable() {
    if (update == UpdateCondition::OnEnable) UpdateTarget();
}
void PropertyBinding::OnStart() {
    UpdateTarget();
    if (update == UpdateCondition::OnStart) SetEnabled(false);
}
void PropertyBinding::OnStep() {
    if (update == UpdateCondition::OnFixedUpdate) UpdateTarget();
}
void PropertyBinding::OnFrame() {
    if (update == UpdateCondition::OnUpdate) UpdateTarget();
}
void PropertyBinding::OnLate() {
    if (update == UpdateCondition::OnLateUpdate) UpdateTarget();
}

} // namespace Zephrun
