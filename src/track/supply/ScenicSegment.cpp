#include "track/supply/ScenicSegment.h"

#include "platform/data/SceneReader.h"

DESCRIBE_ENUM(Zephrun::ScenicSegment::Type, Straight, TurnLeft, TurnRight, Fork, Start)

namespace Zephrun {
namespace {

[[maybe_unused]] const bool isKind = SceneReader::AddKind({"scenery", {&ScenicSegment::s_class}});

} // namespace

DESCRIBE(ScenicSegment, Component, m_type)

void ScenicSegment::OnCreate() {
    for (MeshRenderer* renderer : Owner().GetAllBelow<MeshRenderer>(Object::Include::Inactive)) {
        m_renderers.push_back(renderer);
    }
    DeactivateScenic();
}

void ScenicSegment::Show(bool shown) {
    for (const Ref<MeshRenderer>& renderer : m_renderers) renderer->SetEnabled(shown);
}

} // namespace Zephrun
