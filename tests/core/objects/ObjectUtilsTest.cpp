/*
 * Checks helpers that search, walk, sort, copy and measure object trees, mostly on a small tree
 * that the fixture builds anew for each test. Walks are compared as joined names, so a string such
 * as "cabedA" reads as the visiting order. The tests change the tree as they go, for instance by
 * switching d off, so later expectations depend on earlier steps. Canvas scaling and name
 * formatting are checked with tables of cases and need no tree.
 */
#include "core/objects/ObjectUtils.h"

#include "core/motion/SpeedDescriptor.h"
#include "core/objects/TransformUtils.h"
#include "core/objects/Utilities.h"
#include "core/routines/PQCoroutine.h"
#include "core/unused/objects/CanvasScalerExtensions.h"
#include "core/unused/objects/RectTransformExtensions.h"
#include "platform/maths/Rotations.h"
#include "platform/physics/SphereCollider.h"
#include "platform/world/Camera.h"
#include "platform/world/MeshRenderer.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

// The root has the children b, d and A. b has the children c and a; d has the child e.
class ObjectTrees : public EngineTest {
protected:
    static std::string NamesOf(const std::vector<Object*>& objects) {
        std::string names;
        for (const Object* object : objects) names += object->Name();
        return names;
    }
    std::string AtDepth(int depth, bool ignoreInactive, int currentDepth = 0) {
        std::vector<Object*> visited;
        // Collects the visited objects in order. A currentDepth above 0 makes the walk start as if
        // it were already that deep.
        ObjectUtils::ActionForEachChildAtDepth(
            root, [&](Object& object) { visited.push_back(&object); }, depth, ignoreInactive, currentDepth);
        return NamesOf(visited);
    }
    std::string LeafFirst() {
        std::vector<Object*> all;
        ObjectUtils::GetAllChildren_LeafFirst(root, all);
        return NamesOf(all);
    }

    // A parent must be declared before its children, as the members are initialised in this order.
    // It also fixes the order of siblings that the walks below expect.
    Object& root = Object::Make("root");
    Object& b = Object::Make("b", &root);
    Object& c = Object::Make("c", &b);
    Object& a = Object::Make("a", &b);
    Object& d = Object::Make("d", &root);
    Object& e = Object::Make("e", &d);
    Object& A = Object::Make("A", &root);
};

TEST_F(ObjectTrees, AreSearchedByNameTagAndComponent) {
    // This also makes e inactive in the hierarchy, although e itself stays switched on.
    d.SetActive(false);
    e.SetTag("lamp");
    // The search includes the start object and, as the next line shows, objects below an inactive
    // one.
    EXPECT_EQ(ObjectUtils::FindInChildren(root, "root"), &root);
    EXPECT_EQ(ObjectUtils::FindInChildren(root, "e"), &e);
    EXPECT_EQ(ObjectUtils::FindInChildren(b, "e"), nullptr);
    EXPECT_EQ(ObjectUtils::FindTagInChildren(root, "lamp"), &e);

    // Returns true when it had to add the component and false when it was already there.
    EXPECT_TRUE(ObjectUtils::EnsureComponent<PQCoroutine>(b));
    EXPECT_FALSE(ObjectUtils::EnsureComponent<PQCoroutine>(b));
    EXPECT_EQ(ObjectUtils::FindComponentInTree<PQCoroutine>(root), b.Get<PQCoroutine>());
    // From c the search climbs to the parent b. From e it finds nothing, since neither d nor the
    // root has the component and the branch of b is not searched.
    EXPECT_EQ(ObjectUtils::FindComponentInTree<PQCoroutine>(c), b.Get<PQCoroutine>());
    EXPECT_EQ(ObjectUtils::FindComponentInTree<PQCoroutine>(e), nullptr);
    // The object's own component does not count here, just those further up.
    EXPECT_EQ(ObjectUtils::GetComponentInParent<PQCoroutine>(b), nullptr);

    PQCoroutine& hidden = e.Add<PQCoroutine>();
    EXPECT_EQ(ObjectUtils::FindComponentInTree<PQCoroutine>(d), &hidden);
    // This variant does not find the component on the inactive e when it starts at d, but it does
    // when it starts at e itself.
    EXPECT_EQ(Utilities::FindComponentInTree<PQCoroutine>(d), nullptr);
    EXPECT_EQ(Utilities::FindComponentInTree<PQCoroutine>(e), &hidden);
    Object::MakeIn(m_engine.TemplateScene(), "template").Add<PQCoroutine>();
    // One component is on the active b. Passing true adds the one on the inactive e, and the last
    // variant also adds the one in the template scene.
    EXPECT_EQ(ObjectUtils::FindObjectsOfType<PQCoroutine>().size(), 1u);
    EXPECT_EQ(ObjectUtils::FindObjectsOfType<PQCoroutine>(true).size(), 2u);
    EXPECT_EQ(ObjectUtils::FindObjectsOfTypeAll<PQCoroutine>().size(), 3u);
}

