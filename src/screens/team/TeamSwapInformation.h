/*
 * Offers the shared team to layouts as named properties. A property carries its slot in its name
 * and forwards to a SlotView that Slot() or Selected() makes for that one call, so the fallbacks
 * for an empty slot live in a single place. The static setters change what all instances show,
 * because the getters read no field of their own instance. To offer another value, add it to
 * SlotView, forward it here for the slots that need it, and name it in the DESCRIBE list of the
 * .cpp file.
 */
#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// The team as the pages show it: three slots, from left to right, and the selected one. All instances share
// this data, so a page adds its own instance to bind to. In a tunnel, the partner of a runner is always in
// slot 0, and slot 2 is current only for a team of three.
class TeamSwapInformation : public Component {
    REFLECTED
public:
    using TextId = LanguageStringIdentifier;
    using PicturePtr = std::shared_ptr<platform::Picture>;

    // Does nothing without the CharacterInformationController.
    static void UpdateTeam(int32_t slot, CharacterDefines::Type character);
    // Null empties the slot. Unlike the overload above, this one does not need the controller.
    static void UpdateTeam(int32_t slot, TeamSwapCharacterInformation* information);
    // Chooses the slot that the Selected_ properties read; the characters stay where they are.
    // Slot 0 is selected until the first call.
    static void SelectedSlot(int32_t slot);
    // True if no slot is empty.
    static bool IsInitialised();

    // --- For bindings. An empty slot has the first character's texts, black colours and no pictures. ---

    CharacterDefines::Type Slot0_Character() const { return Slot(0).Character(); }
    // Lets a layout tell an empty slot from a filled one, which the name and the texts cannot do
    // because they fall back to those of a real character. SlotView is defined further down, which
    // works because member function bodies are compiled as if they stood after the class.
    bool Slot0_Active() const { return Slot(0).Active(); }
    TextId Slot0_Name() const { return Slot(0).Name(); }
    TextId Slot0_AbilityShortDescription() const { return Slot(0).AbilityShortDescription(); }
    TextId Slot0_AbilityLongDescription() const { return Slot(0).AbilityLongDescription(); }
    TextId Slot0_ScoreBonusShortDescription() const { return Slot(0).ScoreBonusShortDescription(); }
    TextId Slot0_ScoreBonusLongDescription() const { return Slot(0).ScoreBonusLongDescription(); }
    Color Slot0_GradientStart() const { return Slot(0).GradientStart(); }
    Color Slot0_GradientEndColor() const { return Slot(0).GradientEndColor(); }
    Color Slot0_CharacterAccentColor() const { return Slot(0).CharacterAccentColor(); }
    PicturePtr Slot0_Image() const { return Slot(0).Image(); }
    PicturePtr Slot0_CharacterImage() const { return Slot(0).CharacterImage(); }
    int32_t Slot0_Level() const { return Slot(0).Level(); }
    TextId Slot0_MultiplierType() const { return Slot(0).MultiplierType(); }
    // Finished text and not a number: BonusPercentage has already formatted the multiplier.
    std::string Slot0_MultiplierValue() const { return Slot(0).MultiplierValue(); }
    // Asks Scoring at each call, so the value can change during a run.
    int64_t Slot0_ScoreContribution() const { return Slot(0).ScoreContribution(); }

    // This slot has no Active property. On the tunnel event it receives the character of the
    // middle lane, which is the runner.
    CharacterDefines::Type Slot1_Character() const { return Slot(1).Character(); }
    TextId Slot1_Name() const { return Slot(1).Name(); }
    TextId Slot1_AbilityShortDescription() const { return Slot(1).AbilityShortDescription(); }
    TextId Slot1_AbilityLongDescription() const { return Slot(1).AbilityLongDescription(); }
    TextId Slot1_ScoreBonusShortDescription() const { return Slot(1).ScoreBonusShortDescription(); }
    TextId Slot1_ScoreBonusLongDescription() const { return Slot(1).ScoreBonusLongDescription(); }
    Color Slot1_GradientStart() const { return Slot(1).GradientStart(); }
    Color Slot1_GradientEndColor() const { return Slot(1).GradientEndColor(); }
    Color Slot1_CharacterAccentColor() const { return Slot(1).CharacterAccentColor(); }
    PicturePtr Slot1_Image() const { return Slot(1).Image(); }
    PicturePtr Slot1_CharacterImage() const { return Slot(1).CharacterImage(); }
    int32_t Slot1_Level() const { return Slot(1).Level(); }
    TextId Slot1_MultiplierType() const { return Slot(1).MultiplierType(); }
    std::string Slot1_MultiplierValue() const { return Slot(1).MultiplierValue(); }
    int64_t Slot1_ScoreContribution() const { return Slot(1).ScoreContribution(); }

