/*
 * Tints the suit and scarf images for the current character, and makes the eyes blink in a routine
 * that loops as long as there are eyes.
 */
#include "screens/team/RunnerPicture.h"

#include "core/objects/Utilities.h"
#include "platform/interface/Image.h"

namespace Zephrun {

DESCRIBE(RunnerPicture, CharacterSpecificContent, m_suits, m_scarves, m_suitPieces, m_scarfPieces, m_figure,
         m_eyes)

void RunnerPicture::RefreshContent() {
    CharacterSpecificContent::RefreshContent();
    const bool hasCharacter = GetCharacterContent();
    m_figure->SetActive(hasCharacter);
    // Returning here means None needs no entry in the color lists. For a real character, at()
    // throws if a list is too short for the id.
    if (!hasCharacter) return;
    const int32_t id = CharacterDefines::GetCharacterID(GetCharacter());
    for (const Ref<Image>& piece : m_suitPieces) piece->color = m_suits.at(id);
    for (const Ref<Image>& piece : m_scarfPieces) piece->color = m_scarves.at(id);
}

Routine RunnerPicture::Blink() {
    while (m_eyes) {
        // Opening comes first, so a routine started anew also reopens eyes that were left shut.
        m_eyes->SetLocalScale({1, 1, 1});
        Routine open = Utilities::WaitForRealSeconds(Random::Range(1.5f, 5.0f));
        co_await open;
        m_eyes->SetLocalScale({1, 0.1f, 1});
        Routine closed = Utilities::WaitForRealSeconds(0.12f);
        co_await closed;
    }
}

} // namespace Zephrun
