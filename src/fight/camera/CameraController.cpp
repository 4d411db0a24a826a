/*
 * Switches between the gameplay, special and knock-out cameras and decides which fighters the
 * latter two show. Special moves switch their camera directly, whereas a knock-out is only noted
 * or read from the world's state and takes effect in LateUpdate. Wishes from EnableTarget are
 * remembered by fighter, so that they also count for a knock-out that comes later. The small
 * components at the end override clip planes and add the rig's shakes to a camera.
 */
#include "fight/camera/CameraController.h"

#include "engine/cameras/CameraBrain.h"
#include "engine/cameras/GroupFraming.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualWorld.h"

namespace fight {
namespace {

engine::Ref<CameraController> instance;

}  // namespace

CameraController* CameraController::Instance() { return instance.Get(); }

void CameraController::OnCreate() { instance = this; }

engine::CameraBrain* CameraController::Brain() const {
    return SceneNode().GetComponentInChildren<engine::CameraBrain>();
}

engine::VirtualCamera* CameraController::GetCamera(CameraType type) const {
    // Any type other than the first two yields the knock-out camera.
    return (type == CameraType::MainCamera      ? GameplayCamera
            : type == CameraType::SpecialCamera ? SpecialCamera
                                                : KOCamera)
        .Get();
}

void CameraController::Show(const VisualFighter& fighter, engine::GroupFraming& framing) const {
    // Offset and radius are both half the height, so a fighter 1.8 tall is a circle of radius 0.9
    // around a point 0.9 above its node.
    const float half = fighter.Size().y / 2;
    framing.Group.Members.push_back(
        {.Target = fighter.SceneNode(), .Offset = {0, half, 0}, .Radius = half});
    // Film from the side of the arena's center, since there may be a wall on the other side.
    framing.IsMirrored = fighter.SceneNode().Position().x < 0;
}

void CameraController::ActivateSpecialCamera(const VisualFighter& attacker) {
    if (!SpecialCamera) return;
    if (auto* const framing = SpecialCamera->SceneNode().GetComponent<engine::GroupFraming>()) {
        // Removes the previous attacker, who stays in the group when the camera is switched off.
        framing->Group.Members.clear();
        Show(attacker, *framing);
    }
    SpecialCamera->SceneNode().SetActive(true);
}

void CameraController::DeactivateSpecialCamera() {
    if (SpecialCamera) SpecialCamera->SceneNode().SetActive(false);
}

// Only sets a flag; LateUpdate then chooses the targets and switches the camera on.
void CameraController::ActivateKOCamera() { _wantsKO = true; }

void CameraController::EnableTarget(const VisualFighter& fighter, bool enabled) {
    _targets[fighter.InstanceId()] = enabled;
    for (const engine::VirtualCamera* const camera : {SpecialCamera.Get(), KOCamera.Get()}) {
        // Inactive cameras are skipped, since their groups are filled anew when they are
        // activated.
        if (!camera || !camera->SceneNode().ActiveSelf()) continue;
        auto* const framing = camera->SceneNode().GetComponent<engine::GroupFraming>();
        if (!framing) continue;
        // Removing the fighter first keeps it from being listed twice if it is enabled repeatedly.
        std::erase_if(framing->Group.Members,
                      [&](const auto& member) { return member.Target == &fighter.SceneNode(); });
        if (enabled) Show(fighter, *framing);
    }
}

// Requires a knock-out camera, which LateUpdate has checked.
void CameraController::FrameKnockOut() {
    auto* const framing = KOCamera->SceneNode().GetComponent<engine::GroupFraming>();
    if (!framing) return;
    framing->Group.Members.clear();
    for (const VisualTeam* const team :
         {GameBehaviour::GetLeftTeam(), GameBehaviour::GetRightTeam()}) {
        if (!team) continue;
        const VisualFighter* const main = team->GetMainEntity();
        for (const VisualEntityBase* const entity : team->Entities()) {
            const auto* const fighter = dynamic_cast<const VisualFighter*>(entity);
            if (!fighter) continue;
            const auto wanted = _targets.find(fighter->InstanceId());
            // An explicit wish takes precedence: a main fighter can be left out and another one
            // included. Without a wish, only the main fighter is shown.
            if (wanted == _targets.end() ? fighter == main : wanted->second) {
                Show(*fighter, *framing);
            }
        }
    }
}

void CameraController::ForceCameraUpdate() {
    if (GameplayCamera) GameplayCamera->InvalidatePreviousState();
}

void CameraController::LateUpdate() {
    const GameBehaviour* const fight = GameBehaviour::Instance();
    const auto* const world =
        fight ? fight->EntityManager()->GetSingletonVisualEntity<VisualWorld>() : nullptr;
    if (!world) return;
    // The exchange stores the new count and returns the old one, so several cuts since the last
    // frame cause a single update.
    if (std::exchange(_cuts, world->Cuts()) != world->Cuts()) ForceCameraUpdate();
    const bool isKO = _wantsKO || world->GetSimState() == simulation::WorldStateType::KO;
    // Acts only when the state changes. Otherwise the group would be rebuilt in every frame of the
    // knock-out.
    if (!KOCamera || isKO == KOCamera->SceneNode().ActiveSelf()) return;
    // The targets are set before the camera is activated, so that it doesn't start with those of
    // an earlier knock-out.
    if (isKO) FrameKnockOut();
    KOCamera->SceneNode().SetActive(isKO);
}

void CameraLensOverride::LateUpdate() {
    auto* const camera = SceneNode().GetComponent<engine::Camera>();
    if (!camera) return;
    // A plane without an override keeps the camera's current value.
    camera->NearClip = nearClipPlane.value_or(camera->NearClip);
    camera->FarClip = farClipPlane.value_or(camera->FarClip);
}

void GameplayCameraShakeExtension::PostPipelineStage(const engine::VirtualCamera&,
                                                     engine::CameraStage stage,
                                                     engine::CameraState& state, float) {
    CameraController* const rig = CameraController::Instance();
    // Limited to one stage, because adding the shake in each stage would multiply it.
    if (stage != engine::CameraStage::Noise || !rig) return;
    // The orientation turns the shake from the camera's axes to the world's, so that a sideways
    // shake stays sideways on screen.
    state.PositionCorrection +=
        state.RawOrientation * rig->Shakes.Evaluate(engine::Time().realtime);
}

}  // namespace fight
