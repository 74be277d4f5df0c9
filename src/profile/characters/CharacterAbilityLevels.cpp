#include "profile/characters/CharacterAbilityLevels.h"

#include "analytics/Telemetry.h"
#include "content/abilities/upgrades/ComboCountMultiplier.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "runner/animation/AnimationController.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/dialogs/DialogConfirmedPurchaseHelper.h"

namespace Zephrun {
namespace {

template <class Ability>
std::vector<Ref<Ability>> AbilitiesOf(int32_t characterId, std::span<Ability* const> all) {
    std::vector<Ref<Ability>> abilities;
    for (Ability* ability : all) {
        if (CharacterDefines::GetCharacterID(ability->m_affectsCharacterType) == characterId)
            abilities.push_back(ability);
    }
    return abilities;
}

// Returns null unless the ability is of this class, enabled and unlocked.
template <class Kind>
const Kind* AsUsable(const Ref<BonusAbilityObject>& ability) {
    return ability->IsEnabled() && ability->Unlocked() ? dynamic_cast<const Kind*>(ability.Get()) : nullptr;
}

} // namespace

DESCRIBE(CharacterAbilityLevels, MonoSingleton<CharacterAbilityLevels>, firstAbilityLockedLevel,
         secondAbilityLockedLevel, m_characterUpgradeProductIDs, Event_PlayerStateLoadComplete,
         Event_StartRunning)

void CharacterAbilityLevels::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
}

void CharacterAbilityLevels::Event_PlayerStateLoadComplete(const PlayerState&) {
    const auto multipliers = Owner().GetAllInSubtree<ScoreMultiplier>();
    const auto bonuses = Owner().GetAllInSubtree<BonusAbilityObject>();
    m_CharacterAbilityLevelsAmounts.clear();
    for (int32_t id = 0; id + 1 < static_cast<int32_t>(CharacterDefines::TypeCount); ++id) {
        m_CharacterAbilityLevelsAmounts.push_back({GetCharacterScoreMultipliers(id, multipliers),
                                                   GetCharacterBonusAbilities(id, bonuses),
                                                   CharacterDefines::GetCharacterTypeFromID(id)});
    }
    CacheLevels();
}

std::vector<Ref<ScoreMultiplier>>
CharacterAbilityLevels::GetCharacterScoreMultipliers(int32_t characterId,
                                                     std::span<ScoreMultiplier* const> all) {
    return AbilitiesOf(characterId, all);
}

std::vector<Ref<BonusAbilityObject>>
CharacterAbilityLevels::GetCharacterBonusAbilities(int32_t characterId,
                                                   std::span<BonusAbilityObject* const> all) {
    return AbilitiesOf(characterId, all);
}

const CharacterAbilityLevelData& CharacterAbilityLevels::DataOf(Type type) const {
    static const CharacterAbilityLevelData none;
    const auto id = static_cast<std::size_t>(CharacterDefines::GetCharacterID(type));
    return id < m_CharacterAbilityLevelsAmounts.size() ? m_CharacterAbilityLevelsAmounts[id] : none;
}

void CharacterAbilityLevels::CacheLevels() {
    for (std::size_t type = 0; type < m_cachedLevels.size(); ++type)
        m_cachedLevels[type] = GetUpgradableLevel(static_cast<Type>(type));
}

// --- For the run ---

float CharacterAbilityLevels::GetUpgradableMultiplier(Type type, Scoring::ScoreCriteria criteria) const {
    float sum = 0;
    for (const Ref<ScoreMultiplier>& multiplier : DataOf(type).m_scoreMultipliers) {
        if (multiplier->AffectsScoreModifier() == criteria &&
            (!multiplier->OnlyActiveDuringDash() || Dashing::IsDashing()))
            sum += multiplier->GetMultiplierAtLevel(m_cachedLevels[static_cast<std::size_t>(type)]);
    }
    return sum == 0 ? 1 : sum;
}

void CharacterAbilityLevels::CheckAbilityStatus(AnimationController& animator, Type type) const {
    animator.UpgradableAbilityLevel(static_cast<float>(m_cachedLevels.at(static_cast<std::size_t>(type))));
}

// --- Levels and abilities ---

bool CharacterAbilityLevels::ThisCriteriaAffectsScore(Type type, Scoring::ScoreCriteria criteria) const {
    return std::ranges::any_of(DataOf(type).m_scoreMultipliers, [criteria](const auto& multiplier) {
        return multiplier->AffectsScoreModifier() == criteria;
    });
}

int32_t CharacterAbilityLevels::GetUpgradableLevel(Type type) const {
    const PlayerState* profile = PlayerState::Instance();
    return profile && type != Type::None ? profile->GetCharacterState(type) : 0;
}

