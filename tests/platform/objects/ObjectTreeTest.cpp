#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

class Link : public Component {
    REFLECTED
public:
    Ref<Link> m_other;
    std::vector<Ref<Object>> m_objects;
    std::string m_text;
    int m_hidden = 0; // not listed, so copies begin anew
    int m_heard = 0;
    void Hear(int count) { m_heard += count; }
};
DESCRIBE(Link, Component, m_other, m_objects, m_text, Hear)

using ObjectTree = EngineTest;

void ExpectNear(const glm::vec3& a, const glm::vec3& b) {
    EXPECT_LT(glm::distance(a, b), 1e-4f)
        << a.x << " " << a.y << " " << a.z << " against " << b.x << " " << b.y << " " << b.z;
}

TEST_F(ObjectTree, CopiesKeepReferencesInsideAndShareOthers) {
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
    ExpectNear(other.Position(), {2, 0, 0}); // forward turned to the right
    EXPECT_THROW(parent.SetParent(&other), InvalidOperationError);
}

TEST_F(ObjectTree, SearchesFollowTheOrderOfTheTree) {
    Object& root = Object::Make("root");
    Object& off = Object::Make("off", &root);
    off.SetActive(false);
    Link& hidden = off.Add<Link>();
    Link& second = Object::Make("on", &root).Add<Link>();
    EXPECT_EQ(root.GetBelow<Link>(), &second);
    EXPECT_EQ(root.GetBelow<Link>(Object::Include::Inactive), &hidden);
    EXPECT_EQ(Scenes::FindAll<Link>(Object::Include::Inactive), (std::vector<Link*>{&hidden, &second}));
    EXPECT_EQ(Scenes::FindObject("root/off"), &off);
    EXPECT_EQ(second.Owner().GetAbove<Link>(), &second);
    EXPECT_EQ(Object::Make("x", &off).GetAbove<Link>(), &hidden);
    second.Owner().SetPlaceAmongChildren(0);
    EXPECT_EQ(root.GetBelow<Link>(Object::Include::Inactive), &second);
}

TEST_F(ObjectTree, MessagesReachThoseWhoListThem) {
    Object& root = Object::Make("root");
    Link& on = root.Add<Link>();
    Link& disabled = Object::Make("child", &root).Add<Link>();
    disabled.SetEnabled(false);
    root.SendBelow("Hear", 2);
    root.Send("Hear"); // another number of arguments
    root.Send("Unheard", 1);
    disabled.Owner().SendAbove("Hear", 3);
    EXPECT_EQ(on.m_heard, 5);
    EXPECT_EQ(disabled.m_heard, 5);
    EXPECT_THROW(root.Send("Hear", 1.0f), TypeMismatchError);

    m_engine.PostMessage("root", "Hear", "7"); // takes a number, not a text
    m_engine.PostMessage("nobody", "Hear", "7");
    RunFrames(1);
    EXPECT_EQ(TakeErrors().size(), 2u);
}

// Everything at once, in random order, from inside hooks and routines too.
class Restless : public Component {
    REFLECTED
public:
    static inline std::vector<Ref<Object>> s_objects;
    static inline int s_alive = 0;

    static void Act() {
        std::erase_if(s_objects, [](const Ref<Object>& object) { return !object; });
        const auto any = [] {
            return s_objects.empty() ? nullptr
                                     : s_objects[Random::Range(0, static_cast<int>(s_objects.size()))].Get();
        };
        Object* object = any();
        Object* other = any();
        switch (Random::Range(0, object ? 10 : 1)) {
        case 0:
            Grow(other);
            break;
        case 1:
            object->SetActive(!object->IsActive());
            break;
        case 2:
            if (Restless* restless = object->Get<Restless>()) restless->SetEnabled(Random::Range(0, 2) == 1);
            break;
        case 3:
            Object::Destroy(object);
            break;
        case 4:
            if (s_objects.size() > 30) Object::DestroyNow(object);
            break;
        case 5:
            if (!other->IsBelow(*object)) object->SetParent(other);
            break;
        case 6:
            if (s_objects.size() < 400) Remember(object->Copy(other->IsBelow(*object) ? nullptr : other));
            break;
        case 7:
            Object::Destroy(object->Get<Restless>());
            Grow(object);
            break;
        case 8:
            object->SetParent(nullptr);
            break;
        default:
            Scenes::FindAll<Restless>();
            break;
        }
    }

    static void Grow(Object* parent) {
        Object& object = Object::Make("restless", parent);
        object.Add<Restless>();
        s_objects.push_back(&object);
    }
    static void Remember(Object& object) {
        s_objects.push_back(&object);
        for (const auto& child : object.Children()) Remember(*child);
    }

protected:
    void OnCreate() override {
        EXPECT_FALSE(std::exchange(m_isCreated, true));
        ++s_alive;
        Perhaps();
    }
    void OnEnable() override {
        EXPECT_TRUE(m_isCreated);
        EXPECT_FALSE(std::exchange(m_isOn, true));
        Perhaps();
        if (Owner().IsActiveInHierarchy() && !IsLeaving()) StartRoutine(Wander());
    }
    void OnStart() override {
        EXPECT_TRUE(m_isOn);
        EXPECT_FALSE(std::exchange(m_isStarted, true));
        Perhaps();
    }
    void OnFrame() override {
        EXPECT_TRUE(m_isOn && m_isStarted && !IsLeaving());
        Perhaps();
    }
    void OnStep() override { EXPECT_TRUE(m_isOn && m_isStarted && !IsLeaving()); }
    void OnDisable() override {
        EXPECT_TRUE(std::exchange(m_isOn, false));
        Perhaps();
    }
    void OnDestroy() override {
        EXPECT_TRUE(std::exchange(m_isCreated, false));
        EXPECT_FALSE(m_isOn);
        --s_alive;
    }

private:
    static void Perhaps() {
        static int depth = 0;
        if (depth > 3 || Random::Range(0, 8) != 0) return;
        ++depth;
        Act();
        --depth;
    }
    Routine Wander() {
        for (int i = 0; i < 3; ++i) {
            co_await NextFrame();
            EXPECT_TRUE(Owner().IsActiveInHierarchy() && !IsLeaving());
            Perhaps();
            co_await Seconds(0.02f);
        }
    }

    bool m_isCreated = false;
    bool m_isOn = false;
    bool m_isStarted = false;
};
DESCRIBE(Restless, Component)

TEST_F(ObjectTree, ManyThingsAtOnceLeaveNothingBroken) {
    Random::Seed(20261226);
    for (int i = 0; i < 20000; ++i) {
        Restless::Act();
        if (i % 4 == 0) RunFrames(1);
    }
    for (const Ref<Object>& object : std::vector(Restless::s_objects)) Object::DestroyNow(object.Get());
    while (!Scenes::FindAll<Restless>(Object::Include::Inactive).empty()) {
        for (Restless* left : Scenes::FindAll<Restless>(Object::Include::Inactive))
            Object::Destroy(&left->Owner());
        RunFrames(1);
    }
    EXPECT_EQ(Restless::s_alive, 0);
    TakeErrors(); // routines that were refused on inactive objects
}

} // namespace
