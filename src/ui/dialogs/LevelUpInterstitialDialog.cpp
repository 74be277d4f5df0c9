#include "ui/dialogs/LevelUpInterstitialDialog.h"

#include "platform/interface/Button.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "profile/PlayerState.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/levelup/LevelUpInterstitialDialogLinker.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLocalisedString.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(LevelUpInterstitialDialog, MonoSingleton<LevelUpInterstitialDialog>, OnClosed, characterTemplate,
         spriteTemplate, eventTemplate, prizeboxTemplate, multiplierTemplate, comboTemplate, okButton,
         laterButton, levelText, characterName, imageForCharacters, mainTextForCharacters,
         secondTextForCharacters, prizeTypeText, prizeTypeImage, multiplierText, prizeTypeComboText,
         prizeTypeComboImage, multiplierComboText, interstitialActionTrigger)

namespace {

void SetPicture(const Ref<Image>& image, const std::shared_ptr<Picture>& picture) {
    if (!image) return;
    if (picture) image->sprite = picture;
    image->SetEnabled(image->sprite != nullptr); // without a picture it would be a white square
}

} // namespace

void LevelUpInterstitialDialog::OnEnable() {
    MonoSingleton::OnEnable();
    ProgressLadderManager* ladder = ProgressLadderManager::Instance();
    if (!ladder) return;
    if (const auto next = ladder->DeQueueInterstitialInfo())
        SetInterstitialData(*next);
    else if (!m_currentInfo)
        DialogSystem::Instance()->CloseCurrentPage(); // there are more showings than rewards
}

void LevelUpInterstitialDialog::OnDisable() {
    MonoSingleton::OnDisable();
    ProgressLadderManager* ladder = ProgressLadderManager::Instance();
    if (ladder && m_currentInfo) ladder->RequeueInterstitialInfo(*std::exchange(m_currentInfo, {}));
}

void LevelUpInterstitialDialog::SetInterstitialData(const IntersititialRewardDisplayInfo& info) {
    using enum InterstitialRewardType;
    m_currentInfo = info;
    SetPartText(levelText, ToText(info.level + 1));

    const bool canShowMore = info.type == Feature || info.type == Character;
    ShowPart(laterButton, canShowMore);
    if (okButton) {
        // A dialog that was closed in another way still has the listener of its last reward.
        okButton->onClick.Remove(this, &LevelUpInterstitialDialog::OnCharacterShowMe);
        okButton->onClick.Remove(this, &LevelUpInterstitialDialog::OnFeatureShowMe);
        if (auto* label = okButton->Owner().GetInSubtree<PQLocalisedString>(Object::Include::Inactive)) {
            label->SetStringID(canShowMore ? LanguageStringIdentifier::ACTION_SHOW_ME
                                           : LanguageStringIdentifier::ACTION_OK);
        }
    }

    switch (info.type) {
    case Feature:
        if (info.characterName == "Sprites")
            ShowLayout(spriteTemplate);
        else if (info.characterName == "Events")
            ShowLayout(eventTemplate);
        else
            ShowLayout(nullptr);
        showMeTargetPage = info.showMeTargetPage;
        if (okButton) okButton->onClick.Add(this, &LevelUpInterstitialDialog::OnFeatureShowMe);
        break;
    case Character:
        ShowLayout(characterTemplate);
        SetPartText(characterName, info.characterName);
        SetPicture(imageForCharacters, info.characterPrizeboxImage);
        SetPartText(mainTextForCharacters, info.characterShortAbility);
        SetPartText(secondTextForCharacters, info.characterLongAbility);
        characterToSelect = info.characterType;
        if (okButton) okButton->onClick.Add(this, &LevelUpInterstitialDialog::OnCharacterShowMe);
        break;
    case PrizeBox:
        ShowLayout(prizeboxTemplate);
        SetPartText(prizeTypeText, info.prizeboxText);
        SetPicture(prizeTypeImage, info.characterPrizeboxImage);
        break;
    case MultiplierUpgrade:
        ShowLayout(multiplierTemplate);
        SetPartText(multiplierText, info.multiplierText);
        break;
    case Combo:
        ShowLayout(comboTemplate);
        SetPartText(prizeTypeComboText, info.prizeboxText);
        SetPicture(prizeTypeComboImage, info.characterPrizeboxImage);
        SetPartText(multiplierComboText, info.multiplierText);
        break;
    }
}

void LevelUpInterstitialDialog::ShowLayout(const Ref<Object>& shown) {
    for (const Ref<Object>& layout : {characterTemplate, spriteTemplate, eventTemplate, prizeboxTemplate,
                                      multiplierTemplate, comboTemplate}) {
        if (layout) layout->SetActive(layout == shown);
    }
}

void LevelUpInterstitialDialog::OnCharacterShowMe() {
    if (okButton) okButton->onClick.Remove(this, &LevelUpInterstitialDialog::OnCharacterShowMe);
    if (interstitialActionTrigger) interstitialActionTrigger->OnCharacterShowMe(characterToSelect);
}

void LevelUpInterstitialDialog::OnFeatureShowMe() {
    if (okButton) okButton->onClick.Remove(this, &LevelUpInterstitialDialog::OnFeatureShowMe);
    if (interstitialActionTrigger) interstitialActionTrigger->OnFeatureShowMe(showMeTargetPage);
}

void LevelUpInterstitialDialog::OnClosed() {
    const auto info = std::exchange(m_currentInfo, {});
    if (!info || !info->HasMultiplier() || !PlayerState::Instance()) return;
    const int32_t shownXp = PlayerState::Instance()->ProgressLadderAnimatedXPAmount;
    MenuSystem::Instance()->MoveToPageWithData(MenuPageIdentifier::multiplierup, false, Value::Of(shownXp));
}

} // namespace Zephrun