    CharacterDefines::Type Slot2_Character() const { return Slot(2).Character(); }
    // Tells whether the slot holds a character, not whether the present team has three: the tunnel
    // event leaves the slot of an empty lane as it was.
    bool Slot2_Active() const { return Slot(2).Active(); }
    TextId Slot2_Name() const { return Slot(2).Name(); }
    TextId Slot2_AbilityShortDescription() const { return Slot(2).AbilityShortDescription(); }
    TextId Slot2_AbilityLongDescription() const { return Slot(2).AbilityLongDescription(); }
    TextId Slot2_ScoreBonusShortDescription() const { return Slot(2).ScoreBonusShortDescription(); }
    TextId Slot2_ScoreBonusLongDescription() const { return Slot(2).ScoreBonusLongDescription(); }
    Color Slot2_GradientStart() const { return Slot(2).GradientStart(); }
    Color Slot2_GradientEndColor() const { return Slot(2).GradientEndColor(); }
    Color Slot2_CharacterAccentColor() const { return Slot(2).CharacterAccentColor(); }
    PicturePtr Slot2_Image() const { return Slot(2).Image(); }
    PicturePtr Slot2_CharacterImage() const { return Slot(2).CharacterImage(); }
    int32_t Slot2_Level() const { return Slot(2).Level(); }
    TextId Slot2_MultiplierType() const { return Slot(2).MultiplierType(); }
    std::string Slot2_MultiplierValue() const { return Slot(2).MultiplierValue(); }
    int64_t Slot2_ScoreContribution() const { return Slot(2).ScoreContribution(); }

    // These depend on both the selection and the slot's content. After SelectedSlot(2) they match
    // the Slot2_ values, and they change when another slot is selected or slot 2 gets a new
    // character.
    CharacterDefines::Type Selected_Character() const { return Selected().Character(); }
    TextId Selected_Name() const { return Selected().Name(); }
    TextId Selected_AbilityShortDescription() const { return Selected().AbilityShortDescription(); }
    TextId Selected_AbilityLongDescription() const { return Selected().AbilityLongDescription(); }
    TextId Selected_ScoreBonusShortDescription() const { return Selected().ScoreBonusShortDescription(); }
    TextId Selected_ScoreBonusLongDescription() const { return Selected().ScoreBonusLongDescription(); }
    Color Selected_GradientStart() const { return Selected().GradientStart(); }
    Color Selected_GradientEndColor() const { return Selected().GradientEndColor(); }
    Color Selected_CharacterAccentColor() const { return Selected().CharacterAccentColor(); }
    PicturePtr Selected_Image() const { return Selected().Image(); }
    // The background is offered for the selection only; the numbered slots have no such property.
    PicturePtr Selected_Background() const { return Selected().Background(); }
    int32_t Selected_Level() const { return Selected().Level(); }

    // The bonus of the run's next stage.
    TextId StageScoreMultiplierName() const;
    // A plain number, unlike the slots' MultiplierValue, so the layout has to format it.
    float StageScoreMultiplierValue() const;

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    // Reads one slot's information, which may be null.
    struct SlotView {
        CharacterDefines::Type Character() const;
        // Goes by the character and not by the pointer, so information whose character is None
        // also counts as inactive.
        bool Active() const;
        TextId Name() const;
        TextId AbilityShortDescription() const;
        TextId AbilityLongDescription() const;
        TextId ScoreBonusShortDescription() const;
        TextId ScoreBonusLongDescription() const;
        Color GradientStart() const;
        Color GradientEndColor() const;
        Color CharacterAccentColor() const;
        PicturePtr Image() const;
        PicturePtr CharacterImage() const;
        PicturePtr Background() const;
        int32_t Level() const;
        TextId MultiplierType() const;
        std::string MultiplierValue() const;
        int64_t ScoreContribution() const;

        // Not owned. Slot() sets it by brace initialisation, so it must stay the first field and
        // the struct must stay an aggregate.
        const TeamSwapCharacterInformation* Information;
    };

    static SlotView Slot(int32_t slot);
    static SlotView Selected();
    // Copies the running team's lanes into the shared slots; without a Team it changes nothing.
    void Event_EnterTunnel();
    // A routine because the profile may not exist yet when the component starts. Until it has run,
    // the properties give the fallbacks of an empty slot.
    Routine FillFromProfile();
};

} // namespace Zephrun
