/*
 * Prepares a hero's model when it joins a stage, and then runs a small state machine for its
 * animations. `OnAddedToStage` starts the routine `Build`, which creates the model if there is
 * none yet, enters the first state and reports through `_staged`. From then on, `Enter` switches
 * the state together with its timeline, `Update` advances `_time` and follows successors, and
 * `Show` poses the animator. `ApplyConfig` starts the effects and the state of an event on top of
 * this.
 */
#include "game/frontstage/FrontEndCharacterController.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/figures/AttachmentTransforms.h"
#include "fight/figures/CharacterModelController.h"
#include "fight/figures/Figure.h"
#include "fight/timelines/TimelineController.h"
#include "game/frontstage/FrontEndDirectorConfigs.h"
#include "render/MxCharacterUtil.h"

namespace game {

using engine::Log::Error;

namespace {

/// Prepares the hero's materials. All heroes in the menus are rendered like the first fighter of
/// the left team.
void SetupPresentation(engine::Node& hero) {
    constexpr auto Layer = render::MxFighterRenderingLayerIndex::LeftPrimary;
    if (auto* const timelines = hero.GetComponent<fight::TimelineController>()) {
        timelines->InitGraphicsObjectTemplates(Layer);
    }
    // Call this after `InitModel` has succeeded, because neither the model controller nor its root
    // is checked here.
    render::MxCharacterUtil::InitGraphicsObjectTemplate(
        *hero.GetComponentInChildren<fight::CharacterModelController>()->RuntimeModelRoot(), Layer,
        Layer, nullptr, false, render::MxShaderPrewarmCallPath::FrontEndPresentation);
}

}  // namespace

const FrontEndAnimations::State* FrontEndAnimations::Find(std::string_view name) const {
    // If names are repeated, the first state wins. The result points into `States`, so it is valid
    // as long as that list is unchanged.
    const auto found = std::ranges::find(States, name, &State::Name);
    return found == States.end() ? nullptr : &*found;
}

void FrontEndCharacterController::OnAddedToStage(StagedCallback callback) {
    SceneNode().SetActive(true);
    _staged = std::move(callback);
    StartRoutine(Build());
}

void FrontEndCharacterController::OnRemovedFromStage() { SceneNode().SetActive(false); }

void FrontEndCharacterController::OnDisable() {
    // Forgetting the event lets the same one start afresh when the hero returns.
    _lastEventId.clear();
    if (_timelines) _timelines->StopAll();
    EndStaging(false);
}

void FrontEndCharacterController::EndStaging(bool succeeded) {
    // The member is emptied before the call, so the callback runs once even if it deactivates the
    // hero and `EndStaging` is entered again.
    if (const auto staged = std::exchange(_staged, nullptr)) staged(succeeded ? this : nullptr);
}

engine::Routine FrontEndCharacterController::Build() {
    // A hero who returns with its model skips all loading and goes straight to its first state.
    if (!IsModelLoaded()) {
        const base::Task<> prepared = fight::PrepareFigures(SceneNode());
        auto* const timelines = SceneNode().GetComponent<fight::TimelineController>();
        co_yield engine::Until{
            [=] { return prepared.IsDone() && (!timelines || timelines->IsLoaded()); }};
        if (prepared.Error()) engine::Log::Exception(prepared.Error(), Name());
        // After a failure `_animator` is still null, so the next staging tries to load the model
        // again.
        if (prepared.Error() || !InitModel()) {
            EndStaging(false);
            co_return;
        }
        if (timelines) timelines->Init(nullptr);
        // Set after `Init`, so that a hero disabled while loading doesn't stop timelines that
        // aren't initialized.
        _timelines = timelines;
        SetupPresentation(SceneNode());
    }
    if (AnimController && !AnimController->States.empty()) Enter(AnimController->States[0], 0);
    _animator->Evaluate();  // the camera is about to frame the hero's head and hips
    PlayTimeline(PassiveFeEventName, true);
    EndStaging(true);
}

bool FrontEndCharacterController::InitModel() {
    auto* const model = SceneNode().GetComponentInChildren<fight::CharacterModelController>();
    if (!model) {
        Error("FE character is missing a CharacterModelController component: " + Name());
        return false;
    }
    model->CreateModelForLOD(0);
    engine::Node* const root = model->RuntimeModelRoot();
    if (!root) {
        Error("Model root is null for CharacterModelController: " + Name());
        return false;
    }
    if (auto* const points = root->GetComponentInChildren<fight::AttachmentTransforms>()) {
        points->ResolveTransforms();
    }
    if (auto* const figure = root->GetComponentInChildren<fight::Figure>()) {
        figure->IsSeenFromAhead = true;
    }
    _animator = root->GetComponentInChildren<engine::Animator>();
    if (!_animator) Error("The FE character's model has no animator: " + Name());
    // The animator decides: missing attachment points or a missing figure are tolerated, but
    // without an animator the hero counts as not loaded.
    return IsModelLoaded();
}

engine::Node* FrontEndCharacterController::GetBoneTransform(fight::Bones::Bone bone) const {
    auto* const points = SceneNode().GetComponentInChildren<fight::AttachmentTransforms>();
    return points ? points->GetTransform(bone) : nullptr;
}

void FrontEndCharacterController::ApplyConfig(const FrontEndCharacterConfig& config, bool restart,
                                              bool skipToEnd) {
    if (config.EventId.empty()) return;
    // A repeated event leaves the running animation alone, though `skipToEnd` below still applies
    // to it.
    if (config.EventId != _lastEventId || restart) {
        if (_timelines) _timelines->StopAll();
        // `StopAll` has ended the passive effect too, so it has to be started again.
        PlayTimeline(PassiveFeEventName, true);
        for (const std::string& event : config.VfxTimelineEvents) PlayTimeline(event);
        PlayAnimation(config.AnimState, 0);
        _lastEventId = config.EventId;
        engine::Log::Information(
            base::CompositeFormat("ApplyConfig: EventId = {0} ({1})", config.EventId, Name()));
    }
    if (skipToEnd) SkipToEnd();
}

void FrontEndCharacterController::PlayAnimation(const std::string& state, float crossfade) {
    const auto* const next = AnimController ? AnimController->Find(state) : nullptr;
    // With a crossfade, a state that is already playing goes on undisturbed; without one, it
    // starts again from the beginning.
    if (!_animator || !next || (crossfade > 0 && next == _state)) return;
    Enter(*next, crossfade);
}

void FrontEndCharacterController::SkipToEnd() {
    if (!_state || !AnimController) return;
    // The states may form a cycle.
    for (size_t steps = 0; steps < AnimController->States.size(); ++steps) {
        const auto* const next = AnimController->Find(_state->Then);
        if (!next) break;
        Enter(*next, 0);
    }
}

void FrontEndCharacterController::Enter(const FrontEndAnimations::State& state, float blendTime) {
    if (_state && _timelines) _timelines->Stop(_state->Name);
    _fromClip = _state && blendTime > 0 ? _state->Clip : std::string();
    // Must be read before `_time` is reset. If the old clip was left at 2 s and the blend takes
    // 0.3 s, then 0.1 s later the old clip is shown at 2.1 s and the new one at 0.1 s with a
    // weight of 1/3.
    _fromTime = _time;
    _blendTime = blendTime;
    _state = &state;
    _time = 0;
    PlayTimeline(state.Name, state.Then.empty());
    Show();
}

void FrontEndCharacterController::PlayTimeline(const std::string& event, bool loops) {
    // States and configs may name events for which this hero has no timeline.
    if (!_timelines || !_timelines->HasEvent(event)) return;
    _timelines->Stop(event);
    fight::TimelineController::PlayOptions options;
    if (loops) options.WrapModeOverride = fight::TimelineWrapMode::Loop;
    _timelines->Play(event, options);
}

void FrontEndCharacterController::Update() {
    // The animation states may be unloaded before the hero.
    if (!_state || !_animator || !AnimController) return;
    _time += engine::Time().delta;
    if (!_state->Then.empty() && _time >= _animator->LengthOf(_state->Clip)) {
        if (const auto* const next = AnimController->Find(_state->Then)) {
            // The blend time belongs to the state being entered, not to the one that has ended.
            Enter(*next, next->BlendTime);
        }
    }
    Show();
}

void FrontEndCharacterController::Show() const {
    // Without a clip to blend from, this returns early, so a blend time of 0 is never a divisor
    // below.
    if (_fromClip.empty() || _time >= _blendTime) return _animator->Play(_state->Clip, _time);
    _animator->Blend(_fromClip, _fromTime + _time, _state->Clip, _time, _time / _blendTime);
}

}  // namespace game
