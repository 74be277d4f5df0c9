#pragma once

#include "platform/maths/Curve.h"
#include "ui/pages/DialogPage.h"

namespace platform {
class Rectangle;
class Text;
class Toggle;
} // namespace platform

namespace Zephrun {

// Asks for the player's consent, on up to four pages that slide in from the side. Each answer is raised as a
// bus event, and ZephrunLegalPlugin then shows the next page or closes the dialog. The page on screen has the
// only visible button called "cancel", which the back key presses.
class PlayerConsentDialog : public DialogPage {
    REFLECTED
public:
    enum class State : int32_t {
        PrivacyTerms = 0,
        ImproveExperience = 1,
        AdStackSelection = 2,
        Confirmation = 3
    };

    // One page, at the index of its state.
    struct StateRoot {
        REFLECTED_RECORD
        Ref<Rectangle> RootTransform;
        Ref<Text> TitleText;
        Ref<Text> BodyText;
        // The texts' identifiers start with this, and end with the player's age group and the country's law.
        std::string LocalisationBaseID;
        bool BodyLocPlatfoprmSpecific = false;
    };

    // Shows the plug-in's current question, which may have changed while another dialog covered this one.
    void Show(const Value& parameters) override;
    void Hide() override;
    void SetState(State state);

    // Whether the player must ask their parents.
    static void SetUseUnderAgeText(bool isUnderAge);
    static bool UseUnderAgeText();

    // --- The buttons ---
    void Action_Privacy();
    void Action_TermsOfService();
    void Action_ConsentToPrivacyTerms();
    void Action_ImproveExperienceYes();
    void Action_ImproveExperienceNo();
    void Action_AdSelectionGeneric(bool selected);
    void Action_AdSelectionInterest(bool selected);
    void Action_AdSelectionSubmit();
    void Action_AdSelectionCancelled();
    void Action_ConfirmSubmit();
    void Action_ConfirmCancelled();

private:
    void Event_LegalAccessGranted();
    void OpenDocument(int32_t type); // a LegalModule::LegalDocumentType
    void ShowAtOnce(StateRoot& root);
    void SetTexts(const StateRoot& root);
    void ShowAdType();
    Routine Slide(int32_t state, bool isForwards);
    Routine WaitForAdsMode();
    void WarnAboutRestart() const;

    std::vector<StateRoot> m_stateRoots;
    Ref<Object> m_noConnectionHint;
    Ref<Toggle> m_GenericAdsToggle;
    Ref<Toggle> m_InterestBasedAdsToggle;

    bool m_animatePages = true;
    Curve m_pageAnimationCurve;
    float m_pageAnimationDuration = 1;
    float m_offscreenPageOffset = 1; // in page widths
    bool m_restartWarningRequired = false;

    bool m_waitingForURLs = false;
    bool m_adConsentUseRestricted = false; // the player has chosen adverts that are not personalised
    int32_t m_currentState = -1;
    std::vector<State> m_stateList; // the pages that going back returns to
    RoutineHandle m_slide;
    RoutineHandle m_wait;
};

} // namespace Zephrun
