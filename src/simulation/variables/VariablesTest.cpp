/*
 * Tests how variables are read, written, stacked, modified and owned, and how a damage stat and
 * the game speed are calculated. The variable tests share a fixture that gives each test a new
 * simulation with one entity. A recorder notes the changes that listeners see, so that a test can
 * compare the whole sequence with one string. The last two tests build their own simulation from
 * JSON assets and refer to these by path.
 */
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "simulation/model/Events.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/VariableComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// Has no base value, so `ModifyVariable` throws for it, whereas `kBased` accepts a base and
// modifiers.
constexpr auto kPlain = VariableConstants::EntityDistance;
constexpr auto kBased = VariableConstants::slide_distance;

/// Records the changes of which it is notified.
class Recorder : public VariableListener {
public:
    OBJECT_FIELDS(Recorder, VariableListener)
    void OnVariableChanged(Frame&, EntityRef, EntityRef, AssetRef<VariableDef>,
                           const TrovVariable& oldValue,
                           const TrovVariable& newValue) const override {
        Log += oldValue.GetFP().ToString() + ">" + newValue.GetFP().ToString() + " ";
    }
    // Static because `DynamicListener` creates the recorder inside the simulation and
    // `OnVariableChanged` is const. The text outlives each simulation, so the fixture clears it
    // before a test.
    static inline std::string Log;
};

class VariablesTest : public testing::Test {
protected:
    VariablesTest() { Recorder::Log.clear(); }

    void Watch(AssetRef<VariableDef> variable) {
        _variables.AddListener(F, _owner, variable, &DynamicListener<Recorder>(F));
    }
    std::string Value(AssetRef<VariableDef> variable) {
        return _variables.GetFloat(F, _owner, variable).ToString();
    }

    // The order of these members matters: `F` refers into `_simulation`, and the initializers of
    // `_variables` and `_owner` use `F`.
    TestSimulation _simulation;
    Frame& F = _simulation.F;
    VariablesService& _variables = Variables(F);
    EntityRef _owner = F.Create();
};

TEST_F(VariablesTest, PublishesOnlyVisibleChanges) {
    Watch(kPlain);
    EXPECT_EQ(_variables.SetVariable(F, _owner, kPlain, FP(1)), SetVarResult::Added);
    // Setting an equal value is ignored and adds nothing to the log.
    EXPECT_EQ(_variables.SetVariable(F, _owner, kPlain, FP(1)), SetVarResult::Ignored);
    const EntityRef five = _variables.AddStack(F, _owner, kPlain, FP(5), 5);
    const EntityRef two = _variables.AddStack(F, _owner, kPlain, FP(2), 2);
    const EntityRef newest = _variables.AddStack(F, _owner, kPlain, FP(3), 2);
    EXPECT_EQ(Value(kPlain), "3");
    // The stacked 3 hides the own value, so the 9 is stored as a change but not logged. It shows
    // up when the last stacked value is removed.
    EXPECT_EQ(_variables.SetVariable(F, _owner, kPlain, FP(9)), SetVarResult::Changed);
    // The newer value of equal priority already hides this one, so removing it changes nothing
    // visible.
    _variables.RemoveStack(F, two);
    _variables.RemoveStack(F, newest);
    EXPECT_EQ(Value(kPlain), "5");
    _variables.ChangeStackValue(F, five, FP(6));
    _variables.RemoveStack(F, five);
    // Adding a stacked value reports the variable's own value as the old one: the log has 1>2 and
    // 1>3, not 5>2 and 2>3. Removing the visible one reports what appears beneath it, as in 3>5.
    EXPECT_EQ(Recorder::Log, "0>1 1>5 1>2 1>3 3>5 5>6 6>9 ");
}

TEST_F(VariablesTest, ModifiersChangeTheBaseValue) {
    _variables.SetVariableBase(F, _owner, kBased, 10);
    // The base is scaled before the additive part is added: 10 * (1 + 0.5) + 2 = 17. Adding first
    // would give 18.
    _variables.ModifyVariable(F, _owner, kBased, 2, 0.5_fp);
    EXPECT_EQ(Value(kBased), "17");
    // Modifiers accumulate, so the additive parts cancel out and 10 * 1.5 = 15 remains.
    _variables.ModifyVariable(F, _owner, kBased, -2, 0);
    EXPECT_EQ(Value(kBased), "15");
    EXPECT_EQ(_variables.GetVariableBase(F, _owner, kBased), 10);
    _variables.SetVariable(F, _owner, kPlain, FP(1));
    EXPECT_THROW(_variables.ModifyVariable(F, _owner, kPlain, 1, 0), base::InvalidOperationError);
    EXPECT_THROW(_variables.ModifyVariable(F, {}, kBased, 1, 0), base::InvalidOperationError);
}

