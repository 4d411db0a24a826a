#include "fight/camera/CameraController.h"

#include "engine/cameras/GroupFraming.h"
#include "engine/core/World.h"
#include "fight/session/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualWorld.h"

namespace fight {
void CameraController::ActivateKOCamera() {
    auto* const framing = KOCamera->SceneNode().GetComponent<engine::GroupFraming>();
    if (!framing) return;
    framing->Group.Members.clear();
    for (const VisualFighter* const fighter :
         {GameBehaviour::GetLeftTeamMainFighter(), GameBehaviour::GetRightTeamMainFighter()}) {
        if (!fighter) continue;
        const float half = fighter->Size().y / 2;
        framing->Group.Members.push_back(
            {.Target = fighter->SceneNode(), .Offset = {0, half, 0}, .Radius = half});
        // From the middle of the arena: beside them there may be a wall.
        framing->IsMirrored = fighter->SceneNode().Position().x < 0;
    }
    KOCamera->SceneNode().SetActive(true);
}

void CameraController::ForceCameraUpdate() {
    if (GameplayCamera) GameplayCamera->InvalidatePreviousState();
}

void CameraController::LateUpdate() {
    const GameBehaviour* const fight = GameBehaviour::Instance();
    const auto* const world =
        fight ? fight->EntityManager()->GetSingletonVisualEntity<VisualWorld>() : nullptr;
    if (!world) return;
    const bool isKO = world->GetSimState() == simulation::WorldStateType::KO;
    if (KOCamera && isKO != KOCamera->SceneNode().ActiveSelf()) {
        isKO ? ActivateKOCamera() : KOCamera->SceneNode().SetActive(false);
    }
}

void GameplayCameraShakeExtension::PostPipelineStage(const engine::VirtualCamera&,
                                                     engine::CameraStage stage,
                                                     engine::CameraState& state, float) {
    CameraController* const rig = GameBehaviour::GetCameraController();
    if (stage != engine::CameraStage::Noise || !rig) return;
    state.PositionCorrection +=
        state.RawOrientation * rig->Shakes.Evaluate(engine::Time().realtime);
}

}  // namespace fight
