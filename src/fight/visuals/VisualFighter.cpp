/*
 * Turns the simulation's state of a fighter into what is seen and heard of him. In each displayed
 * frame `UpdateVisualEntity` reads the latest two simulation frames into `_prev` and `_curr`,
 * blends them where that makes sense and passes one of them to `Apply`. That drives the node, the
 * state machine, the figure, the timelines and the sound, and then stores the data in `_shown`.
 * The next frame is compared with `_shown`, and the state queries answer from it. Health and
 * status icons take another path: events are collected and published in `UpdateUI`.
 */
#include "fight/visuals/VisualFighter.h"

#include "engine/audio/AudioGlobal.h"
#include "engine/core/Node.h"
#include "fight/figures/Figure.h"
#include "fight/visuals/GameBehaviour.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/effects/PresentedEffects.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/Pets.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/model/Events.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/model/Strings.h"
#include "simulation/variables/VariableConstants.h"

namespace fight {

using engine::Vector3;
namespace Variable = simulation::VariableConstants;

namespace {

// Indexed by the zero-based number of the special, so the order matters.
constexpr simulation::AssetRef<simulation::VariableDef> SpecialEnergies[] = {
    Variable::special1_energy, Variable::special2_energy, Variable::special3_energy};

template <size_t Count>
bool IsOneOf(simulation::FightingEntityState state,
             const simulation::FightingEntityState (&states)[Count]) {
    return std::find(std::begin(states), std::end(states), state) != std::end(states);
}

}  // namespace

using enum simulation::FightingEntityState;

// This and the following state queries use the state last shown. They agree with the picture, even
// where the simulation is already ahead of it.
bool VisualFighter::IsAttacking() const { return _shown.State == Attack; }
bool VisualFighter::IsBlocking() const { return IsOneOf(_shown.State, {Block, BlockReact}); }
bool VisualFighter::IsHitReacting() const {
    return IsOneOf(_shown.State,
                   {HitReact, HitReactFallLoop, HitReactFallLand, HitReactWall, Stagger});
}
bool VisualFighter::IsDashing() const { return IsOneOf(_shown.State, {Dash, DashLoop}); }
bool VisualFighter::IsTaggingInOffensively() const {
    return IsOneOf(_shown.State, {TagInRelease, TagInIntroLoop, TagIn});
}
bool VisualFighter::IsTaggingIn() const {
    return IsTaggingInOffensively() || _shown.State == TagInDefensive;
}
bool VisualFighter::IsTaggingOut() const {
    return IsOneOf(_shown.State, {TagOut, TagOutDeathOutro, PreTagOut});
}
bool VisualFighter::IsBenched() const { return _shown.State == Bench; }
bool VisualFighter::IsDead() const { return IsOneOf(_shown.State, {Dead, DeadIdle}); }
bool VisualFighter::IsFalling() const {
    return IsOneOf(_shown.State, {JumpFallLoop, HitReactFallLoop});
}
bool VisualFighter::IsLanded() const { return IsOneOf(_shown.State, {JumpLand, HitReactFallLand}); }
bool VisualFighter::IsValidCameraTarget() const {
    return SceneNode().ActiveSelf() && !IsTaggingOut();
}

// Unlike the state queries above, this asks the simulation's frame, and is false if there is none.
bool VisualFighter::IsChargingAttack() const {
    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    return f && simulation::FightingUtils::IsChargingAttack(*f, EntityRef());
}

bool VisualFighter::CanUseChargeAction() const {
    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    return f && simulation::FightingUtils::CanUseChargeAction(ForQuery(*f), EntityRef());
}

float VisualFighter::GetEnergyRequiredForSpecial(int index) const {
    // An index outside 0 to 2 costs 0 instead of reading past the table.
    if (index < 0 || index >= static_cast<int>(std::size(SpecialEnergies))) return 0;
    return GetVariableFloat(LattixUtils::GetVerifiedFrame(), SpecialEnergies[index]);
}

// Returns nothing if the animation, the bone or the frame is unknown. The clips are available only
// between `OnPostInit` and `OnPostDeInit`.
std::optional<Vector3> VisualFighter::TryGetBoneOffset(std::string_view anim, std::string_view bone,
                                                       int frame) const {
    const auto clip = _clips.find(anim);
    if (clip == _clips.end()) return {};
    const auto* const positions = clip->second->TryGetBoneAnimData(bone);
    if (!positions) return {};
    const auto position = clip->second->TryGetBonePosition(*positions, frame);
    return position ? std::optional(ToEngine(*position)) : std::nullopt;
}

std::string VisualFighter::CharacterName() const {
    return _presentable ? _presentable->CharacterName : "";
}

TimelineController* VisualFighter::GetCommonTimelineLib(GameBehaviour& fight) {
    return fight.GlobalHitTimelinesLib();
}

void VisualFighter::OnPostAwake() {
    // Made once for each object and kept when it is reused from a pool, whereas `OnPostInit` runs
    // again for each new entity.
    _stateMachine = std::make_unique<VisualFighterStateMachine>(*this, VisualFighterStates());
    _stateMachine->RegisterIdleState<VisualEntityStateIdle>();
}

void VisualFighter::OnPostInitModel() {
    // Looked up again after each `InitModel`, since the figure may belong to the model that was
    // just created.
    _figure = SceneNode().GetComponentInChildren<fight::Figure>(true);
}

void VisualFighter::OnPostInit(const Frames& frames) {
    const simulation::Frame& f = *frames.Curr;
    if (const auto* own = f.TryGet<simulation::FighterPresentableComponent>(EntityRef())) {
        _presentable = f.FindAsset(own->Presentable);
    }
    const auto* const base = f.TryGet<simulation::BaseStatsComponent>(EntityRef());
    if (const auto* const stats = base ? f.FindAsset(base->BaseStats) : nullptr) {
        // Starts from an empty list of costs, so a reused object doesn't append to those of its
        // former entity.
        _characterStats.emplace();
        _characterStats->NumSpecials = stats->NumSpecials;
        // `NumSpecials` may exceed the table: with 5 specials only three costs are listed. They
        // are read from the frame given here, in which the entity is known to be.
        for (int i = 0; i < std::min<int>(stats->NumSpecials, std::size(SpecialEnergies)); ++i) {
            _characterStats->EnergyCostForSpecials.push_back(
                GetVariableFloat(&f, SpecialEnergies[i]));
        }
    }
    const auto* const anim = f.TryGet<simulation::AnimComponent>(EntityRef());
    if (const auto* const info = anim ? f.FindAsset(anim->Info) : nullptr) {
        for (const simulation::AnimMapping& mapping : info->Mapping) {
            if (const auto* clip = f.FindAsset(mapping.AnimSimData)) {
                _clips[mapping.AnimState] = clip;
            }
        }
    }
    // Assigning the subscription replaces that of an earlier `OnPostInit`. The event is raised for
    // all fighters, so the handler filters by entity.
    _iconsDestroyed = simulation::Runners::Instance().OnEvent<simulation::EventUIIconDestroyed>(
        [this](const simulation::EventUIIconDestroyed& event, const simulation::Session& game) {
            if (event.Entity != EntityRef()) return;
            // The asset may be missing. The effect is then still added, with an empty icon and a
            // neutral badge.
            const auto* const icon = game.PredictedFrame()->FindAsset(event.Data);
            _statusEffects.Add({.ID = event.Data.Id.Value,
                                .NormalizedTimeRemaining = event.Progress.ToFloat(),
                                .Icon = icon ? icon->Icon : "",
                                .BadgeType = icon ? static_cast<StatusBadgeType>(icon->Type)
                                                  : StatusBadgeType::NEUTRAL,
                                .IsDestroyed = true});
        },
        simulation::FIGHT_RUNNER);
    // Subscribers receive a pointer to the same list each time. The notification only tells them
    // to read it again.
    _statusEffectsSubject.OnNext(&_statusEffects);
}

void VisualFighter::OnPostDeInit() {
    _clips.clear();
    _presentable = nullptr;
    // The handler refers to this object, which may be bound to another entity next, so the
    // subscription ends here.
    _iconsDestroyed = {};
    _syncedEventListeners.clear();
}

void VisualFighter::FlushAnimationPose() {
    if (_figure) _figure->Evaluate();
}

void VisualFighter::OnMatchStart() {
    const auto onResource = [this](const simulation::EventResourceChanged& event) {
        if (event.Entity != EntityRef()) return;
        const float value = event.Value.ToFloat();
        if (event.Variable == Variable::hp) _health.OnNext(value);
        if (event.Variable == Variable::max_hp) _maxHealth.OnNext(value);
        if (event.Variable == Variable::Resource_WhiteHealth) _whiteHealth.OnNext(value);
    };
    // Dropping the old listener keeps a second match start from publishing each change twice.
    _syncedEventListeners.clear();
    _syncedEventListeners.push_back(
        std::make_unique<SyncedEventListener<simulation::EventResourceChanged>>(onResource));
    const simulation::Frame* const f = FirstFrame();
    // The starting values are published at once. Later changes wait in the listener until
    // `UpdateUI` finds that their tick is displayed, so the bars move together with the hit on
    // screen.
    _health.OnNext(GetVariableFloat(f, Variable::hp));
    _maxHealth.OnNext(GetVariableFloat(f, Variable::max_hp));
    _whiteHealth.OnNext(0);
}

void VisualFighter::SetPortraitState(CharacterPortraitState state) {
    if (std::exchange(_portraitState, state) == state) return;
    // The first state has the value 0 and stands for no index. A state of 1 gives index 0, a state
    // of 3 gives index 2.
    const int index = static_cast<int>(state) - 1;
    _portraitIndex.OnNext(index < 0 ? std::nullopt : std::optional(index));
}

void VisualFighter::EnableOverrideEntityUpdate(bool enable) {
    if (std::exchange(_overrideEntityUpdate, enable) == enable) return;
    if (enable) {
        // Nothing else ends a hit freeze or slow motion while updates are off.
        if (auto* const timelines = TimelineController()) timelines->SetPlaybackSpeed(1);
        return;
    }
    const simulation::Session* const game = LattixUtils::GetLattixGame();
    // Catches up at once, so that the fighter doesn't remain where the override left him until the
    // next update.
    if (game && game->PredictedFrame()) UpdateVisualEntity(Frames::Of(*game));
}

// Fills an object that is reused between frames, so optional values must be reset as well.
// `FadingAnimTime` may stay stale, since it is used only while `FadingAnimName` isn't empty.
void VisualFighter::Read(const simulation::Frame& f, PresFrameData& data) const {
    const auto seconds = [&f](simulation::FP frames) {
        // At 60 updates per second, 30 frames become 0.5 seconds.
        return frames.ToFloat() / static_cast<float>(f.UpdateRate());
    };
    const auto name = [&f](const simulation::RuntimeAnimState& state, std::string& text) {
        const auto* const asset = f.FindAsset(state.Name);
        // Takes the part after the last slash, so "anims/fox/Jab" gives "Jab". Without a slash
        // `rfind` returns `npos`, which wraps to 0 when 1 is added, and the whole path is used.
        text = asset ? std::string_view(asset->Path).substr(asset->Path.rfind('/') + 1) : "";
    };
    const auto& transform = f.Get<simulation::Transform3D>(EntityRef());
    data.Position = ToEngine(transform.Position);
    data.Rotation = ToEngine(transform.Rotation);
    const auto& machine = f.Get<simulation::FighterStateMachineComponent>(EntityRef());
    data.State = machine.State;
    data.StateStartPosition = ToEngine(machine.Context.StartPosition);
    const auto& anim = f.Get<simulation::AnimComponent>(EntityRef());
    // During a transition the animation that comes in counts as the shown one, and the current
    // state below as the one that fades out.
    const simulation::RuntimeAnimState& shown = simulation::Anim::GetNextOrCurrentState(anim);
    name(shown, data.AnimName);
    data.AnimTime = seconds(shown.ElapsedFrames);
    const auto* const transition = f.TryGet<simulation::AnimTransitionComponent>(EntityRef());
    data.FadingAnimName.clear();
    data.AnimTransitionTime = data.AnimTransitionDuration = 0;
    if (transition && simulation::Anim::IsInTransition(anim)) {
        name(anim.CurrentState, data.FadingAnimName);
        data.FadingAnimTime = seconds(anim.CurrentState.ElapsedFrames);
        data.AnimTransitionTime = seconds(transition->ElapsedFrames);
        data.AnimTransitionDuration = seconds(transition->DurationFrames);
    }
    data.IsFrozen = f.Has<simulation::FreezeComponent>(EntityRef());
    const auto* const movement = f.TryGet<simulation::MovementComponent>(EntityRef());
    data.Teleported = movement && movement->Teleported;
    data.TimeModifier = f.TimeModifier().ToFloat();
}

// Two frames can be blended only if they show the same continuous movement. A time that falls from
// 0.9 to 0.1 means that the animation started again, and blending would play it backward. The end
// of a freeze, a new state and a teleport are jumps that must not be smeared over several
// displayed frames.
bool VisualFighter::CanBlend(const PresFrameData& prev, const PresFrameData& curr) {
    return (!prev.IsFrozen || curr.IsFrozen) && prev.State == curr.State && !curr.Teleported &&
           !curr.AnimName.empty() && prev.AnimName == curr.AnimName &&
           curr.AnimTime >= prev.AnimTime;
}

void VisualFighter::UpdateVisualEntity(const Frames& frames) {
    if (_overrideEntityUpdate) return;
    Read(*frames.Curr, _curr);
    // Without an earlier frame for this fighter there is nothing to blend with, so the current one
    // is shown directly.
    if (!frames.Prev || !frames.Prev->Has<simulation::Transform3D>(EntityRef())) {
        return Apply(_curr);
    }
    Read(*frames.Prev, _prev);
    // If the two frames can't be interpolated, hold the earlier one until the later one is reached.
    if (frames.T < 1 && CanBlend(_prev, _curr)) {
        const float t = frames.T;
        _prev.Position = engine::Lerp(_prev.Position, _curr.Position, t);
        // Don't interpolate when the fighter changes sides, since he would turn his back to the
        // viewer.
        if (Angle(_prev.Rotation, _curr.Rotation) < 90) {
            _prev.Rotation = Slerp(_prev.Rotation, _curr.Rotation, t);
        }
        // With animation times of 0.50 and 0.52 and `t` at 0.5, 0.51 is shown. Names, state and
        // the length of the transition stay those of the earlier frame, which `CanBlend` has
        // matched where it matters.
        for (const auto field : {&PresFrameData::AnimTime, &PresFrameData::AnimTransitionTime,
                                 &PresFrameData::TimeModifier}) {
            _prev.*field = engine::Lerp(_prev.*field, _curr.*field, t);
        }
    }
    Apply(frames.T < 1 ? _prev : _curr);
}

void VisualFighter::Apply(PresFrameData& data) {
    Place(data.Position, data.Rotation, data.IsFrozen);
    // The same animation with an earlier time than shown has been restarted and counts as another
    // one, for example when a move is repeated.
    const bool isOther = !data.AnimName.empty() &&
                         (data.AnimName != _shown.AnimName || data.AnimTime < _shown.AnimTime);
    if (data.State != _shown.State || isOther) SwitchState(data);
    // The order matters from here on: this may change the source of the fade that `ShowAnimation`
    // uses, and both it and `SwitchState` need the old `_shown`, which is therefore replaced last.
    FadeFromShown(data, isOther);
    ShowAnimation(data);
    if (auto* const timelines = TimelineController()) {
        timelines->SetPlaybackSpeed(data.TimeModifier);
        // A hit freeze stops the move, but not the effects of the hit.
        if (data.IsFrozen) timelines->SetActivePlayerTime(data.AnimName, data.AnimTime);
    }
    // A hit freeze doesn't slow down the sound, only slow motion does.
    if (auto* const audio = engine::AudioGlobal::Instance()) {
        audio->SetAudioPlaybackSpeed(data.TimeModifier);
    }
    _shown = data;
}

// Makes a fade start from the pose on screen, which can differ from the one that the simulation
// names. The source's time isn't advanced during the fade, so it is a still pose.
void VisualFighter::FadeFromShown(PresFrameData& data, bool isNew) const {
    if (data.FadingAnimName.empty() || _shown.AnimName.empty()) return;
    const bool isFading = !_shown.FadingAnimName.empty();
    // A running fade keeps its source. If another animation starts meanwhile, the pose that
    // dominates is chosen: 0.05 seconds into a fade of 0.2 the old source stays, while at 0.15 the
    // animation that was fading in becomes the source.
    if (isFading && (!isNew || _shown.AnimTransitionTime * 2 < _shown.AnimTransitionDuration)) {
        data.FadingAnimName = _shown.FadingAnimName;
        data.FadingAnimTime = _shown.FadingAnimTime;
    } else if (isNew) {
        data.FadingAnimName = _shown.AnimName;
        data.FadingAnimTime = _shown.AnimTime;
    }
}

// Also called when only the animation changes, so a state can be entered again while it is active.
void VisualFighter::SwitchState(const PresFrameData& data) {
    // An attack keeps the aim that it had at its start.
    const VisualFighter* const opponent = GameBehaviour::GetOpponent(EntityRef());
    if (_figure && opponent && opponent->_figure && opponent->_figure->Look) {
        const Skeleton& body = opponent->_figure->Look->Skeleton();
        // The distance is horizontal only. The head's height is relative to this fighter: a rest
        // height of 1.6 and an opponent standing 0.5 higher give 2.1.
        const Vector3 way = opponent->SceneNode().Position() - SceneNode().Position();
        _figure->SetOpponent({.Distance = std::abs(way.x),
                              .Head = body.Rest()[Bones::Head].At.y + way.y,
                              .Front = body.Front()});
    }
    const GenericAnimContext context{data.AnimName, data.AnimTime, data.StateStartPosition};
    switch (data.State) {
        case Attack:
            return _stateMachine->SwitchState<VisualEntityStateAttack>(context);
        case AttackIntro:
            return _stateMachine->SwitchState<VisualEntityStateAttackIntro>(context);
        case BlockReact:
        case HitReact:
            return _stateMachine->SwitchState<VisualEntityStateReact>(context);
        case Run:
            return _stateMachine->SwitchState<VisualEntityStateRun>(context);
        case ThrowFail:
        case ThrowMiss:
            return _stateMachine->SwitchState<VisualEntityStateThrowMiss>(context);
        case Bench:
        case TagOutDeathOutro:
            return _stateMachine->SwitchState<VisualEntityStateBench>();
        // States without a class of their own just play their animation.
        default:
            return _stateMachine->SwitchState<VisualEntityStateGenericAnim>(context);
    }
}

void VisualFighter::ShowAnimation(const PresFrameData& data) {
    if (!_figure || data.AnimName.empty()) return;
    // The first condition also rules out a division by zero, since a duration of 0 isn't greater
    // than the elapsed time. With 0.05 of 0.2 seconds elapsed, the new animation has a weight of
    // 0.25.
    if (data.AnimTransitionDuration > data.AnimTransitionTime && !data.FadingAnimName.empty()) {
        _figure->Blend(data.FadingAnimName, data.FadingAnimTime, data.AnimName, data.AnimTime,
                       data.AnimTransitionTime / data.AnimTransitionDuration);
    } else {
        _figure->Play(data.AnimName, data.AnimTime);
    }
}

void VisualFighter::LateUpdateVisualEntity(const Frames& frames) {
    VisualEntityBase::LateUpdateVisualEntity(frames);
    // Runs after all entities have been positioned, so the states can rely on where the others
    // are.
    _stateMachine->LateUpdate();
}

void VisualFighter::UpdateUI(const Frames& frames) {
    for (const auto& listener : _syncedEventListeners) listener->Update(frames);
    // The list is published only when `Update` reports a change, not in each frame.
    if (_statusEffects.Update()) _statusEffectsSubject.OnNext(&_statusEffects);
}

}  // namespace fight