TEST_F(ObjectTrees, AreTraversedAndSorted) {
    d.SetActive(false);
    // Children come before their parent: c and a before b, then e before d, then A. The root is
    // left out and inactive objects are included.
    EXPECT_EQ(LeafFirst(), "cabedA");
    // Depth 0 means the direct children. The inactive d is visited in spite of the flag, but at
    // depth 1 the flag leaves out e, which lies below d.
    EXPECT_EQ(AtDepth(0, true), "bdA");
    EXPECT_EQ(AtDepth(1, false), "cae");
    EXPECT_EQ(AtDepth(1, true), "ca");
    // Starting at 4 with a target of 5 goes one level further down, the same as depth 1 from 0.
    EXPECT_EQ(AtDepth(5, false, 4), "cae");
    EXPECT_EQ(ObjectUtils::GetDepthInHierarchy(c), 2);
    // d is the second of 3 children, which gives 2 / 4. e is the first of 1, which gives 1 / 2,
    // divided by 10 for the deeper level. The sum is 0.55.
    EXPECT_DOUBLE_EQ(ObjectUtils::GetGlobalHierarchyIndex(e), 2 / 4.0 + 1 / 2.0 / 10);
    // Null counts as a parent, as if it stood for the scene, while an object is not its own
    // parent.
    EXPECT_TRUE(TransformUtils::IsParentOf(&root, c) && TransformUtils::IsParentOf(nullptr, c));
    EXPECT_FALSE(TransformUtils::IsParentOf(&c, c) || TransformUtils::IsParentOf(&d, c));
    EXPECT_EQ(TransformUtils::GetParentsSceneHierarchy(c), "root/b/");
    EXPECT_EQ(TransformUtils::GetParentsSceneHierarchy(root), "");

    Object& later = Object::Make("later");
    // Starts in reverse so that the sort has to move things. Parents come before their children,
    // siblings keep their order in the tree, and the later root goes last.
    std::vector<Object*> objects{&later, &A, &e, &d, &a, &c, &b, &root};
    std::ranges::sort(objects, [](const Object* x, const Object* y) {
        return ObjectUtils::GameObjectsHierarchySort(*x, *y);
    });
    EXPECT_EQ(NamesOf(objects), "rootbcadeAlater");

    // Sorts the direct children alone: A moves to the front, but c still comes before a below b.
    ObjectUtils::SortChildrenByName(root);
    EXPECT_EQ(LeafFirst(), "Acabed");
    ObjectUtils::SetChildrenActive(root, true);
    EXPECT_TRUE(e.IsActiveInHierarchy());
    ObjectUtils::DestroyChildren(root);
    RunFrames(1);
    EXPECT_EQ(LeafFirst(), "");
}

TEST_F(ObjectTrees, CopyAndResetTransforms) {
    b.SetPosition({5, 0, 0});
    // The position is relative to the parent: x = 1 under b at x = 5 gives 6 in the world.
    Object& copy = ObjectUtils::SpawnPrefab(c, {1, 2, 3}, FromEuler({0, 90, 0}), &b);
    EXPECT_EQ(copy.Position(), glm::vec3(6, 2, 3));
    // The first argument is the target and the second the source.
    TransformUtils::CopyLocalTransform(a, copy);
    EXPECT_EQ(a.LocalPosition(), glm::vec3(1, 2, 3));
    TransformUtils::ResetTransformToIdentity(a);
    EXPECT_EQ(a.Position(), b.Position());
    EXPECT_EQ(a.Rotation(), b.Rotation());

    // Two zero axes are not enough; the scale counts as zero when all three are. It is set on the
    // parent b but tested on a, so inherited scale is included.
    b.SetLocalScale({0, 0, 1});
    EXPECT_FALSE(TransformUtils::HasZeroScale(a));
    b.SetLocalScale({0, 0, 0});
    EXPECT_TRUE(TransformUtils::HasZeroScale(a));
}

