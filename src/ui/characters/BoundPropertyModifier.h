#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// The base class of components that change a part of a page with a character. They take it from the
// TeamSwapCharacterInformation among their ancestors or, without one, from their slot of the
// TeamSwapInformation there. A page sends "OnCharacterChange" to its subtree to update them.
class BoundPropertyModifier : public Component {
    REFLECTED
public:
    static constexpr int32_t NoSlot = -1; // follows the selected character

    int32_t Slot() const { return m_slot; }
    virtual void OnCharacterChange();
    virtual void OnCharacterChange(CharacterDefines::Type character) = 0;

protected:
    void OnCreate() override;
    void OnEnable() override;

    // Returns the character's entry of a list that is indexed by type, or null.
    template <class Entry>
    static const Entry* EntryFor(const std::vector<Entry>& entries, CharacterDefines::Type character) {
        const auto index = static_cast<std::size_t>(character);
        return index < entries.size() ? &entries[index] : nullptr;
    }

private:
    void UpdateLane();

    int32_t m_slot = NoSlot;
    Ref<TeamSwapCharacterInformation> m_characterInfo;
};

} // namespace Zephrun
