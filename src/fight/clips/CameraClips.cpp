/*
 * Lets timeline clips modify, shake, retarget and switch the fight's cameras. A clip typically
 * registers something with the `CameraController` when it plays, updates it in each frame and
 * removes it when it pauses. The ids returned by the controller link these steps, with 0 meaning
 * that nothing is registered. The controller is looked up anew in each step, and the steps that
 * need it do nothing without it. Overlapping camera clips are blended by a mixer that overrides
 * the camera brain.
 */
#include "fight/clips/CameraClips.h"

#include "engine/cameras/CameraBrain.h"
#include "engine/device/Log.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"

namespace fight {
namespace {

using engine::Vector2;

/// Returns whether the character belongs to the right team, for which left and right are swapped.
bool IsRightTeams(const engine::Node* character) {
    // A missing character or one without an entity counts as left, so its directions aren't
    // swapped.
    const auto* const entity = character ? character->GetComponent<VisualEntityBase>() : nullptr;
    return entity && entity->TeamID() == GameBehaviour::GetRightTeamId();
}

void MoveCamera(std::uint32_t shake, Vector2 offset) {
    CameraController* const rig = CameraController::Instance();
    if (rig && shake) rig->Shakes.UpdateManualShakeOffset(shake, {offset.x, offset.y, 0});
}

// Clears the caller's id even without a controller, so that a second pause or a late frame can't
// use it again.
void EndShake(std::uint32_t& shake) {
    CameraController* const rig = CameraController::Instance();
    if (rig && shake) rig->Shakes.RemoveManualShakeOffset(shake);
    shake = 0;
}

/// Blends between the first two cameras that play.
class OstrelCameraMixer final : public TimelineMixer {
public:
    void ProcessFrame(std::span<TimelineClip* const> playing) override {
        CameraController* const rig = CameraController::Instance();
        if (!rig || !rig->Brain()) return;
        constexpr float Nothing = 0.0001f;
        engine::VirtualCamera* cameras[2] = {};
        float weights[2] = {};
        size_t count = 0;
        for (TimelineClip* const clip : playing) {
            auto* const camera = static_cast<OstrelCameraClip*>(clip)->GetCamera();
            // Checking `count` first keeps the arrays from overflowing. Cameras with hardly any
            // weight are skipped, which also keeps the divisor below from being zero.
            if (count == 2 || !camera || clip->Weight() < Nothing) continue;
            cameras[count] = camera;
            weights[count++] = clip->Weight();
        }
        if (count == 2) {
            // The blend is the second camera's share of both weights: 0.2 and 0.6 give 0.75.
            // Dividing by the sum keeps it between 0 and 1 even if the weights don't add up to 1.
            rig->Brain()->SetCameraOverride(this, *cameras[0], *cameras[1],
                                            weights[1] / (weights[0] + weights[1]));
        } else {
            rig->Brain()->ReleaseCameraOverride(this);
        }
    }
};

}  // namespace

void GameplayCameraModifierClip::OnBehaviourPlay() {
    CameraController* const rig = CameraController::Instance();
    if (rig) _id = rig->Modifiers.Add(Settings, IsRightTeams(Run().Character.Get()));
}

void GameplayCameraModifierClip::ProcessFrame() {
    CameraController* const rig = CameraController::Instance();
    // The clip's own fade multiplies the timeline's weight, so 0.5 and 0.4 give 0.2. Clamping
    // keeps a curve that overshoots from exceeding the timeline's weight.
    const float own = BlendInfo ? engine::Clamp01(BlendInfo->Evaluate(Share())) : 1;
    if (rig && _id) rig->Modifiers.UpdateWeight(_id, Weight() * own);
}

void GameplayCameraModifierClip::OnBehaviourPause() {
    CameraController* const rig = CameraController::Instance();
    if (rig && _id) rig->Modifiers.Remove(_id);
    _id = 0;
}

void GameplayCameraShakeClip::OnBehaviourPlay() {
    CameraController* const rig = CameraController::Instance();
    if (!rig) return;
    const auto direction = GameplayCameraShakeDirections::DirectionToDirectionVector(Direction);
    // The shake is built once here, and `ProcessFrame` only evaluates it. Later changes to
    // `Settings` or `Direction` take effect at the next play.
    _cameraShake = Settings.ToCameraShake(direction, IsRightTeams(Run().Character.Get()), 0);
    _shakeId = rig->Shakes.AddManualShakeOffset();
}

void GameplayCameraShakeClip::ProcessFrame() {
    MoveCamera(_shakeId, Decay.Keys.empty()
                             ? _cameraShake.Evaluate(Time())
                             : _cameraShake.Evaluate(Decay.Evaluate(Share()), Time()));
}

void GameplayCameraShakeClip::OnBehaviourPause() { EndShake(_shakeId); }

void OstrelShakeClip::OnBehaviourPlay() {
    CameraController* const rig = CameraController::Instance();
    if (rig) _shakeId = rig->Shakes.AddManualShakeOffset();
}

void OstrelShakeClip::ProcessFrame() {
    // Indexed by `ImpulseIntensity`, so the table needs one entry per enumerator in the same
    // order.
    constexpr float Strengths[] = {0.075f, 0.125f, 0.25f, 0.35f};
    const float t = Share();
    // Reaches its peak of 1 after a third of the clip.
    const float recoil = 6.75f * t * (1 - t) * (1 - t);
    // The offset is zero at both ends of the clip. Halfway through, `recoil` is about 0.84, so a
    // medium impulse moves the camera by 0.25 * 0.84 = 0.21 times the direction.
    MoveCamera(_shakeId,
               GameplayCameraShakeDirections::DirectionToDirectionVector(ImpulseDirection) *
                   (Strengths[static_cast<int>(ImpulseIntensity)] * recoil));
}

void OstrelShakeClip::OnBehaviourPause() { EndShake(_shakeId); }

void EnableCameraTargetClip::EnableTarget(bool enabled) const {
    CameraController* const rig = CameraController::Instance();
    const auto* fighter =
        Run().Character ? Run().Character->GetComponent<VisualFighter>() : nullptr;
    // The teammate may be null too, which the next check covers.
    if (fighter && Target == TargetType::Teammate) fighter = GameBehaviour::GetTeammate(*fighter);
    if (rig && fighter) rig->EnableTarget(*fighter, enabled);
}

void EnableCameraTargetClip::OnBehaviourPause() {
    constexpr float HardlyBegun = 0.02f;
    // After 0.02 or more, this sets `Enable` again and the change remains. A clip that stops
    // earlier is undone: with `Enable` false at 0.01, both sides are false, so the target is
    // enabled.
    EnableTarget(Enable == (Time() >= HardlyBegun));
}

void ActivateSpecialCameraClip::OnBehaviourPlay() {
    CameraController* const rig = CameraController::Instance();
    const auto* const fighter =
        Run().Character ? Run().Character->GetComponent<VisualFighter>() : nullptr;
    if (!rig || !fighter) return;
    if (CameraType == CameraType::SpecialCamera) return rig->ActivateSpecialCamera(*fighter);
    if (CameraType == CameraType::KOCamera) return rig->ActivateKOCamera();
    engine::Log::Error("Unsupported camera type.");
}

// Needs no fighter, unlike the start, so a camera is switched off even if the character has gone
// in the meantime.
void ActivateSpecialCameraClip::OnBehaviourPause() {
    CameraController* const rig = CameraController::Instance();
    if (!rig) return;
    if (CameraType == CameraType::SpecialCamera) rig->DeactivateSpecialCamera();
    if (CameraType == CameraType::KOCamera) rig->DeactivateKOCamera();
}

// A camera set on the clip takes precedence over `CameraType` and works without a controller.
engine::VirtualCamera* OstrelCameraClip::GetCamera() const {
    if (VirtualCamera) return VirtualCamera.Get();
    CameraController* const rig = CameraController::Instance();
    return rig ? rig->GetCamera(CameraType) : nullptr;
}

std::unique_ptr<TimelineMixer> OstrelCameraClip::CreateTrackMixer() const {
    return std::make_unique<OstrelCameraMixer>();
}

void OstrelCameraClip::OnBehaviourPlay() {
    if (auto* const camera = GetCamera()) camera->SceneNode().SetActive(true);
}

void OstrelCameraClip::OnBehaviourPause() {
    const CameraController* const rig = CameraController::Instance();
    auto* const camera = GetCamera();
    // The gameplay camera stays active, since the fight needs it after the clip. Other cameras are
    // switched off, and so is the clip's own if there is no controller to compare with.
    if (camera && (!rig || rig->GameplayCamera != camera)) camera->SceneNode().SetActive(false);
}

}  // namespace fight
