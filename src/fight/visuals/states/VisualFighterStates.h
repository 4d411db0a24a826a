#pragma once

#include "fight/core/Frames.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/states/BehaviourStateMachine.h"
#include "simulation/model/Enums.h"

namespace fight {

class VisualFighter;

/// Marks the timelines that belong to a fighter's own animations.
constexpr int MainTimelineTag = 1;

/// The parameters for entering a fighter's state.
struct GenericAnimContext {
    std::string AnimName;
    float StartTime = 0;            ///< of the animation, in seconds
    engine::Vector3 StartPosition;  ///< where the state began, in the simulation's space
};

using VisualFighterState = BehaviourState<VisualFighter, GenericAnimContext>;
using VisualFighterStateMachine = BehaviourStateMachine<VisualFighter, GenericAnimContext>;

/// Returns the table of all states.
std::span<const VisualFighterStateMachine::Factory> VisualFighterStates();

/// Active until the first frame is shown.
class VisualEntityStateIdle : public VisualFighterState {
public:
    using VisualFighterState::VisualFighterState;
};

/// Plays the timeline that has the name of the animation. Subclasses change how it starts and ends.
class VisualEntityStateGenericAnim : public VisualFighterState {
public:
    using VisualFighterState::VisualFighterState;
    void OnEnter(const GenericAnimContext& context) override;
    void OnExit() override { StopTimeline(true); }

protected:
    virtual std::optional<TimelineWrapMode> WrapModeOverride() const { return {}; }
    void StopTimeline(bool interrupt);

private:
    void PlayTimeline(const GenericAnimContext& context);

    TimelineInstanceID _timeline;
};

/// Also draws the fighter's team in front of the other one, which remains in effect afterward.
class VisualEntityStateAttack : public VisualEntityStateGenericAnim {
public:
    using VisualEntityStateGenericAnim::VisualEntityStateGenericAnim;
    void OnEnter(const GenericAnimContext& context) override;
};

class VisualEntityStateAttackIntro : public VisualEntityStateAttack {
public:
    using VisualEntityStateAttack::VisualEntityStateAttack;
    void OnExit() override { StopTimeline(false); }

protected:
    /// Holds the end of the timeline until the attack follows.
    std::optional<TimelineWrapMode> WrapModeOverride() const override {
        return TimelineWrapMode::Hold;
    }
};

/// First stops the timelines of the fighter's earlier animations.
class VisualEntityStateReact : public VisualEntityStateGenericAnim {
public:
    using VisualEntityStateGenericAnim::VisualEntityStateGenericAnim;
    void OnEnter(const GenericAnimContext& context) override;
};

class VisualEntityStateRun : public VisualEntityStateGenericAnim {
public:
    using VisualEntityStateGenericAnim::VisualEntityStateGenericAnim;
    void OnExit() override { StopTimeline(false); }
};

class VisualEntityStateThrowMiss : public VisualEntityStateReact {
public:
    using VisualEntityStateReact::VisualEntityStateReact;
};

/// Hides the fighter.
class VisualEntityStateBench : public VisualFighterState {
public:
    using VisualFighterState::VisualFighterState;
    void OnEnter(const GenericAnimContext& context) override;
    void OnExit() override;
};

}  // namespace fight
