#include "platform/data/Resources.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

namespace {

using namespace platform;

class Link : public Component {
    REFLECTED
public:
    Ref<Link> m_other;
    std::vector<Ref<Object>> m_objects;
    std::string m_text;
    int m_hidden = 0; // not reflected, so it is not copied
    int m_received = 0;
    void Receive(int count) { m_received += count; }
    void Detach() {
        ++m_received;
        Owner().SetParent(nullptr);
    }
};
DESCRIBE(Link, Component, m_other, m_objects, m_text, Receive, Detach)

using ObjectTree = EngineTest;

void ExpectNear(const glm::vec3& a, const glm::vec3& b) {
    EXPECT_LT(glm::distance(a, b), 1e-4f)
        << a.x << " " << a.y << " " << a.z << " against " << b.x << " " << b.y << " " << b.z;
}

TEST_F(ObjectTree, CopyingRemapsOnlyInternalReferences) {
    Object& outside = Object::Make("outside");
    Object& original = Object::Make("original");
    Link& root = original.Add<Link>();
    Link& child = Object::Make("child", &original).Add<Link>();
    root.m_other = &child;
    root.m_objects = {&child.Owner(), &outside};
    root.m_text = "text";
    root.m_hidden = 5;

    const Link& copy = *original.Copy(&outside).Get<Link>();
    EXPECT_EQ(copy.m_other.Get(), outside.Children()[0]->Children()[0]->Get<Link>());
    EXPECT_EQ(copy.m_objects[0].Get(), &copy.m_other->Owner());
    EXPECT_EQ(copy.m_objects[1].Get(), &outside);
    EXPECT_EQ(copy.m_text, "text");
    EXPECT_EQ(copy.m_hidden, 0);
}

TEST_F(ObjectTree, ReparentingKeepsTheWorldPoseOrTheLocalOne) {
    Object& parent = Object::Make("parent");
    parent.SetPose({1, 2, 3}, glm::angleAxis(glm::radians(90.0f), glm::vec3(0, 1, 0)));
    Object& child = Object::Make("child");
    child.SetPosition({1, 2, 8});
    child.SetParent(&parent);
    ExpectNear(child.Position(), {1, 2, 8});
    ExpectNear(child.Forward(), {0, 0, 1});
    parent.SetPosition({0, 0, 0});
    ExpectNear(child.Position(), {0, 0, 5});

    Object& other = Object::Make("other");
    other.SetLocalPosition({0, 0, 2});
    other.SetParent(&parent, Object::Keep::LocalPose);
    ExpectNear(other.Position(), {2, 0, 0}); // the parent's forward axis points right
    EXPECT_THROW(parent.SetParent(&other), InvalidOperationError);

    Scenes::MakePersistent(other);
    ExpectNear(other.Position(), {2, 0, 0});
    parent.SetLocalScale(glm::vec3(0)); // as at the start of an animation
    other.SetParent(&parent);
    parent.SetLocalScale(glm::vec3(1));
    ExpectNear(other.Scale(), glm::vec3(1));
}

TEST_F(ObjectTree, SearchesFollowHierarchyOrder) {
    Object& root = Object::Make("root");
    Object& off = Object::Make("off", &root);
    off.SetActive(false);
    Link& hidden = off.Add<Link>();
    Link& second = Object::Make("on", &root).Add<Link>();
    EXPECT_EQ(root.GetInSubtree<Link>(), &second);
    EXPECT_EQ(root.GetInSubtree<Link>(Object::Include::Inactive), &hidden);
    EXPECT_EQ(Scenes::FindAll<Link>(Object::Include::Inactive), (std::vector<Link*>{&hidden, &second}));
    EXPECT_EQ(Scenes::FindObject("root/off"), &off);
    EXPECT_EQ(second.Owner().GetInAncestors<Link>(), &second);
    EXPECT_EQ(Object::Make("x", &off).GetInAncestors<Link>(), nullptr);
    EXPECT_EQ(off.GetInAncestors<Link>(Object::Include::Inactive), &hidden);
    second.Owner().SetIndexInParent(0);
    EXPECT_EQ(root.GetInSubtree<Link>(Object::Include::Inactive), &second);
}

TEST_F(ObjectTree, MessagesReachComponentsWithTheOperation) {
    Object& root = Object::Make("root");
    Link& on = root.Add<Link>();
    Link& disabled = Object::Make("child", &root).Add<Link>();
    disabled.SetEnabled(false);
    root.SendToSubtree("Receive", 2);
    root.Send("Receive"); // wrong argument count
    root.Send("Unknown", 1);
    disabled.Owner().SendToAncestors("Receive", 3);
    EXPECT_EQ(on.m_received, 5);
    EXPECT_EQ(disabled.m_received, 5);
    EXPECT_THROW(root.Send("Receive", 1.0f), TypeMismatchError);

    Link& next = Object::Make("next", &root).Add<Link>();
    root.SendToSubtree("Detach");
    EXPECT_EQ(next.m_received, 1) << "even though the previous sibling was detached";
}

TEST_F(ObjectTree, PostedMessagesAreDeliveredOrLogOneError) {
    Link& link = Object::Make("root").Add<Link>();
    Object::Make("asleep").Add<Link>().Owner().SetActive(false);
    m_engine.PostMessage("root", "Receive", "7");
    m_engine.PostMessage("root", "Receive", "secret");
    m_engine.PostMessage("root", "Unknown", "7");
    m_engine.PostMessage("nobody", "Receive", "7");
    m_engine.PostMessage("asleep", "Receive", "7");
    EXPECT_EQ(link.m_received, 0);
    RunFrames(1);
    EXPECT_EQ(link.m_received, 7);
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_EQ(errors.size(), 4u);
    EXPECT_EQ(errors[0], "The message Receive to \"root\" has an argument that cannot be parsed");
}

// A fuzz test: performs random operations on objects and scenes, including from inside hooks and routines.
class Fuzzer : public Component {
    REFLECTED
public:
    static inline int s_created = 0;
    static inline int s_alive = 0;

