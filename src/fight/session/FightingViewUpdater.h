#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/ObjectPool.h"
#include "fight/cues/HitResultTimelinesManager.h"
#include "fight/cues/VisualCuesManager.h"
#include "fight/visuals/VisualEntityBase.h"

namespace fight {

/// Creates, positions and destroys the objects that show the simulation's entities with a `View`
/// component. Belongs to the node of `GameBehaviour`.
class FightingViewUpdater final : public engine::Component {
public:
    OBJECT_FIELDS(FightingViewUpdater, Component)

    /// Describes the effects that are shown until the simulation ends them, for developers.
    std::string GetDebugString() const { return _cues ? _cues->GetDebugString() : ""; }

    void OnCreate() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    using ViewPool = engine::ObjectPool<engine::Ref<VisualEntityBase>>;
    /// The objects of one view for one owner: his pets or projectiles, or entities without an
    /// owner.
    struct Pool {
        EntityRef Owner;
        simulation::AssetGuid View;
        std::unique_ptr<ViewPool> Idle;
    };
    struct ActiveView {
        EntityRef Entity;
        engine::Ref<VisualEntityBase> Visual;
        bool IsSeen = false;
    };
    /// A template that is loaded, or known to be missing.
    struct LoadedView {
        simulation::AssetGuid View;
        engine::AssetHandle<engine::NodeAsset> Template;
    };

    void SyncViews(const Frames& frames);
    void CreateView(const Frames& frames, EntityRef entity, const simulation::View& view);
    /// Creates the objects that the owner may need, so that none are created in the middle of the
    /// fight.
    void WarmPools(const simulation::Frame& f, EntityRef owner);
    void DestroyView(ActiveView& view);
    void Clear();
    engine::Ref<VisualEntityBase> Instantiate(simulation::AssetGuid view, EntityRef owner);
    const engine::NodeAsset* TemplateOf(const simulation::Frame& f, simulation::AssetGuid view);
    ViewPool& PoolOf(EntityRef owner, simulation::AssetGuid view);

    // Show the events and effects of the simulation.
    std::optional<HitResultTimelinesManager> _hitResults;
    std::optional<VisualCuesManager> _cues;
    std::weak_ptr<simulation::Session> _game;  // the session that the views belong to
    std::vector<ActiveView> _views;
    // New entities with the order in which to create their views.
    std::vector<std::pair<int, EntityRef>> _new;
    std::vector<Pool> _pools;
    std::vector<LoadedView> _templates;
};

}  // namespace fight
