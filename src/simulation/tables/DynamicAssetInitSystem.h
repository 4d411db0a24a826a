#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Makes the listeners that frames refer to, so that one which came from another device finds them
/// too.
class DynamicAssetInitSystem : public System {
public:
    void OnInit(Frame& f) override;
};

}  // namespace simulation