TEST_F(ObjectTrees, ComputeBoundingAndScreenRectangles) {
    EXPECT_EQ(TransformUtils::CalculateBoundingRect(root), Area{});
    auto& panel = root.Add<Rectangle>();
    panel.SetAnchors({0, 0}, {0, 0});
    panel.SetSize({4, 2});
    auto& inner = c.Add<Rectangle>();
    inner.SetAnchors({0, 0}, {0, 0});
    inner.SetSize({2, 6});
    // The panel reaches ±2 by ±1 and the inner rectangle ±1 by ±3, so together they cover ±2 by
    // ±3.
    EXPECT_EQ(TransformUtils::CalculateBoundingRect(root), (Area{{-2, -3}, {2, 3}}));

    Camera& camera = Object::Make("camera").Add<Camera>();
    camera.isOrthographic = true;
    camera.halfHeight = 10; // 64 pixels per unit on a screen 1280 pixels high
    camera.Owner().SetPosition({0, 0, -5});
    // The quarter turn swaps the sides of the 4 by 2 panel, so it is seen 2 units wide and 4 high.
    // The inner rectangle does not count here, as its 6 units would make the area wider.
    root.SetLocalRotation(FromEuler({0, 0, 90}));
    const Area seen = TransformUtils::CalculateScreenRect(root, camera);
    EXPECT_NEAR(seen.Size().x, 2 * 64, 0.01f);
    EXPECT_NEAR(seen.Size().y, 4 * 64, 0.01f);

    auto& filling = d.Add<Rectangle>();
    // Starts with anchors, a position and a size that do not fill the parent, so that the reset
    // has something to undo.
    filling.SetRect({.AnchorMax{0, 0}, .Position{3, 3}, .SizeOffset{1, 1}});
    RectTransformExtensions::ResetToFullscreen(filling);
    EXPECT_EQ(filling.WorldCorners(), panel.WorldCorners());
    // The old content of the list is replaced. The result has one entry per direct child, in
    // order, and null for b and A, which have no rectangle.
    std::vector<Rectangle*> children{&panel};
    RectTransformExtensions::GetImmediateChildren(panel, children);
    EXPECT_EQ(children, (std::vector<Rectangle*>{nullptr, &filling, nullptr}));
}

TEST_F(EngineTest, CanvasScalersMatchTheirReferenceResolutionToTheScreen) {
    using enum CanvasScaler::ScreenMatchMode;
    // The screen size is shared state, so it is saved here and restored at the end.
    const glm::ivec2 screen = Screen::Size();
    Screen::Set({720, 2560});
    const CanvasScaler standard;
    EXPECT_EQ(CanvasScalerExtensions::GetInvertedScaleFactor(&standard), 1 / Canvas::PixelsPerUnit());
    // On the 720 by 2560 screen the reference is 2 times too wide and 1 times the height. Expand
    // takes the larger ratio and Shrink the smaller. Match values of -1 and 2 act like 0 (width)
    // and 1 (height). A reference with a zero side or an unknown mode gives -1.
    const std::pair<CanvasScaler, float> cases[] = {
        {{{1440, 2560}, Expand}, 2},
        {{{1440, 2560}, Shrink}, 1},
        {{{1440, 2560}, MatchWidthOrHeight, -1}, 2},
        {{{1440, 2560}, MatchWidthOrHeight, 0.5f}, 1.58496f}, // log2(3), the middle between 2² and 2¹
        {{{1440, 2560}, MatchWidthOrHeight, 2}, 1},
        {{{1440, 0}, Expand}, -1},
        {{{1440, 2560}, CanvasScaler::ScreenMatchMode(3)}, -1}};
    for (const auto& [scaler, expected] : cases)
        EXPECT_NEAR(CanvasScalerExtensions::GetInvertedScaleFactor(&scaler), expected, 0.0001f);
    EXPECT_EQ(CanvasScalerExtensions::GetInvertedScaleFactor(nullptr), -1);
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"Screen match mode 3 is not supported yet."});
    Screen::Set(screen);
}

