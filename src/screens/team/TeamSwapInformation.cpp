/*
 * Keeps one shared record of the team's characters and the selected slot, and turns it into values
 * for layouts. Data enters through UpdateTeam: from the profile when an instance starts while slot
 * 0 is empty, and from the running team when the tunnel event arrives. It leaves through SlotView,
 * which looks at one slot and puts defaults in place of missing information. The getters keep no
 * copies, so a change shows at the next read. Because a filled slot 0 stops the profile from being
 * read, a page opened later does not overwrite the line-up of a run.
 */
#include "screens/team/TeamSwapInformation.h"

#include "content/scoring/Scoring.h"
#include "content/scoring/StageScoreMultiplier.h"
#include "core/events/PQEventDispatch.h"
#include "platform/drawing/pictures/Picture.h"
#include "profile/PlayerState.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "runner/character/CharacterInformationController.h"
#include "runner/character/Team.h"
#include "screens/team/BonusPercentage.h"
#include "shell/EventNames.h"
#include "shell/text/LanguageStringIdentifier.h"

namespace Zephrun {

DESCRIBE(TeamSwapInformation, Component, Slot0_Character, Slot0_Active, Slot0_Name,
         Slot0_AbilityShortDescription, Slot0_AbilityLongDescription, Slot0_ScoreBonusShortDescription,
         Slot0_ScoreBonusLongDescription, Slot0_GradientStart, Slot0_GradientEndColor,
         Slot0_CharacterAccentColor, Slot0_Image, Slot0_CharacterImage, Slot0_Level, Slot0_MultiplierType,
         Slot0_MultiplierValue, Slot0_ScoreContribution, Slot1_Character, Slot1_Name,
         Slot1_AbilityShortDescription, Slot1_AbilityLongDescription, Slot1_ScoreBonusShortDescription,
         Slot1_ScoreBonusLongDescription, Slot1_GradientStart, Slot1_GradientEndColor,
         Slot1_CharacterAccentColor, Slot1_Image, Slot1_CharacterImage, Slot1_Level, Slot1_MultiplierType,
         Slot1_MultiplierValue, Slot1_ScoreContribution, Slot2_Character, Slot2_Active, Slot2_Name,
         Slot2_AbilityShortDescription, Slot2_AbilityLongDescription, Slot2_ScoreBonusShortDescription,
         Slot2_ScoreBonusLongDescription, Slot2_GradientStart, Slot2_GradientEndColor,
         Slot2_CharacterAccentColor, Slot2_Image, Slot2_CharacterImage, Slot2_Level, Slot2_MultiplierType,
         Slot2_MultiplierValue, Slot2_ScoreContribution, Selected_Character, Selected_Name,
         Selected_AbilityShortDescription, Selected_AbilityLongDescription,
         Selected_ScoreBonusShortDescription, Selected_ScoreBonusLongDescription, Selected_GradientStart,
         Selected_GradientEndColor, Selected_CharacterAccentColor, Selected_Image, Selected_Background,
         Selected_Level, StageScoreMultiplierName, StageScoreMultiplierValue, Event_EnterTunnel)

namespace {

constexpr Color EmptySlotColor = Color::Rgb(0x000000);

// Held by the engine and not by a component, so the static methods work without an instance. The
// slots refer to information objects and do not copy their data.
struct TeamView {
    std::array<Ref<TeamSwapCharacterInformation>, Team::Slots> s_chars;
    int32_t s_selectedSlot = 0;
};

TeamView& SharedTeamView() { return Engine::State<TeamView>(); }

} // namespace

// --- The shared data ---

void TeamSwapInformation::UpdateTeam(int32_t slot, CharacterDefines::Type character) {
    const auto* controller = CharacterInformationController::Instance();
    // Without the controller, even None leaves the slot as it was.
    if (!controller) return;
    const bool isEmpty = character == CharacterDefines::Type::None;
    // The conditional yields a pointer, so this calls the overload below and not itself. Null
    // marks an empty slot.
    UpdateTeam(slot, isEmpty ? nullptr : controller->GetTeamSwapCharacterInformation(character));
}

void TeamSwapInformation::UpdateTeam(int32_t slot, TeamSwapCharacterInformation* information) {
    // at() throws for a slot outside 0 to Team::Slots - 1.
    SharedTeamView().s_chars.at(slot) = information;
}

// The number is stored as given and used as an index by Selected(), so it must be a valid slot.
void TeamSwapInformation::SelectedSlot(int32_t slot) { SharedTeamView().s_selectedSlot = slot; }

bool TeamSwapInformation::IsInitialised() {
    return Slot(0).Information && Slot(1).Information && Slot(2).Information;
}

// The view holds a bare pointer taken at this moment. Use it at once, as the getters do: a later
// UpdateTeam does not reach a view that already exists.
TeamSwapInformation::SlotView TeamSwapInformation::Slot(int32_t slot) {
    return {SharedTeamView().s_chars.at(slot).Get()};
}

TeamSwapInformation::SlotView TeamSwapInformation::Selected() {
    return Slot(SharedTeamView().s_selectedSlot);
}

// --- Keeping it current ---

void TeamSwapInformation::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::EnterTunnel, this);
    // Slot 0 stands for the whole team here. If it is filled, the shared data is taken as it is.
    if (!Slot(0).Information) StartRoutine(FillFromProfile());
}

// The registration passed `this`, so it has to end before the component is gone.
void TeamSwapInformation::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

