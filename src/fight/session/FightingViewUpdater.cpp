/*
 * Keeps an entry, and where possible a visual, for each entity that has a View component in the
 * fight's current frame. Update notices a new session, syncs the entries with the frame and
 * updates the visuals; LateUpdate then runs hit results, cues and the visuals' late pass. Visuals
 * are instantiated from templates that are loaded once per view, and those that allow it are
 * reused through pools, one for each pair of owner and view. Clear drops views, pools and
 * templates together when another session takes over or the component is destroyed.
 */
#include "fight/session/FightingViewUpdater.h"

#include <algorithm>

#include "engine/assets/AddressableManager.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/session/EntityPreloadDiscovery.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/Runners.h"

namespace fight {
namespace {

/// Returns the order in which to create views. Teams come first, since fighters join them, then
/// main fighters and finally their partners.
int OrderOf(const simulation::Frame& f, EntityRef entity) {
    // Entities outside any team also get 0. Team members that aren't fighters get 3 and so come
    // after all fighters.
    if (!f.Has<simulation::TeamMember>(entity)) return 0;
    if (f.Has<simulation::TeamComponent>(entity)) return 0;
    if (!f.Has<simulation::FighterComponent>(entity)) return 3;
    return f.Has<simulation::IsBenchedComponent>(entity) ? 2 : 1;
}

/// Returns null if the fight's root doesn't exist or is being destroyed.
VisualEntityManager* Registry() {
    const GameBehaviour* const fight = GameBehaviour::Instance();
    return fight ? fight->EntityManager() : nullptr;
}

EntityRef OwnerOf(const simulation::Frame& f, EntityRef entity) {
    const auto* const pet = f.TryGet<simulation::PetComponent>(entity);
    return pet ? pet->Owner : EntityRef();
}

}  // namespace

void FightingViewUpdater::OnCreate() {
    auto* const entities = SceneNode().GetComponent<VisualEntityManager>();
    if (!entities) return;
    _hitResults.emplace(*entities);
    _cues.emplace(*entities);
}

void FightingViewUpdater::Update() {
    // Hold a reference, since an entity may end the session during the update.
    const auto game = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
    // Entities of another session mean nothing in the new one, so drop their views before any are
    // matched.
    if (game != _game.lock()) Clear();
    _game = game;
    if (!game || !game->PredictedFrame()) return;
    const Frames frames = Frames::Of(*game);
    SyncViews(frames);
    for (const ActiveView& view : _views) {
        if (view.Visual) view.Visual->UpdateVisualEntity(frames);
    }
}

void FightingViewUpdater::LateUpdate() {
    const auto game = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
    // The views belong to the session of the last Update. If another one has started since, wait
    // until Update has switched to it.
    if (!game || game != _game.lock() || !game->PredictedFrame()) return;
    const Frames frames = Frames::Of(*game);
    // _hitResults is set and reset together with _cues, so one check covers both.
    if (_cues && GameBehaviour::Instance()) {
        _hitResults->LateUpdate(frames);
        _cues->UpdateOneShotEvents(frames);
        _cues->UpdateDurationalEffects(frames);
    }
    for (const ActiveView& view : _views) {
        if (!view.Visual) continue;
        view.Visual->LateUpdateVisualEntity(frames);
        view.Visual->UpdateUI(frames);
    }
}

void FightingViewUpdater::SyncViews(const Frames& frames) {
    const simulation::Frame& f = *frames.Curr;
    // Mark and sweep: entities found in the frame set the flag again, and views left without it
    // are destroyed.
    for (ActiveView& view : _views) view.IsSeen = false;
    _new.clear();
    for (const auto& [entity, shown] : f.Filter<simulation::View>()) {
        const auto view = std::find_if(_views.begin(), _views.end(), [&](const ActiveView& active) {
            return active.Entity == entity;
        });
        if (view == _views.end()) {
            _new.emplace_back(OrderOf(f, entity), entity);
        } else {
            view->IsSeen = true;
        }
    }
    // Old views go before new ones are made, so a pooled visual returned here can be taken again
    // for a new entity of the same owner.
    for (ActiveView& view : _views) {
        if (!view.IsSeen) DestroyView(view);
    }
    std::erase_if(_views, [](const ActiveView& view) { return !view.IsSeen; });
    // Pairs compare by order first and by entity second, which keeps ties in a fixed order.
    std::sort(_new.begin(), _new.end());
    for (const auto& [order, entity] : _new) {
        CreateView(frames, entity, f.Get<simulation::View>(entity));
    }
}

void FightingViewUpdater::CreateView(const Frames& frames, EntityRef entity,
                                     const simulation::View& view) {
    const simulation::AssetGuid id = view.Current.Id;
    const engine::NodeAsset* const made = TemplateOf(*frames.Curr, id);
    // The template's own component tells whether to use a pool, before any instance exists.
    const auto* const kind = made ? made->Tree().GetComponent<VisualEntityBase>() : nullptr;
    // Add an entry even if there is nothing to show, so that the entity isn't considered again.
    _views.push_back({entity, nullptr, true});
    if (!kind) return;
    const EntityRef owner = OwnerOf(*frames.Curr, entity);
    const engine::Ref<VisualEntityBase> visual =
        kind->UsePools() ? PoolOf(owner, id).Take() : Instantiate(id, owner);
    if (!visual) return;
    visual->SceneNode().SetActive(true);
    visual->Bind(entity, view.Current);
    _views.back().Visual = visual;
    if (VisualEntityManager* const registry = Registry()) {
        registry->RegisterEntity(frames, *visual);
    }
    // Pets are pooled under their owner, so these are the pools in which CreateView will look when
    // this entity's pets appear.
    WarmPools(*frames.Curr, entity);
}

void FightingViewUpdater::WarmPools(const simulation::Frame& f, EntityRef owner) {
    for (const auto& [view, count] : EntityPreloadDiscovery::Discover(f, owner)) {
        const engine::NodeAsset* const made = TemplateOf(f, view);
        const auto* const kind = made ? made->Tree().GetComponent<VisualEntityBase>() : nullptr;
        if (!kind || !kind->UsePools()) continue;
        ViewPool& pool = PoolOf(owner, view);
        // Take all before returning any. Take can hand out an idle visual again, so returning each
        // at once might never raise CountMade to count. If count is 3 and the only visual made so
        // far is idle, three are taken, two of them new.
        std::vector<engine::Ref<VisualEntityBase>> warm;
        while (pool.CountMade() < count) warm.push_back(pool.Take());
        for (const auto& visual : warm) pool.Return(visual);
    }
}

void FightingViewUpdater::DestroyView(ActiveView& view) {
    VisualEntityBase* const visual = view.Visual.Get();
    if (!visual) return;
    // Read from the visual, since its entity may be gone from the frame. It must be the owner that
    // the visual was taken for, or the visual would land in another pool.
    const EntityRef owner = visual->OwnerEntityRef();
    if (VisualEntityManager* const registry = Registry()) registry->UnregisterEntity(*visual);
    if (visual->UsePools()) {
        PoolOf(owner, visual->View().Id).Return(visual);
    } else {
        engine::Destroy(visual->SceneNode());
    }
}

engine::Ref<VisualEntityBase> FightingViewUpdater::Instantiate(simulation::AssetGuid view,
                                                               EntityRef owner) {
    // The view must already be in _templates. CreateView and WarmPools see to that by calling
    // TemplateOf before they use a pool or call this directly.
    const auto loaded = std::find_if(_templates.begin(), _templates.end(),
                                     [&](const LoadedView& one) { return one.View == view; });
    engine::Node& node = engine::Instantiate(loaded->Template.Result()->Tree());
    auto* const visual = node.GetComponent<VisualEntityBase>();
    // Create runs once per instance and receives the owner, so a pooled visual can only serve that
    // same owner again.
    if (GameBehaviour* const fight = GameBehaviour::Instance()) visual->Create(*fight, owner);
    return visual;
}

const engine::NodeAsset* FightingViewUpdater::TemplateOf(const simulation::Frame& f,
                                                         simulation::AssetGuid view) {
    for (const LoadedView& loaded : _templates) {
        if (loaded.View == view) return loaded.Template.Result();
    }
    // Add the entry before looking for the asset, so that a missing view is logged once and not
    // for every entity.
    LoadedView& loaded = _templates.emplace_back(LoadedView{view, {}});
    const auto* const asset = f.FindAsset(simulation::AssetRef<simulation::EntityView>(view));
    if (!asset) {
        engine::Log::Error("Missing view " + view.ToString());
        return nullptr;
    }
    loaded.Template =
        engine::AddressableManager::Instance().LoadAssetAsync<engine::NodeAsset>(asset->Template);
    loaded.Template.Wait();  // usually loaded already, together with the fight
    const engine::NodeAsset* const made = loaded.Template.Result();
    if (!made || !made->Tree().GetComponent<VisualEntityBase>()) {
        engine::Log::Error("The view " + asset->Template + " can't be shown");
    }
    return made;
}

FightingViewUpdater::ViewPool& FightingViewUpdater::PoolOf(EntityRef owner,
                                                           simulation::AssetGuid view) {
    for (const Pool& pool : _pools) {
        if (pool.Owner == owner && pool.View == view) return *pool.Idle;
    }

    // The pool lives behind a pointer, so references returned earlier stay valid when _pools
    // grows.
    _pools.push_back({owner, view,
                      std::make_unique<ViewPool>(ViewPool::Actions{
                          .Create = [=, this] { return Instantiate(view, owner); },
                          .Return =
                              [](engine::Ref<VisualEntityBase>& visual) {
                                  if (visual) visual->SceneNode().SetActive(false);
                              },
                          .Destroy =
                              [](engine::Ref<VisualEntityBase>& visual) {
                                  if (visual) engine::Destroy(visual->SceneNode());
                              }})});
    return *_pools.back().Idle;
}

void FightingViewUpdater::Clear() {
    // DestroyView returns visuals to their pools, so the pools are cleared after it. The templates
    // are released last, once the views made from them have been dropped.
    for (ActiveView& view : _views) DestroyView(view);
    _views.clear();
    _pools.clear();
    for (const LoadedView& loaded : _templates) loaded.Template.Release();
    _templates.clear();
}

void FightingViewUpdater::OnDestroy() {
    _hitResults.reset();
    _cues.reset();
    Clear();
}

}  // namespace fight
