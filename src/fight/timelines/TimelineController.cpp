/*
 * Plays timelines for named events with players from pools. `OnCreate` starts to load the
 * templates, `Init` waits for them and fills the pools, `Play` takes a player, places it and lists
 * it in `_activePlayers`, and `LateUpdateController` gives ended players back. The visible part
 * and the sound of an event have separate pools but share one run ID, by which both are stopped or
 * changed. A pool may reuse a player that still plays, so an entry in the list counts only while
 * its player still belongs to the entry's run.
 */
#include "fight/timelines/TimelineController.h"

#include <algorithm>
#include <cmath>

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "engine/assets/AddressableManager.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "engine/graphics/Renderer.h"
#include "fight/audio/AudioController.h"
#include "fight/figures/AttachmentTransforms.h"
#include "fight/timelines/TimelineRuntimeManager.h"
#include "render/MxCharacterUtil.h"
#include "render/characters/MxCharacterVfxProperties.h"
#include "render/pipeline/MxRendererWorldContext.h"

namespace fight {

using engine::Node, engine::Vector3;

namespace {
constexpr const char* RenderersEnabledKey = "Diagnostic TimelineControllerVfxRenderersEnabled";
}  // namespace

// Prefers a free player. If there is none, it stops the one that was taken first, as new ones are
// added at the end of `Active`: with two instances, a third call gets the first player again.
// Returns null if no player is left in either list.
TimelinePlayer* TimelineController::RuntimeEvent::Take() {
    const auto isLost = [](const engine::Ref<TimelinePlayer>& player) { return !player; };
    // Players can be destroyed from outside, for example together with a node to which they were
    // attached.
    std::erase_if(Inactive, isLost);
    std::erase_if(Active, isLost);
    engine::Ref<TimelinePlayer> taken;
    if (!Inactive.empty()) {
        taken = Inactive.back();
        Inactive.pop_back();
    } else if (!Active.empty()) {
        taken = Active.front();
        // Removed before `Stop`, because `OnStopped` may start the same event again and would
        // otherwise be given this same player.
        Active.erase(Active.begin());
        taken->Stop();
        // The previous run may have left the player attached to another node.
        if (Home) taken->SceneNode().SetParent(Home.Get(), false);
    } else {
        return nullptr;
    }
    Active.push_back(taken);
    return taken.Get();
}

void TimelineController::RuntimeEvent::Release(TimelinePlayer& player) {
    // A player that isn't in `Active` has already been given back or was never taken. Returning
    // here keeps it from getting into `Inactive` twice.
    if (!std::erase_if(Active, [&](const auto& active) { return active == &player; })) return;
    player.SceneNode().SetActive(false);
    // The pool's node is gone if its controller was deinitialized while another controller still
    // listed the player. There is nowhere to return it to then.
    if (!Home) return engine::Destroy(player.SceneNode());
    player.SceneNode().SetParent(Home.Get(), false);
    Inactive.emplace_back(player);
}

void TimelineController::OnCreate() {
    _controllerID = TimelineRuntimeManager::Get().RegisterController(*this);
    const auto load = [](const TimelineEvent& event, std::vector<LoadedEvent>& into) {
        const bool isKnown = std::ranges::any_of(into, [&](const LoadedEvent& loaded) {
            return loaded.Event.EventName == event.EventName;
        });
        // The first entry with a name wins, so the order of the calls below sets the priority:
        // overrides, then the controller's own events, then those of `VfxEvents`.
        if (isKnown || event.EventName.empty() || event.PlayerAsset.empty()) return;
        into.push_back(
            {event, engine::AddressableManager::Instance().LoadAssetAsync<engine::NodeAsset>(
                        event.PlayerAsset)});
    };
    std::vector<TimelineEvent> own = Events;
    if (VfxEvents) own.insert(own.end(), VfxEvents->Events.begin(), VfxEvents->Events.end());
    if (const auto* overrides = SceneNode().GetComponent<TimelineControllerOverrideComponent>()) {
        for (const auto& [name, asset] : overrides->EventOverrides) {
            const auto base = std::ranges::find(own, name, &TimelineEvent::EventName);
            // An override replaces only the asset. If the event is known with 3 instances, it
            // keeps 3, otherwise it gets 1.
            load({name, asset, base == own.end() ? 1 : base->NumInstances}, _loaded);
        }
    }
    for (const TimelineEvent& event : own) load(event, _loaded);
    if (const auto* const audio = SceneNode().GetComponent<AudioController>()) {
        // Sounds have their own list, as otherwise a sound with the name of a visible event would
        // be skipped as known.
        for (const TimelineEvent& event : audio->Events) load(event, _loadedSounds);
    }
}

void TimelineController::OnDestroy() {
    // The players must be gone before the templates from which they were made are released below.
    DeInit();
    // Unlike `Get` in `OnCreate`, this may return null, if the manager no longer exists.
    if (auto* const manager = TimelineRuntimeManager::Instance()) {
        manager->UnregisterController(*this);
    }
    for (std::vector<LoadedEvent>* const events : {&_loaded, &_loadedSounds}) {
        for (const LoadedEvent& loaded : *events) loaded.Template.Release();
        events->clear();
    }
}

bool TimelineController::IsLoaded() const {
    const auto isDone = [](const LoadedEvent& loaded) { return loaded.Template.Done(); };
    // Without any events this is true at once. `Init` also works earlier, but then blocks until
    // the templates are there.
    return std::ranges::all_of(_loaded, isDone) && std::ranges::all_of(_loadedSounds, isDone);
}

void TimelineController::Init(TimelineController* baseSet) {
    // Makes repeated calls possible: the old players and pools are removed before new ones are
    // made.
    DeInit();
    _moves = Node::Create("Moves: " + Name());
    _speed = 1;
    _activePlayers.reserve(16);
    AddEvents(_loaded, _events);
    AddEvents(_loadedSounds, _sounds);
    if (baseSet) {
        // The base set comes last, because `AddEvents` skips names that exist already. It thus
        // only fills the gaps, with players that belong to this controller.
        AddEvents(baseSet->_loaded, _events);
        AddEvents(baseSet->_loadedSounds, _sounds);
    }
    // The setting is stored globally, so players that were made after it was switched off have to
    // be adapted here.
    if (!GetGlobalDiagnosticParticleSystemRenderersEnabled()) {
        SetDiagnosticParticleSystemRenderersEnabled(false);
    }
}

void TimelineController::DeInit() {
    StopAll();
    // Returns the stopped players to their pools, and so below `_moves`. Those attached to other
    // nodes would otherwise survive the destruction of that node.
    LateUpdateController();
    if (_moves) engine::Destroy(*_moves);
    _moves = nullptr;
    _events.clear();
    _sounds.clear();
}

// Makes a pool for each event whose name `into` doesn't contain yet. It waits for the templates,
// and removes from `events` those that turn out to be unusable, which also changes the list of a
// base set.
void TimelineController::AddEvents(std::vector<LoadedEvent>& events, RuntimeEvents& into) {
    const auto directorOf = [](const LoadedEvent& event) {
        const engine::NodeAsset* const made = event.Template.Result();
        // A template counts as loaded only if there is a director on its topmost node.
        return made ? made->Tree().GetComponent<TimelineDirector>() : nullptr;
    };
    // Remove templates that can't be loaded, so that the error is logged only once even if several
    // controllers share the event.
    std::erase_if(events, [&](const LoadedEvent& loaded) {
        loaded.Template.Wait();
        if (directorOf(loaded)) return false;
        engine::Log::Error("Failed to load player from addressables; event = " +
                           loaded.Event.EventName + "; owner = " + Name());
        loaded.Template.Release();
        return true;
    });
    for (const LoadedEvent& loaded : events) {
        const TimelineEvent& event = loaded.Event;
        if (into.contains(event.EventName)) continue;
        auto runtime = std::make_shared<RuntimeEvent>(event.EventName, directorOf(loaded), _moves);
        // Even a count of 0 or less gives one player, so each event in the map can be played.
        const int count = std::clamp(event.NumInstances, 1, TimelineEvent::MaxNumInstances);
        runtime->Inactive.reserve(static_cast<size_t>(count));
        runtime->Active.reserve(static_cast<size_t>(count));
        for (int i = 0; i < count; ++i) {
            // Activate the player for a moment so that its components initialize.
            Node& node = engine::Instantiate(loaded.Template.Result()->Tree(), _moves.Get());
            node.SetActive(true);
            runtime->Inactive.emplace_back(node.GetOrAddComponent<TimelinePlayer>());
            node.SetActive(false);
        }
        into.emplace(event.EventName, std::move(runtime));
    }
}

// `timeline` is the name of the template and not that of the event. Sounds aren't searched. The
// result points into the template, so it mustn't be kept after the template is released.
const HitMarker* TimelineController::GetMarker(std::string_view timeline,
                                               std::string_view marker) const {
    for (const auto& [name, event] : _events) {
        if (event->Template->Name() != timeline) continue;
        for (const HitMarker& hit : event->Template->HitMarkers) {
            if (hit.Name == marker) return &hit;
        }
    }
    return nullptr;
}

// The players come from the pools of this controller, but the run is listed at `target`. It
// therefore has to be found, stopped and updated there. Returns the ID for none if neither a
// visible part nor a sound could be played.
TimelineInstanceID TimelineController::Play(TimelineController& target, std::string_view event,
                                            const PlayOptions& options) {
    const auto run = TimelineInstanceID::GetNext(target._controllerID);
    const bool isSeen = Play(target, _events, event, run, options);
    // The callbacks are left out so that they run for the visible part alone. Without `Transform`,
    // the sound is placed at the target itself.
    PlayOptions sound;
    sound.StartTime = options.StartTime;
    sound.Bindings = options.Bindings;
    sound.UpdateImmediately = options.UpdateImmediately;
    sound.EvenIfHidden = options.EvenIfHidden;
    sound.Tag = options.Tag;
    // Slow motion doesn't affect sounds: `SetPlaybackSpeed` sets them to 1, too.
    sound.IgnoreSpeedModifier = true;
    sound.WrapModeOverride = options.WrapModeOverride;
    const bool isHeard = Play(target, _sounds, event, run, sound);
    if (isHeard) {
        // The call above has just added the entry of the sound, so it is the last one.
        // `Accompanies` lets `LateUpdateController` stop the sound when the visible part is over.
        target._activePlayers.back().IsSound = true;
        target._activePlayers.back().Accompanies = isSeen;
    }
    return isSeen || isHeard ? run : TimelineInstanceID();
}

bool TimelineController::Play(TimelineController& target, const RuntimeEvents& events,
                              std::string_view event, TimelineInstanceID run,
                              const PlayOptions& options) {
    const auto found = events.find(event);
    if (found == events.end()) return false;
    TimelinePlayer* const player = found->second->Take();
    if (!player || !player->Director()) return false;
    // Set before `Place`, which reads it to choose the scale.
    player->IsMirrored = options.IsMirrored;
    player->BindExternalObjects(target.SceneNode(), options.Bindings);
    if (options.OnStarted) options.OnStarted(*player);
    Place(*player, target, options);
    // Only the target's own switch is checked, so a hidden node above it doesn't make the player
    // wait.
    const bool waits = !options.EvenIfHidden && !target.SceneNode().ActiveSelf();
    player->Play({.Run = run,
                  .Time = options.StartTime,
                  .Paused = waits,
                  .ShowsAtOnce = options.UpdateImmediately,
                  .WrapMode = options.WrapModeOverride,
                  .OnStopped = options.OnStopped});
    player->Director()->SetSpeed(options.IgnoreSpeedModifier ? 1 : _speed);
    // The entry shares ownership of the pool, so the player can still be released after this
    // controller has cleared its events.
    target._activePlayers.push_back(
        {run, found->second, *player, options.Tag, options.IgnoreSpeedModifier});
    return true;
}

// There are three cases. Without `Transform` the player takes the target's position and rotation.
// Without a parent or a relative transform the offsets are used as position and rotation in the
// world. Otherwise `PlaceObject` works them out relative to the parent.
void TimelineController::Place(TimelinePlayer& player, const TimelineController& target,
                               const PlayOptions& options) const {
    Node& node = player.SceneNode();
    // Both are needed: a mirrored player whose timeline doesn't copy the negative scale keeps an x
    // of 1.
    const bool isFlipped = player.CopyCharacterNegativeScale && player.IsMirrored;
    const Vector3 usualScale{isFlipped ? -1.f : 1.f, 1, 1};
    if (!options.Transform) {
        node.SetPosition(target.SceneNode().Position());
        node.SetRotation(target.SceneNode().Rotation() *
                         engine::Quaternion::Euler(player.GetRotationOffset()));
        return node.SetLocalScale(usualScale);
    }
    const TimelinePlayerTransformParameters& place = *options.Transform;
    const Vector3 scale = place.LocalScaleOverride.value_or(usualScale);
    if (!place.Parent || !place.OffsetRelativeTransform) {
        node.SetPosition(place.PositionOffset);
        node.SetRotation(engine::Quaternion::Euler(place.RotationOffset));
        return node.SetLocalScale(scale);
    }
    AttachmentUtils::PlaceObject(node, *place.Parent, *place.OffsetRelativeTransform,
                                 place.PositionOffset, place.RotationOffset,
                                 place.ParentPositionOffsetOverride);
    node.SetLocalScale(AttachmentUtils::ClampToMinScale(scale, 0.001f));
    // Leaves the player where it was placed, but from then on it no longer moves with the parent.
    if (!place.Attach) node.SetParent(_moves.Get());
}

// If the event plays several times, this is the run that started first, since entries are added at
// the end. The ID for none is returned if it doesn't play, and `ForEachPart` rejects that.
TimelineInstanceID TimelineController::Find(std::string_view event) const {
    const auto found = std::ranges::find_if(_activePlayers, [&](const ActivePlayer& active) {
        return active.Event->Name == event && active.IsLive();
    });
    return found == _activePlayers.end() ? TimelineInstanceID() : found->Run;
}

// The visible part is listed before its sound, so it leads as long as it is live. After that, or
// if there never was one, the sound leads.
const TimelinePlayer* TimelineController::LeaderOf(TimelineInstanceID run) const {
    const auto found = std::ranges::find_if(_activePlayers, [&](const ActivePlayer& active) {
        return active.Run == run && active.IsLive();
    });
    return found == _activePlayers.end() ? nullptr : found->Player.Get();
}

// Calls `act` for the visible part and the sound of a run, as far as they are live. Returns false
// without a call if there are none, which includes the ID for none.
template <class F>
bool TimelineController::ForEachPart(TimelineInstanceID run, F&& act) {
    if (!run || !LeaderOf(run)) return false;
    // `OnStopped` may start new runs, which invalidates iterators.
    for (size_t i = 0; i < _activePlayers.size(); ++i) {
        // Checked again for each part, as the call for the previous one may have changed the state
        // of this one. Runs started meanwhile have other IDs and aren't touched.
        if (_activePlayers[i].Run == run && _activePlayers[i].IsLive()) {
            act(*_activePlayers[i].Player);
        }
    }
    return true;
}

void TimelineController::Stop(std::string_view event) { Stop(Find(event)); }

bool TimelineController::Stop(TimelineInstanceID run) {
    return ForEachPart(run, [](TimelinePlayer& player) { player.Stop(); });
}

void TimelineController::Interrupt(std::string_view event) { Interrupt(Find(event)); }

bool TimelineController::Interrupt(TimelineInstanceID run) {
    return ForEachPart(run, [](TimelinePlayer& player) { player.Interrupt(); });
}

// Goes backwards so that runs which `OnStopped` adds at the end aren't stopped as well: with three
// entries the indexes are 2, 1 and 0, and a new entry at 3 is never reached.
void TimelineController::StopAll() {
    // `OnStopped` may start new runs, which invalidates iterators.
    for (size_t i = _activePlayers.size(); i-- > 0;) {
        if (_activePlayers[i].IsLive()) _activePlayers[i].Player->Stop();
    }
}

void TimelineController::StopAll(int tag) {
    for (size_t i = _activePlayers.size(); i-- > 0;) {
        // A sound has the tag of its event, so both parts of a run match.
        if (_activePlayers[i].Tag == tag && _activePlayers[i].IsLive()) {
            _activePlayers[i].Player->Stop();
        }
    }
}

// Hides looping timelines, which `UnpauseAll` can show again, and ends the others for good.
void TimelineController::PauseAll() {
    for (size_t i = _activePlayers.size(); i-- > 0;) {
        if (!_activePlayers[i].IsLive()) continue;
        TimelinePlayer& player = *_activePlayers[i].Player;
        // The leader decides for the whole run, so a sound is treated like its visible part. Going
        // backwards matters here: the sound comes first, while its leader is still live. The
        // leader can't be null, since this entry is live itself.
        if (LeaderOf(_activePlayers[i].Run)->IsLooping()) {
            player.SceneNode().SetActive(false);
        } else {
            player.Stop();
        }
    }
}

void TimelineController::UnpauseAll() {
    for (const ActivePlayer& active : _activePlayers) {
        if (active.IsLive()) active.Player->SceneNode().SetActive(true);
    }
}

void TimelineController::SetPlaybackSpeed(float speed) {
    // Kept for players that `Play` starts later.
    _speed = speed;
    for (const ActivePlayer& active : _activePlayers) {
        if (!active.IsLive()) continue;
        active.Player->Director()->SetSpeed(active.IgnoreSpeedModifier ? 1 : speed);
    }
}

// Moves the first live run of the event to a time and holds it there. It stands still until
// `SetPlaybackSpeed` gives it a speed again.
void TimelineController::SetActivePlayerTime(std::string_view event, float seconds) {
    ForEachPart(Find(event), [&](TimelinePlayer& player) {
        player.Director()->SetTime(seconds);
        player.Director()->SetSpeed(0);
    });
}

bool TimelineController::SetManualUpdateMode(TimelineInstanceID run, bool enabled) {
    return ForEachPart(
        run, [&](TimelinePlayer& player) { player.Director()->SetManualUpdateMode(enabled); });
}

bool TimelineController::SetNormalizedTimeAndEvaluate(TimelineInstanceID run, float share) {
    return ForEachPart(run, [&](TimelinePlayer& player) {
        player.Director()->SetNormalizedTimeAndEvaluate(share);
    });
}

render::MxFighterRenderingLayerIndex TimelineController::GetDefaultRenderingLayer(
    std::string_view event, render::MxFighterRenderingLayerIndex fighter) {
    // For example, "kick_hit" and "kick_hit_heavy" are hits, but "hit_heavy" isn't, as it lacks
    // the underscore in front.
    const bool isHit = event.find("_hit_") != event.npos || event.ends_with("_hit") ||
                       event == "block" || event == "on_impact";
    return isHit ? render::MxFighterRenderingLayerIndex::Contact : fighter;
}

// Prepares the pooled players of the visible events for the side on which the fighter stands. It
// has to follow `Init`, since there are no players before.
void TimelineController::InitGraphicsObjectTemplates(render::MxFighterRenderingLayerIndex fighter) {
    using enum render::MxShaderPrewarmCallPath;
    const bool isInMenu =
        render::MxRendererWorldContext::StateId() == render::MxRendererWorldStateId::FrontEnd;
    const auto callPath = isInMenu ? FrontEndTimeline : TimelineTeamSide;
    const auto layer = static_cast<render::MxRenderingLayerIndex>(fighter);
    const auto* const poses =
        SceneNode().GetComponentInChildren<render::MxCharacterPosesComponent>(true);
    using Provider = render::MxCharacterVfxPropertiesProvider;
    if (auto* const provider = SceneNode().GetComponentInChildren<Provider>(true)) {
        Provider::SetProvider(layer, provider);
    }
    for (const auto& [name, event] : _events) {
        // Includes players in use, which return to the pool later and aren't prepared again by
        // `Play`.
        for (const auto* const players : {&event->Inactive, &event->Active}) {
            for (const auto& player : *players) {
                if (!player) continue;
                if (player->CopyCharacterNegativeScale) {
                    // Set before the call below, which is given the value.
                    player->IsMirrored = render::MxRenderingLayerMask::IsRightSide(layer);
                }
                render::MxCharacterUtil::InitGraphicsObjectTemplate(
                    player->SceneNode(), GetDefaultRenderingLayer(name, fighter), fighter, poses,
                    player->IsMirrored, callPath);
            }
        }
    }
}

// Adds to `roots` without clearing it. Players in use and those of sounds are left out.
void TimelineController::CollectPooledPlayerRoots(std::vector<engine::Node*>& roots) const {
    for (const auto& [name, event] : _events) {
        for (const auto& player : event->Inactive) {
            if (player) roots.push_back(&player->SceneNode());
        }
    }
}

bool TimelineController::GetGlobalDiagnosticParticleSystemRenderersEnabled() {
    // The renderers are enabled unless a 0 has been stored.
    return engine::Preferences::GetInt(RenderersEnabledKey, 1) != 0;
}

void TimelineController::SetGlobalDiagnosticParticleSystemRenderersEnabled(bool enabled) {
    // Stored for controllers that are initialized later, while the loop changes those that exist
    // now.
    engine::Preferences::SetInt(RenderersEnabledKey, enabled ? 1 : 0);
    for (auto* const controller : engine::World::Current().FindAll<TimelineController>()) {
        controller->SetDiagnosticParticleSystemRenderersEnabled(enabled);
    }
}

void TimelineController::SetDiagnosticParticleSystemRenderersEnabled(bool enabled) {
    for (const auto& [name, event] : _events) {
        // Free players are changed too, as `Play` doesn't set this when it takes one.
        for (const auto* const players : {&event->Inactive, &event->Active}) {
            for (const auto& player : *players) {
                if (!player) continue;
                for (auto* const renderer :
                     player->SceneNode().GetComponentsInChildren<engine::Renderer>(true)) {
                    renderer->SetEnabled(enabled);
                }
            }
        }
    }
}

void TimelineController::GetDebugString(std::string& text) const {
    for (const ActivePlayer& active : _activePlayers) {
        // A sound with a visible part would only repeat the line of its run.
        if (!active.Player || active.Accompanies) continue;
        const TimelineDirector& director = *active.Player->Director();
        const double share = director.Duration > 0 ? director.Time() / director.Duration : 0;
        // The time is shown in frames at 60 per second, so 0.5 seconds appear as 30.00, followed
        // by the share of the duration.
        text += base::CompositeFormat("[{0}]{1} {2:0.00}({3:0.00}), {4} ", active.Run.InstanceID,
                                      base::ReplaceAll(director.Name(), "(Clone)", ""),
                                      director.Time() * 60., share, director.IsPlaying());
        if (active.IsSound) text += "(AUDIO-ONLY) ";
        if (!active.Player->SceneNode().ActiveInHierarchy()) text += "PAUSED";
        // The player has a run, but no longer this one, because the pool has given it to a newer
        // one.
        if (active.Player->Run() && !active.IsLive()) text += "EVICTED";
        text += "\n";
    }
}

// Ends sounds whose visible part is over, then drops the entries that are done and returns their
// players. Until it runs, a stopped player stays in the `Active` list of its pool.
void TimelineController::LateUpdateController() {
    for (size_t i = 0; i < _activePlayers.size(); ++i) {
        const ActivePlayer& active = _activePlayers[i];
        // A sound that leads its run has no live visible part before it. `Accompanies` spares
        // sounds that were played on their own from the start.
        const bool isAlone = active.IsLive() && LeaderOf(active.Run) == active.Player.Get();
        if (active.Accompanies && isAlone) active.Player->Stop();
    }
    std::erase_if(_activePlayers, [](const ActivePlayer& active) {
        if (!active.Player) return true;
        // If the player already plays another run, only this entry goes. Releasing the player
        // would hide it in the middle of the new run, which has its own entry.
        if (active.Player->IsPlaying()) return active.Player->Run() != active.Run;
        // If two entries refer to the same stopped player, the second call has no effect.
        active.Event->Release(*active.Player);
        return true;
    });
}

}  // namespace fight