// Waits frame by frame until the profile exists, then takes over its slots. The message follows
// the last slot, so receivers do not see a half-filled team. It reaches only the objects below
// this component's owner.
Routine TeamSwapInformation::FillFromProfile() {
    while (!PlayerState::Instance()) co_await NextFrame();
    for (int32_t slot = 0; slot < CharacterDefines::MaxLoadedCharacters; ++slot)
        UpdateTeam(slot, PlayerState::Instance()->GetCharacterSlot(slot));
    Owner().SendToSubtree("OnCharacterChange");
}

void TeamSwapInformation::Event_EnterTunnel() {
    using enum TrackPiece::Lane;
    const Team* team = Team::Instance();
    if (!team) return;
    // Decides where a partner on the right goes: into the left slot if the left lane is empty,
    // otherwise into the right one.
    const bool isLeftEmpty = team->GetCharacterType(Left) == CharacterDefines::Type::None;
    for (const TrackPiece::Lane lane : {Left, Middle, Right}) {
        const CharacterDefines::Type character = team->GetCharacterType(lane);
        // An empty lane is skipped, so it does not clear a slot. With nobody on the left, the
        // runner in the middle and a partner on the right, the partner is written to slot 0 and
        // the runner to slot 1, while slot 2 keeps what it had.
        if (character != CharacterDefines::Type::None)
            UpdateTeam(static_cast<int32_t>(lane == Right && isLeftEmpty ? Left : lane), character);
    }
}

// --- The values ---

LanguageStringIdentifier TeamSwapInformation::StageScoreMultiplierName() const {
    const auto* bonus = StageScoreMultiplier::Instance();
    return bonus ? bonus->GetNextCriteriaStringIdentifier() : TextId{};
}

// Gives 0 without a StageScoreMultiplier, whereas a slot's multiplier falls back to 1.
float TeamSwapInformation::StageScoreMultiplierValue() const {
    const auto* bonus = StageScoreMultiplier::Instance();
    return bonus ? bonus->GetNextMultiplierValue() : 0;
}

bool TeamSwapInformation::SlotView::Active() const { return Character() != CharacterDefines::Type::None; }

CharacterDefines::Type TeamSwapInformation::SlotView::Character() const {
    return Information ? Information->m_character : CharacterDefines::Type::None;
}

LanguageStringIdentifier TeamSwapInformation::SlotView::Name() const {
    return Information ? Information->m_name : TextId::NAME_VELKO;
}

LanguageStringIdentifier TeamSwapInformation::SlotView::AbilityShortDescription() const {
    return Information ? Information->m_abilityShortDescription : TextId::SIGNATURE_ABILITY_VELKO_SHORT;
}

LanguageStringIdentifier TeamSwapInformation::SlotView::AbilityLongDescription() const {
    return Information ? Information->m_abilityLongDescription : TextId::SIGNATURE_ABILITY_VELKO_LONG;
}

LanguageStringIdentifier TeamSwapInformation::SlotView::ScoreBonusShortDescription() const {
    return Information ? Information->m_scoreBonusShortDescription : TextId::SCORE_MULTIPLIER_VELKO_SHORT;
}

LanguageStringIdentifier TeamSwapInformation::SlotView::ScoreBonusLongDescription() const {
    return Information ? Information->m_scoreBonusLongDescription : TextId::SCORE_MULTIPLIER_VELKO_LONG;
}

Color TeamSwapInformation::SlotView::GradientStart() const {
    return Information ? Information->m_gradientStart : EmptySlotColor;
}

Color TeamSwapInformation::SlotView::GradientEndColor() const {
    return Information ? Information->m_gradientEnd : EmptySlotColor;
}

Color TeamSwapInformation::SlotView::CharacterAccentColor() const {
    return Information ? Information->m_characterAccentColor : EmptySlotColor;
}

// Comes from m_junctionImage, so it is a different field from the one behind CharacterImage.
std::shared_ptr<Picture> TeamSwapInformation::SlotView::Image() const {
    return Information ? Information->m_junctionImage : nullptr;
}

std::shared_ptr<Picture> TeamSwapInformation::SlotView::CharacterImage() const {
    return Information ? Information->m_characterImage : nullptr;
}

std::shared_ptr<Picture> TeamSwapInformation::SlotView::Background() const {
    return Information ? Information->m_backgroundImage : nullptr;
}

int32_t TeamSwapInformation::SlotView::Level() const { return Information ? Information->GetLevel() : 0; }

LanguageStringIdentifier TeamSwapInformation::SlotView::MultiplierType() const {
    return Information ? Information->m_scoreMultiplierType : TextId::LABEL_MULTIPLIER;
}

std::string TeamSwapInformation::SlotView::MultiplierValue() const {
    const CharacterAbilityLevels* abilities = CharacterAbilityLevels::Instance();
    // A multiplier of 1 means no bonus. It stays in place for an empty slot or while
    // CharacterAbilityLevels does not exist. Otherwise the call below writes its result into this
    // variable, and a negative result is turned back into 1, so -1 and 1 give the same text.
    float multiplier = 1;
    if (Information && abilities) abilities->GetUpgradableMultiplierValue(Character(), multiplier);
    return BonusPercentage(multiplier < 0 ? 1 : multiplier); // negative for a character without a multiplier
}

int64_t TeamSwapInformation::SlotView::ScoreContribution() const {
    // An empty slot gives 0, and so does a filled one while there is no Scoring.
    return Information && Scoring::NotNull() ? Scoring::Instance()->GetCharacterScore(Character()) : 0;
}

} // namespace Zephrun
