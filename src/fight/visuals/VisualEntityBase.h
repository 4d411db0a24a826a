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

/// Shows one entity of the simulation. Each view template has one component of this kind on its
/// root node. `FightingViewUpdater` creates, positions and destroys it. The functions are called in
/// this order:
///
/// - `OnPostAwake`
/// - `Create`
/// - `Init`, which calls `OnPostInitModel` and `OnPostInit`
/// - `OnAddedToTeam`, which calls `OnPostAddedToTeam`
/// - in each frame `UpdateVisualEntity`, `LateUpdateVisualEntity` and `UpdateUI`
/// - `DeInit`, which calls `OnPostDeInit`
/// - `OnPostDestroy`
///
/// An object from a pool starts again with `Init` after `DeInit`.
class VisualEntityBase : public engine::Component, public IShowsEntity, public IVisualEntityUI {
public:
    OBJECT_FIELDS(VisualEntityBase, Component)

    static std::uint32_t ToID(EntityRef entity) { return static_cast<std::uint32_t>(entity.Index); }

    // The entity in the simulation and those related to it. References are null if there is no such
    // entity.
    simulation::EntityRef EntityRef() const { return _entity; }
    simulation::EntityRef ShownEntity() const final { return _entity; }
    const simulation::AssetRef<simulation::EntityView>& View() const { return _view; }
    std::uint32_t ID() const override { return ToID(_entity); }
    std::uint32_t TeamID() const override { return ToID(_teamEntityRef); }
    simulation::EntityRef TeamEntityRef() const { return _teamEntityRef; }
    simulation::EntityRef OwnerEntityRef() const { return _ownerEntityRef; }
    /// The name of the entity's template.
    const std::string& EntityName() const { return _entityName; }

    // Properties of the entity.
    /// Returns whether the registry can also find the entity by its class.
    virtual bool IsSingleton() const { return false; }
    virtual bool UsePools() const { return true; }
    /// Returns whether a hit freeze currently holds the entity.
    bool IsFrozen() const { return _isFrozen; }
    bool IsMirrored() const { return _isMirrored; }
    /// Returns whether left and right are swapped between the simulation and the screen.
    bool IsSwapped() const { return _isSwapped; }
    /// Returns whether this is the first entity of its team or one of that entity's pets.
    bool IsPrimary() const { return _isPrimary; }
    PlayerSide Side() const { return _side; }
    bool TeamSideResolved() const { return _teamSideResolved; }

    // Other components of the entity, null if it doesn't have them.
    fight::TimelineController* TimelineController() const { return _timelineController.Get(); }
    fight::AttachmentTransforms* AttachmentTransforms() const { return _attachments.Get(); }
    fight::AudioController* AudioController() const { return _audio.Get(); }

    // Called by `FightingViewUpdater` and `VisualEntityManager`.
    /// Called once for each object. `owner` is the owner of a pet.
    void Create(GameBehaviour& fight, simulation::EntityRef owner);
    /// Sets the entity to show.
    void Bind(simulation::EntityRef entity, simulation::AssetRef<simulation::EntityView> view);
    void Init(const Frames& frames);
    void InitModel(int lod);
    void OnAddedToTeam(const Frames& frames, VisualTeam& team);
    void DeInit();
    /// Called in each frame after the simulation has advanced.
    virtual void UpdateVisualEntity(const Frames& frames);
    /// Called in each frame after all entities have been positioned.
    virtual void LateUpdateVisualEntity(const Frames& frames);
    virtual void UpdateUI(const Frames&) {}

    /// Mirrors the model but not its position.
    void SetMirrored(bool isMirrored);
    void RestoreOriginalMirroredState() { SetMirrored(_originalMirroredState); }
    void SetSwapped(bool isSwapped) { _isSwapped = isSwapped; }
    /// Shows or hides the entity. Hiding it pauses its looping timelines and ends the others.
    void EnableSceneNode(bool enable);
    void ConvertSimToVisualTransform(engine::Vector3& position, engine::Quaternion& rotation) const;

    /// Return a variable of the entity, or 0 and false if `frame` is null.
    float GetVariableFloat(const simulation::Frame* frame,
                           simulation::AssetRef<simulation::VariableDef> variable) const;
    bool GetVariableBool(const simulation::Frame* frame,
                         simulation::AssetRef<simulation::VariableDef> variable) const;

    void OnCreate() final;
    void OnDestroy() final;

protected:
    /// Assigns everything that shows the entity to its fighter's rendering layer, once the side is
    /// known. `owner` is the owner of a pet, otherwise the entity itself.
    void InitGraphicsObjectTemplate(const VisualEntityBase& owner);
    /// Returns the verified frame, or the predicted one if the entity exists only there.
    const simulation::Frame* FirstFrame() const;
    /// Returns the controller with the common timelines, which are played if the entity has none of
    /// its own with that name.
    virtual fight::TimelineController* GetCommonTimelineLib(GameBehaviour&) { return nullptr; }
    virtual void OnPostAwake() {}
    virtual void OnPostInitModel() {}
    virtual void OnPostInit(const Frames&) {}
    virtual void OnPostAddedToTeam(const Frames&, VisualTeam&) {}
    virtual void OnPostDeInit() {}
    virtual void OnPostDestroy() {}
    /// Updates the pose just before the object is hidden.
    virtual void FlushAnimationPose() {}

    /// Position and state of an entity in one frame of the simulation.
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
