#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "fight/core/Frames.h"
#include "simulation/core/Assets.h"
#include "simulation/model/AssetClasses.h"

namespace fight {

/// Lets data flows of an entity be parameters of its sounds. It stands on the entity's view.
class AudioDataFlowMappings final : public engine::Component {
public:
    struct Mapping {
        std::string DataFlow;  ///< its path
        std::string ParameterName;
        FIELDS(Mapping, DataFlow, ParameterName)
    };
    std::vector<Mapping> Mappings;
    OBJECT_FIELDS(AudioDataFlowMappings, Component, Mappings)

    /// Begins anew: whatever the values are, they are told.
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
