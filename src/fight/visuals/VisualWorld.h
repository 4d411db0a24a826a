#pragma once

#include "base/Observable.h"
#include "fight/visuals/VisualEntityBase.h"
#include "simulation/model/Enums.h"

namespace fight {

/// The match as a whole. It has no body of its own.
class VisualWorld final : public VisualEntityBase {
public:
    OBJECT_FIELDS(VisualWorld, VisualEntityBase)

    bool IsSingleton() const override { return true; }
    bool UsePools() const override { return false; }

    /// What the match does in the shown frame; `None` before the first one.
    simulation::WorldStateType GetSimState() const { return _state.Value(); }
    const base::Observable<simulation::WorldStateType>& States() const { return _state; }

    void UpdateVisualEntity(const Frames& frames) override;

private:
    base::BehaviorSubject<simulation::WorldStateType> _state;
};

}  // namespace fight
