#pragma once

#include "screens/team/CharacterSpecificContent.h"

namespace Zephrun {

// Shows the content of the character in one slot of the profile's team, or of the team builder's.
class CharacterSlotSpecificContent : public CharacterSpecificContent {
    REFLECTED
public:
    int32_t Slot() const { return m_slot; }
    void Refresh() { SetFromCharacterToLoad(); }
    // Logs an error and keeps the content if the team's source does not exist.
    void SetFromCharacterToLoad();
    // The picture of the image on the current content object, or null.
    std::shared_ptr<platform::Picture> GetCharacterImage() const;
    bool ValidCharacterSelected() const { return GetCharacterContent(); }

protected:
    void OnEnable() override { SetFromCharacterToLoad(); }

private:
    int32_t m_slot = 0;
    bool m_characterSelectSlot = false; // follows the team builder instead of the profile
};

} // namespace Zephrun
