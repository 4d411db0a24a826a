/*
 * Carries one entity of the simulation over to a scene node: its position, visibility, side,
 * rendering layer and timeline speed. `Init` and `OnAddedToTeam` set up the relations and the
 * side, after which `UpdateVisualEntity` blends the two latest simulation frames and places the
 * node in each displayed frame. `DeInit` undoes the setup, so that the object can be bound to
 * another entity. Subclasses add their part in the `OnPost...` hooks, which run at the end of the
 * respective step.
 */
#include "fight/visuals/VisualEntityBase.h"

#include "base/Text.h"
#include "engine/core/Node.h"
#include "fight/audio/AudioController.h"
#include "fight/audio/AudioDataFlowMappings.h"
#include "fight/effects/PropsController.h"
#include "fight/figures/AttachmentTransforms.h"
#include "fight/figures/CharacterModelController.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/MarkerTimelines.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeam.h"
#include "render/MxCharacterUtil.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/variables/VariablesService.h"

namespace fight {

using engine::Node, engine::Quaternion, engine::Vector3;

void VisualEntityBase::OnCreate() {
    _timelineController = SceneNode().GetComponent<fight::TimelineController>();
    if (_timelineController) {
        _timelineController->OnMarker = [this](const VfxTimelineMarker& marker, float late) {
            PlayMarker(*this, marker, late);
        };
    }
    _audio = SceneNode().GetComponent<fight::AudioController>();
    _audioFlows = SceneNode().GetComponent<AudioDataFlowMappings>();
    // Instances carry the suffix "(Clone)" after the template's name, so "Fox(Clone)" becomes
    // "Fox".
    _entityName = base::ReplaceAll(SceneNode().Name(), "(Clone)", "");
    OnPostAwake();
}

// A pet whose owner already has a side takes the owner's rendering layer here. Everything else
// gets its layer later in `OnAddedToTeam`.
void VisualEntityBase::Create(GameBehaviour& fight, simulation::EntityRef owner) {
    if (_timelineController) _timelineController->Init(GetCommonTimelineLib(fight));
    const VisualEntityManager* const registry = fight.EntityManager();
    const auto* const shown = owner && registry ? registry->GetVisualEntity(owner) : nullptr;
    if (shown && shown->_teamSideResolved) InitGraphicsObjectTemplate(*shown);
}

void VisualEntityBase::InitGraphicsObjectTemplate(const VisualEntityBase& owner) {
    // Only the first call has an effect. A pet that took its owner's layer in `Create` therefore
    // keeps it when `OnAddedToTeam` calls this again with the pet itself.
    if (std::exchange(_graphicsObjectTemplateInited, true)) return;
    using enum render::MxFighterRenderingLayerIndex;
    // The side follows from the owner's mirroring: a mirrored owner that is first in its team
    // gives `RightPrimary`, an unmirrored one that isn't gives `LeftSecondary`.
    const auto layer = owner._isMirrored ? (owner._isPrimary ? RightPrimary : RightSecondary)
                                         : (owner._isPrimary ? LeftPrimary : LeftSecondary);
    if (_timelineController) _timelineController->OnAddedToTeamSide(layer);
    render::MxCharacterUtil::InitGraphicsObjectTemplate(
        SceneNode(), layer, layer, nullptr, _isMirrored,
        render::MxShaderPrewarmCallPath::VisualEntity);
}

void VisualEntityBase::Bind(simulation::EntityRef entity,
                            simulation::AssetRef<simulation::EntityView> view) {
    _entity = entity;
    _view = view;
}

// Needs the entity set by `Bind`. Both relations are overwritten even if the component is absent,
// so a reused object doesn't keep the team or owner of its former entity.
void VisualEntityBase::Init(const Frames& frames) {
    const auto* const member = frames.Curr->TryGet<simulation::TeamMember>(_entity);
    _teamEntityRef = member ? member->TeamEntity : simulation::EntityRef();
    const auto* const pet = frames.Curr->TryGet<simulation::PetComponent>(_entity);
    _ownerEntityRef = pet ? pet->Owner : simulation::EntityRef();
    InitModel(0);
    if (_audioFlows) _audioFlows->ResetCache();
    OnPostInit(frames);
}

// The model is created first, so that props and attachments are resolved with its nodes in place.
void VisualEntityBase::InitModel(int lod) {
    if (auto* const model = SceneNode().GetComponentInChildren<CharacterModelController>(true)) {
        model->CreateModelForLOD(lod);
    }
    if (auto* const props = SceneNode().GetComponentInChildren<PropsController>(true)) {
        props->ResolveProps();
    }
    _attachments = SceneNode().GetComponentInChildren<fight::AttachmentTransforms>(true);
    if (_attachments) _attachments->ResolveTransforms();
    OnPostInitModel();
}

void VisualEntityBase::OnAddedToTeam(const Frames& frames, VisualTeam& team) {
    _side = team.Side();
    // The team must already list at least one entity when it calls this, since `front` is
    // undefined for an empty list.
    const simulation::EntityRef first = team.Entities().front()->EntityRef();
    _isPrimary = first == _entity || first == _ownerEntityRef;
    _teamSideResolved = true;
    _originalMirroredState = _side == PlayerSide::Right;
    // The mirroring and `_isPrimary` must be set before `InitGraphicsObjectTemplate`, which
    // derives the layer from them.
    SetMirrored(_originalMirroredState);
    _isSwapped = team.IsSwapped();
    InitGraphicsObjectTemplate(*this);
    if (_audio) {
        // The callback asks the team on each call, so its answer follows a change of the main
        // entity. It refers to the team and this object, and `DeInit` clears the subscriptions.
        _audio->OnAddedToTeamSide(team, _side,
                                  [this, &team] { return team.GetMainEntity() == this; });
    }
    OnPostAddedToTeam(frames, team);
}

// Flips the model by a negative x scale on its reference bone, or on the root if there is no such
// bone. If the runtime model doesn't exist yet, only the flag is stored.
void VisualEntityBase::SetMirrored(bool isMirrored) {
    _isMirrored = isMirrored;
    Node* root = &SceneNode();
    if (const auto* model = root->GetComponentInChildren<CharacterModelController>(true)) {
        root = model->RuntimeModelRoot();
        if (!root) return;
    }
    Node* const reference = root->Find(AttachmentTransforms::ReferenceBoneId);
    (reference ? reference : root)->SetLocalScale({isMirrored ? -1.f : 1.f, 1, 1});
}

void VisualEntityBase::EnableSceneNode(bool enable) {
    // Repeated calls with the same value end here, so timelines are paused and resumed only on a
    // real change. Pausing and the last pose come before the node is deactivated, resuming after
    // it is active again.
    if (enable == SceneNode().ActiveSelf()) return;
    if (!enable) {
        if (_timelineController) _timelineController->PauseAll();
        FlushAnimationPose();
    }
    SceneNode().SetActive(enable);
    if (enable && _timelineController) _timelineController->UnpauseAll();
}

void VisualEntityBase::LateUpdateVisualEntity(const Frames& frames) {
    if (_audioFlows) _audioFlows->Tick(frames.Prev ? *frames.Prev : *frames.Curr, _entity);
}

void VisualEntityBase::DeInit() {
    if (_audio) _audio->ClearSubscriptions();
    if (_timelineController) {
        _timelineController->StopAll();
        // Return the players of ended timelines, since some are attached to the model that is
        // destroyed next.
        _timelineController->LateUpdateController();
    }
    if (auto* const model = SceneNode().GetComponentInChildren<CharacterModelController>(true)) {
        model->DestroyRuntimeModel();
    }
    OnPostDeInit();
}

void VisualEntityBase::OnDestroy() {
    // Unregistering comes first because it calls `DeInit`, which still uses the timeline
    // controller that is shut down below. The fight may already be gone at this point.
    if (const GameBehaviour* const fight = GameBehaviour::Instance()) {
        if (auto* const registry = fight->EntityManager()) registry->UnregisterEntity(*this);
    }
    if (_timelineController) {
        _timelineController->OnMarker = nullptr;
        _timelineController->DeInit();
    }
    OnPostDestroy();
}

VisualEntityBase::PresFrameData VisualEntityBase::PresFrameData::Interpolate(
    const PresFrameData& prev, const PresFrameData& curr, float t) {
    // Hold a frozen pose until the next frame is reached.
    if (prev.IsFrozen && !curr.IsFrozen) return prev;
    // With x at 0 and 2 and `t` at 0.25, the result is 0.5. The disabled flag can't be blended, so
    // the earlier one holds until `t` reaches 1.
    return {Lerp(prev.Position, curr.Position, t), Slerp(prev.Rotation, curr.Rotation, t),
            prev.IsFrozen, t < 1 ? prev.IsDisabled : curr.IsDisabled};
}

void VisualEntityBase::UpdateVisualEntity(const Frames& frames) {
    const auto read = [this](const simulation::Frame& f) {
        const auto& transform = f.Get<simulation::Transform3D>(_entity);
        return PresFrameData{ToEngine(transform.Position), ToEngine(transform.Rotation),
                             f.Has<simulation::FreezeComponent>(_entity),
                             f.Has<simulation::DisableViewFlagComponent>(_entity)};
    };
    // Without a transform there is nothing to place, so the node stays as it was.
    if (!frames.Curr->Has<simulation::Transform3D>(_entity)) return;
    PresFrameData data = read(*frames.Curr);
    // An entity that has no transform in the previous frame has just appeared and is placed
    // directly at its current position.
    if (frames.Prev && frames.Prev->Has<simulation::Transform3D>(_entity)) {
        data = PresFrameData::Interpolate(read(*frames.Prev), data, frames.T);
    }
    // Placed before it is enabled, so that it doesn't become visible at its old position.
    Place(data.Position, data.Rotation, data.IsFrozen);
    EnableSceneNode(!data.IsDisabled);
    if (_timelineController) {
        _timelineController->SetPlaybackSpeed(
            data.IsFrozen ? 0 : frames.Shown().TimeModifier().ToFloat());
    }
}

void VisualEntityBase::Place(Vector3 position, Quaternion rotation, bool isFrozen) {
    ConvertSimToVisualTransform(position, rotation);
    SceneNode().SetPosition(position);
    SceneNode().SetRotation(rotation);
    _isFrozen = isFrozen;
}

// Changes both arguments in place. When swapped, an x of 3 becomes -3, and a half turn about the
// up axis makes the entity face the other way.
void VisualEntityBase::ConvertSimToVisualTransform(Vector3& position, Quaternion& rotation) const {
    if (!_isSwapped) return;
    position.x = -position.x;
    rotation = rotation * Quaternion::AngleAxis(180, Vector3::Up);
}

// The result can still be null if there is no session or it has no predicted frame.
const simulation::Frame* VisualEntityBase::FirstFrame() const {
    const simulation::Frame* const f = LattixUtils::GetVerifiedFrame();
    if (f && f->Exists(_entity)) return f;
    const simulation::Session* const game = LattixUtils::GetLattixGame();
    return game ? game->PredictedFrame() : nullptr;
}

float VisualEntityBase::GetVariableFloat(
    const simulation::Frame* frame, simulation::AssetRef<simulation::VariableDef> variable) const {
    if (!frame) return 0;
    // `Variables` takes a mutable frame even for reading, which `ForQuery` provides.
    simulation::Frame& f = ForQuery(*frame);
    return simulation::Variables(f).GetFloat(f, _entity, variable).ToFloat();
}

bool VisualEntityBase::GetVariableBool(
    const simulation::Frame* frame, simulation::AssetRef<simulation::VariableDef> variable) const {
    if (!frame) return false;
    simulation::Frame& f = ForQuery(*frame);
    return simulation::Variables(f).GetBool(f, _entity, variable);
}

}  // namespace fight
