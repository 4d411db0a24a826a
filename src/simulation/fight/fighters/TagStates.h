#pragma once

#include "simulation/fight/fighters/FighterStateAbilityBase.h"

/// The states that bring a fighter in from the bench and back.
namespace simulation {

/// Dashes in at the opponent.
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

/// Out of sight and out of the fight.
class FighterStateBench : public FighterStateAbilityBase {
public:
    OBJECT_FIELDS(FighterStateBench, FighterStateAbilityBase)
    bool OnUpdate(Frame&, FighterStateContext&) const override { return true; }

protected:
    void OnPostEnter(Frame& f, FighterStateContext& context) const override;
    void OnPostExit(Frame& f, FighterStateContext& context) const override;
};

}  // namespace simulation
