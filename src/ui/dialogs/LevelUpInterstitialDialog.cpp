/*
 * Fills the layout that belongs to one reward and decides where the player goes next.
 * SetInterstitialData stores the reward, shows the matching template and, for characters and
 * features, turns the OK button into a link. The button's listeners and OnClosed read the stored
 * reward later, so it has to stay unchanged while the dialog is open.
 */
#include "ui/dialogs/LevelUpInterstitialDialog.h"

#include "platform/interface/Button.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "profile/PlayerState.h"
#include "screens/levelup/LevelUpInterstitialDialogLinker.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLocalisedString.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(LevelUpInterstitialDialog, MonoSingleton<LevelUpInterstitialDialog>, OnShow, OnClosed,
         characterTemplate, spriteTemplate, eventTemplate, prizeboxTemplate, multiplierTemplate,
         comboTemplate, okButton, laterButton, levelText, characterName, imageForCharacters,
         mainTextForCharacters, secondTextForCharacters, prizeTypeText, prizeTypeImage, multiplierText,
         prizeTypeComboText, prizeTypeComboImage, multiplierComboText, interstitialActionTrigger)

namespace {

void SetPicture(const Ref<Image>& image, const std::shared_ptr<Picture>& picture) {
    if (!image) return;
    image->sprite = picture;
    image->SetEnabled(picture != nullptr); // without a picture it would be a white square
}

} // namespace

// Only shows templates and never hides one, so it relies on all of them being hidden beforehand.
// Calling it again with another type would leave both layouts visible.
void LevelUpInterstitialDialog::SetInterstitialData(const IntersititialRewardDisplayInfo& info) {
    using enum InterstitialRewardType;
    m_currentInfo = info;
    // The level counts from 0 but players count from 1, so level 4 is shown as 5.
    SetPartText(levelText, ToText(info.level + 1));
    switch (info.type) {
    case Feature:
        // For a feature, characterName holds the feature's name, and these exact spellings choose
        // the template.
        ShowPart(spriteTemplate, info.characterName == "Sprites");
        ShowPart(eventTemplate, info.characterName == "Events");
        OfferToShowMore(&LevelUpInterstitialDialog::OnFeatureShowMe);
        break;
    case Character:
        ShowPart(characterTemplate, true);
        SetPartText(characterName, info.characterName);
        SetPicture(imageForCharacters, info.characterPrizeboxImage);
        SetPartText(mainTextForCharacters, info.characterShortAbility);
        SetPartText(secondTextForCharacters, info.characterLongAbility);
        OfferToShowMore(&LevelUpInterstitialDialog::OnCharacterShowMe);
        break;
    // This case and the two below do not call OfferToShowMore, so the OK button keeps its text and
    // gets no further listener.
    case PrizeBox:
        ShowPart(prizeboxTemplate, true);
        SetPartText(prizeTypeText, info.prizeboxText);
        SetPicture(prizeTypeImage, info.characterPrizeboxImage);
        break;
    case MultiplierUpgrade:
        ShowPart(multiplierTemplate, true);
        SetPartText(multiplierText, info.multiplierText);
        break;
    case Combo:
        ShowPart(comboTemplate, true);
        SetPartText(prizeTypeComboText, info.prizeboxText);
        SetPicture(prizeTypeComboImage, info.characterPrizeboxImage);
        SetPartText(multiplierComboText, info.multiplierText);
        break;
    }
}

// Needs an OK button with a localised text somewhere below it, as neither is tested. Each call
// adds a listener, so call it once for each time the dialog is filled.
void LevelUpInterstitialDialog::OfferToShowMore(void (LevelUpInterstitialDialog::*showMe)()) {
    ShowPart(laterButton, true);
    okButton->Owner().GetInSubtree<PQLocalisedString>()->SetStringID(
        LanguageStringIdentifier::ACTION_SHOW_ME);
    okButton->onClick.Add(this, showMe);
}

void LevelUpInterstitialDialog::OnCharacterShowMe() {
    interstitialActionTrigger->OnCharacterShowMe(m_currentInfo.characterType);
}

void LevelUpInterstitialDialog::OnFeatureShowMe() {
    interstitialActionTrigger->OnFeatureShowMe(m_currentInfo.showMeTargetPage);
}

void LevelUpInterstitialDialog::OnClosed() {
    // A Combo whose multiplierText is empty counts as having no multiplier, so closing it opens no
    // page.
    if (!m_currentInfo.HasMultiplier()) return;
    // Passes on the XP amount that the progress ladder is showing, as the data of the multiplier
    // page.
    const int32_t shownXp = PlayerState::Instance()->ProgressLadderAnimatedXPAmount;
    MenuSystem::Instance()->MoveToPageWithData(MenuPageIdentifier::multiplierup, false, Value::Of(shownXp));
}

} // namespace Zephrun
