/*
 * Checks the rules for nodes, components, scenes, routines and the clock against a real world.
 * Most tests let hooks append to the global `trace` and compare the whole string, which proves
 * both the order of the hooks and that no others ran. The fixture creates a fresh world with
 * frames of 0.1 s and clears the trace for every test. Many cases change the world from inside
 * hooks, which is where `World` has to be most careful.
 */
#include "engine/core/World.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/graphics/Camera.h"

namespace engine {
namespace {

// Global, so that components declared inside the tests can write to it without a reference to the
// fixture.
std::string trace;

// Records its hooks in `trace`, each as the node's name and the hook's name.
struct Tracer : Component {
    void Mark(const char* hook) { trace += Name() + hook + " "; }
    void AfterLoad() override { Mark(".load"); }
    void OnCreate() override { Mark(".create"); }
    void OnEnable() override { Mark(".enable"); }
    void OnStart() override { Mark(".start"); }
    void Update() override { Mark(".update"); }
    void LateUpdate() override { Mark(".late"); }
    void OnDisable() override { Mark(".disable"); }
    void OnDestroy() override { Mark(".destroy"); }
    void OnFocus(bool focused) override { Mark(focused ? ".focus" : ".blur"); }
    void OnQuit() override { Mark(".quit"); }
};

struct WorldTest : testing::Test {
    WorldTest() {
        world.Clock.fixedDelta = 0.1f;
        trace.clear();
    }
    World world;
};

Node& MakeTracer(const char* name, Node* parent = nullptr, bool active = true) {
    Node& node = Node::Create(name, parent);
    // Set before the component is added, so with `active` false the tracer is loaded but not yet
    // created.
    node.SetActive(active);
    node.AddComponent<Tracer>();
    return node;
}

TEST_F(WorldTest, CallsTheHooksOfComponentsInOrder) {
    const struct {
        const char* Name;
        std::function<void(World&)> Run;
        const char* Trace;
    } cases[] = {
        {"the complete lifecycle",
         [](World& world) {
             Node& a = MakeTracer("a");
             world.Step();
             world.Step();
             Destroy(a);
             // Separates what happens after `Destroy`: the component still gets a full frame of
             // updates and dies at its end.
             trace += "| ";
             world.Step();
         },
         "a.load a.create a.enable a.start a.update a.late a.update a.late | a.update a.late "
         "a.disable a.destroy "},
        {"created only once its node is first active",
         [](World& world) {
             Node& a = MakeTracer("a", nullptr, false);
             world.Step();
             trace += "| ";
             a.SetActive(true);
             // Switched off and on before any frame has run. The trace must show a second
             // `enable`, but only one `create` and one `start`.
             a.SetActive(false);
             a.SetActive(true);
             world.Step();
             DestroyNow(a);
         },
         "a.load | a.create a.enable a.disable a.enable a.start a.update a.late a.disable "
         "a.destroy "},
        {"never active, never created and never destroyed",
         [](World&) { DestroyNow(MakeTracer("a", nullptr, false)); }, "a.load "},
        {"created though disabled",
         [](World& world) {
             Node& a = Node::Create("a");
             a.SetActive(false);
             // The node is inactive at this point, so the component is already disabled when the
             // node's activation creates it. This gives `create` without `enable`.
             a.AddComponent<Tracer>().SetEnabled(false);
             a.SetActive(true);
             world.Step();
             a.GetComponent<Tracer>()->SetEnabled(true);
             world.Step();
             // Destroys only the component; its node stays in the scene for the following cases.
             DestroyNow(*a.GetComponent<Tracer>());
         },
         "a.load a.create a.enable a.start a.update a.late a.disable a.destroy "},
        {"a parent's flag cascades, a child's own flag stays",
         [](World&) {
             Node& a = MakeTracer("a");
             Node& b = MakeTracer("b", &a);
             MakeTracer("c", &b, false);
             trace.clear();
             // Reaches `b` through its parent, but `c` stays silent throughout, since its own flag
             // remains off when `a` returns.
             a.SetActive(false);
             a.SetActive(true);
             DestroyNow(a);
         },
         "a.disable b.disable a.enable b.enable a.disable b.disable a.destroy b.destroy "},
        {"moved below an inactive node",
         [](World&) {
             Node& a = MakeTracer("a");
             Node& off = Node::Create("off");
             off.SetActive(false);
             a.SetParent(&off);
             // Moved out again in time, so destroying `off` does not touch `a`. The trace shows a
             // single `destroy`, from the call after it.
             a.SetParent(nullptr);
             DestroyNow(off);
             DestroyNow(a);
         },
         "a.load a.create a.enable a.disable a.enable a.disable a.destroy "},
        {"focus and quit events reach active components",
         [](World& world) {
             MakeTracer("a");
             MakeTracer("b", nullptr, false);
             world.Step();
             trace.clear();
             world.SetFocus(false);
             world.SetFocus(true);
             world.Quit();
             world.UnloadScene(world.ActiveScene());
         },
         "a.blur a.focus a.quit a.disable a.destroy "},
    };
    for (const auto& [name, run, expected] : cases) {
        SCOPED_TRACE(name);
        trace.clear();
        // A case may unload the only scene, and the next one needs an active scene for its nodes.
        if (world.Scenes().empty()) world.CreateScene("next");
        run(world);
        EXPECT_EQ(trace, expected);
        trace.clear();
    }
}

// Hooks may change the very objects that are being iterated over.
TEST_F(WorldTest, HooksMayChangeTheWorldAroundThem) {
    struct Suicidal : Component {
        void Update() override {
            trace += "u";
            DestroyNow(SceneNode());
            // The object has just destroyed itself, yet its members can still be read, because the
            // graveyard keeps its memory until the end of the frame.
            trace += Destroyed() ? "d" : "a";
        }
        // Runs inside the destruction of its own node and asks for its own destruction once more.
        void OnDisable() override { DestroyNow(*this); }
    };
    struct Spawner : Component {
        void OnStart() override { MakeTracer("child", &SceneNode()); }
        void Update() override {
            // True from the first update on, since `OnStart` has added the child. Only one frame
            // is run, so a single `late` node appears.
            if (SceneNode().Children().size() == 1) MakeTracer("late");
        }
    };
    struct Sleeper : Component {
        // Makes `OnDisable` run while `OnEnable` is still on the call stack.
        void OnEnable() override { SceneNode().SetActive(false); }
        void OnDisable() override { trace += "slept"; }
    };
    const Ref<Node> doomed = Node::Create("doomed");
    doomed->AddComponent<Suicidal>();
    Node::Create("spawner").AddComponent<Spawner>();
    Node::Create("sleeper").AddComponent<Sleeper>();
    EXPECT_EQ(trace, "slept");
    trace.clear();
    world.Step();
    // The child made in `OnStart` starts and updates in this same frame. The node `late`, made
    // during the updates, is only enabled, because the starts of this frame are over.
    EXPECT_EQ(trace,
              "child.load child.create child.enable child.start "
              "udlate.load late.create late.enable child.update child.late ");
    EXPECT_FALSE(doomed);
}

// Runs the given function when its node is destroyed.
struct LastWill : Component {
    explicit LastWill(std::function<void()> will) : Will(std::move(will)) {}
    void OnDestroy() override { Will(); }
    std::function<void()> Will;
};

TEST_F(WorldTest, HooksOfADyingNodeMayMoveAndAddChildren) {
    Scene& scene = world.CreateScene("scene");
    // `Node::Create` places new roots in the active scene, so `parent` goes into the scene that is
    // unloaded later.
    world.SetActiveScene(scene);
    Node& parent = Node::Create("parent");
    // Lives in the world's first scene and so survives the unloading.
    Node& heir = world.Scenes().front()->Adopt(std::make_unique<Node>("heir"));
    const Ref<Node> saved = MakeTracer("saved", &parent), lost = MakeTracer("lost", &parent);
    // This is too late, because `lost` itself is being destroyed.
    lost->AddComponent<LastWill>([&] { lost->SetParent(&heir); });
    parent.AddComponent<LastWill>([&] {
        saved->SetParent(&heir);
        MakeTracer("new", &parent);
        parent.AddComponent<Tracer>();
        // Throws, since a dying node cannot be moved, and therefore must come last in this hook.
        parent.SetParent(&heir);
    });
    std::string logged;
    const auto listening = Log::Listen([&](const Log::Message& m) { logged += m.Text + "\n"; });
    trace.clear();
    world.UnloadScene(scene);
    EXPECT_EQ(logged,
              "parent.OnDestroy: parent is being destroyed\nlost.OnDestroy: lost is being "
              "destroyed\n");
    // All are disabled first. The hook of `parent` then runs before those of its children, so
    // `saved` leaves in time and is enabled again, without a `destroy`. The two tracers added to
    // the dying branch are loaded but never created.
    EXPECT_EQ(trace, "saved.disable lost.disable saved.enable new.load parent.load lost.destroy ");
    trace.clear();
    world.Step();
    // `saved` had not run a frame before, so its `OnStart` comes only now, in its new place.
    EXPECT_EQ(trace, "saved.start saved.update saved.late ");
    EXPECT_FALSE(lost);
}

TEST_F(WorldTest, AHookCanMoveAChildOutOfADyingParent) {
    struct Avenger : Component {
        void OnDisable() override { DestroyNow(*SceneNode().Parent()); }
    };
    Node& heir = Node::Create("heir");
    const Ref<Node> parent = Node::Create("parent"), child = Node::Create("child", parent.Get());
    child->AddComponent<Avenger>();
    parent->AddComponent<LastWill>([&] { child->SetParent(&heir); });
    // Three destructions are nested here: disabling the child destroys the parent, whose
    // `OnDestroy` moves the child to `heir`. The outer call must then notice that the child is no
    // longer dying and leave it alone.
    DestroyNow(*child);
    EXPECT_FALSE(parent);
    ASSERT_TRUE(child);
    EXPECT_EQ(child->Parent(), &heir);
    child->GetComponent<Avenger>()->SetEnabled(false);  // its `OnDisable` destroys the new parent
    // This time the new parent has no hook that rescues the child, so both die.
    EXPECT_FALSE(child);
}

TEST_F(WorldTest, HooksMayUnloadTheirSceneWhileItIsUnloading) {
    Scene& scene = world.CreateScene("scene");
    Node& root = scene.Adopt(std::make_unique<Node>("root"));
    root.AddComponent<LastWill>([&] {
        // The inner call skips `root`, which is already dying, and removes the scene. The outer
        // call then finds no scene left to remove.
        world.UnloadScene(scene);
        trace += "unloaded";
    });
    world.UnloadScene(scene);
    EXPECT_EQ(trace, "unloaded");
    // The remaining scene is the one that the world's constructor created.
    EXPECT_EQ(world.Scenes().size(), 1);
    // Frees the scene and its node, which were only buried so far.
    world.Step();
}

TEST_F(WorldTest, RootsOfANewSceneCanFindEachOtherInOnCreate) {
    struct Seeker : Component {
        void OnCreate() override {
            trace += World::Current().FindWithTag("Player") ? "player " : "nobody ";
            trace += Camera::Main() ? "camera" : "darkness";
        }
    };
    auto content = std::make_unique<Node>("scene");
    // The seeker sits on the first root, while the nodes it looks for come after it. It finds them
    // only if all roots join the scene before any `OnCreate` runs.
    content->AddChild(std::make_unique<Node>("first")).AddComponent<Seeker>();
    Node& camera = content->AddChild(std::make_unique<Node>("camera"));
    camera.Tag = "MainCamera";
    camera.AddComponent<Camera>();
    content->AddChild(std::make_unique<Node>("player")).Tag = "Player";
    world.EnterScene(std::move(content), "");
    EXPECT_EQ(trace, "player camera");
}

TEST_F(WorldTest, AnErrorInAHookIsLoggedAndTheFrameGoesOn) {
    struct Broken : Component {
        void Update() override { throw std::runtime_error("broken"); }
    };
    std::string logged;
    const auto subscription = Log::Listen([&](const Log::Message& m) { logged += m.Text; });
    Node::Create("a").AddComponent<Broken>();
    MakeTracer("b");
    trace.clear();
    world.Step();
    // `a` comes first in the list, so its exception has to be caught for `b` to get its update.
    EXPECT_EQ(trace, "b.start b.update b.late ");
    EXPECT_EQ(logged, "a: broken");
}

TEST_F(WorldTest, FindsComponentsByClassAndInterface) {
    // Unrelated to `Component`, which shows that a search also works for a plain interface.
    struct Named {
        virtual ~Named() = default;
    };
    struct Special : Tracer, Named {};
    Node& root = Node::Create("root");
    Node& arm = Node::Create("arm", &root);
    Node& hand = Node::Create("hand", &arm);
    Special& special = hand.AddComponent<Special>();
    EXPECT_EQ(root.GetComponentInChildren<Tracer>(), &special);
    EXPECT_EQ(root.GetComponentInChildren<Named>(), &special);
    EXPECT_EQ(world.Find<Named>(), &special);
    EXPECT_EQ(root.Find("arm/hand"), &hand);
    // Paths are relative and name every level, so a grandchild is not found by its name alone.
    EXPECT_EQ(root.Find("hand"), nullptr);
    // A component of a derived class counts as a match, so nothing is added.
    EXPECT_EQ(&hand.GetOrAddComponent<Tracer>(), &special);

    const Ref<Named> ref = static_cast<Named*>(&special);
    // `hand` keeps its own flag but is inactive through its parent, which hides it from searches
    // without `includeInactive`.
    arm.SetActive(false);
    EXPECT_EQ(root.GetComponentInChildren<Tracer>(), nullptr);
    EXPECT_EQ(root.GetComponentsInChildren<Tracer>(true), std::vector<Tracer*>{&special});
    EXPECT_TRUE(ref);
    DestroyNow(arm);
    // The reference is cleared although it was made from the interface and only an ancestor was
    // destroyed.
    EXPECT_FALSE(ref);
}

TEST_F(WorldTest, SetParentCanKeepTheWorldPosition) {
    Node& a = Node::Create("a");
    a.SetLocalPosition({1, 2, 3});
    a.SetLocalRotation(Quaternion::Euler(0, 90, 0));
    a.SetLocalScale({2, 2, 2});
    Node& b = Node::Create("b");
    b.SetLocalPosition({5, 0, 0});
    // Keeps the place in the world by default, so the local values have to absorb the rotation and
    // scale of `a`.
    b.SetParent(&a);
    EXPECT_EQ(b.Position(), Vector3(5, 0, 0));
    EXPECT_EQ(b.Forward(), Vector3::Forward);
    EXPECT_EQ(b.LossyScale(), Vector3::One);
    b.SetParent(nullptr);
    // With false, the local values stay and the place in the world changes: 5 along x, doubled by
    // the scale, becomes 10 along -z.
    b.SetParent(&a, false);
    EXPECT_EQ(b.LocalPosition(), Vector3(5, 0, 0));
    EXPECT_EQ(b.Position(), Vector3(1, 2, 3 - 10));  // its x axis runs along the world's -z axis
    a.SetPosition({0, 0, 0});
    // Moving only the parent must change the world position of the child as well.
    EXPECT_EQ(b.Position(), Vector3(0, 0, -10));
}

TEST_F(WorldTest, WorldRotationsAreRightBelowMirroredNodes) {
    const auto expectSame = [](const Matrix4x4& a, const Matrix4x4& b) {
        for (size_t i = 0; i < 16; ++i) EXPECT_NEAR(a.m[i], b.m[i], 1e-5f) << "element " << i;
    };
    // One or three negative axes mirror the node, while two amount to a rotation. Both kinds must
    // work.
    for (const Vector3 scale : {Vector3{-1, 1, 1}, {1, 1, -1}, {-1, -1, 1}, {-1, -1, -1}}) {
        SCOPED_TRACE(testing::Message() << scale.x << " " << scale.y << " " << scale.z);
        Node& top = Node::Create("top");
        top.SetLocalRotation(Quaternion::Euler(10, 20, 30));
        Node& mirrored = Node::Create("mirrored", &top);
        mirrored.SetLocalRotation(Quaternion::Euler(40, 50, 60));
        // Equal sizes on all axes avoid shear, which a position, rotation and scale could not
        // express after the change of parent.
        mirrored.SetLocalScale(scale * 2);
        Node& node = Node::Create("node", &mirrored);
        node.SetLocalRotation(Quaternion::Euler(70, 80, 90));
        const Matrix4x4 place = node.LocalToWorld();
        if (scale == Vector3{-1, 1, 1}) {
            EXPECT_EQ(node.Forward(), place.MultiplyVector(Vector3::Forward).Normalized());
        }
        node.SetParent(nullptr);
        // Leaving the mirrored parent and returning to it must both preserve the full matrix, not
        // just the position.
        expectSame(node.LocalToWorld(), place);
        node.SetParent(&mirrored);
        expectSame(node.LocalToWorld(), place);
        const Quaternion aim = Quaternion::Euler(15, 25, 35);
        // The node is below the mirrored parent again, so its local rotation has to make up for
        // the mirroring for `aim` to be read back.
        node.SetRotation(aim);
        EXPECT_EQ(node.Rotation(), aim);
    }
}

TEST_F(WorldTest, KeptNodesOutliveTheirScene) {
    Node& a = MakeTracer("a");
    Node& b = MakeTracer("b");
    world.KeepAcrossLoads(a);
    trace.clear();
    Scene& next = world.CreateScene("next", "scenes/next");
    // The first scene is still the active one here, because `CreateScene` changes that only if
    // there is none.
    world.UnloadScene(world.ActiveScene());
    EXPECT_EQ(trace, "b.disable b.destroy ");
    // `b` can still be asked, since no frame has ended and its memory is not yet freed.
    EXPECT_TRUE(b.Destroyed());
    EXPECT_EQ(&world.ActiveScene(), &next);
    EXPECT_EQ(world.FindScene("scenes/next"), &next);
    // Kept nodes belong to no listed scene, but searches include them.
    EXPECT_EQ(world.Find<Tracer>(), a.GetComponent<Tracer>());
}

TEST_F(WorldTest, ASceneKeepsItsAssetsWhileItsOriginalNodesExist) {
    for (const bool cameWithIt : {true, false}) {
        auto content = std::make_unique<Node>("content");
        // Created before its scene and so has the lower instance id, by which `KeepAcrossLoads`
        // recognizes nodes that were loaded with the scene.
        Node& own = Node::Create("own", content.get());
        Scene& scene = world.EnterScene(std::move(content), "scenes/one", false);
        // Shared with the subscription, which outlives this round if the kept node holds on to the
        // assets.
        const auto hasEnded = std::make_shared<bool>(false);
        scene.Subs->Add(base::Subscription([hasEnded] { *hasEnded = true; }));
        world.KeepAcrossLoads(cameWithIt ? own : Node::Create("made"));
        world.CreateScene("next", "scenes/next");
        world.UnloadScene(scene);
        // The unloaded scene is only buried until a frame ends, and its `Subs` with it.
        world.Step();
        EXPECT_EQ(*hasEnded, !cameWithIt);
    }
}

Routine Inner() {
    trace += "i1 ";
    // Waits for one frame.
    co_yield nullptr;
    trace += "i2 ";
}
Routine Outer(bool& open) {
    trace += "o1 ";
    // Runs the inner routine to its end before it continues, without an extra frame between `i2`
    // and `o2`.
    co_yield Inner();
    trace += "o2 ";
    co_yield Seconds{0.25f};
    trace += "o3 ";
    co_yield Until{[&open] { return open; }};
    trace += "o4 ";
}

TEST_F(WorldTest, RoutinesResumeOncePerFrameAndEndWithTheirComponent) {
    bool open = false;
    Node& node = Node::Create("a");
    Component& component = node.AddComponent<Component>();
    component.StartRoutine(Outer(open));
    int calls = 0;
    component.Invoke([&] { ++calls; }, 0, 0.2f);
    // Starting the routine runs it to its first wait at once. The wait of 0.25 s takes three
    // frames of 0.1 s, hence `o3` in the fourth frame. `o4` comes in the frame for which `open` is
    // set.
    const char* expected[] = {"i2 o2 ", "", "", "o3 ", "", "o4 ", ""};
    EXPECT_EQ(trace, "o1 i1 ");
    for (const char* frame : expected) {
        trace.clear();
        if (std::string_view(frame) == "o4 ") open = true;
        world.Step();
        EXPECT_EQ(trace, frame);
    }
    // Seven frames are 0.7 s, with calls at 0, 0.2, 0.4 and 0.6 s.
    EXPECT_EQ(calls, 4);
    DestroyNow(node);
    world.Step();
    world.Step();
    // The repeating call has ended with its component.
    EXPECT_EQ(calls, 4);
}

TEST_F(WorldTest, RepeatedCallsKeepTheirRateAtAnyFrameRate) {
    int calls = 0;
    Node::Create().AddComponent<Component>().Invoke([&] { ++calls; }, 0, 0.25f);
    for (int i = 0; i < 100; ++i) world.Step();
    // The interval is no multiple of the frame time. Rounding each one up to 0.3 s would give only
    // about 33 calls in 10 s, not 40.
    EXPECT_NEAR(calls, 10 / 0.25, 1);
}

TEST_F(WorldTest, FrameEntriesCanBeInsertedAndReplaced) {
    MakeTracer("a");
    world.Loop.InsertBefore(FrameLoop::Particles, {"Before", [] { trace += "p "; }, {}});
    world.Loop.InsertAfter(FrameLoop::LateUpdate, {"After", [] { trace += "l "; }, {}});
    // An unknown neighbor is reported by the result and adds nothing.
    EXPECT_FALSE(world.Loop.InsertAfter("Nowhere", {"x", nullptr, {}}));
    trace.clear();
    world.Step();
    // Replaces the entry in its place. The new function removes another entry while the loop is
    // running: `p` has already run in that frame and is gone from the next one on.
    world.Loop.Set("After", [&] { world.Loop.Remove("Before"), trace += "m "; });
    world.Step();
    world.Step();
    EXPECT_EQ(trace, "a.start a.update p a.late l a.update p a.late m a.update a.late m ");
}

TEST_F(WorldTest, TheClockScalesAndLimitsTheFrameTime) {
    world.Clock.fixedDelta = 1;
    world.Clock.timeScale = 0.5f;
    world.Step();
    // The frame of 1 s is first limited to 1/3 s and then halved by the time scale. The unscaled
    // time is not limited.
    EXPECT_FLOAT_EQ(Time().delta, 1 / 6.f);
    EXPECT_FLOAT_EQ(Time().unscaledDelta, 1);
    EXPECT_EQ(Time().frame, 1);
}

}  // namespace
}  // namespace engine
