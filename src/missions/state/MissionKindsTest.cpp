/*
 * Checks that registered kinds reach the elements of an opened mission, and that override
 * providers replace encounters. The first test registers its own classes, then loads one
 * definition with foreign data and one with fitting data. The second keeps one mission open and
 * changes the override asset under it, comparing the encounter ids on the map after each change.
 */
#include "missions/state/MissionKinds.h"

#include "missions/assets/missions/common/encounters/overrides.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/WrappedElements.h"
#include "missions/testing/MissionsTest.h"

namespace missions {
namespace {

using platform::Parse;
using Box = assets::missions::common::attachments::TextBoxAttachment;

/// Kinds of elements as another module could add them.
class Flag : public WrappedAttachment<Box> {
public:
    using WrappedAttachment::WrappedAttachment;
};
class Toll : public WrappedGateCondition<Box> {
public:
    using WrappedGateCondition::WrappedGateCondition;
};
class Rules : public WrappedMissionLifecycle<Box> {
public:
    // Lifecycle factories pass the root before the asset, so the constructor must accept it even
    // though it isn't used here.
    Rules(platform::Root&, AssetPtr asset) : WrappedMissionLifecycle(std::move(asset)) {}
};
// Covers the three outcomes of a provider by encounter id: "bad" throws, "same" returns null, and
// the rest are replaced by a copy with the id "other".
class Other : public IEncounterOverrideProvider {
public:
    EncounterPtr OverrideEncounter(const EncounterPtr& encounter) const override {
        if (encounter->i_d() == "bad") throw base::InvalidOperationError("no");
        if (encounter->i_d() == "same") return nullptr;
        // Changes a copy, because the encounter that was passed in is shared and const.
        auto other = std::make_shared<Encounter>(*encounter);
        other->set_i_d("other");
        return other;
    }
};

class MissionKindsTest : public MissionsTest {
protected:
    /// Returns a definition whose data has the type that this test's kinds expect or, with
    /// `isForeign`, another type.
    Mission Definition(bool isForeign) {
        // Next to each registered code there is an element that must stay plain: 'Flag' differs
        // from 'flag' only in case, and the second condition and lifecycle have no code.
        auto mission = Parse<Mission>(R"(i_d: 'm'
            mission_map {anchors {i_d: 'p'}}
            attachments {anchor_i_d: 'p' attachment_type: 'flag'}
            attachments {anchor_i_d: 'p' attachment_type: 'Flag'}
            gates {conditions {condition_type: 'toll'} conditions {}}
            lifecycles {lifecycle_data {type: 'rules'}} lifecycles {})");
        Box box;
        box.set_text("text");
        // The foreign data is the mission itself, a valid message of a type that the Box wrappers
        // don't expect.
        const auto any = isForeign ? zek::assets::proto2any::common::Pack(mission)
                                   : zek::assets::proto2any::common::Pack(box);
        // Both attachments get the same data, so only the type code can tell them apart.
        for (auto& each : *mission.mutable_attachments()) {
            *each.mutable_attachment_data()->mutable_data() = any;
        }
        *mission.mutable_gates(0)->mutable_conditions(0)->mutable_condition_data()->mutable_data() =
            any;
        *mission.mutable_lifecycles(0)
             ->mutable_lifecycle_data()
             ->mutable_type_data()
             ->mutable_data() = any;
        return mission;
    }
};

TEST_F(MissionKindsTest, OtherModulesCanRegisterTypesWhoseDataMayBeMissing) {
    // The next line registers the same code again. The casts to Flag below succeed only if the
    // later registration wins.
    missions.AddSpecificAttachmentProvider<TextBoxAttachment>("flag");
    missions.AddSpecificAttachmentProvider<Flag>("flag");
    missions.AddSpecificGateConditionProvider<Toll>("toll");
    missions.AddSpecificMissionLifecycleProvider<Rules>("rules");
    for (const bool isForeign : {false, true}) {
        // The second pass puts fitting data under the same id, so the elements must be built anew
        // from the changed definition.
        client.Assets.Put("missions", "m", Definition(isForeign));
        client.LoadAssets();
        const MissionPtr mission = Open("m");
        client.LoadAssets();
        const auto attachments = mission->Map()->Attachments();
        const auto* const flag = dynamic_cast<const Flag*>(attachments[0].get());
        ASSERT_TRUE(flag);
        // The type code alone selects the class. Data of a foreign type leaves only the asset
        // empty.
        EXPECT_EQ(flag->AttachmentAsset.has_value(), !isForeign);
        EXPECT_EQ(dynamic_cast<const Flag*>(attachments[1].get()), nullptr);
        const auto& conditions = mission->Map()->Gates()[0]->Conditions();
        const auto* const toll = dynamic_cast<const Toll*>(conditions[0].get());
        ASSERT_TRUE(toll);
        EXPECT_EQ(toll->GateConditionAsset.has_value(), !isForeign);
        const auto* const rules = dynamic_cast<const Rules*>(mission->Lifecycles()[0].get());
        ASSERT_TRUE(rules);
        EXPECT_EQ(rules->MissionLifecycleAsset.has_value(), !isForeign);
        // The lifecycle without a code is kept as a plain one, not dropped.
        EXPECT_EQ(mission->Lifecycles().size(), 2);
    }
}

TEST_F(MissionKindsTest, AnOverrideChangesTheEncountersThatItNames) {
    EXPECT_FALSE(missions.TryRegisterEncounterOverrideProvider("o", std::make_shared<Other>()));
    // A returned error converts to true: the code is taken, even though the provider is a new
    // object.
    EXPECT_TRUE(missions.TryRegisterEncounterOverrideProvider("o", std::make_shared<Other>()));
    client.Assets.Put("missions", "m", Parse<Mission>(R"(i_d: 'm'
        mission_map {nodes {i_d: 'a'} nodes {i_d: 'b'} nodes {i_d: 'c'} nodes {i_d: 'd'}}
        encounters {node_i_d: 'a' i_d: 'one' encounter_type: 'x'}
        encounters {node_i_d: 'b' i_d: 'bad' encounter_type: 'x'}
        encounters {node_i_d: 'c' i_d: 'same' encounter_type: 'x'}
        encounters {node_i_d: 'd' i_d: 'two' encounter_type: 'y'})"));
    // Replaces the override asset without applying a new mission state, so the mission has to
    // react to the asset alone.
    const auto put = [this](const std::string& providers) {
        using assets::missions::common::encounters::EncountersOverride;
        client.Assets.Put("missions", "over",
                          Parse<EncountersOverride>("i_d: 'over' " + providers));
        client.LoadAssets();
    };
    put("");
    const MissionPtr mission = Open("m");
    // The second state is newer than the first and names the same override.
    for (const char* time : {"1", "2"}) {
        missions.ApplyStateToMission(Parse<MissionState>(
            "mission_i_d: 'm' encounter_overrides_i_d: 'over' current_node: 'a' generated_at "
            "{seconds: " +
            std::string(time) + "}"));
    }
    // Leaves the brace open so that a case can add a provider_type before closing it.
    const std::string ofX = "encounter_type_override_providers {encounter_type: 'x' ";
    // In the third case the first entry for 'x' decides although it names no provider, so the
    // second isn't used. In the fourth, that entry and the unlisted type 'y' both fall back to the
    // default, which changes 'one' and 'two'. An encounter whose provider throws, returns null or
    // isn't registered stays as it was.
    const std::pair<std::string, const char*> cases[] = {
        {"", "one bad same two "},
        {ofX + "provider_type: 'o'}", "other bad same two "},
        {ofX + "} " + ofX + "provider_type: 'o'}", "one bad same two "},
        {ofX + "} default_override_provider: 'o'", "other bad same other "},
        {"default_override_provider: 'unheard of'", "one bad same two "},
        {"default_override_provider: 'passthrough'", "one bad same two "},
    };
    for (const auto& [providers, expected] : cases) {
        put(providers);
        std::string ids;
        for (const NodePtr& node : mission->Map()->Nodes()) ids += node->Encounter()->i_d() + " ";
        EXPECT_EQ(ids, expected) << providers;
        // The position comes from the last state and must survive each change of the overrides.
        EXPECT_TRUE(mission->Map()->GetNode("a")->IsHere());
    }
}

}  // namespace
}  // namespace missions
