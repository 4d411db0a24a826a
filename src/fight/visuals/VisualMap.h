#pragma once

#include "fight/effects/SceneController.h"
#include "fight/visuals/VisualEntityBase.h"
#include "simulation/fight/movement/MapService.h"

namespace fight {

/// Shows the arena.
class VisualMap final : public VisualEntityBase {
public:
    OBJECT_FIELDS(VisualMap, VisualEntityBase)

    bool IsSingleton() const override { return true; }
    bool UsePools() const override { return false; }

    /// Returns null until the entity is initialized.
    const simulation::MapCustomData* MapData() const { return _mapData; }
    /// Returns null if the arena has no additional scenes.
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
