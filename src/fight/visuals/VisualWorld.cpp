#include "fight/visuals/VisualWorld.h"

#include "simulation/model/MessageComponents.h"

namespace fight {

void VisualWorld::UpdateVisualEntity(const Frames& frames) {
    const auto* machine = frames.Shown().TryGet<simulation::FSMComponent>(EntityRef());
    if (!machine) machine = frames.Curr->TryGet<simulation::FSMComponent>(EntityRef());
    if (machine) _state.SetValue(static_cast<simulation::WorldStateType>(machine->State));
}

}  // namespace fight
