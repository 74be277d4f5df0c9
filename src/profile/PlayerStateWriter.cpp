#include "profile/PlayerStateWriter.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateManager.h"

namespace Zephrun {

namespace {

struct OpenWriter {
    bool IsActive = false;
};

bool& IsActive() { return Engine::State<OpenWriter>().IsActive; }

std::shared_ptr<PlayerState> Open(std::shared_ptr<PlayerState> live) {
    if (!live) throw InvalidOperationError("Cannot open a PlayerStateWriter before a profile is loaded");
    IsActive() = true;
    return live;
}

} // namespace

PlayerStateWriter::PlayerStateWriter(std::string transactionDescription)
    : PlayerState(Open(Zephrun::PlayerState::Live())),
      m_transactionDescription(std::move(transactionDescription)),
      m_intialFreeKorrinRingCount(PlayerState.KorrinRingsFree()),
      m_initialPurchasedKorrinRingCount(PlayerState.KorrinRingsPurchased()),
      m_initialGoldRingCount(PlayerState.GoldRings()) {}

PlayerStateWriter::~PlayerStateWriter() {
    try {
        Dispose();
    } catch (const std::exception& error) {
        PQOutput::LogError(
            Format("Failed to record the transaction \"{0}\": {1}", m_transactionDescription, error.what()));
    }
}

void PlayerStateWriter::Dispose() {
    if (std::exchange(m_isDisposed, true)) return;
    // Clear the flag even if recording throws, so that code waiting for the writer to close does not hang.
    struct Closing {
        ~Closing() { IsActive() = false; }
    } closing;
    FTUEManager::PostTelemetryEvents(*this);
    PlayerStateManager* manager = PlayerStateManager::Instance();
    if (!manager) throw InvalidOperationError("There is no PlayerStateManager");
    manager->PostTransaction(*this);
}

bool PlayerStateWriter::TransationActive() { return IsActive(); }

NonCriticalPlayerStateWriter::NonCriticalPlayerStateWriter()
    : PlayerState(Open(Zephrun::PlayerState::Live())) {}

void NonCriticalPlayerStateWriter::Dispose() {
    if (!std::exchange(m_isDisposed, true)) IsActive() = false;
}

} // namespace Zephrun
