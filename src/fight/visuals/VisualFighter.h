#pragma once

#include <map>

#include "engine/core/Node.h"
#include "fight/core/FightUI.h"
#include "fight/visuals/SyncedEventListener.h"
#include "fight/visuals/VisualEntityBase.h"
#include "fight/visuals/states/VisualFighterStates.h"
#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/model/FighterComponents.h"

namespace fight {

class Figure;

/// A fighter whom the camera follows.
class ICameraControllerTarget {
public:
    virtual ~ICameraControllerTarget() = default;
    /// Returns the size that must fit into the view.
    virtual engine::Vector2 Size() const = 0;
    virtual engine::Vector3 GetPositionForCamera() const = 0;
    virtual bool IsValidCameraTarget() const = 0;
    virtual bool IsAttacking() const = 0;
    virtual bool IsDefending() const = 0;
};

/// Shows a fighter: his position and movement and, for the HUD, his health and status effects.
/// Everything is derived from the displayed frames.
class VisualFighter final : public VisualEntityBase,
                            public IVisualFighterUI,
                            public ICameraControllerTarget {
public:
    engine::Vector2 CameraSize{1, 2};
    OBJECT_FIELDS(VisualFighter, VisualEntityBase, CameraSize)

    using State = simulation::FightingEntityState;

    bool UsePools() const override { return false; }

    // The fighter's actions in the displayed frame.
    State CurrentSimFSMState() const { return _shown.State; }
    const std::string& CurrentAnimStateName() const { return _shown.AnimName; }
    bool IsAttacking() const override;
    bool IsBlocking() const;
    bool IsHitReacting() const;
    bool IsDefending() const override { return IsBlocking() || IsHitReacting(); }
    bool IsDashing() const;
    bool IsTaggingInOffensively() const;
    bool IsTaggingIn() const;
    bool IsTaggingOut() const;
    bool IsBenched() const;
    bool IsDead() const;
    bool IsOffScreen() const { return IsDead() || IsBenched(); }
    bool IsFalling() const;
    bool IsLanded() const;
    engine::Vector2 Size() const override { return CameraSize; }
    engine::Vector3 GetPositionForCamera() const override { return SceneNode().Position(); }
    bool IsValidCameraTarget() const override;

    /// Returns null if the fighter has no such data.
    const simulation::FighterPresentable* Presentable() const { return _presentable; }

    // What the fighter can do at the moment.
    bool IsChargingAttack() const;
    bool CanUseChargeAction() const;
    /// The index of the first special is 0.
    float GetEnergyRequiredForSpecial(int index) const;

    /// Returns null if there is no model.
    fight::Figure* Figure() const { return _figure.Get(); }
    /// Returns a bone's position in a frame of a clip, relative to the fighter's root, or no value
    /// if the clip doesn't have it.
    std::optional<engine::Vector3> TryGetBoneOffset(std::string_view anim, std::string_view bone,
                                                    int frame) const;

    /// While this is enabled, something else positions the fighter, such as a cinematic.
    void EnableOverrideEntityUpdate(bool enable);
    /// Starts to follow the match.
    void OnMatchStart();
    fight::UIStatusEffects& UIStatusEffects() { return _statusEffects; }
    void SetUIGaugeData(const UIGaugeData& data) { _gauge.SetValue(data); }
    void SetPortraitState(CharacterPortraitState state);

    IVisualFighterUI* VisualFighterUI() override { return this; }
    const VisualFighterCharacterStats* CharacterStats() const override {
        return _characterStats ? &*_characterStats : nullptr;
    }
    const base::Observable<const fight::UIStatusEffects*>& StatusEffects() const override {
        return _statusEffectsSubject;
    }
    const base::Observable<UIGaugeData>& GaugeData() const override { return _gauge; }
    const base::Observable<float>& HealthObservable() const override { return _health; }
    const base::Observable<float>& MaxHealthObservable() const override { return _maxHealth; }
    const base::Observable<float>& WhiteHealthObservable() const override { return _whiteHealth; }
    const base::Observable<std::optional<int>>& PortraitIndexObservable() const override {
        return _portraitIndex;
    }
    float Health() const override { return _health.Value(); }
    float MaxHealth() const override { return _maxHealth.Value(); }
    float WhiteHealth() const override { return _whiteHealth.Value(); }
    std::string CharacterName() const override;

    void UpdateVisualEntity(const Frames& frames) override;
    void LateUpdateVisualEntity(const Frames& frames) override;
    void UpdateUI(const Frames& frames) override;

protected:
    fight::TimelineController* GetCommonTimelineLib(GameBehaviour& fight) override;
    void OnPostAwake() override;
    void OnPostInitModel() override;
    void OnPostInit(const Frames& frames) override;
    void OnPostDeInit() override;
    void FlushAnimationPose() override;

private:
    /// The fighter's state in one frame of the simulation.
    struct PresFrameData {
        engine::Vector3 Position;
        engine::Quaternion Rotation;
        engine::Vector3 StateStartPosition;  ///< in the simulation's space
        std::string AnimName;                ///< the animation that plays or fades in
        float AnimTime = 0;
        std::string FadingAnimName;  ///< empty outside of transitions
        float FadingAnimTime = 0;
        float AnimTransitionTime = 0, AnimTransitionDuration = 0;
        State State = simulation::FightingEntityState::None;
        bool IsFrozen = false;
        bool Teleported = false;
        float TimeModifier = 1;
    };
    void Read(const simulation::Frame& f, PresFrameData& data) const;
    static bool CanBlend(const PresFrameData& prev, const PresFrameData& curr);
    void Apply(PresFrameData& data);
    /// Lets a transition begin with the animation that the viewer has seen most of. If the fighter
    /// has changed their state again at once, the simulation begins with one that was never shown.
    void FadeFromShown(PresFrameData& data, bool isNew) const;
    void SwitchState(const PresFrameData& data);
    void ShowAnimation(const PresFrameData& data);

    engine::Ref<fight::Figure> _figure;
    std::unique_ptr<VisualFighterStateMachine> _stateMachine;
    PresFrameData _shown, _prev, _curr;  // members so that the memory of their strings is reused
    bool _overrideEntityUpdate = false;

    const simulation::FighterPresentable* _presentable = nullptr;
    std::optional<VisualFighterCharacterStats> _characterStats;
    std::map<std::string, const simulation::AnimSimData*, std::less<>> _clips;

    fight::UIStatusEffects _statusEffects;
    base::BehaviorSubject<const fight::UIStatusEffects*> _statusEffectsSubject;
    base::BehaviorSubject<UIGaugeData> _gauge;
    base::BehaviorSubject<float> _health, _maxHealth, _whiteHealth;
    CharacterPortraitState _portraitState = CharacterPortraitState::Default;
    base::BehaviorSubject<std::optional<int>> _portraitIndex;
    std::vector<std::unique_ptr<ISyncedEventListener>> _syncedEventListeners;
    base::Subscription _iconsDestroyed;
};

}  // namespace fight