int32_t CharacterAbilityLevels::GetNumUpgradeLevels(Type type) const {
    const ScoreMultiplier* multiplier = DataOf(type).FirstMultiplier();
    return multiplier ? multiplier->GetNumMultipliers() : 0;
}

bool CharacterAbilityLevels::IsNextLevelLocked(Type type) const {
    const int32_t next = GetUpgradableLevel(type) + 1;
    return type != Type::None && (next == firstAbilityLockedLevel || next == secondAbilityLockedLevel);
}

int32_t CharacterAbilityLevels::GetBonusAbilityMultiplier(Scoring::ScoreCriteria criteria, Type type) const {
    int32_t sum = 0;
    for (const Ref<BonusAbilityObject>& ability : DataOf(type).m_bonusAbilityObjects) {
        const auto* combo = AsUsable<ComboCountMultiplier>(ability);
        if (combo && combo->m_affectsScoreModifier == criteria) sum += combo->Multiplier();
    }
    return sum == 0 ? 1 : sum;
}

bool CharacterAbilityLevels::GetBonusAbilityProtectedAgainst(ProtectionAbility::ThreatType threat,
                                                             Type type) const {
    return std::ranges::any_of(DataOf(type).m_bonusAbilityObjects, [threat](const auto& ability) {
        const auto* protection = AsUsable<ProtectionAbility>(ability);
        return protection && protection->ProtectsAgainst() == threat;
    });
}

// --- Upgrading ---

int32_t CharacterAbilityLevels::CalcNextAbilityLevelCost(Type type) const {
    if (type == Type::None) return 0;
    const VendorProduct* product = Vendor::GetProduct(m_characterUpgradeProductIDs);
    const int32_t index = GetUpgradableLevel(type);
    return product && product->GetSupportsProductCostIndex(index) ? product->CalculateCost(index).m_cost : -1;
}

void CharacterAbilityLevels::CalcNextAbilityProductID(Type type, std::string& productId,
                                                      int32_t& index) const {
    if (type == Type::None) return;
    productId = m_characterUpgradeProductIDs;
    index = GetUpgradableLevel(type);
}

void CharacterAbilityLevels::UpgradeAbility(Type character, Type characterContent, ConfirmOperation confirm) {
    if (!CanUpgrade(character)) return;
    Vendor::PurchaseContext purchase(m_characterUpgradeProductIDs);
    purchase.PurchaseIndex = GetUpgradableLevel(character);
    purchase.Metadata = characterContent;
    m_upgradeConfirmedCallback = std::move(confirm);
    const auto complete = [self = Ref(this), character, level = purchase.PurchaseIndex](
                              bool success, PlayerStateWriter* writer, Vendor::VendorContext* context) {
        // If this purchase had to wait, another one may have bought the same level.
        return self && self->CompleteLevelUpgrade(success && self->GetUpgradableLevel(character) == level,
                                                  writer, context);
    };
    Vendor::AttemptPurchase(std::move(purchase), complete);
}

bool CharacterAbilityLevels::CompleteLevelUpgrade(bool success, PlayerStateWriter* writer,
                                                  Vendor::VendorContext* context) {
    if (!success) return false;
    const Type* character = std::get_if<Type>(&context->Metadata);
    if (character && *character != Type::None) {
        ChangeLevel(*writer, *character, 1);
        OnCharacterAbilityLevelsChange.Invoke(*character, DataOf(*character));
        Telemetry::A9_CharacterUpgrade(*context);
        if (!CanUpgrade(*character))
            PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::CharactersFullyUpgraded, 1);
        PQEventDispatch::GenerateEvent(EventNames::OnUpgradeCharacter);
        RewardUpgrade(*writer, *character);
    }
    // A copy, because the callback may start the next purchase, which replaces it.
    if (const ConfirmOperation confirm = m_upgradeConfirmedCallback) confirm();
    return true;
}

void CharacterAbilityLevels::ChangeLevel(PlayerStateWriter& writer, Type type, int32_t change) {
    if (type == Type::None) return;
    writer.PlayerState.SetCharacterState(type, {.UpgradableLevel = GetUpgradableLevel(type) + change});
    CacheLevels();
}

