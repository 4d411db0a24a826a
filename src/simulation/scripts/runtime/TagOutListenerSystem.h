#pragma once

#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/runtime/Listeners.h"

namespace simulation {

/// Notifies scripts when the fighters of their team change places.
class TagOutListenerSystem : public ListenersSystem<TagOutListenerComponent>, public IOnTagOut {
public:
    void OnTagOut(Frame& f, EntityRef team, EntityRef, EntityRef, TagInType) override {
        f.Service<ListenersService<TagOutListenerComponent>>().Notify(f, {.Entity = team});
    }
};

}  // namespace simulation
