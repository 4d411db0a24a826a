#pragma once

#include "simulation/fight/fighters/FighterStateAbilityBase.h"

/// The states in which fighters enter the fight from the bench and return to it.
namespace simulation {

/// Enters the fight by dashing towards the opponent.
class FighterStateTagInIntroBase : public FighterStateAbilityBase {
public:
    FP DashSpeed;
    FP TargetHeightOffset;
    FP Range;
    OBJECT_FIELDS(FighterStateTagInIntroBase, FighterStateAbilityBase, DashSpeed,
                  TargetHeightOffset, Range)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    void OnPostExit(Frame& f, FighterStateContext& context) const override;

private:
    void AimSlide(Frame& f, EntityRef fighter, EntityRef enemy, FP targetX) const;
};

class FighterStatePreTagOut : public FighterStateAbilityBase {
public:
    FP PreTagOutTimeInFrames;
    OBJECT_FIELDS(FighterStatePreTagOut, FighterStateAbilityBase, PreTagOutTimeInFrames)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
};

class FighterStateTagOut : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateTagOut, FighterStateAbilityBase)
    bool OnUpdate(Frame& f, FighterStateContext& context) const override;

protected:
    bool OnUpdateTransitions(Frame& f, FighterStateContext& context) const override;
};

/// The fighter is hidden and takes no part in the fight.
class FighterStateBench : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateBench, FighterStateAbilityBase)
    bool OnUpdate(Frame&, FighterStateContext&) const override { return true; }

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    void OnPostExit(Frame& f, FighterStateContext& context) const override;
};

}  // namespace simulation
