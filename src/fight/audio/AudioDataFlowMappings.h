#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "fight/core/Frames.h"
#include "simulation/core/Assets.h"
#include "simulation/model/AssetClasses.h"

namespace fight {

/// Passes the values of an entity's data flows to its sounds, as parameters. Belongs to the root
/// node of the entity's view.
class AudioDataFlowMappings final : public engine::Component {
public:
    struct Mapping {
        std::string DataFlow;  ///< path of the data flow asset
        std::string ParameterName;
        FIELDS(Mapping, DataFlow, ParameterName)
    };
    std::vector<Mapping> Mappings;
    OBJECT_FIELDS(AudioDataFlowMappings, Component, Mappings)

    /// Reads `Mappings` again and makes the next `Tick` send all values, changed or not.
    void ResetCache();
    void Tick(const simulation::Frame& f, EntityRef entity);

private:
    struct Sent {
        simulation::AssetRef<simulation::DataFlow> Flow;
        const std::string* Parameter;
        std::optional<simulation::FP> Value;
    };
    std::vector<Sent> _sent;
};

}  // namespace fight
