#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Component.h"
#include "fight/core/FightUI.h"
#include "fight/core/Frames.h"
#include "simulation/core/EntityView.h"
#include "simulation/model/AssetClasses.h"

namespace fight {

class AttachmentTransforms;
class AudioController;
class AudioDataFlowMappings;
class GameBehaviour;
class TimelineController;
class VisualTeam;

/// What shows one entity of the simulation: the one such component on the root of its view's
/// template. `FightingViewUpdater` makes, places and ends it. In the order of its life:
///
/// `OnPostAwake`, `Create`, `Init` with `OnPostInitModel` and `OnPostInit`, `OnAddedToTeam` with
/// `OnPostAddedToTeam`, each frame `UpdateVisualEntity`, `LateUpdateVisualEntity` and `UpdateUI`,
/// `DeInit` with `OnPostDeInit`, `OnPostDestroy`. One that comes out of a pool goes from `DeInit`
/// back to `Init`.
class VisualEntityBase : public engine::Component, public IShowsEntity, public IVisualEntityUI {
public:
    OBJECT_FIELDS(VisualEntityBase, Component)

    static std::uint32_t ToID(EntityRef entity) { return static_cast<std::uint32_t>(entity.Index); }

    // What it stands for. References are null where there is no such entity.
    simulation::EntityRef EntityRef() const { return _entity; }
    simulation::EntityRef ShownEntity() const final { return _entity; }
    const simulation::AssetRef<simulation::EntityView>& View() const { return _view; }
    std::uint32_t ID() const override { return ToID(_entity); }
    std::uint32_t TeamID() const override { return ToID(_teamEntityRef); }
    simulation::EntityRef TeamEntityRef() const { return _teamEntityRef; }
    simulation::EntityRef OwnerEntityRef() const { return _ownerEntityRef; }
    /// The name of the entity's template.
    const std::string& EntityName() const { return _entityName; }

    // What it is like.
    /// The registry finds it by its class too.
    virtual bool IsSingleton() const { return false; }
    virtual bool UsePools() const { return true; }
    /// The hit freeze holds it.
    bool IsFrozen() const { return _isFrozen; }
    bool IsMirrored() const { return _isMirrored; }
    /// Simulation and picture have left and right the other way round.
    bool IsSwapped() const { return _isSwapped; }
    /// The first of its team, or one of that one's pets.
    bool IsPrimary() const { return _isPrimary; }
    PlayerSide Side() const { return _side; }
    bool TeamSideResolved() const { return _teamSideResolved; }

    // What it has; null if nothing.
    fight::TimelineController* TimelineController() const { return _timelineController.Get(); }
    fight::AttachmentTransforms* AttachmentTransforms() const { return _attachments.Get(); }
    fight::AudioController* AudioController() const { return _audio.Get(); }

    // Called by the updater and the registry.
    /// Once for each object. `owner` is whose pet it shows.
    void Create(GameBehaviour& fight, simulation::EntityRef owner);
    /// Tells which entity it shows from now on.
    void Bind(simulation::EntityRef entity, simulation::AssetRef<simulation::EntityView> view);
    void Init(const Frames& frames);
    void InitModel(int lod);
    void OnAddedToTeam(const Frames& frames, VisualTeam& team);
    void DeInit();
    /// Called when the simulation has gone on.
    virtual void UpdateVisualEntity(const Frames& frames);
    /// Called when every entity is in its place.
    virtual void LateUpdateVisualEntity(const Frames& frames);
    virtual void UpdateUI(const Frames&) {}

    /// Flips the model, not the place.
    void SetMirrored(bool isMirrored);
    void RestoreOriginalMirroredState() { SetMirrored(_originalMirroredState); }
    void SetSwapped(bool isSwapped) { _isSwapped = isSwapped; }
    /// Timelines of a hidden entity stand still.
    void EnableSceneNode(bool enable);
    void ConvertSimToVisualTransform(engine::Vector3& position, engine::Quaternion& rotation) const;

    /// The entity's variables; 0 and false without a frame.
    float GetVariableFloat(const simulation::Frame* frame,
                           simulation::AssetRef<simulation::VariableDef> variable) const;
    bool GetVariableBool(const simulation::Frame* frame,
                         simulation::AssetRef<simulation::VariableDef> variable) const;

    void OnCreate() final;
    void OnDestroy() final;

protected:
    /// Puts all that shows it on its fighter's layer, once that one's side is known. `owner` is
    /// whose pet it is, or itself.
    void InitGraphicsObjectTemplate(const VisualEntityBase& owner);
    /// The final frame, or the predicted one as long as the entity is only in that.
    const simulation::Frame* FirstFrame() const;
    /// Timelines that stand in where its own controller has none of a name.
    virtual fight::TimelineController* GetCommonTimelineLib(GameBehaviour&) { return nullptr; }
    virtual void OnPostAwake() {}
    virtual void OnPostInitModel() {}
    virtual void OnPostInit(const Frames&) {}
    virtual void OnPostAddedToTeam(const Frames&, VisualTeam&) {}
    virtual void OnPostDeInit() {}
    virtual void OnPostDestroy() {}
    /// Brings the pose up to date, as the object is about to be hidden.
    virtual void FlushAnimationPose() {}

    /// Where an entity is in one frame.
    struct PresFrameData {
        engine::Vector3 Position;
        engine::Quaternion Rotation;
        bool IsFrozen = false;
        bool IsDisabled = false;

        static PresFrameData Interpolate(const PresFrameData& prev, const PresFrameData& curr,
                                         float t);
    };
    void SetSide(PlayerSide side) { _side = side; }
    void Place(engine::Vector3 position, engine::Quaternion rotation, bool isFrozen);

private:
    simulation::EntityRef _entity, _teamEntityRef, _ownerEntityRef;
    simulation::AssetRef<simulation::EntityView> _view;
    std::string _entityName;
    engine::Ref<fight::TimelineController> _timelineController;
    engine::Ref<fight::AttachmentTransforms> _attachments;
    engine::Ref<fight::AudioController> _audio;
    engine::Ref<AudioDataFlowMappings> _audioFlows;
    bool _isFrozen = false;
    bool _originalMirroredState = false;
    bool _isMirrored = false;
    bool _isSwapped = false;
    bool _isPrimary = false;
    bool _teamSideResolved = false;
    bool _graphicsObjectTemplateInited = false;
    PlayerSide _side = PlayerSide::Left;
};

}  // namespace fight
