/*
 * Tests frames through a small simulation whose recorder system logs notifications. Each test on
 * the fixture gets new rules, assets and an already started frame, so the first entity it creates
 * has index 0. The expected logs depend on that: `+0:1` means that entity 0 got a ball of speed 1,
 * and `-` marks a removal.
 */
#include "simulation/core/Frame.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "simulation/core/Simulation.h"
#include "simulation/core/ToySimulation.h"
#include "simulation/testing/Script.h"

namespace simulation::toy {
namespace {

TEST(ToySimulation, MatchesItsScript) {
    Toy toy;
    EXPECT_EQ(CheckScript(toy.Rules, toy.Assets, "src/simulation/core/scripts/CatchTheLowest.txt"),
              "");
}

struct LinkComponent {
    EntityRef To;
    QListPtr<EntityRef> Others;
    QDictionaryPtr<EntityRef, FP> Weights;
    QHashSetPtr<int32_t> Numbers;
    FIELDS(LinkComponent, To, Others, Weights, Numbers)
};

/// Records the notifications that it receives, and calls back the test when a ball is removed.
class Recorder : public System,
                 public IOnComponentAdded<BallComponent>,
                 public IOnComponentRemoved<BallComponent>,
                 public IOnComponentRemoved<LinkComponent> {
public:
    void OnAdded(Frame&, EntityRef entity, BallComponent& ball) override {
        Log += "+" + std::to_string(entity.Index) + ":" + ball.Speed.ToString() + " ";
    }
    void OnRemoved(Frame& f, EntityRef entity, BallComponent& ball) override {
        // Logged before the callback runs, so removals that the callback causes come later in the
        // log.
        Log += "-" + std::to_string(entity.Index) + ":" + ball.Speed.ToString() + " ";
        if (OnBallRemoved) OnBallRemoved(f, entity);
    }
    void OnRemoved(Frame& f, EntityRef, LinkComponent& link) override {
        // Resolving the list here checks that a component's collections still exist while its
        // removal is announced.
        Log += "others:" + std::to_string(f.Resolve(link.Others).Count()) + " ";
    }

    std::string Log;
    std::function<void(Frame&, EntityRef)> OnBallRemoved;
};

class TestRules : public ToyRules {
public:
    const ComponentTable& Components() const override {
        // The table is static because `FrameContext` keeps a reference to it.
        static const ComponentTable table{Component<BallComponent>(), Component<BasketComponent>(),
                                          Component<CaughtComponent>(), Component<LinkComponent>()};
        return table;
    }
    std::vector<std::unique_ptr<System>> CreateSystems(const FrameContext&) const override {
        std::vector<std::unique_ptr<System>> systems;
        systems.push_back(std::make_unique<EntityPrototypeSystem>());
        // `Told` finds the recorder by its position, so it must stay second.
        systems.push_back(std::make_unique<Recorder>());
        return systems;
    }
};

class FrameTest : public ::testing::Test {
protected:
    FrameTest() {
        // The configuration must exist before the simulation is created, because the constructor
        // of `FrameContext` throws without it.
        assets.AddContent(R"([{"class": "ToyConfig", "path": "Config"}])");
        auto config = std::make_shared<RuntimeConfigBase>();
        config->SimulationConfig = AssetRef<SimulationConfigBase>(assets.IdOf("Config"));
        simulation = std::make_unique<Simulation>(rules, assets, config, 60);
        frame = std::make_unique<Frame>(simulation->Context());
        simulation->Start(*frame);
    }
    Recorder& Told() { return static_cast<Recorder&>(*simulation->Context().Systems()[1]); }

