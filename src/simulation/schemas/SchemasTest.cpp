/*
 * Tests how config messages become assets, how presentations are looked up by GUID, and how buff
 * variables with curves are resolved. The buff test takes the longest path: variables are packed
 * into a buff template, resolved against a context of source values, and read back through the
 * localized formatting. It changes the context and the template between calls, so the order of its
 * steps matters.
 */
#include <gtest/gtest.h>

#include "base/Unhandled.h"
#include "lattix/assets/core/common/lattix.pb.h"
#include "lattix/assets/lattix/client/lattixpresentation.pb.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/Buffs.h"
#include "platform/testing/TestClient.h"
#include "simulation/schemas/LattixManager.h"
#include "simulation/schemas/ProtoToLattix.h"
#include "simulation/schemas/SerializationCoverageAllTypes.h"
#include "simulation/schemas/VisualScriptsManager.h"

namespace simulation {
namespace {

using namespace lattix::assets::visual_scripts::common;
using zek::assets::fixedpoint::common::ToFixed;

TEST(ProtoToLattix, CopiesMatchingFields) {
    lattix::assets::core::common::SerializationCoverageAllTypes message;
    message.mutable_identifier()->set_path("a/b");
    message.mutable_identifier()->set_guid(-5);
    message.set_from_bool(true);
    // 4000000000 is above the largest int32, 2147483647, so a conversion through a signed 32-bit
    // integer would change it.
    message.set_from_u_int32(4000000000u);
    message.set_from_s_fixed64(-6);
    message.set_from_string("text");
    message.set_from_bytes("bytes");

    std::string log;
    const auto asset = ProtoToLattix::ConvertProtoToLattix<SerializationCoverageAllTypes>(
        &message, [&](const std::string& line) { log += line + "\n"; });
    EXPECT_EQ(asset->Path, "a/b");
    EXPECT_EQ(asset->Guid.Value, -5);
    EXPECT_TRUE(asset->FromBool);
    EXPECT_EQ(asset->FromUInt32, 4000000000u);
    EXPECT_EQ(asset->FromSFixed64, -6);
    EXPECT_EQ(asset->FromString, "text");
    EXPECT_EQ(log,
              "Property FromFP of type Fixed from SerializationCoverageAllTypes\n");  // not set

    *message.mutable_from_f_p() = ToFixed(1.5f);
    // 1.5 has an exact binary form, so the fixed-point values can be compared for equality.
    EXPECT_EQ(ProtoToLattix::ConvertProtoToLattix<SerializationCoverageAllTypes>(&message)->FromFP,
              1.5_fp);
}

TEST(LattixManager, KeepsTheLatestPresentationOfEachAsset) {
    platform::TestClient client({platform::CreateManager<LattixManager>});
    const auto& manager = client.Get<LattixManager>();
    EXPECT_TRUE(manager.LattixPresentationMap()->empty());
    LattixManager::LattixPresentation presentation;
    // Both rounds store under the same name but with another GUID, and each is loaded before the
    // next Put(). The entry for "1" is expected to remain after the second load.
    for (const char* guid : {"1", "2"}) {
        presentation.set_guid(guid);
        client.Assets.Put("lattix", "only", presentation);
        client.LoadAssets();
    }
    EXPECT_EQ(manager.LattixPresentationMap()->size(), 2u);
    EXPECT_TRUE(manager.TryGetLattixPresentationForGuid("1"));
    EXPECT_FALSE(manager.TryGetLattixPresentationForGuid("3"));
}

TEST(VariablesBuffProvider, CachesCurvesAndAppliesTheirBounds) {
    const auto variable = [](std::optional<float> min, std::optional<float> max) {
        VisualScriptVariable variable;
        variable.mutable_q_asset()->set_guid("speed");
        auto& curve = *variable.mutable_curve_value();
        // Calling mutable_min() would already mark the field as set, so a missing bound must not
        // touch it.
        if (min) *curve.mutable_min() = ToFixed(*min);
        if (max) *curve.mutable_max() = ToFixed(*max);
        *curve.mutable_curve()->mutable_curve()->add_segments()->mutable_polynomial()->mutable_d() =
            ToFixed(1.f);
        curve.mutable_curve()->mutable_source_for_x()->set_source("source");
        curve.mutable_curve()->mutable_source_for_x()->set_key("level");
        return variable;
    };
    LattixVariablesInstance data;
    *data.add_variables() = variable({}, {});
    *data.add_variables() = variable(1, 2);
    *data.add_variables() = variable(5, 9);
    zek::assets::buffs::common::BuffTemplate buff;
    *buff.mutable_buff_data()->mutable_type_data()->mutable_data() =
        zek::assets::proto2any::common::Pack(data);
    const zek::assets::buffs::common::BuffTemplate* const templates[] = {&buff};

    platform::BuffTemplateResolutionContext context;
    // There is no source value yet, so each of the three curves fails, and the messages are joined
    // in one error.
    EXPECT_EQ(
        base::MessageOf(LattixVariablesBuffProvider().ResolveTemplates(context, templates).second),
        "Failed to resolve source value for curve; Failed to resolve source value for "
        "curve; Failed to resolve source value for curve");

    context.AddSourceValue("source", "level", {{}, 3});
    const auto resolve = [&] {
        const auto [instances, error] =
            LattixVariablesBuffProvider().ResolveTemplates(context, templates);
        const auto formatting =
            LattixVariablesBuffProvider().GetLocalizedFormattingForBuffInstance(instances.at(0));
        std::string values;
        for (const auto& field : formatting.fields()) {
            values += field.key() + "=" + std::to_string(int(field.value().number_value())) + " ";
        }
        return values + (error ? base::MessageOf(error) : "");
    };
    // The source value 3 gives 3 without bounds, is cut to 2 by the bounds 1 to 2, and is raised
    // to 5 by the bounds 5 to 9. The variables share one GUID, so only their order tells them
    // apart.
    EXPECT_EQ(resolve(), "speed=3 speed=2 speed=5 ");

    // A curve that can't be resolved doesn't affect the others.
    auto& source = *data.mutable_variables(1)->mutable_curve_value()->mutable_curve();
    source.mutable_source_for_x()->set_key("rank");
    *buff.mutable_buff_data()->mutable_type_data()->mutable_data() =
        zek::assets::proto2any::common::Pack(data);
    // The context has no source value for "rank". The second variable therefore gets a field
    // without a value, for which number_value() returns the default 0.
    EXPECT_EQ(resolve(), "speed=3 speed=0 speed=5 Failed to resolve source value for curve");
}

}  // namespace
}  // namespace simulation
