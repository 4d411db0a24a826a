#pragma once

#include <cstdint>

#include "platform/buffs/BuffTemplateResolutionContext.h"
#include "platform/buffs/IBuffProvider.h"

namespace heroes {

/// Lets the values of buffs depend on the level of the gear that grants them. The source's key is
/// "gear_level".
class GearsTemplateSourceProvider : public platform::ITemplateSourceProvider {
public:
    static constexpr const char* PROVIDER_TYPE = "buffs:source:gears";
    static constexpr const char* GEAR_EXTRA_DATA_KEY = "buffs:ctx:gears:gear";
    static constexpr const char* GEAR_LEVEL_KEY = "gear_level";

    /// Adds the gear's level to the context. Required before its buffs are resolved.
    static void ApplyGearLevelToContext(platform::BuffTemplateResolutionContext& context,
                                        int32_t level);

    std::exception_ptr FillSources(platform::BuffTemplateResolutionContext& context,
                                   const std::vector<std::string>& sourceKeys) const override;
};

}  // namespace heroes
