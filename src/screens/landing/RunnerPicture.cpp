#include "screens/landing/RunnerPicture.h"

#include "core/objects/Utilities.h"
#include "platform/interface/Image.h"

namespace Zephrun {

DESCRIBE(RunnerPicture, Component, m_suit, m_scarf, m_suitPieces, m_scarfPieces, m_eyes)

void RunnerPicture::OnCreate() {
    for (const Ref<Image>& piece : m_suitPieces) piece->color = m_suit;
    for (const Ref<Image>& piece : m_scarfPieces) piece->color = m_scarf;
}

Routine RunnerPicture::Blink() {
    while (m_eyes) {
        m_eyes->SetLocalScale({1, 1, 1});
        Routine open = Utilities::WaitForRealSeconds(Random::Range(1.5f, 5.0f));
        co_await open;
        m_eyes->SetLocalScale({1, 0.1f, 1});
        Routine closed = Utilities::WaitForRealSeconds(0.12f);
        co_await closed;
    }
}

} // namespace Zephrun
