/*
 * Turns the fighters' positions into the pose of the gameplay camera. In the body stage of the
 * camera pipeline, the target group is updated first, and a pure calculation then derives the
 * wanted pose from the group, the walls and the settings. A smoothed copy of that pose follows it
 * from frame to frame. Active modifiers replace the smoothed pose with one calculated afresh, and
 * the combo push-in finally moves the camera along its line of sight. Time is scaled by the
 * fight's speed factor, so the camera slows down with the fight.
 */
#include "fight/camera/GameplayCameraExtension.h"

#include "base/CompositeFormat.h"
#include "engine/core/Node.h"
#include "engine/device/PrefStoreValue.h"
#include "engine/graphics/Camera.h"
#include "fight/camera/CameraController.h"
#include "fight/visuals/GameBehaviour.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/MapService.h"
#include "simulation/session/Session.h"

namespace fight {

using engine::Quaternion, engine::Vector2, engine::Vector3;

namespace {

// Switches for developers.
const engine::BoolPref DisablePushInBehavior("GameplayCameraSettings", "DisablePushInBehavior",
                                             false),
    DisableCameraModifiers("GameplayCameraSettings", "DisableCameraModifiers", false);

/// Returns the fight's current speed factor, which also slows down the camera.
float TimeModifier() {
    // Without a running game or a predicted frame, time passes at normal speed. Otherwise the
    // factor is blended between two frames, so that it doesn't jump: from 1 to 0.2, halfway gives
    // 0.6.
    const simulation::Session* const game = LattixUtils::GetLattixGame();
    if (!game || !game->PredictedFrame()) return 1;
    const Frames frames = Frames::Of(*game);
    const float now = frames.Curr->TimeModifier().ToFloat();
    return frames.Prev ? engine::Lerp(frames.Prev->TimeModifier().ToFloat(), now, frames.T) : now;
}

// Without map data there are no walls, and `ComputeDesiredCamera` then skips every wall limit.
std::optional<Vector2> Walls() {
    const simulation::MapCustomData* const map = GameBehaviour::GetCurrentMapData();
    if (!map) return std::nullopt;
    return Vector2{map->Bounds.Min().X.ToFloat(), map->Bounds.Max().X.ToFloat()};
}

}  // namespace

float GameplayCameraExtension::Scene::DistanceToFit(Vector3 padding) const {
    // Half the field of view covers half the visible height, so the visible height is 2 * slope *
    // distance. `FieldOfView` is therefore the vertical angle.
    const float slope = std::tan(FieldOfView / 2 * engine::DegToRad);
    // Leave room for a fighter who is high in the air.
    const float rise = Left && Right ? std::abs(Left->Position.y - Right->Position.y) : 0;
    const float width = Fighters.extents.x * 2 + padding.x;
    const float height = Fighters.extents.y * 2 + rise + padding.y;
    // Dividing by the aspect ratio turns the width into the height that a view of that width has,
    // so the larger value decides. At 38 degrees and 16:9, a width of 8 needs 4.5, which beats a
    // height of 3 and gives a distance of about 6.5.
    return std::max(width / Aspect, height) / 2 / slope;
}

// Depends on nothing but its parameters, so it can run twice per frame: without modifiers for the
// smoothed pose, and with them for the pose that is shown.
GameplayCameraExtension::DesiredCameraState GameplayCameraExtension::ComputeDesiredCamera(
    const Scene& scene, const GameplayCameraFollowBehaviorSettings& settings,
    const CameraModifierValues& modifiers) {
    Vector3 target = scene.Fighters.center;
    if (modifiers.Bias != 0 && scene.Left && scene.Right) {
        // Maps a bias of -1 to 1 onto 0 to 1: with fighters at -2 and 2, a bias of 0.5 gives 0.75
        // and so x = 1. The height comes from the fighters as well, not from the vertical target
        // method.
        target =
            engine::Lerp(scene.Left->Position, scene.Right->Position, (modifiers.Bias + 1) / 2);
    }
    target += settings.TargetGroupOffset + modifiers.Offset;

    float distance =
        std::max(scene.DistanceToFit(settings.TargetGroupPadding), settings.MinDistToTargets);
    distance = engine::Lerp(distance, modifiers.DistanceOverride, modifiers.DistanceOverrideWeight);
    // The offset is added after the override, so it also changes a forced distance. The limit
    // keeps the camera from passing through its target.
    distance = std::max(distance + modifiers.DistanceOffset, 0.f);

    float bodyX = target.x;
    if (scene.Walls) {
        const auto [left, right] = *scene.Walls;
        const float padding = settings.LevelBoundsContainerPadding;
        if (settings.ConstrainCameraPosX) {
            const float half =
                std::tan(scene.FieldOfView / 2 * engine::DegToRad) * scene.Aspect * distance;
            // These are the amounts by which the view reaches past a wall and its padding. With
            // the right wall at 10, no padding, the target at 8 and half a view of 4, the result
            // is -2, which moves the target to 6.
            const float beyondRight = std::min(right + padding - (target.x + half), 0.f);
            const float beyondLeft = std::max(left - padding - (target.x - half), 0.f);
            target.x += beyondRight + beyondLeft;
        }
        // Here the padding counts inwards, while above it lets the view reach beyond the wall. The
        // inner `max` keeps the upper limit from falling below the lower one in a narrow arena,
        // which `std::clamp` doesn't allow.
        target.x = std::clamp(target.x, left + padding, std::max(left + padding, right - padding));
        const float toLeft = std::abs(target.x - left), toRight = std::abs(right - target.x);
        // Rises from 0 at the start distance to 1 at the wall: with a start of 4 and a wall 1
        // away, it is 0.75.
        const float nearness = engine::InverseLerp(settings.BodyConstraintWallOffsetStart, 0,
                                                   std::min(toLeft, toRight));
        const float inwards =
            settings.BodyConstraintWallOffset *
            engine::Clamp01(settings.BodyConstraintWallOffsetCurve.Evaluate(nearness));
        // Only the body moves away from the nearer wall, the target stays. In the exact middle the
        // left wall counts as nearer.
        bodyX = target.x + (toRight >= toLeft ? inwards : -inwards);
    }

    DesiredCameraState state;
    // The sideways shift only turns the view. The position is then measured back from the target
    // along that view, so neither the shift nor the orbit changes the distance.
    state.Rotation = Quaternion::LookRotation({target.x - bodyX, 0, distance}) *
                     Quaternion::Euler(modifiers.Orbit.x, modifiers.Orbit.y, 0);
    state.Position = target - state.Rotation * Vector3::Forward * distance;
    state.TargetPosition = target;
    const float y = std::clamp(state.Position.y, settings.FloorY, settings.CeilingY);
    // Both points move by the same amount, so the rotation still fits.
    state.TargetPosition.y += y - state.Position.y;
    state.Position.y = y;
    return state;
}

void GameplayCameraExtension::OnCreate() {
    _targetGroup.emplace();
    // The push-in keeps a reference into `Settings`, and the body stage uses it whenever
    // `Settings` is set. So `Settings` must be assigned before this runs.
    if (Settings) _pushIn.emplace(Settings->ComboPushInBehaviorSettings);
}

GameplayCameraExtension::Damping GameplayCameraExtension::GetDamping() const {
    constexpr float usualMaxDistance = 5.5f;
    if (!_targetGroup->Left() || !_targetGroup->Right()) return {};
    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    const float nearest = simulation::FightingConstants::MeleeBufferZone.ToFloat();
    const float farthest =
        f ? simulation::GameplayTuning::Get(*f).MaxDistanceBetweenPlayers.ToFloat()
          : usualMaxDistance;
    const float apart =
        std::abs(_targetGroup->Right()->Position.x - _targetGroup->Left()->Position.x);
    const float share = engine::InverseLerp(nearest, farthest, apart);
    const auto& settings = Settings->DampingModifierBehaviorSettings;
    // The share is 0 at the nearest distance and 1 at the farthest. With limits of 1 and 5,
    // fighters 4 apart and a maximum of 2, the modifier is 1.5, or 0.5 if reversed.
    const float modifier =
        settings.MaxDampingModifier * (settings.ReverseDistanceInterpolation ? 1 - share : share);
    return {modifier, apart, nearest, farthest};
}

std::string GameplayCameraExtension::GetDampingDebugString() const {
    if (!Settings) return "";
    const Damping damping = GetDamping();
    return base::CompositeFormat(
        "buffer: {0:F2}\ncurrentDistance: {1:F2}\nMinDistance: {2:F2}\nMaxDistance: {3:F2}",
        damping.Modifier, damping.Distance, damping.MinDistance, damping.MaxDistance);
}

void GameplayCameraExtension::Follow(const DesiredCameraState& wanted, float delta) {
    const auto& settings = Settings->FollowBehaviorSettings;
    constexpr float anySpeed = 1000;
    // `rate` is the inverse of the smoothing time, so it must be positive: 4 means 0.25 seconds,
    // and a larger value follows faster. The velocity of each axis carries over to the next frame.
    const auto follow = [&](float Vector3::*axis, float rate) {
        return engine::SmoothDamp(_base.Position.*axis, wanted.Position.*axis, _velocity.*axis,
                                  1 / rate, anySpeed, delta);
    };
    const Vector3 position{follow(&Vector3::x, settings.FollowDamping.x + GetDamping().Modifier),
                           follow(&Vector3::y, settings.FollowDamping.y),
                           follow(&Vector3::z, settings.FollowDamping.z)};
    const float angle = engine::Angle(_base.Rotation, wanted.Rotation);
    // Turns at a steady speed by dividing this frame's step by the remaining angle. Equal
    // rotations have no angle to divide by.
    const float turn = angle > 0 ? settings.RotationSpeed * delta / angle : 1;
    _base = {.Position = position,
             .TargetPosition = wanted.TargetPosition,
             .Rotation = engine::Slerp(_base.Rotation, wanted.Rotation, turn)};
}

void GameplayCameraExtension::PostPipelineStage(const engine::VirtualCamera&,
                                                engine::CameraStage stage,
                                                engine::CameraState& state, float delta) {
    if (stage != engine::CameraStage::Body || !Settings) return;
    // A negative delta is a request to jump, handled below, and counts as no time for everything
    // else.
    const float time = std::max(delta, 0.f) * TimeModifier();
    _targetGroup->Update(Settings->DefaultVerticalTargetMethod, time);
    // True when fighters appear after there were none, so the camera jumps to them instead of
    // gliding in from an old position.
    const bool isFirst = !std::exchange(_sawFighters, !_targetGroup->IsEmpty());
    if (!_sawFighters) return;

    const auto& settings = Settings->FollowBehaviorSettings;
    const engine::Camera* const lens = engine::Camera::Main();
    const Scene scene{.Fighters = _targetGroup->BoundingBox(),
                      .Left = _targetGroup->Left(),
                      .Right = _targetGroup->Right(),
                      .FieldOfView = state.FieldOfView,
                      .Aspect = lens ? lens->Aspect() : 16 / 9.f,
                      .Walls = Walls()};
    // Modifiers are left out here so that they never enter the smoothed pose. When the last one is
    // removed, the camera is back on its normal path at once.
    const DesiredCameraState wanted = ComputeDesiredCamera(scene, settings, {});
    if (delta < 0 || isFirst) {
        _base = wanted;
        // Speed left over from before the jump would carry the camera past its new position.
        _velocity = {};
    } else if (time > 0) {
        Follow(wanted, time);
    }
    CameraController* const rig = CameraController::Instance();
    const DesiredCameraState shown =
        rig && rig->Modifiers.HasActiveModifiers() && !DisableCameraModifiers
            ? ComputeDesiredCamera(scene, settings, rig->Modifiers.Evaluate())
            : _base;

    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    const bool isInSpecialIntro =
        f && _pushIn->Attacker() &&
        simulation::FightingUtils::IsInSpecialIntro(*f, _pushIn->Attacker());
    // The room is what remains between the normal minimum and the distance the fighters need: 5 -
    // 3 leaves 2. It is negative once they are too far apart for the minimum, which rules out a
    // push.
    _pushIn->Update(settings.MinDistToTargets - scene.DistanceToFit(settings.TargetGroupPadding),
                    isInSpecialIntro, time);
    state.RawOrientation = shown.Rotation;
    const float offset = DisablePushInBehavior ? 0 : _pushIn->GetDistanceOffset();
    // The offset is negative during a push, so subtracting it moves the camera forward: -0.3
    // brings it 0.3 closer.
    state.RawPosition = shown.Position - shown.Rotation * Vector3::Forward * offset;
}

}  // namespace fight
