/*
 * Shows and hides a piece of scenery without deactivating its object. OnCreate gathers the
 * renderers, animations and particle systems of the whole subtree once, and Show then goes through
 * these stored lists on each switch.
 */
#include "track/supply/ScenicSegment.h"

#include "platform/animation/ClipHolder.h"
#include "platform/data/SceneReader.h"
#include "platform/particles/ParticleSystem.h"
#include "platform/world/MeshRenderer.h"
#include "track/supply/ScenicGenerator.h"

DESCRIBE_ENUM(Zephrun::ScenicSegment::Type, Straight, TurnLeft, TurnRight, Fork, Start)

namespace Zephrun {
namespace {

// The constant exists for its initializer, which registers the "scenery" kind during static
// initialization.
[[maybe_unused]] const bool hasScenicElement = SceneReader::AddKind({"scenery", {&ScenicSegment::s_class}});

} // namespace

DESCRIBE(ScenicSegment, Component, m_type)

void ScenicSegment::OnCreate() {
    // Inactive objects are searched too, since the lists are not refreshed after this.
    for (MeshRenderer* renderer : Owner().GetAllInSubtree<MeshRenderer>(Object::Include::Inactive)) {
        m_toggledComponents.push_back(renderer);
    }
    for (ClipHolder* animation : Owner().GetAllInSubtree<ClipHolder>(Object::Include::Inactive)) {
        m_toggledComponents.push_back(animation);
    }
    for (ParticleSystem* particles : Owner().GetAllInSubtree<ParticleSystem>(Object::Include::Inactive)) {
        m_particles.push_back(particles);
    }
    // Must come after the lists are filled, as Show acts on nothing else. A new copy thus starts
    // hidden.
    DeactivateScenic();
}

int ScenicSegment::Length() const {
    // A start piece covers 6 segments, and the other four types cover 4.
    return m_type == Type::Start ? ScenicGenerator::NumSegmentsStartScenicCovers
                                 : ScenicGenerator::NumSegmentsStraightScenicCovers;
}

void ScenicSegment::Show(bool shown) {
    for (const Ref<Component>& component : m_toggledComponents) component->SetEnabled(shown);
    for (const Ref<ParticleSystem>& particles : m_particles) {
        if (!particles) continue; // removed on a slow device
        if (shown) {
            particles->Play();
        } else {
            particles->Stop();
            particles->Clear(); // or smoke would hang in the air without its chimney
        }
    }
}

} // namespace Zephrun
