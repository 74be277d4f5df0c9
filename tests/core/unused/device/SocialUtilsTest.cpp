#include "core/unused/device/SocialUtils.h"

#include "platform/objects/Object.h"
#include "server/friends/BXPluginSocial.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

using SocialUsers = EngineTest;

TEST_F(SocialUsers, AreFoundByIdInALaterFrame) {
    Object::Make("social").Add<BXPluginSocial>();
    BXPluginSocial::OnLoginSuccess("fb\nmy id\nVelko");
    BXPluginSocial::OnGetFriends("fb\n2\n1\nFenlo\n2\nArdin\n");

    std::string answers;
    SocialUtils::GetUsernames({"2", "unknown", "my id"}, [&](const std::vector<std::string>& names) {
        for (const std::string& name : names) answers += name + " ";
    });
    for (const char* id : {"1", "unknown"}) {
        SocialUtils::GetUsername(
            id, [&](const std::optional<std::string>& name) { answers += name.value_or("nobody") + " "; });
    }
    EXPECT_EQ(answers, "");
    RunFrames(2);
    EXPECT_EQ(answers, "Ardin Velko Fenlo nobody ");
}

} // namespace
