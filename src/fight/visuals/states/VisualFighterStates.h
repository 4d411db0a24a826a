#pragma once

#include "fight/core/Frames.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/states/BehaviourStateMachine.h"
#include "simulation/model/Enums.h"

namespace fight {

class VisualFighter;

/// What a fighter's state is entered with.
struct GenericAnimContext {
    std::string AnimName;
    float StartTime = 0;            ///< of the animation, in seconds
    engine::Vector3 StartPosition;  ///< where the state began, in the simulation's space
};

using VisualFighterState = BehaviourState<VisualFighter, GenericAnimContext>;
using VisualFighterStateMachine = BehaviourStateMachine<VisualFighter, GenericAnimContext>;

/// All of them.
std::span<const VisualFighterStateMachine::Factory> VisualFighterStates();

/// Before the first frame.
class VisualEntityStateIdle : public VisualFighterState {
public:
    using VisualFighterState::VisualFighterState;
};

/// Plays the timeline that has the animation's name. Others differ in how that begins and ends.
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

/// The fighter's team is drawn over the other one from then on.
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
    /// The timeline's last moment lasts until the attack follows.
    std::optional<TimelineWrapMode> WrapModeOverride() const override {
        return TimelineWrapMode::Hold;
    }
};

/// Ends all that the fighter was about to show.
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

/// Out of sight.
class VisualEntityStateBench : public VisualFighterState {
public:
    using VisualFighterState::VisualFighterState;
    void OnEnter(const GenericAnimContext& context) override;
    void OnExit() override;
};

}  // namespace fight
