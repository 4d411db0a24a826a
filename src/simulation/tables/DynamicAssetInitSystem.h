#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Creates the listeners that frames refer to, so that they also exist for a frame that comes from
/// another device.
class DynamicAssetInitSystem : public System {
public:
    void OnInit(Frame& f) override;
};

}  // namespace simulation
