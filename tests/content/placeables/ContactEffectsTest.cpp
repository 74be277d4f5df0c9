#include "tests/RunTest.h"

#include "content/placeables/ContactEffect.h"
#include "platform/data/Resources.h"
#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "tests/track/AuthoredObject.h"
#include "track/segments/ObstacleCollision.h"
#include "track/segments/TrackObstacle.h"

namespace {

using namespace Zephrun;

class ContactEffects : public RunTest {
protected:
    static std::vector<ContactEffect*> Playing() {
        std::vector<ContactEffect*> effects = Scenes::FindAll<ContactEffect>();
        std::erase_if(effects, [](const ContactEffect* effect) { return !effect->IsActiveAndEnabled(); });
        return effects;
    }
    // The shielded runner meets the object. Returns the effects that play a moment later.
    std::vector<ContactEffect*> RunInto(Object& object, glm::vec3 offset = glm::vec3(0)) {
        RunUntil([] { return Playing().empty() && Movement().CurrentState() == State::Running; }, 5);
        Runner().SetShieldMode(true);
        object.SetPosition(offset + glm::vec3(0, 0, Runner().CurrentPosition().z + 3));
        object.SetActive(true);
        RunFor(0.4);
        Object::Destroy(&object);
        const std::vector<ContactEffect*> effects = Playing();
        for (const ContactEffect* effect : effects) {
            EXPECT_NEAR(effect->Owner().Position().z, Runner().CurrentPosition().z, 3);
            const auto systems = effect->Owner().GetAllInSubtree<ParticleSystem>();
            EXPECT_TRUE(std::ranges::any_of(systems, &ParticleSystem::ParticleCount));
        }
        return effects;
    }
};

TEST_F(ContactEffects, EachObjectPlaysItsEffectBesideTheRunner) {
    const struct {
        std::string_view Template;
        std::string_view Attributes;
        std::string_view Pool;
        float Height = 0;
    } cases[] = {
        {"bee", "", "BeeWreck"},          {"bee_with_attack", "", "AttackBeeWreck", -1.5f},
        {"crab", "", "CrabWreck"},        {"grub", "", "GrubWreck"},
        {"hoop", "", "HoopBurst"},        {"power_up", "m_powerUpType='Magnet'", "PickUpPop"},
        {"dash_pad", "", "DashPadBurst"}, {"spring", "m_type='Arcing'", "SpringBurst"},
        {"hoop", "", "HoopBurst"}, // reuses the first one's effect
    };
    StartOn(PlainRoad);
    for (const auto& [name, attributes, pool, height] : cases) {
        SCOPED_TRACE(name);
        Object& object = InstantiateXml(Format("<use template='objects/{0}' {1}/>", name, attributes));
        object.SetActive(false);
        const std::vector<ContactEffect*> effects = RunInto(object, {0, height, 0});
        ASSERT_EQ(effects.size(), 1u);
        EXPECT_TRUE(effects[0]->Name().starts_with(pool)) << effects[0]->Name();
    }
}

TEST_F(ContactEffects, EveryPieceOfASmashedObstacleLeavesDebris) {
    StartOn(PlainRoad);
    for (const auto& model : Resources::LoadObject("templates/zone/obstacles")->Children()) {
        SCOPED_TRACE(model->Name());
        Object& obstacle = model->Copy();
        obstacle.SetActive(false);
        const auto pieces = obstacle.GetAllInSubtree<ObstacleCollision>(Object::Include::Inactive);
        const float x = pieces[0]->Owner().Position().x;
        const float y = obstacle.Get<TrackObstacle>()->IsPartOfGround() ? 2 : 0;
        EXPECT_GE(RunInto(obstacle, {-x, y, 0}).size(), pieces.size());
    }
}

TEST_F(ContactEffects, APopTakesTheColourOfItsPickUp) {
    StartOn(PlainRoad);
    for (const auto& [type, emblem] : {std::pair{"Shield", "shield"}, {"KorrinRing", "korrin_ring"}}) {
        Object& pickUp = InstantiateXml(
            Format("<use template='objects/power_up' m_powerUpType='{0}' {1}.active='true'/>", type, emblem));
        const Color color = pickUp.FindDescendant(emblem)->GetInSubtree<ParticleSystem>()->startColor;
        pickUp.SetActive(false);
        const std::vector<ContactEffect*> effects = RunInto(pickUp);
        ASSERT_EQ(effects.size(), 1u);
        EXPECT_EQ(effects[0]->Owner().FindChild("stars")->Get<ParticleSystem>()->Particles().front().Tint,
                  color);
    }
}

} // namespace