    // Later members refer to earlier ones, so this order also makes sure that they are destroyed
    // first.
    TestRules rules;
    AssetDatabase assets{Toy::kClasses, rules.Components()};
    std::unique_ptr<Simulation> simulation;
    std::unique_ptr<Frame> frame;
};

TEST_F(FrameTest, RejectsStaleHandles) {
    Frame& f = *frame;
    const EntityRef gone = f.Create();
    f.Set(gone, BallComponent{1});
    f.Destroy(gone);
    f.CommitDestroyed();
    // Gets the slot of `gone` with a new version, so the index alone can't tell the two apart.
    const EntityRef reused = f.Create();
    EXPECT_EQ(reused.Index, gone.Index);

    // Besides the outdated and the default handle, these are a negative index, one far beyond the
    // limit of 128 * 64 = 8192 entities, one within it whose chunk 78 doesn't exist yet, and a
    // version negated as in a free slot.
    for (const EntityRef entity : {gone, EntityRef(), EntityRef{-1, 1}, EntityRef{1 << 30, 1},
                                   EntityRef{5000, 1}, EntityRef{reused.Index, -reused.Version}}) {
        EXPECT_FALSE(f.Exists(entity));
        EXPECT_EQ(f.TryGet<BallComponent>(entity), nullptr);
        EXPECT_FALSE(f.Remove<BallComponent>(entity));
        f.Destroy(entity);
        EXPECT_FALSE(f.IsDestroyPending(entity));
        EXPECT_THROW(f.Get<BallComponent>(entity), base::InvalidOperationError);
        EXPECT_THROW(f.Add<BallComponent>(entity), base::InvalidOperationError);
    }
    // The new entity must neither inherit the old ball nor be affected by the failed calls on its
    // slot.
    EXPECT_FALSE(f.Has<BallComponent>(reused));
}

TEST_F(FrameTest, DestroyedEntitiesStayReadableUntilTheCommit) {
    Frame& f = *frame;
    const EntityRef entity = f.Create();
    const EntityRef other = f.Create();
    f.Set(other, BallComponent{2});
    f.Set(entity, BallComponent{1});
    f.Allocate(f.Add<LinkComponent>(entity).Others).Add(other);
    f.Destroy(entity);
    f.Destroy(entity);
    EXPECT_TRUE(f.Exists(entity));
    EXPECT_EQ(f.Get<BallComponent>(entity).Speed, 1);
    for (auto [found, ball] : f.Filter<BallComponent>()) EXPECT_EQ(found, other);

    // A system that is notified of a removal may destroy other entities, and may try to remove the
    // same component again.
    Told().Log.clear();
    Told().OnBallRemoved = [&](Frame&, EntityRef removed) {
        f.Remove<BallComponent>(removed);
        // While the ball of `entity` is being removed, its link must still be there. When the turn
        // comes to `other`, `entity` may be gone.
        EXPECT_TRUE(f.Has<LinkComponent>(entity) || removed == other);
        f.Destroy(other);
    };
    f.CommitDestroyed();
    // Entity 0 loses its ball and then its link with one list element. Entity 1 is destroyed only
    // during the commit, yet the same commit handles it. The repeated calls add nothing to the
    // log.
    EXPECT_EQ(Told().Log, "-0:1 others:1 -1:2 ");
    EXPECT_EQ(f.EntityCount(), 0);
}

TEST_F(FrameTest, SetSignalsOnlyNewComponents) {
    Frame& f = *frame;
    const EntityRef entity = f.Create();
    EXPECT_TRUE(f.Set(entity, BallComponent{1}));
    // Replaces the value without a second `+` in the log, and the removal then reports the new
    // speed 2.
    EXPECT_FALSE(f.Set(entity, BallComponent{2}));
    EXPECT_TRUE(f.Remove<BallComponent>(entity));
    EXPECT_EQ(Told().Log, "+0:1 -0:2 ");
}

TEST_F(FrameTest, FiltersByIndexWhileEntitiesComeAndGo) {
    Frame& f = *frame;
    std::vector<EntityRef> entities(200);
    for (EntityRef& entity : entities) entity = f.Create();
    // Indexes 0, 3 up to 198 make 67 balls, spread over four chunks of 64.
    for (int i = 0; i < 200; i += 3) f.Add<BallComponent>(entities[i]);
    const BallComponent* address = &f.Get<BallComponent>(entities[0]);

    std::vector<int> found;
    for (auto [entity, ball] : f.Filter<BallComponent>(Without<CaughtComponent>{})) {
        found.push_back(entity.Index);
        // While the filter is at entity 0, entities 3, 6 and 9 stop matching and 100 starts to.
        // They lie ahead, so the filter must notice.
        if (entity.Index == 0) {
            f.Destroy(entities[3]);
            f.Remove<BallComponent>(entities[6]);
            f.Add<CaughtComponent>(entities[9]);
            f.Add<BallComponent>(entities[100]);
        }
        // Entity 1 is already behind the filter, so it must not turn up.
        if (entity.Index == 100) f.Add<BallComponent>(entities[1]);
    }
    EXPECT_EQ(found.size(), 67u - 3 + 1);
    EXPECT_TRUE(std::is_sorted(found.begin(), found.end()));
    EXPECT_EQ(found[1], 12);
    // The component must stay at its address while others come and go, or references to it would
    // dangle.
    EXPECT_EQ(&f.Get<BallComponent>(entities[0]), address);
}

TEST_F(FrameTest, CollectionsKeepTheirOrderAndAreFreedWithTheirComponent) {
    Frame& f = *frame;
    const EntityRef entity = f.Create();
    const size_t before = f.Bytes().size();
    size_t after = 0;
    for (int round = 0; round < 3; ++round) {
        auto& link = f.Add<LinkComponent>(entity);
        const auto weights = f.Allocate(link.Weights);
        const auto numbers = f.Allocate(link.Numbers);
        for (int i = 0; i < 100; ++i) {
            weights.Add({i, 1}, i);
            EXPECT_TRUE(numbers.Add(i * 7));
            EXPECT_FALSE(numbers.Add(i * 7));
            // Removing each even key right after adding the next odd one mixes removals with
            // growth, and leaves 1, 3 up to 99: 50 entries.
            if (i % 2) weights.Remove({i - 1, 1});
        }
        EXPECT_THROW(weights.Add({99, 1}, 0), base::ArgumentError);
        EXPECT_EQ(weights.Count(), 50);
        EXPECT_EQ(*weights.TryGet({31, 1}), 31);
        EXPECT_EQ(weights.TryGet({30, 1}), nullptr);
        int expected = 1;
        for (const auto& entry : weights) {
            EXPECT_EQ(entry.Key.Index, expected);
            expected += 2;
        }
        int next = 0;
        for (const int32_t number : numbers) EXPECT_EQ(number, 7 * next++);
        f.Remove<LinkComponent>(entity);
        EXPECT_EQ(weights.Count(), 0);
        // Measured after the component was removed, so the later rounds must manage with the
        // pieces that the first one freed.
        if (round == 0) after = f.Bytes().size();
    }
    EXPECT_GT(after, before);
    EXPECT_EQ(f.Bytes().size(), after);  // the memory was reused
}

TEST_F(FrameTest, ListsAcceptTheirOwnElementsAndRejectInvalidIndexes) {
    Frame& f = *frame;
    const auto list = f.Allocate(f.Add<LinkComponent>(f.Create()).Others);
    list.Add({1, 1});
    // The argument refers to the list's own storage, so `Add` must still get the right value if
    // growing moves the elements.
    for (int i = 0; i < 10; ++i) list.Add(list[0]);
    list.Insert(1, {2, 1});
    list.RemoveAt(0);
    EXPECT_EQ(list[0], (EntityRef{2, 1}));
    // Eleven elements, plus one inserted and minus one removed, leave 0 to 10 as valid indexes.
    EXPECT_EQ(list[10], (EntityRef{1, 1}));
    EXPECT_THROW(list[11], base::ArgumentError);
    EXPECT_THROW(list.RemoveAt(-1), base::ArgumentError);
    // A null list reads as empty but can't be added to.
    EXPECT_THROW(f.Resolve(QListPtr<FP>()).Add(1), base::InvalidOperationError);
    EXPECT_EQ(f.Resolve(QListPtr<FP>()).Count(), 0);
}

TEST_F(FrameTest, CreatesEntitiesFromPrototypes) {
    // References are positions in `Entities`. The first entity refers to the second, so both must
    // exist before the reference can be filled in. The null and the 7, which matches no entity,
    // become null references but keep their places in the list.
    assets.AddContent(R"([{"class": "Map", "path": "Map", "Entities": [
        {"LinkComponent": {"To": 1, "Others": [1, null, 7], "Numbers": [3, 4],
                           "Weights": [{"Key": 1, "Value": 0.5}]}},
        {"BallComponent_Prototype": {"Speed": 3}}]}])");
    Frame& f = *frame;
    f.Globals().Map = AssetRef<Map>(assets.IdOf("Map"));
    f.Signal(&IOnMapChanged::OnMapChanged, AssetRef<Map>());

    const EntityRef ball = f.SingletonEntity<BallComponent>();
    const LinkComponent& link = f.GetSingleton<LinkComponent>();
    EXPECT_EQ(Told().Log, "+1:3 ");
    EXPECT_EQ(link.To, ball);
    const auto others = f.Resolve(link.Others);
    ASSERT_EQ(others.Count(), 3);
    EXPECT_EQ(others[0], ball);
    EXPECT_EQ(others[1], EntityRef());
    EXPECT_EQ(others[2], EntityRef());
    EXPECT_TRUE(f.Resolve(link.Numbers).Contains(4));
    EXPECT_EQ(*f.Resolve(link.Weights).TryGet(ball), 0.5_fp);
}

