/*
 * Runs effects in a small simulation and checks when they start, tick and end, how they stack, and
 * what a change, a freeze or an ability does to them. `LoggedEffect` appends its callbacks to one
 * static string, so a test can compare the whole order of events with a text such as "0+1 1.1 1-1
 * ": instance 1 was added in frame 0, then ticked and removed in frame 1. That string outlives a
 * fixture and is therefore cleared before each recording. Time moves on only through `Run`, so
 * whatever is applied before the first `Run` is logged with tick 0.
 */
#include <gtest/gtest.h>

#include "simulation/fight/effects/AbilitySystem.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/VariableEffects.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

/// Logs each callback with its tick and the instance ID.
class LoggedEffect : public EffectData {
public:
    OBJECT_FIELDS(LoggedEffect, EffectData)
    static inline std::string Log;

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override {
        Write(f, instance, "+");
        EffectData::OnAdd(f, instance);
    }
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override {
        Write(f, instance, "-");
    }
    void OnTick(Frame& f, EffectInstanceComponent& instance, FP) const override {
        Write(f, instance, ".");
    }

private:
    static void Write(const Frame& f, const EffectInstanceComponent& instance, const char* what) {
        Log += std::to_string(f.Number()) + what + std::to_string(instance.ID) + " ";
    }
};

class EffectsTest : public testing::Test {
protected:
    EffectsTest() {
        LoggedEffect::Log.clear();
        F.Add<EffectComponent>(_target);
        F.Add<AbilityComponent>(_target);
    }
    // Copies only the `EffectData` part of `like` into a new `LoggedEffect` and registers it as an
    // asset. A test that needs two effects at once gives them different paths.
    AssetRef<EffectData> MakeEffect(const EffectData& like, const std::string& path = "Effect") {
        auto effect = std::make_unique<LoggedEffect>();
        static_cast<EffectData&>(*effect) = like;
        return &F.Context().Assets.Add(std::move(effect), path);
    }
    uint32_t Apply(AssetRef<EffectData> effect, FP duration) {
        return Effects(F).ApplyEffect(F, _target, _target, effect, duration);
    }

    // The order of these members matters: `F` refers into `_simulation`, and `_target` is created
    // through `F`. The constructor's body runs after all three.
    TestSimulation _simulation;
    Frame& F = _simulation.F;
    EntityRef _target = F.Create();
};

// An effect ticks once more than its duration in frames: 0 gives one tick, 3 gives the ticks in
// frames 1 to 4, and the removal follows the last tick in the same frame. A duration of -1 never
// runs out, so six frames log six ticks and no removal.
TEST_F(EffectsTest, LastsForItsDuration) {
    const auto effect = MakeEffect(LoggedEffect());
    const struct {
        FP Duration;
        const char* Log;
    } cases[] = {
        {0, "0+1 1.1 1-1 "},
        {3, "0+1 1.1 2.1 3.1 4.1 4-1 "},
        {-1, "0+1 1.1 2.1 3.1 4.1 5.1 6.1 "},
    };
    for (const auto& each : cases) {
        // A new simulation for each case starts again at frame 0 and instance 1, which the
        // expected logs rely on. `effect` was made in the fixture's simulation, so the asset added
        // here must have the same path for the reference to find it.
        TestSimulation simulation;
        Frame& f = simulation.F;
        const EntityRef target = f.Create();
        f.Add<EffectComponent>(target);
        f.Context().Assets.Add(std::make_unique<LoggedEffect>(), "Effect");
        LoggedEffect::Log.clear();
        Effects(f).ApplyEffect(f, target, target, effect, each.Duration);
        simulation.Run(6);
        EXPECT_EQ(LoggedEffect::Log, each.Log);
    }
}

// Two instances per key are allowed, and the third application shows the behavior. `Infinite` adds
// it despite the limit, `Ignore` returns 0, and `ReplaceOldest` removes instance 1 before it adds
// instance 3. `RefreshOldest` returns the ID of instance 1 and calls neither `OnAdd` nor
// `OnRemove`.
TEST_F(EffectsTest, StacksByItsKey) {
    using enum StackingBehavior;
    const struct {
        StackingBehavior Behavior;
        uint32_t Third;  // the ID that the third application returns
        const char* Log;
    } cases[] = {
        {Infinite, 3, "0+1 0+2 0+3 "},
        {Ignore, 0, "0+1 0+2 "},
        {ReplaceOldest, 3, "0+1 0+2 0-1 0+3 "},
        {RefreshOldest, 1, "0+1 0+2 "},
    };
    for (const auto& each : cases) {
        TestSimulation simulation;
        Frame& f = simulation.F;
        const EntityRef target = f.Create();
        f.Add<EffectComponent>(target);
        auto effect = std::make_unique<LoggedEffect>();
        effect->Stacking = {2, AssetRef<>(AssetGuid{7}), each.Behavior};
        const AssetRef<EffectData> reference(&f.Context().Assets.Add(std::move(effect), "Effect"));
        LoggedEffect::Log.clear();
        uint32_t id = 0;
        for (int i = 0; i < 3; ++i) {
            id = Effects(f).ApplyEffect(f, target, target, reference, -1);
        }
        EXPECT_EQ(id, each.Third);
        EXPECT_EQ(LoggedEffect::Log, each.Log);
    }
}

