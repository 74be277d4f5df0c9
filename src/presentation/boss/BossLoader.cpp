#include "presentation/boss/BossLoader.h"

#include "core/log/PQOutput.h"
#include "presentation/sound/MusicManager.h"
#include "presentation/world/LightingManager.h"
#include "shell/SceneNames.h"
#include "shell/TagNames.h"

namespace Zephrun {

DESCRIBE(BossLoader, MonoSingleton<BossLoader>)

void BossLoader::OnCreate() {
    MonoSingleton::OnCreate();
    if (Instance() != this) return;
    Owner().SetLocalPosition(glm::vec3(0));
    Owner().SetLocalRotation({1, 0, 0, 0});
    Owner().SetLocalScale(glm::vec3(1));
    m_projectilesHolder = &Object::Make("Projectiles", &Owner());
}

Routine BossLoader::LoadBoss(bool startBehaviour) {
    Scenes::Load(SceneNames::s_vorbekBoss);
    co_await NextFrame();
    Object* boss = Scenes::FindByTag(TagNames::Boss);
    BossController* controller = boss ? boss->Get<BossController>() : nullptr;
    if (!controller || !Instance()) {
        PQOutput::LogError(
            "The boss's scene has no BossController with the tag \"Boss\"; the run has no boss");
        co_return;
    }
    boss->SetParent(&Instance()->Owner());
    boss->PrepareSubtree();
    Instance()->m_currentBoss = controller;
    controller->Initialise(startBehaviour);
    if (MusicManager* music = MusicManager::Instance()) music->SetBossClip(controller->Music());
}

void BossLoader::UnLoadBoss() {
    BossLoader* loader = Instance();
    if (!loader) return;
    if (loader->m_currentBoss) Object::Destroy(&loader->m_currentBoss->Owner());
    loader->m_currentBoss = nullptr;
    for (const auto& mine : loader->m_projectilesHolder->Children()) Object::Destroy(mine.get());
    if (MusicManager* music = MusicManager::Instance()) music->SetBossClip(nullptr);
    if (LightingManager* lighting = LightingManager::Instance()) lighting->ChangeLighting(true);
}

} // namespace Zephrun
