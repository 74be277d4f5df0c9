#include "core/systems/MonoSingleton.h"
#include "core/unused/systems/Singleton.h"

#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class TestManager : public MonoSingleton<TestManager> {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Tests";
    std::vector<SystemAction> m_actions;
    void ProcessSystemAction(SystemAction action, ISystemActionContext*) override {
        m_actions.push_back(action);
    }
};
DESCRIBE(TestManager, MonoSingleton<TestManager>)

class Waiter : public Component {
    REFLECTED
public:
    bool m_hasFound = false;

protected:
    void OnStart() override { StartRoutine(Wait()); }

private:
    Routine Wait() {
        Routine waiting = TestManager::WaitOnInstance();
        co_await waiting;
        m_hasFound = true;
    }
};
DESCRIBE(Waiter, Component)

class Lantern : public Singleton<Lantern> {
    REFLECTED
};
DESCRIBE(Lantern, Singleton<Lantern>)

struct PlainSystem : ISystem {
    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}
};
struct UpdatedSystem : ISystemUpdateable {
    float m_time = 0;
    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}
    void OnUpdate(float deltaTime) override { m_time += deltaTime; }
};

class SystemsRegistry : public EngineTest {};

TEST_F(SystemsRegistry, AManagerIsRegisteredWhileItsObjectExists) {
    const SystemRef<TestManager> handle = ProcessManager::GetSystemRef<TestManager>("TestManager", true);
    const SystemRef<TestManager> detached = ProcessManager::GetSystemRef<TestManager>("Other");
    EXPECT_TRUE(TestManager::IsNull());
    EXPECT_TRUE(handle.IsNull());
    for (int run = 0; run < 2; ++run) {
        TestManager& manager = Object::Make("keeper").Add<TestManager>();
        EXPECT_EQ(TestManager::Instance(), &manager);
        EXPECT_EQ(handle.Get(), &manager);
        EXPECT_EQ(ProcessManager::GetSystem<TestManager>(), &manager);
        if (run == 0)
            Object::DestroyNow(&manager.Owner());
        else
            manager.DestroyInstance();
        EXPECT_TRUE(TestManager::IsNull());
        EXPECT_TRUE(handle.IsNull());
    }
    PlainSystem other;
    ProcessManager::RegisterSystem(&other, "Other");
    EXPECT_TRUE(detached.IsNull());
}

TEST_F(SystemsRegistry, ADuplicateManagerIsLoggedAndDestroyed) {
    Object& parent = Object::Make("parent");
    TestManager& first = Object::Make("first").Add<TestManager>();
    TestManager& second = Object::Make("second", &parent).Add<TestManager>();
    const std::string scene = first.Owner().InScene()->Name();
    EXPECT_EQ(TakeErrors(),
              (std::vector<std::string>{
                  "Duplicate singletons found of type: Zephrun.Tests.TestManager,\n"
                  "Existing object: first, first (Object), existing object parent: null, found in scene: " +
                      scene + "\n New object : second, second (Object), new object parent: parent, " +
                      "found in scene: " + scene,
                  "Destroying New Object: second"}));
    const Ref<TestManager> duplicate = &second;
    RunFrames(1);
    EXPECT_FALSE(duplicate);
    EXPECT_EQ(TestManager::Instance(), &first);
    EXPECT_EQ(ProcessManager::GetSystem<TestManager>(), &first);
}

TEST_F(SystemsRegistry, CoroutinesCanWaitForAManager) {
    const Waiter& waiter = Object::Make("waiter").Add<Waiter>();
    RunFrames(3);
    EXPECT_FALSE(waiter.m_hasFound);
    Object::Make("keeper").Add<TestManager>();
    RunFrames(1);
    EXPECT_TRUE(waiter.m_hasFound);
}

TEST_F(SystemsRegistry, ANameHoldsOneSystem) {
    PlainSystem first, second;
    const auto handle = ProcessManager::RegisterSystem(&first, "name");
    EXPECT_EQ(ProcessManager::RegisterSystem(&first, "name").Get(), &first);
    EXPECT_THROW(ProcessManager::RegisterSystem(&second, "name"), InvalidOperationError);
    EXPECT_EQ(ProcessManager::RegisterSystem(&second, "name", false, true).Get(), &first);
    ProcessManager::RegisterSystem(&second, "name", true);
    EXPECT_EQ(handle.Get(), &second);
    EXPECT_EQ(handle.Get<TestManager>(), nullptr);

    ProcessManager::RegisterSystem(&second);
    EXPECT_TRUE(ProcessManager::IsSystemValid("PlainSystem"));
    ProcessManager::UnregisterSystem(&second);
    EXPECT_TRUE(handle.IsNull());
    EXPECT_FALSE(ProcessManager::IsSystemValid<PlainSystem>());
    try {
        handle.Get();
        FAIL();
    } catch (const NullReferenceError& error) {
        EXPECT_STREQ(error.what(), "System 'name' is null");
    }
}

TEST_F(SystemsRegistry, SendsActionsAndUpdatesToRegisteredSystems) {
    ProcessManager::GetSystemRef("placeholder", true);
    TestManager& manager = Object::Make("keeper").Add<TestManager>();
    UpdatedSystem ticked;
    ProcessManager::RegisterSystem(&ticked);
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    ProcessManager::OnUpdate(0.5f);
    ProcessManager::UnregisterSystem<UpdatedSystem>();
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
    ProcessManager::OnUpdate(0.5f);
    EXPECT_EQ(manager.m_actions,
              (std::vector<SystemAction>{SystemAction::AppInitialise, SystemAction::Initialise}));
    EXPECT_EQ(ticked.m_time, 0.5f);
}

TEST_F(SystemsRegistry, CreatesAndRegistersASystem) {
    const SystemRef<UpdatedSystem> created = ProcessManager::RegisterSystem<UpdatedSystem>("made");
    ProcessManager::RegisterSystem<PlainSystem>();
    ProcessManager::OnUpdate(0.5f);
    EXPECT_EQ(created.Get()->m_time, 0.5f);
    const auto ticked = ProcessManager::GetSystemRefsOfType<ISystemUpdateable>();
    ASSERT_EQ(ticked.size(), 1u);
    EXPECT_EQ(ticked[0].SystemName(), "made");
}

TEST_F(SystemsRegistry, DoesNotRegisterAPlainSingleton) {
    EXPECT_EQ(Lantern::Instance(), nullptr);
    Object::Make("first").Add<Lantern>();
    Lantern& last = Object::Make("last").Add<Lantern>();
    EXPECT_EQ(Lantern::Instance(), &last);
    EXPECT_TRUE(ProcessManager::IsSystemNull("Lantern"));
    Object::DestroyNow(&last.Owner());
    EXPECT_EQ(Lantern::Instance(), nullptr);
}

} // namespace