TEST_F(FrameTest, PrototypesHaveTheComponentsOfTheirBase) {
    assets.AddContent(R"([
        {"class": "EntityPrototype", "path": "Slow",
         "Components": {"BallComponent": {"Speed": 1}, "CaughtComponent": {}}},
        {"class": "EntityPrototype", "path": "Fast", "Base": "Slow",
         "Components": {"BallComponent": {"Speed": 3}}}])");
    const EntityRef ball = frame->Create(assets.FindByPath<EntityPrototype>("Fast"));
    // There is one notification, with the final speed: the base's speed of 1 must not show up
    // first.
    EXPECT_EQ(Told().Log, "+0:3 ");
    EXPECT_TRUE(frame->Has<CaughtComponent>(ball));
}

TEST_F(FrameTest, ACopyBehavesLikeTheOriginal) {
    Frame& f = *frame;
    const auto work = [](Frame& f) {
        for (int i = 0; i < 100; ++i) {
            const EntityRef entity = f.Create();
            f.Allocate(f.Add<LinkComponent>(entity).Others).Add(entity);
            // The speeds depend on the frame's random state, so a copy without that state would
            // soon differ.
            f.Add<BallComponent>(entity).Speed = f.RngSession().Next(FP(0), FP(100));
            // Destroys 34 of the 100 entities, so that the next run reuses free slots and memory.
            // A copy must reuse them in the same order.
            if (i % 3 == 0) f.Destroy(entity);
        }
        f.CommitDestroyed();
    };
    work(f);
    Frame copy(simulation->Context());
    work(copy);
    work(copy);
    work(copy);  // uses more memory than the original
    copy.CopyFrom(f);
    EXPECT_EQ(copy.Checksum(), f.Checksum());
    // Running the same work on both also reveals differences in state that matters only later,
    // such as what is free.
    work(f);
    work(copy);
    EXPECT_EQ(copy.Checksum(), f.Checksum());
    f.Globals().DesyncTestVar = 1;
    EXPECT_NE(copy.Checksum(), f.Checksum());
}

}  // namespace
}  // namespace simulation::toy