    // `self` may be marked for destruction or already destroyed.
    static void Act(Object* self) {
        const std::vector<Fuzzer*> all = Scenes::FindAll<Fuzzer>(Object::Include::Inactive);
        if (all.empty()) return AddChild(self);
        const auto any = [&]() -> Object& {
            if (self && OneIn(3)) return *self;
            return all[Random::Range(0, static_cast<int>(all.size()))]->Owner();
        };
        Object& object = any();
        Object& other = any();
        const bool isCrowded = all.size() > 60;
        switch (Random::Range(0, 14)) {
        case 0:
            return AddChild(&object);
        case 1:
            return object.SetActive(!object.IsActive());
        case 2:
            if (Fuzzer* fuzzer = object.Get<Fuzzer>()) fuzzer->SetEnabled(OneIn(2));
            return;
        case 3:
            return isCrowded ? Object::Destroy(&object) : AddChild(&object);
        case 4:
            return isCrowded ? Object::DestroyNow(&object) : AddChild(&object);
        case 5:
            return object.SetParent(other.IsInSubtreeOf(object) || OneIn(3) ? nullptr : &other);
        case 6:
            if (!isCrowded) object.Copy(&other);
            return;
        case 7:
            return OneIn(2) ? Object::Destroy(object.Get<Fuzzer>()) : void(object.Add<Fuzzer>());
        case 8:
            return void(Scenes::Load("fuzzer"));
        case 9:
            return void(Scenes::Unload("fuzzer"));
        case 10:
            return Scenes::MakePersistent(object);
        case 11:
            return object.SendToSubtree("MaybeAct");
        case 12:
            return object.SetIndexInParent(Random::Range(0, 3));
        default:
            object.SetActive(false);
            return object.SetActive(true);
        }
    }

protected:
    void OnCreate() override {
        EXPECT_FALSE(std::exchange(m_isCreated, true));
        ++s_created;
        ++s_alive;
        MaybeAct();
    }
    void OnEnable() override {
        EXPECT_TRUE(m_isCreated && !m_isDestroyed);
        EXPECT_FALSE(std::exchange(m_isEnabledNow, true));
        MaybeAct();
        if (IsLive()) StartRoutine(ActOverTime(1));
    }
    void OnStart() override {
        EXPECT_TRUE(m_isEnabledNow);
        EXPECT_FALSE(std::exchange(m_isStarted, true));
        MaybeAct();
    }
    void OnStep() override { Call(); }
    void OnFrame() override { Call(); }
    void OnLate() override { Call(); }
    void OnSuspend(bool) override { MaybeAct(); }
    void OnDisable() override {
        EXPECT_TRUE(std::exchange(m_isEnabledNow, false));
        MaybeAct();
    }
    void OnDestroy() override {
        EXPECT_TRUE(m_isCreated && !m_isEnabledNow);
        EXPECT_FALSE(std::exchange(m_isDestroyed, true));
        --s_alive;
        MaybeAct();
    }

private:
    static bool OneIn(int cases) { return Random::Range(0, cases) == 0; }
    static void AddChild(Object* parent) { Object::Make("fuzzer", parent).Add<Fuzzer>(); }

    bool IsLive() const { return Owner().IsActiveInHierarchy() && !IsMarkedForDestruction(); }
    void Call() {
        EXPECT_TRUE(m_isEnabledNow && m_isStarted && IsLive());
        if (OneIn(8)) MaybeAct();
    }
    void MaybeAct() {
        static int depth = 0;
        if (depth > 3 || !OneIn(6)) return;
        ++depth;
        Act(&Owner());
        if (OneIn(2)) Act(&Owner());
        --depth;
    }
    Routine ActOverTime(int depth) {
        MaybeAct();
        if (depth > 0) {
            Routine inner = ActOverTime(depth - 1);
            co_await inner;
            EXPECT_TRUE(IsLive());
        }
        co_await NextStep();
        EXPECT_TRUE(IsLive());
        MaybeAct();
        co_await EndOfFrame();
        EXPECT_TRUE(IsLive());
        MaybeAct();
    }

    bool m_isCreated = false;
    bool m_isEnabledNow = false;
    bool m_isStarted = false;
    bool m_isDestroyed = false;
};
DESCRIBE(Fuzzer, Component, MaybeAct)

TEST(ManyObjects, SurviveRandomOperations) {
    const TestFolder folder;
    std::filesystem::create_directories(folder / "scenes");
    std::ofstream(folder / "scenes/fuzzer.xml") << "<scene><object><Fuzzer/><object><Fuzzer/></"
                                                   "object></object><object><Fuzzer/></object></scene>";
    Resources::AddFolder(folder.Path());
    for (int seed = 0; seed < 10 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Engine engine;
        Random::Seed(seed);
        for (int frame = 0; frame < 150; ++frame) {
            Fuzzer::Act(nullptr);
            engine.RunFrame(1.0 / 60);
            for (const Fuzzer* left : Scenes::FindAll<Fuzzer>(Object::Include::Inactive))
                ASSERT_FALSE(left->IsMarkedForDestruction()) << "a marked object survived the frame";
            engine.SetSuspended(frame % 50 == 0);
            engine.SetSuspended(false);
        }
    }
    Resources::Reset();
    EXPECT_EQ(Fuzzer::s_alive, 0);
    EXPECT_GT(Fuzzer::s_created, 5000);
}

} // namespace
