#pragma once

#include "fight/effects/SceneController.h"
#include "fight/visuals/VisualEntityBase.h"
#include "simulation/fight/movement/MapService.h"

namespace fight {

/// The arena.
class VisualMap final : public VisualEntityBase {
public:
    OBJECT_FIELDS(VisualMap, VisualEntityBase)

    bool IsSingleton() const override { return true; }
    bool UsePools() const override { return false; }

    /// Null before the simulation has told it.
    const simulation::MapCustomData* MapData() const { return _mapData; }
    /// Null for an arena of one scene.
    fight::SceneController* SceneController() const { return _sceneController.Get(); }

protected:
    void OnPostAwake() override;
    void OnPostInit(const Frames& frames) override;
    void OnPostDeInit() override { _mapData = nullptr; }

private:
    const simulation::MapCustomData* _mapData = nullptr;
    engine::Ref<fight::SceneController> _sceneController;
};

}  // namespace fight
