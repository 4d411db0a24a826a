/*
 * Implements the visual states of the match, of which the cinematic ones play a timeline on their
 * driver's controller. `OnEnter` stores the context, gathers bindings and placement, and gives the
 * timeline two callbacks: one takes the fighters from the simulation when it starts, the other
 * gives them back when it stops. Subclasses only decide on mirroring, hiding, holding and further
 * bindings.
 */
#include "fight/visuals/states/VisualWorldStates.h"

#include "engine/core/Node.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualMap.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualWorld.h"
#include "fight/visuals/states/VisualFighterStates.h"

namespace fight {
namespace {

/// The fighters that a timeline controls in place of the simulation. This can last longer than the
/// state that started the timeline.
struct Cast {
    engine::Ref<VisualFighter> Main, Hidden;

    /// Puts the driver at the center of the arena, facing the direction of his side.
    void Take(engine::Vector3 rotation) const {
        if (Hidden) Hidden->EnableSceneNode(false);
        if (!Main) return;
        Main->EnableSceneNode(true);
        // Without the override, updates from the simulation would compete with the timeline for
        // the fighter's position.
        Main->EnableOverrideEntityUpdate(true);
        Main->SceneNode().SetPosition({});
        Main->SceneNode().SetRotation(engine::Quaternion::Euler(rotation));
    }
    void GiveBack() const {
        if (IsInFight(Hidden.Get())) Hidden->EnableSceneNode(true);
        if (IsInFight(Main.Get())) Main->EnableOverrideEntityUpdate(false);
    }

private:
    /// Timelines also end when their fighter is removed from the fight.
    static bool IsInFight(const VisualFighter* fighter) {
        // Comparing the pointers also rules out a fighter whose entity is now represented by
        // another object.
        const VisualTeam* const team =
            fighter ? GameBehaviour::GetTeam(fighter->TeamEntityRef()) : nullptr;
        return team && team->GetFighter(fighter->EntityRef()) == fighter;
    }
};

VisualEntityBase* Find(EntityRef entity) {
    const GameBehaviour* const fight = GameBehaviour::Instance();
    return fight ? fight->EntityManager()->GetVisualEntity(entity) : nullptr;
}

}  // namespace

// This has to list each class that `VisualWorld::SwitchState` requests. For a missing one, the
// machine logs an error and stays in its current state.
std::span<const VisualWorldStateMachine::Factory> VisualWorldStates() {
    using Machine = VisualWorldStateMachine;
    static constexpr Machine::Factory states[] = {
        &Machine::Create<VisualWorldStateCountdown>, &Machine::Create<VisualWorldStateFight>,
        &Machine::Create<VisualWorldStateIntro>,     &Machine::Create<VisualWorldStateOutro>,
        &Machine::Create<VisualWorldStatePostFight>, &Machine::Create<VisualWorldStateWallBreak>,
    };
    return states;
}

VisualFighter* VisualWorldStateCinematic::MainFighter() const {
    return GameBehaviour::GetFighter(_context.Driver);
}

VisualFighter* VisualWorldStateCinematic::Opponent() const {
    return MainFighter() ? GameBehaviour::GetOpponent(_context.Driver) : nullptr;
}

bool VisualWorldStateCinematic::IsMirrored() const {
    const VisualEntityBase* const main = Find(_context.Driver);
    return main && main->IsMirrored();
}

void VisualWorldStateCinematic::OnEnter(const WorldStateContext& context) {
    // Stored before anything else, because `MainFighter`, `IsMirrored`, `Bind` and later `OnExit`
    // read it.
    _context = context;
    VisualEntityBase* const main = Find(context.Driver);
    if (!main) {
        engine::Log::Error("VisualWorldStateCinematicBase: Trying to play timeline " +
                           context.TimelineName + ", but Main Entity is null!!!");
        return;
    }
    TimelineController* const timelines = main->TimelineController();
    if (!timelines) return;
    TimelineController::PlayOptions options;
    // The driver needn't be a fighter. The timeline then plays without a `MainActor`, and the cast
    // below is empty, so its callbacks change nothing.
    if (VisualFighter* const fighter = MainFighter()) {
        options.Bindings.Set("MainActor", &fighter->SceneNode());
        // After a double knockout, the winner has vanished.
        timelines->StopAll(MainTimelineTag);
    }
    Bind(options.Bindings);
    if (VisualMap* const map = GameBehaviour::GetCurrentMap()) {
        options.Bindings.Set("Environment_Root", &map->SceneNode());
    }
    // Drivers on the left are turned by 90 degrees and those on the right by -90, so they face
    // opposite ways. Mirroring is separate and flips the x axis.
    const bool isLeft = main->Side() == PlayerSide::Left;
    options.Transform = {.RotationOffset = {0, isLeft ? 90.f : -90.f, 0},
                         .LocalScaleOverride = engine::Vector3{IsMirrored() ? -1.f : 1.f, 1, 1}};
    // The fighters are chosen now and copied into the callbacks. This object is reused for later
    // cinematics, so `_context` may name another driver by the time the timeline stops.
    const Cast cast{MainFighter(), HidesOpponent() ? Opponent() : nullptr};
    options.OnStarted = [cast, rotation = options.Transform->RotationOffset](TimelinePlayer&) {
        cast.Take(rotation);
    };
    options.OnStopped = [cast](TimelinePlayer&) { cast.GiveBack(); };
    timelines->Play(context.TimelineName, options);
}

void VisualWorldStateCinematic::OnExit() {
    // A held timeline isn't stopped here, so its fighters aren't given back yet either: the
    // opponent stays hidden and the driver keeps his override.
    VisualEntityBase* const main = HoldsTimeline() ? nullptr : Find(_context.Driver);
    if (main && main->TimelineController()) main->TimelineController()->Stop(_context.TimelineName);
    // The cut counts even if no timeline could be played.
    GetOwner().Cut();
}

bool VisualWorldStateWallBreak::IsMirrored() const {
    // The attacker decides on the mirroring here, not the driver. If he can't be found, nothing is
    // mirrored.
    const VisualFighter* const attacker = GameBehaviour::GetFighter(Context().Attacker);
    return attacker && attacker->IsMirrored();
}

void VisualWorldStateWallBreak::Bind(TimelineBindingTable& bindings) const {
    if (VisualEntityBase* const defender = Find(Context().Defender)) {
        bindings.Set("Defender", &defender->SceneNode());
    }
}

void VisualWorldStateCountdown::OnEnter(const WorldStateContext&) {
    if (GameBehaviour* const fight = GameBehaviour::Instance()) {
        fight->RenderingPriority().SetTeamPriority(PlayerSide::Left);
    }
}

void VisualWorldStateFight::OnEnter(const WorldStateContext&) {
    // The previous state has already exited at this point, so this has the last word on whether
    // the two main fighters are visible.
    for (VisualFighter* const main :
         {GameBehaviour::GetLeftTeamMainFighter(), GameBehaviour::GetRightTeamMainFighter()}) {
        if (main) main->EnableSceneNode(true);
    }
}

}  // namespace fight
