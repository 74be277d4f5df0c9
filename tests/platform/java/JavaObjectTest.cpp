#include "platform/java/JavaObject.h"

namespace platform {
namespace {

TEST(JavaObject, PassesValuesBothWays) {
    std::vector<JavaValue> received;
    JavaClass::Register("com.example.Sdk", "bridge",
                        JavaObject([&](std::string_view method, auto values) -> JavaValue {
                            // Keeps the arguments of the latest call only, so they have to be
                            // compared before the next one.
                            received.assign(values.begin(), values.end());
                            if (method == "keys") return std::string("{}");
                            if (method == "height") return 80;
                            return {};
                        }));
    const JavaObject bridge = JavaClass::Load("com.example.Sdk").StaticField("bridge");
    ASSERT_TRUE(bridge);
    bridge.Call("pay", "id", 12, true, int64_t(5), 2.5);
    EXPECT_EQ(received, (std::vector<JavaValue>{std::string("id"), 12, true, int64_t(5), 2.5}));
    EXPECT_EQ(bridge.Call<std::string>("keys"), "{}");
    EXPECT_EQ(bridge.Call<int32_t>("height"), 80);
    // The empty answer becomes the default value of the requested type.
    EXPECT_EQ(bridge.Call<bool>("unknown"), false);
    // The registered function refers to the local `received`, so it must not stay reachable after
    // the test.
    JavaClass::Register("com.example.Sdk", "bridge", {});
}

TEST(JavaObject, ANullProxyIgnoresCalls) {
    EXPECT_FALSE(JavaClass::Load("com.example.Sdk").StaticField("missing"));
    const JavaObject absent = JavaClass::Load("com.example.Missing").StaticField("bridge");
    EXPECT_FALSE(absent);
    absent.Call("showLogin");
    EXPECT_EQ(absent.Call<std::string>("keys"), "");
    EXPECT_EQ(absent.Call<int32_t>("height"), 0);
}

} // namespace
} // namespace platform
