#include "core/systems/MonoSingleton.h"
#include "core/systems/Singleton.h"

#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class Keeper : public MonoSingleton<Keeper> {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Tests";
    std::vector<SystemAction> m_actions;
    void ProcessSystemAction(SystemAction action, ISystemActionContext*) override {
        m_actions.push_back(action);
    }
};
DESCRIBE(Keeper, MonoSingleton<Keeper>)

class Waiter : public Component {
    REFLECTED
public:
    bool m_hasFound = false;

protected:
    void OnStart() override { StartRoutine(Wait()); }

private:
    Routine Wait() {
        Routine waiting = Keeper::WaitOnInstance();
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
struct TickedSystem : ISystemUpdateable {
    float m_time = 0;
    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}
    void OnUpdate(float deltaTime) override { m_time += deltaTime; }
};

class SystemsRegistry : public EngineTest {};

TEST_F(SystemsRegistry, AManagerIsRegisteredWhileItsObjectExists) {
    const SystemRef<Keeper> handle = ProcessManager::GetSystemRef<Keeper>("Keeper", true);
    const SystemRef<Keeper> detached = ProcessManager::GetSystemRef<Keeper>("Other");
    EXPECT_TRUE(Keeper::IsNull());
    EXPECT_TRUE(handle.IsNull());
    for (int life = 0; life < 2; ++life) {
        Keeper& keeper = Object::Make("keeper").Add<Keeper>();
        EXPECT_EQ(Keeper::Instance(), &keeper);
        EXPECT_EQ(handle.Get(), &keeper);
        EXPECT_EQ(ProcessManager::GetSystem<Keeper>(), &keeper);
        if (life == 0)
            Object::DestroyNow(&keeper.Owner());
        else
            keeper.DestroyInstance();
        EXPECT_TRUE(Keeper::IsNull());
        EXPECT_TRUE(handle.IsNull());
    }
    PlainSystem other;
    ProcessManager::RegisterSystem(&other, "Other");
    EXPECT_TRUE(detached.IsNull());
}

TEST_F(SystemsRegistry, ADuplicateManagerIsLoggedAndDestroyed) {
    Object& parent = Object::Make("parent");
    Keeper& first = Object::Make("first").Add<Keeper>();
    Keeper& second = Object::Make("second", &parent).Add<Keeper>();
    const std::string scene = first.Owner().InScene()->Name();
    EXPECT_EQ(TakeErrors(),
              (std::vector<std::string>{
                  "Duplicate singletons found of type: Zephrun.Tests.Keeper,\n"
                  "Existing object: first, first (Object), existing object parent: null, found in scene: " +
                      scene + "\n New object : second, second (Object), new object parent: parent, " +
                      "found in scene: " + scene,
                  "Destroying New Object: second"}));
    const Ref<Keeper> doomed = &second;
    RunFrames(1);
    EXPECT_FALSE(doomed);
    EXPECT_EQ(Keeper::Instance(), &first);
    EXPECT_EQ(ProcessManager::GetSystem<Keeper>(), &first);
}

TEST_F(SystemsRegistry, CoroutinesCanWaitForAManager) {
    const Waiter& waiter = Object::Make("waiter").Add<Waiter>();
    RunFrames(3);
    EXPECT_FALSE(waiter.m_hasFound);
    Object::Make("keeper").Add<Keeper>();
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
    EXPECT_EQ(handle.Get<Keeper>(), nullptr);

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
    Keeper& keeper = Object::Make("keeper").Add<Keeper>();
    TickedSystem ticked;
    ProcessManager::RegisterSystem(&ticked);
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    ProcessManager::OnUpdate(0.5f);
    ProcessManager::UnregisterSystem<TickedSystem>();
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
    ProcessManager::OnUpdate(0.5f);
    EXPECT_EQ(keeper.m_actions,
              (std::vector<SystemAction>{SystemAction::AppInitialise, SystemAction::Initialise}));
    EXPECT_EQ(ticked.m_time, 0.5f);
}

TEST_F(SystemsRegistry, CreatesAndRegistersASystem) {
    const SystemRef<TickedSystem> made = ProcessManager::RegisterSystem<TickedSystem>("made");
    ProcessManager::RegisterSystem<PlainSystem>();
    ProcessManager::OnUpdate(0.5f);
    EXPECT_EQ(made.Get()->m_time, 0.5f);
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
