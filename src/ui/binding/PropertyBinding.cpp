#include "ui/binding/PropertyBinding.h"

#include "platform/Errors.h"
#include "platform/data/SceneReader.h"
#include "shell/text/PQLocalisedString.h"
#include "ui/pages/GuiPage.h"

DESCRIBE_ENUM(Zephrun::PropertyBinding::Direction, SourceUpdatesTarget, TargetUpdatesSource, BiDirectional)
DESCRIBE_ENUM(Zephrun::PropertyBinding::UpdateCondition, OnStart, OnUpdate, OnLateUpdate, OnFixedUpdate,
              OnEnable)

namespace Zephrun {

DESCRIBE(PropertyBinding, Component, UpdateTarget, source, target, direction, update)

namespace {

// Handles a binding without a source, such as text="{ACTION_YES}": it names a localised string.
void ShowText(const SceneReader::Binding& binding) {
    const auto identifier = ParseEnum<LanguageStringIdentifier>(binding.SourceMember);
    if (!identifier || binding.TargetMember != "text") {
        throw DataError("{" + std::string(binding.SourceMember) +
                        "} is neither {object.Member} nor a text of the language table");
    }
    binding.On.Add<PQLocalisedString>().SetStringID(*identifier);
}

void Bind(const SceneReader::Binding& binding) {
    if (!binding.Source) return ShowText(binding);
    // A binding to "active" is added to the parent, because an inactive object could not reactivate itself.
    const bool bindsActiveFlag = binding.TargetMember == "active" && binding.On.Parent();
    if (bindsActiveFlag && binding.On.Parent()->Get<GuiPage>()) {
        throw DataError("\"" + binding.On.Name() +
                        "\" is activated with its page; nest it one level deeper to bind \"active\"");
    }
    auto& added = (bindsActiveFlag ? *binding.On.Parent() : binding.On).Add<PropertyBinding>();
    added.source.Set(binding.Source, binding.SourceMember);
    added.target.Set(&binding.Target, binding.TargetMember);
}

[[maybe_unused]] const bool isBinderSet = (SceneReader::SetBinder(Bind), true);

} // namespace

void PropertyBinding::UpdateTarget() {
    if (!source.IsValid() || !target.IsValid()) return;
    if (direction == Direction::BiDirectional) return UpdateBoth();
    const bool toTarget = direction == Direction::SourceUpdatesTarget;
    (toTarget ? source : target).Get(m_value);
    (toTarget ? target : source).Set(m_value);
}

// Copies the side that changed since the last update. If both changed, the source wins.
void PropertyBinding::UpdateBoth() {
    if (source.GetPropertyType() != target.GetPropertyType()) return;
    source.Get(m_value);
    if (mLastValue.IsEmpty() || m_value != mLastValue) {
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
    // An old value must not show for a frame when a part of a page appears again.
    const bool copiesOnce = update == UpdateCondition::OnStart;
    if (update == UpdateCondition::OnEnable || (m_hasStarted && !copiesOnce)) UpdateTarget();
}
void PropertyBinding::OnStart() {
    m_hasStarted = true;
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