TEST_F(VariablesTest, KeepsResourcesWithinTheirMaximum) {
    // The maximum comes first because `hp` is clamped against it: 150 becomes 100, and -1 becomes
    // 0.
    _variables.SetVariable(F, _owner, VariableConstants::max_hp, FP(100));
    _variables.SetVariable(F, _owner, VariableConstants::hp, FP(150));
    _variables.SetVariable(F, _owner, VariableConstants::hp, FP(-1));
    std::string changes;
    for (const auto& event : F.Context().Events) {
        if (const auto* change = dynamic_cast<const EventResourceChanged*>(event.get())) {
            changes += change->PreviousValue.ToString() + ">" + change->Value.ToString() + " ";
        }
    }
    EXPECT_EQ(changes, "0>100 100>0 ");
}

TEST_F(VariablesTest, EachArrayHasOneOwner) {
    const auto tags = VariableConstants::tags;
    const VariableArrayPtr fresh = VariableArray::CreateUnparented(F);
    VariableArray::Resolve(F, fresh).Add(FP(7));
    // The array has no owner yet, so the variable takes it over and the pointer stays the same.
    _variables.SetVariable(F, _owner, tags, fresh);
    EXPECT_EQ(_variables.GetVariable(F, _owner, tags).GetPointer(), fresh);

    const EntityRef other = F.Create();
    // Now the array has an owner, so the second entity gets a copy with the same elements.
    _variables.SetVariable(F, other, tags, fresh);
    const VariableArrayPtr copy = _variables.GetVariable(F, other, tags).GetPointer();
    EXPECT_FALSE(copy == fresh);
    EXPECT_EQ(VariableArray::Resolve(F, copy)[0].GetFP(), 7);

    _variables.SetVariable(F, _owner, tags, VariableArray::CreateUnparented(F));
    // Replacing the value marks the old array for destruction. The copy belongs to the other
    // entity and stays.
    EXPECT_TRUE(F.IsDestroyPending(fresh.ContainerEntity));
    EXPECT_FALSE(F.IsDestroyPending(copy.ContainerEntity));
}

TEST_F(VariablesTest, AddsADamageTypeAndEachOfItsParentsOnce) {
    TestSimulation simulation(R"([
        {"class": "Tag", "path": "Child", "Parent": "Parent"}, {"class": "Tag", "path": "Parent"},
        {"class": "DamageTypeVariable", "path": "Stat",
         "BaseVariable": "Lattix/DB/Strings/Variables/prowess", "VariablesPerDamageType": [
             {"Key": "Child", "Value": "Lattix/DB/Strings/Variables/crit_rate"},
             {"Key": "Parent", "Value": "Lattix/DB/Strings/Variables/crit_damage"}]}])");
    Frame& f = simulation.F;
    const EntityRef fighter = f.Create();
    Variables(f).SetVariable(f, fighter, VariableConstants::prowess, FP(10));
    Variables(f).SetVariable(f, fighter, VariableConstants::crit_rate, FP(5));
    Variables(f).SetVariable(f, fighter, VariableConstants::crit_damage, FP(3));
    const AssetRef<Tag> child(AssetGuid::FromPath("Child"));
    const AssetRef<Tag> tags[] = {child, child, {}, child};
    // The base variable gives 10, `Child` adds 5 and its parent 3, which makes 18. Repeated tags
    // aren't added again, and the null tag adds nothing.
    EXPECT_EQ(DamageTypeVariable::AccumulateStatForDamageTags(
                  f, fighter, AssetRef<DamageTypeVariable>(AssetGuid::FromPath("Stat")), tags),
              18);
}

TEST(TimeSystem, AppliesACurveToTheGameSpeed) {
    TestSimulation simulation(R"([{"class": "FPCurve", "path": "Slow", "Curve": {"Keys": [
        {"Time": 0, "Value": 0.5}, {"Time": 0.03, "Value": 0.5}]}}])");
    Frame& f = simulation.F;
    f.Add<TimeModifierCurveComponent>(simulation.World()).Curve =
        AssetRef<FPCurve>(AssetGuid::FromPath("Slow"));
    std::string speeds;
    for (int i = 0; i < 3; ++i) {
        simulation.Run();
        speeds += f.TimeModifier().ToString() + " ";
    }
    // The curve halves the speed in the first tick only. Afterwards the speed is 1 again and the
    // delta time has its original length.
    EXPECT_EQ(speeds, "0.5 1 1 ");
    EXPECT_EQ(f.DeltaTime(), f.Context().OriginalDT);
}

}  // namespace
}  // namespace simulation
