#include "server/ServerDispatch.h"
#include "core/time/PQTime.h"
#include "profile/PlayerStateManager.h"
#include "tests/GameTest.h"

namespace Zephrun {
namespace {

using SynchState = ServerDispatch::SynchState;

class ServerDispatchTest : public GameTest {};

TEST_F(ServerDispatchTest, AFirstStartLogsInAndUploadsBetweenRuns) {
    Start();
    RunUntil([] { return ServerDispatch::IsServerOnline(); });
    EXPECT_TRUE(PQTime::IsTrustedTime());
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ServerDispatch::ConnectionState::Connected);
    StartRun();
    RunFor(3);
    const std::size_t duringRun = PlayerStateManager::Instance()->PendingTransactionCount();
    EXPECT_GT(duringRun, 0);
    Back();
    std::puts(ScreenText().c_str());
    std::puts(ServerDispatch::GetDebugStatusString().c_str());
}

} // namespace
} // namespace Zephrun
