#include "profile/PlayerStateUIQuery.h"

#include "core/values/Wrapping.h"
#include "platform/text/Parse.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "profile/ladder/ProgressLadderManager.h"

namespace Zephrun {

DESCRIBE(PlayerStateUIQuery, Component, DeviceGoldRings, DeviceKorrinRings, DeviceXPLevel, CloudGoldRings,
         CloudKorrinRings, CloudXPLevel)

namespace {

const PlayerStateDictionary* ConflictingProfile() {
    const PlayerStateManager* const manager = PlayerStateManager::Instance();
    return manager && manager->ConflictDictionary() ? &*manager->ConflictDictionary() : nullptr;
}

int32_t NumberIn(const PlayerStateDictionary& profile, std::string_view key) {
    return ParseNumber<int32_t>(profile.ExtractData(key)).value_or(0);
}

} // namespace

int32_t PlayerStateUIQuery::DeviceGoldRings() const {
    const PlayerState* const profile = PlayerState::Instance();
    return profile ? profile->Rings : -1;
}

int32_t PlayerStateUIQuery::DeviceKorrinRings() const {
    const PlayerState* const profile = PlayerState::Instance();
    return profile ? profile->KorrinRings() : -1;
}

int32_t PlayerStateUIQuery::DeviceXPLevel() const {
    const PlayerState* const profile = PlayerState::Instance();
    return profile ? profile->GetXPLevel() + 1 : -1;
}

int32_t PlayerStateUIQuery::CloudGoldRings() const {
    const PlayerStateDictionary* const profile = ConflictingProfile();
    return profile ? NumberIn(*profile, "Rings") : -1;
}

int32_t PlayerStateUIQuery::CloudKorrinRings() const {
    const PlayerStateDictionary* const profile = ConflictingProfile();
    if (!profile) return -1;
    return WrappingAdd(NumberIn(*profile, "KorrinRingsPurchased"), NumberIn(*profile, "KorrinRingsFree"));
}

int32_t PlayerStateUIQuery::CloudXPLevel() const {
    const PlayerStateDictionary* const profile = ConflictingProfile();
    if (!profile) return -1;
    if (profile->ExtractData("XP").empty()) return 0;
    return ProgressLadderManager::GetLevelForXp(NumberIn(*profile, "XP")) + 1;
}

} // namespace Zephrun