// The first upgrade and the evolutions are shown in a dialog, and the evolutions also pay XP.
void CharacterAbilityLevels::RewardUpgrade(PlayerStateWriter& writer, Type type) {
    const int32_t level = GetUpgradableLevel(type);
    DialogConfirmedPurchase::DisplayProperties dialog;
    dialog.m_character = type;
    dialog.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(type);
    if (const std::optional<int32_t> xp = EvolveXP(type, level)) {
        dialog.m_subTitleID = LanguageStringIdentifier::LABEL_EVOLVE_INFO;
        dialog.m_evolve = true;
        Vendor::RewardContent(Vendor::RewardContext(Vendor::ProductNames::XPProductName, *xp), writer,
                              nullptr, "CharacterEvolvedReward");
    }
    GetCharacterUpgradeAbilityString(type, dialog);
    GetUpgradableMultiplierValue(type, dialog.m_upgradeNumber);
    if (level == 1 || dialog.m_evolve) DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(dialog);
}

std::optional<int32_t> CharacterAbilityLevels::EvolveXP(Type type, int32_t level) const {
    if (level == secondAbilityLockedLevel) return ProgressLadderManager::CharacterSecondEvolveXP();
    if (level == GetNumUpgradeLevels(type) - 1) return ProgressLadderManager::CharacterFinalEvolveXP();
    if (level == firstAbilityLockedLevel) return ProgressLadderManager::CharacterFirstEvolveXP();
    return std::nullopt;
}

// --- For pages ---

bool CharacterAbilityLevels::GetSignatureAbilityName(Type type, std::string& name) const {
    if (type == Type::None) return false;
    name = PQLanguage::GetText(CharacterDefines::GetLocalisedSignatureAbility(type, false, false));
    return true;
}

void CharacterAbilityLevels::GetCharacterUpgradeAbilityString(
    Type type, DialogConfirmedPurchase::DisplayProperties& props) const {
    if (type == Type::None) return;
    props.m_Ability1DescID = CharacterDefines::GetLocalisedUpgradeAbility(type);
    props.m_Ability1NameID = CharacterDefines::GetLocalisedScoreBonusDescription(type, false, false);
}

template <class T, class Read>
void CharacterAbilityLevels::ReadFirstMultiplier(Type type, T& result, const T& fallback, Read read) const {
    if (type == Type::None) return;
    const ScoreMultiplier* multiplier = DataOf(type).FirstMultiplier();
    result = multiplier ? std::invoke(read, *multiplier) : fallback;
}

void CharacterAbilityLevels::GetUpgradableMultiplierName(Type type, std::string& name) const {
    ReadFirstMultiplier(type, name, {}, [](const auto& first) {
        return PQLanguage::GetTextByName(first.AbilityNameStringID());
    });
}

void CharacterAbilityLevels::GetUpgradableMultiplierNameShort(Type type, std::string& name) const {
    ReadFirstMultiplier(type, name, {}, [](const auto& first) {
        return PQLanguage::GetTextByName(first.AbilityNameShortStringID());
    });
}

LanguageStringIdentifier CharacterAbilityLevels::GetUpgradableMultiplierNameShortStringId(Type type) const {
    const ScoreMultiplier* first = DataOf(type).FirstMultiplier();
    return first ? NamedAbility::ParseStringID(first->AbilityNameShortStringID())
                 : LanguageStringIdentifier::None;
}

void CharacterAbilityLevels::GetUpgradableMultiplierValue(Type type, std::string& value) const {
    ReadFirstMultiplier(type, value, {},
                        [](const auto& first) { return ToText(first.GetMultiplier(), ","); });
}

void CharacterAbilityLevels::GetUpgradableMultiplierValue(Type type, float& value) const {
    ReadFirstMultiplier(type, value, -1.0f, &ScoreMultiplier::GetMultiplier);
}

void CharacterAbilityLevels::GetNextUpgradableMultiplierValue(Type type, std::string& value) const {
    ReadFirstMultiplier(type, value, {},
                        [](const auto& first) { return ToText(first.GetNextMultiplier(), ","); });
}

void CharacterAbilityLevels::GetNextUpgradableMultiplierValue(Type type, float& value) const {
    ReadFirstMultiplier(type, value, -1.0f, &ScoreMultiplier::GetNextMultiplier);
}

void CharacterAbilityLevels::GetUpgradableMultiplierValuePrefix(Type type, std::string& prefix) const {
    ReadFirstMultiplier(type, prefix, {}, &ScoreMultiplier::AbilityValuePrefix);
}

void CharacterAbilityLevels::GetScoreMultiplierPercentage(Type type, std::string& percentage) const {
    percentage.clear();
    ReadFirstMultiplier(type, percentage, {}, [](const ScoreMultiplier& first) {
        return Format(PQLanguage::GetTextByName(first.AbilityMultiplierStringID()),
                      static_cast<int32_t>((first.GetMultiplier() - 1) * 100 + 0.5f));
    });
}

} // namespace Zephrun
