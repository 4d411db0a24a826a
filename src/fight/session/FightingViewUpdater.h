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

/// Makes, places and ends what shows the entities of the fight's simulation, by their component
/// `View`. It stands beside `GameBehaviour`.
class FightingViewUpdater final : public engine::Component {
public:
    OBJECT_FIELDS(FightingViewUpdater, Component)

    /// What is shown for as long as the simulation says. For developers.
    std::string GetDebugString() const { return _cues ? _cues->GetDebugString() : ""; }

    void OnCreate() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    using ViewPool = engine::ObjectPool<engine::Ref<VisualEntityBase>>;
    /// What is made of one view for one owner: whose pets and projectiles they are, or nobody.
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
    /// Makes what the owner may spawn, so that nothing is made in the middle of the fight.
    void WarmPools(const simulation::Frame& f, EntityRef owner);
    void DestroyView(ActiveView& view);
    void Clear();
    engine::Ref<VisualEntityBase> Instantiate(simulation::AssetGuid view, EntityRef owner);
    const engine::NodeAsset* TemplateOf(const simulation::Frame& f, simulation::AssetGuid view);
    ViewPool& PoolOf(EntityRef owner, simulation::AssetGuid view);

    // What the simulation tells of.
    std::optional<HitResultTimelinesManager> _hitResults;
    std::optional<VisualCuesManager> _cues;
    std::weak_ptr<simulation::Session> _game;  // the one that the views belong to
    std::vector<ActiveView> _views;
    std::vector<std::pair<int, EntityRef>> _new;  // by when they are to be made
    std::vector<Pool> _pools;
    std::vector<LoadedView> _templates;
};

}  // namespace fight
