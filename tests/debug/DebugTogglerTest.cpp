/*
 * Adding a DebugToggler hides its object at once, and switching it on again shows the object only
 * if it was active when the toggler last hid it.
 */
#include "debug/menu/DebugToggler.h"

#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

TEST_F(EngineTest, DebugTogglerRestoresWhatItHid) {
    Object& object = Object::Make("debug object");
    DebugToggler& toggler = object.Add<DebugToggler>();
    EXPECT_FALSE(object.IsActive());
    toggler.SetDebugObjectActive(true); // it was never visible
    EXPECT_FALSE(object.IsActive());

    object.SetActive(true);
    toggler.SetDebugObjectActive(false);
    EXPECT_FALSE(object.IsActive());
    toggler.SetDebugObjectActive(true);
    EXPECT_TRUE(object.IsActive());
}

} // namespace
