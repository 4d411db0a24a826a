#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/animation/Animator.h"
#include "engine/core/DataAsset.h"
#include "fight/figures/Bones.h"

namespace fight {
class TimelineController;
}

namespace game {

struct FrontEndCharacterConfig;

/// The animation states of heroes in the menus. If a state has a successor (`Then`), its clip plays
/// once; otherwise it loops. A hero begins in the first state.
class FrontEndAnimations final : public engine::DataAsset {
public:
    struct State {
        std::string Name, Clip, Then;
        float BlendTime = 0.3f;  ///< seconds to blend from the previous state
        FIELDS(State, Name, Clip, Then, BlendTime)
    };
    std::vector<State> States;
    OBJECT_FIELDS(FrontEndAnimations, DataAsset, States)

    /// Returns null if there is no state with this name.
    const State* Find(std::string_view name) const;
};

/// A hero who can be placed on a stage of the menus. Each animation state also starts the hero's
/// timeline of the same name, if there is one.
class FrontEndCharacterController final : public engine::Component {
public:
    static constexpr const char* PassiveFeEventName = "vfx_passive_fe";

    std::string PresetId;  ///< names the hero's `FrontEndCharacterPreset`
    engine::Ref<FrontEndAnimations> AnimController;
    OBJECT_FIELDS(FrontEndCharacterController, Component, PresetId, AnimController)

    using StagedCallback = std::function<void(FrontEndCharacterController*)>;
    /// Activates the hero's node and creates the model, then calls `callback` once. It gets null if
    /// there is no model, or if the hero is removed before it is ready.
    void OnAddedToStage(StagedCallback callback);
    void OnRemovedFromStage();

    bool IsModelLoaded() const { return _animator != nullptr; }
    /// Returns the event of the latest `ApplyConfig`, or an empty string if there was none since
    /// the hero was last removed.
    const std::string& LastEventId() const { return _lastEventId; }
    /// Returns null if the model has no such bone.
    engine::Node* GetBoneTransform(fight::Bones::Bone bone) const;

    /// Plays the animation and effects of an event. An event that is already playing isn't started
    /// again unless `restart` is true.
    void ApplyConfig(const FrontEndCharacterConfig& config, bool restart, bool skipToEnd);
    void PlayAnimation(const std::string& state, float crossfade);
    /// Jumps to the final, looping state.
    void SkipToEnd();

    void Update() override;
    void OnDisable() override;

private:
    engine::Routine Build();
    bool InitModel();
    void EndStaging(bool succeeded);
    void Enter(const FrontEndAnimations::State& state, float blendTime);
    void Show() const;
    void PlayTimeline(const std::string& event, bool loops = false);

    StagedCallback _staged;
    engine::Ref<engine::Animator> _animator;
    engine::Ref<fight::TimelineController> _timelines;
    std::string _lastEventId;

    const FrontEndAnimations::State* _state = nullptr;
    float _time = 0;
    std::string _fromClip;  // the clip to blend from
    float _fromTime = 0, _blendTime = 0;
};

}  // namespace game
