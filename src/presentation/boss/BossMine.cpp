#include "presentation/boss/BossMine.h"

#include "content/placeables/PlaceablePool.h"
#include "presentation/boss/BossLoader.h"

DESCRIBE_ENUM(Zephrun::BossMine::MineType, Permanent, Interactable)

namespace Zephrun {

DESCRIBE(BossMine, Component, m_type)

BossMine* BossMine::Spawn(const BossMine& source, vxPrefabPool& pools, Object& parent) {
    static PlaceablePool pool("BossMine");
    BossMine* const mine = pool.Spawn<BossMine>(pools, parent);
    if (!mine) return nullptr;
    mine->m_type = source.m_type;
    // The weapon sorts the markers by their position.
    mine->Owner().SetLocalPosition(source.Owner().LocalPosition());
    mine->Owner().SetLocalRotation(source.Owner().LocalRotation());
    if (BossController* boss = BossLoader::CurrentBoss()) boss->AddMinePosition(*mine);
    return mine;
}

void BossMine::FizzleOut() {
    if (BossController* boss = BossLoader::CurrentBoss()) boss->FizzleMineOf(*this);
}

void BossMine::OnDisable() {
    if (BossController* boss = BossLoader::CurrentBoss()) boss->RemoveMinePosition(*this);
}

} // namespace Zephrun
