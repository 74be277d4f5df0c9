/*
 * Checks small helpers for layers, object paths, component lookup, shuffling and waiting, on
 * objects that the tests create themselves. Queued random values and fixed frame lengths make the
 * outcomes exact.
 */
#include "core/objects/Utilities.h"

#include "core/routines/PQCoroutine.h"
#include "core/values/EnumUtilities.h"
#include "core/values/RangeProperty.h"
#include "platform/objects/Layers.h"
#include "platform/objects/Time.h"
#include "shell/LayerNames.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

using UtilitiesTest = EngineTest;

TEST_F(UtilitiesTest, SetLayersRecursivelyAndBuildObjectPaths) {
    constexpr std::string_view names[] = {"Default", "Interface"};
    Layers::SetNames(names);
    Object& root = Object::Make("root");
    Object& child = Object::Make("child", &root);
    Utilities::SetLayerRecursively(root, "Interface");
    // An empty or unknown layer name changes nothing, so the child keeps layer 1, the position of
    // "Interface" in the list above.
    Utilities::SetLayerRecursively(root, "");
    Utilities::SetLayerRecursively(root, "Nowhere");
    EXPECT_EQ(child.Layer(), 1);
    EXPECT_EQ(Utilities::GetGameObjectPath(child), "root/child");
    EXPECT_EQ(Utilities::GetGameObjectPath(child, "_"), "root_child");
    EXPECT_EQ(Utilities::GetGameObjectPath(root), "root");
}

TEST_F(UtilitiesTest, FindComponentsOfDirectChildrenOnly) {
    Object& root = Object::Make("root");
    root.Add<PQCoroutine>();
    Object& off = Object::Make("off", &root);
    off.Add<PQCoroutine>();
    off.SetActive(false);
    Object& on = Object::Make("on", &root);
    auto& found = on.Add<PQCoroutine>();
    Object::Make("grandchild", &on).Add<PQCoroutine>();
    // Leaves out the component on the root itself, the one on the inactive child and the one on
    // the grandchild. Passing true brings back the inactive child, which makes 2.
    EXPECT_EQ(Utilities::GetComponentsInChildrenNonRecursive<PQCoroutine>(root, false),
              std::vector<PQCoroutine*>{&found});
    EXPECT_EQ(Utilities::GetComponentsInChildrenNonRecursive<PQCoroutine>(root, true).size(), 2u);
}

TEST_F(UtilitiesTest, ShuffleFromTheBack) {
    std::vector<int> list{1, 2, 3, 4};
    // From the back: 0 swaps the last item with the first, giving 4 2 3 1; 0.99 of 3 picks index
    // 2, which stays in place; 0 swaps the first two, giving 2 4 3 1.
    Random::Queue({0, 0.99f, 0});
    Utilities::Shuffle(list);
    EXPECT_EQ(list, (std::vector<int>{2, 4, 3, 1}));
    Random::Queue({0.5f});
    EXPECT_EQ((RangeProperty{-12, 12}.NextValue()), 0);
}

TEST_F(UtilitiesTest, WaitInRealTimeWhileTheGameIsPaused) {
    Time::SetScale(0);
    PQCoroutine& host = PQCoroutine::Instance();
    // A wait of 0 seconds is over by the time StartRoutine returns.
    EXPECT_FALSE(host.StartRoutine(Utilities::WaitForRealSeconds(0)).IsRunning());
    const RoutineHandle wait = host.StartRoutine(Utilities::WaitForRealSeconds(0.25f));
    // Two frames make 0.2 s, which is short of 0.25; the third makes 0.3 and ends the wait,
    // although game time stands still.
    RunFrames(2, 0.1);
    EXPECT_TRUE(wait.IsRunning());
    RunFrames(1, 0.1);
    EXPECT_FALSE(wait.IsRunning());

    EXPECT_EQ(&PQCoroutine::Instance(), &host);
    // Once the shared host is gone, Instance has to supply another one.
    Object::DestroyNow(&host.Owner());
    EXPECT_NE(&PQCoroutine::Instance(), &host);
}

} // namespace
