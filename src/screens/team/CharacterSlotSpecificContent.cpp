/*
 * Looks up the character in one team slot and hands it to the base class, which switches the
 * content objects; this happens on each enabling and on Refresh.
 */
#include "screens/team/CharacterSlotSpecificContent.h"

#include "core/log/PQOutput.h"
#include "platform/interface/Image.h"
#include "profile/PlayerState.h"
#include "screens/team/CharacterSelectPage.h"

namespace Zephrun {

DESCRIBE(CharacterSlotSpecificContent, CharacterSpecificContent, Slot, Refresh, GetCharacterImage,
         ValidCharacterSelected, m_slot, m_characterSelectSlot)

void CharacterSlotSpecificContent::SetFromCharacterToLoad() {
    // The flag alone picks the source. If the team builder is wanted but its page does not exist,
    // the profile is not used in its place.
    if (m_characterSelectSlot) {
        if (const CharacterSelectPage* builder = CharacterSelectPage::Instance())
            SetCharacter(builder->GetCharacterInSlot(m_slot));
        else
            PQOutput::LogError("CharacterSelectPage.Instance is null. Cannot SetFromCharacterToLoad");
    } else if (const PlayerState* profile = PlayerState::Instance()) {
        SetCharacter(profile->GetCharacterSlot(m_slot));
    } else {
        PQOutput::LogError("PlayerState.Instance is null. Cannot SetFromCharacterToLoad");
    }
}

std::shared_ptr<Picture> CharacterSlotSpecificContent::GetCharacterImage() const {
    const Object* content = GetCharacterContent();
    // Either step can come up empty, as the character may have no content object and the object
    // may have no image.
    const Image* image = content ? content->Get<Image>() : nullptr;
    return image ? image->sprite : nullptr;
}

} // namespace Zephrun
