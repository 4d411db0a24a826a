#pragma once

#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/runtime/Listeners.h"

namespace simulation {

/// Tells scripts that their team's fighters changed places.
class TagOutListenerSystem : public ListenersSystem<TagOutListenerComponent>, public IOnTagOut {
public:
    void OnTagOut(Frame& f, EntityRef team, EntityRef, EntityRef, TagInType) override {
        f.Service<ListenersService<TagOutListenerComponent>>().Notify(f, {.Entity = team});
    }
};

}  // namespace simulation