TEST_F(ObjectTrees, ReceiveCopiedComponentsAndMeshRenderers) {
    SpeedDescriptor& ladder = b.Add<SpeedDescriptor>();
    ladder.m_overrideLevel = 2;
    EXPECT_EQ(ObjectUtils::CopyComponent(ladder, d).m_overrideLevel, 2);
    // Given a component, this copies the object that owns it and returns the matching component of
    // the copy.
    const SpeedDescriptor& copy = ObjectUtils::SpawnPrefab(ladder, {1, 2, 3}, {1, 0, 0, 0}, &d);
    EXPECT_EQ(copy.m_overrideLevel, 2);
    EXPECT_EQ(copy.Owner().Parent(), &d);

    const auto mesh = std::make_shared<const Mesh>();
    ObjectUtils::AddMeshFilterAndRenderer(d, mesh, Material(), 3);
    EXPECT_EQ(d.Get<MeshRenderer>()->CurrentMesh(), mesh.get());
    EXPECT_EQ(d.Get<MeshRenderer>()->sortingOrder, 3);
}

TEST_F(ObjectTrees, OnlyInterfaceElementsCountAmongRaycastHits) {
    // The leading null checks that empty hits are skipped. After it, a lacks the rectangle and b
    // the coroutine component, so c is the first hit with both.
    std::vector<const Collider*> hits{nullptr};
    for (Object* object : {&a, &b, &c, &d}) {
        hits.push_back(&object->Add<SphereCollider>());
        if (object != &a) object->Add<Rectangle>();
        if (object != &b) object->Add<PQCoroutine>();
    }
    EXPECT_EQ(ObjectUtils::FindComponentInRaycastHits<PQCoroutine>(hits), c.Get<PQCoroutine>());
    EXPECT_EQ(ObjectUtils::FindComponentInRaycastHits<SpeedDescriptor>(hits), nullptr);
}

// Shares its field names with Lantern, but in another order and with another type for m_color, so
// a copy must match fields by name and type.
class Lamp : public Component {
    REFLECTED
public:
    float m_power = 1;
    std::string m_color = "red";
    int32_t m_age = 1;
};
DESCRIBE(Lamp, Component, m_power, m_color, m_age)

class Lantern : public Component {
    REFLECTED
public:
    int32_t m_age = 2;
    float m_power = 2;
    int32_t m_color = 2;
};
DESCRIBE(Lantern, Component, m_age, m_power, m_color)

TEST_F(ObjectTrees, ShallowCopiesSetTheFieldsThatBothClassesHave) {
    Lantern& lantern = a.Add<Lantern>();
    // Copies from the first argument to the second.
    Utilities::ShallowCopy_Slow(b.Add<Lamp>(), lantern);
    EXPECT_EQ(lantern.m_power, 1);
    EXPECT_EQ(lantern.m_age, 1);
    EXPECT_EQ(lantern.m_color, 2) << "the types differ";
}

TEST(Utilities, FormatVariableNamesAndCalculateFreeAmounts) {
    // A leading "_", "m_" or "s_" is dropped, but "x_" is not. A space goes between a small letter
    // and a capital, so the capitals in "URLOf" stay together. A name that is nothing but a prefix
    // stays as it is.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"m_delayBeforeDestroy", "Delay Before Destroy"},
        {"_url", "Url"},
        {"s_xAxis", "X Axis"},
        {"x_axis", "x_axis"},
        {"URLOfShop", "URLOf Shop"},
        {"m_", "m_"},
        {"", ""},
    };
    for (const auto& [name, words] : cases) EXPECT_EQ(Utilities::FormatVariableName(name), words);
    EXPECT_EQ(Utilities::CalculateFreeAmount(10, 100, 5), 50);
}

} // namespace
