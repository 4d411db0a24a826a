/*
 * Passes a gear's level to buff resolution through the context: ApplyGearLevelToContext stores it
 * in a Gear message, and FillSources later publishes it as a source value.
 */
#include "heroes/gears/GearsTemplateSourceProvider.h"

#include "base/Exception.h"
#include "trov/services/gears/common/v1/gears.pb.h"

namespace heroes {

using trov::services::gears::common::v1::Gear;
using zek::assets::proto2any::common::Pack;

void GearsTemplateSourceProvider::ApplyGearLevelToContext(
    platform::BuffTemplateResolutionContext& context, int32_t level) {
    Gear gear;
    gear.mutable_level()->set_level(level);
    context.AddContextData(GEAR_EXTRA_DATA_KEY, Pack(gear));
}

std::exception_ptr GearsTemplateSourceProvider::FillSources(
    platform::BuffTemplateResolutionContext& context,
    const std::vector<std::string>& sourceKeys) const {
    // Without a stored gear this fails even if no keys are requested.
    const auto gear = context.TryGetContextData<Gear>(GEAR_EXTRA_DATA_KEY);
    if (!gear) {
        return std::make_exception_ptr(base::ArgumentError(
            "Gear extra data of type Gear not found in template resolution context"));
    }
    for (const std::string& key : sourceKeys) {
        // The first unsupported key ends the loop, but values added for earlier keys stay in the
        // context. Errors are returned, not thrown.
        if (key != GEAR_LEVEL_KEY) {
            return std::make_exception_ptr(base::NotFoundError(
                "Unsupported source key for " + std::string(PROVIDER_TYPE) + ": " + key));
        }
        context.AddSourceValue(PROVIDER_TYPE, key, {Pack(*gear), base::FP(gear->level().level())});
    }
    return nullptr;
}

}  // namespace heroes
