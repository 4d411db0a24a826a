/*
 * Runs a whole game through the framework. In each tick, commands and chance drop balls, baskets
 * catch the lowest ones, and the others fall until `FallSystem` signals a landing, upon which
 * `LandingSystem` destroys them. Balls, baskets and catches are components and the random numbers
 * come from the frame, so they roll back together, while tuning values come from `ToyConfig`.
 * Events report catches and landings.
 */
#pragma once

#include "simulation/core/Commands.h"
#include "simulation/core/Events.h"
#include "simulation/core/FrameworkSystems.h"
#include "simulation/core/Prototypes.h"
#include "simulation/core/Rules.h"
#include "simulation/core/System.h"

/// A small game for the framework's own tests, and an example of how to write a real one: balls
/// fall from the sky, and each player catches the lowest ball by pressing a button.
namespace simulation::toy {

struct BallComponent {
    // The downward speed, which `FallSystem` increases in every tick.
    FP Speed;
    FIELDS(BallComponent, Speed)
};

struct BasketComponent {
    // `Component` only tests whether this member exists, so setting it to false would change
    // nothing. Remove it if the component has no collections.
    static constexpr bool kAllocates = true;

    PlayerRef Player = 0;
    QListPtr<FP> Catches;  // the height of each caught ball
    FIELDS(BasketComponent, Player, Catches)
};

// Marks a ball that a basket has taken in the current tick, so that no other basket takes it, too.
struct CaughtComponent {
    FIELDS(CaughtComponent)
};

struct IOnLanded {
    virtual void OnLanded(Frame& f, EntityRef ball, FP speed) = 0;
};

struct EventBallEvent : EventBase {
    EntityRef Ball;
    FIELDS_DERIVED(EventBallEvent, EventBase, Ball)
};
struct EventBallLanded : EventBallEvent {
    FP Speed;
    EVENT_FIELDS(EventBallLanded, EventBallEvent, 1, false, Speed)
};
struct EventBallCaught : EventBallEvent {
    PlayerRef Player = 0;
    int32_t Catches = 0;
    EVENT_FIELDS(EventBallCaught, EventBallEvent, 2, true, Player, Catches)
};

class ToyConfig : public SimulationConfigBase {
public:
    AssetRef<EntityPrototype> Ball;
    FP Chance;  // the probability of a new ball in each tick
    OBJECT_FIELDS(ToyConfig, SimulationConfigBase, Ball, Chance)
};

// Adds 0 to 5 to the height in the prototype, so a ball authored at 10 starts between 10 and 15.
// Each call draws one random number and thereby shifts all later draws.
inline void DropBall(Frame& f) {
    const auto& config = f.Context().SimulationConfig<ToyConfig>();
    const EntityRef ball = f.Create(f.FindAsset(config.Ball));
    f.Get<Transform3D>(ball).Position.Y += f.RngSession().NextInclusive(0, 5);
}

struct CommandDropBalls : Command, ISelfExecutingCommand {
    int32_t Count = 0;
    OBJECT_FIELDS(CommandDropBalls, Command, Count)