// The second application refreshes the first instance, so its modifier 5 must replace the 2 and
// not add to it: 10 + 5 = 15, not 17. The multiplicative effect gives 10 * (1 + 2) = 30 and then
// 10 * (1 + 5) = 60. Removal has to undo the current 5; undoing the original 2 would leave 13 in
// the additive case.
TEST_F(EffectsTest, RemovingARefreshedModifierUsesItsCurrentValue) {
    const auto check = [&]<class Effect>(Effect effect, FP base, FP first, FP second) {
        effect.Variable = VariableConstants::slide_distance;
        effect.Stacking = {1, AssetRef<>(AssetGuid{7}), StackingBehavior::RefreshOldest};
        // The class name serves as the path, so the three effects are separate assets in the one
        // simulation that they share.
        const std::string path = effect.Class().Name;
        const AssetRef<EffectData> reference(
            &F.Context().Assets.Add(std::make_unique<Effect>(effect), path));
        const auto value = [&] {
            return Variables(F).GetFloat(F, _target, VariableConstants::slide_distance);
        };
        Variables(F).SetVariableBase(F, _target, VariableConstants::slide_distance, base);
        Effects(F).ApplyEffect(F, _target, _target, reference, -1, 2);
        EXPECT_EQ(value(), first) << path;
        const uint32_t id = Effects(F).ApplyEffect(F, _target, _target, reference, -1, 5);
        EXPECT_EQ(value(), second) << path;
        // This also clears the way for the next check, which uses the same target and stacking key
        // with a limit of one.
        Effects(F).RemoveEffectByEffectInstanceID(F, _target, id);
        EXPECT_EQ(value(), base) << path;
    };
    check(AttributeEffectData(), 10, 12, 15);
    check(AdditiveVariableModifierEffectData(), 10, 12, 15);
    check(MultiplicativeVariableModifierEffectData(), 10, 30, 60);
}

// Moving the time to 8 of 9 leaves one frame, so the effect ticks in frames 1 and 2 and then ends,
// just as one with a duration of 1 would.
TEST_F(EffectsTest, ActiveEffectsCanBeChanged) {
    const uint32_t id = Apply(MakeEffect(LoggedEffect()), 9);
    Effects(F).SetEffectInstanceTime(F, _target, id, 8);
    Effects(F).SetEffectInstanceModifier(F, _target, id, 3);
    EXPECT_EQ(Effects(F).TryGetEffectInstance(F, _target, id)->WithModifier, 3);
    _simulation.Run(3);
    EXPECT_EQ(LoggedEffect::Log, "0+1 1.1 2.1 2-1 ");
}

TEST_F(EffectsTest, AFrozenTargetKeepsItsEffects) {
    Apply(MakeEffect(LoggedEffect()), 1);
    // The freeze is longer than the five frames below, so it's still in force when the test
    // removes it. The effect then ticks in frames 6 and 7, with nothing made up for the frozen
    // frames.
    F.Add<FreezeComponent>(_target).FreezeDuration = 9;
    _simulation.Run(5);
    F.Remove<FreezeComponent>(_target);
    _simulation.Run(2);
    EXPECT_EQ(LoggedEffect::Log, "0+1 6.1 7.1 7-1 ");
}

// One run takes 3 frames plus a cooldown of 2, so the looping ability starts again in frame 5. The
// second effect follows two frames after each start, in frames 2 and 7. Neither effect ever ends,
// so the count only grows: 1, 2, then 3 in frame 5 and 4 in frame 7.
TEST_F(EffectsTest, AbilitiesApplyEffectsOnTimeAndCanRestart) {
    LoggedEffect first, second;
    first.Duration = second.Duration = -1;
    second.StartTime = 2;
    AbilityData data;
    data.Duration = 3;
    data.Cooldown = 2;
    data.EffectData = {MakeEffect(first, "First"), MakeEffect(second, "Second")};
    const auto& ability =
        F.Context().Assets.Add(std::make_unique<AbilityData>(data), std::string("Ability"));
    const auto start = [&](bool loop) {
        // 99 is not an expected result, so the 0 for a refused start must have been written by the
        // signal's handler.
        uint32_t id = 99;
        F.Signal(&IOnStartAbility::StartAbility, F.Get<AbilityComponent>(_target), _target,
                 &ability, FPVector3(), id, loop, false);
        return id;
    };
    EXPECT_EQ(start(true), 1u);
    EXPECT_EQ(start(true), 0u);  // already running
    std::string applied;
    for (int tick = 1; tick <= 8; ++tick) {
        _simulation.Run();
        const int count = F.Resolve(F.Get<EffectComponent>(_target).Effects).Count();
        applied += std::to_string(count) + " ";
    }
    EXPECT_EQ(applied, "1 2 2 2 3 3 4 4 ");
    const auto time = [&] {
        return AbilitySystem::TryGetAbilityTime(F, F.Get<AbilityComponent>(_target), 1);
    };
    // Frame 8 minus the restart in frame 5 gives 3. The lookup still uses ID 1, because a loop
    // keeps its instance ID.
    EXPECT_EQ(time(), 3);  // it restarted after five frames
    F.Signal(&IOnStopAbility::StopAbility, F.Get<AbilityComponent>(_target), 1u);
    EXPECT_EQ(time(), std::nullopt);
    // Once stopped, the ability can be started again and gets a new ID.
    EXPECT_EQ(start(false), 2u);
}

}  // namespace
}  // namespace simulation