    void Execute(Frame& f) const override {
        // Limits the work of one command: a count of 250 drops 100 balls, and a negative one drops
        // none.
        for (int i = 0; i < std::min(Count, 100); ++i) DropBall(f);
    }
};

class CommandSystem : public System {
public:
    void Update(Frame& f) override {
        for (PlayerRef player = 0; player < f.PlayerCount(); ++player) {
            const Command* command = f.GetPlayerCommand(player);
            // The cast yields null for a null command as well as for one that doesn't execute
            // itself, so both are skipped.
            if (const auto* own = dynamic_cast<const ISelfExecutingCommand*>(command)) {
                own->Execute(f);
            }
        }
    }
};

class SpawnSystem : public System, public IOnPlayerAdded {
public:
    void Update(Frame& f) override {
        const FP chance = f.Context().SimulationConfig<ToyConfig>().Chance;
        // The draw is below 1, so a chance of 1 drops a ball in every tick and 0 in none. With
        // 0.05, it is about one tick in 20.
        if (f.RngSession().Next(FP(0), FP(1)) < chance) DropBall(f);
    }
    void OnPlayerAdded(Frame& f, PlayerRef player, bool firstTime) override {
        // A player can be added again with new data, but must keep the basket and its catches.
        if (firstTime) f.Add<BasketComponent>(f.Create()).Player = player;
    }
};

// The using-declaration keeps the inherited `Update(Frame&)` visible, which the overload declared
// here would otherwise hide.
class CatchSystem : public FilterSystem<BasketComponent> {
public:
    using FilterSystem::Update;
    void Update(Frame& f, EntityRef, BasketComponent& basket) override {
        // True only in the tick in which the press begins, so holding the button catches a single
        // ball.
        if (!f.GetPlayerInput(basket.Player).WasPressed(InputButtons::LightAttack)) return;
        EntityRef lowest;
        FP height;
        for (auto [ball, component, transform] :
             f.Filter<BallComponent, Transform3D>(Without<CaughtComponent>{})) {
            // Of equally high balls, the first one stays: heights 7, 4 and 4 select the second
            // ball. `height` counts only once `lowest` is set.
            if (lowest && transform.Position.Y >= height) continue;
            lowest = ball;
            height = transform.Position.Y;
        }
        if (!lowest) return;
        // Destruction is committed after this system has finished, so the filter would still offer
        // the ball to the next basket without this mark.
        f.Add<CaughtComponent>(lowest);
        f.Destroy(lowest);
        f.Resolve(basket.Catches).Add(height);
        // The catch is already recorded, so the state is the same whether or not there is an event
        // to fill in.
        if (auto* event = f.Event<EventBallCaught>()) {
            event->Ball = lowest;
            event->Player = basket.Player;
            event->Catches = f.Resolve(basket.Catches).Count();
        }
    }
};

class FallSystem : public FilterSystem<BallComponent, Transform3D> {
public:
    using FilterSystem::Update;
    void Update(Frame& f, EntityRef entity, BallComponent& ball, Transform3D& transform) override {
        // The speed changes before the position. With a tick of 0.1 seconds, a speed of 1.5
        // becomes 2.5, and the ball falls by about 0.25.
        ball.Speed += 10 * f.DeltaTime();
        transform.Position.Y -= ball.Speed * f.DeltaTime();
        if (transform.Position.Y <= 0) f.Signal(&IOnLanded::OnLanded, entity, ball.Speed);
    }
};

// Has no `Update` of its own and acts only when a landing is signalled.
class LandingSystem : public System, public IOnLanded {
public:
    void OnLanded(Frame& f, EntityRef ball, FP speed) override {
        auto* event = f.Event<EventBallLanded>();
        event->Ball = ball;
        event->Speed = speed;
        f.Destroy(ball);
    }
};

class ToyRules : public GameRules {
public:
    const ComponentTable& Components() const override {
        static const ComponentTable table{Component<BallComponent>(), Component<BasketComponent>(),
                                          Component<CaughtComponent>()};
        return table;
    }
    const CommandTable& Commands() const override {
        static const CommandTable table{CommandClassOf<CommandDropBalls>()};
        return table;
    }
    // The order is part of the game's behavior. New balls appear before `CatchSystem` runs and can
    // be caught in the same tick, and catching comes before falling, so a ball is caught at the
    // height where the last tick left it.
    std::vector<std::unique_ptr<System>> CreateSystems(const FrameContext&) const override {
        std::vector<std::unique_ptr<System>> systems;
        systems.push_back(std::make_unique<EntityPrototypeSystem>());
        systems.push_back(std::make_unique<PlayerConnectedSystem>());
        systems.push_back(std::make_unique<CommandSystem>());
        systems.push_back(std::make_unique<SpawnSystem>());
        systems.push_back(std::make_unique<CatchSystem>());
        systems.push_back(std::make_unique<FallSystem>());
        systems.push_back(std::make_unique<LandingSystem>());
        return systems;
    }
};

/// The toy game's rules together with its assets.
struct Toy {
    // Must be declared before `Assets`, whose initializer calls it, because members are
    // initialized in the order of their declaration.
    ToyRules Rules;
    AssetDatabase Assets{kClasses, Rules.Components()};

    Toy() {
        // The config names its ball by the path of the prototype.
        Assets.AddContent(R"([
            {"class": "EntityPrototype", "path": "Toy/Ball", "Components": {
                "BallComponent": {"Speed": 1.5},
                "Transform3D": {"Position": {"Y": 10}}}},
            {"class": "ToyConfig", "path": "Toy/Config", "Ball": "Toy/Ball", "Chance": 0.05}])");
    }

    static constexpr AssetClass kClasses[] = {AssetClassOf<EntityPrototype>(), AssetClassOf<Map>(),
                                              AssetClassOf<ToyConfig>()};
};

}  // namespace simulation::toy
