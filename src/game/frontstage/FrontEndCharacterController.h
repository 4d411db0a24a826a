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

/// What heroes do in the menus. A state shows a clip: once, if another state follows, else again
/// and again. The first one is that of a hero who has been told nothing.
class FrontEndAnimations final : public engine::DataAsset {
public:
    struct State {
        std::string Name, Clip, Then;
        float BlendTime = 0.3f;  ///< seconds that it takes to come out of the state before
        FIELDS(State, Name, Clip, Then, BlendTime)
    };
    std::vector<State> States;
    OBJECT_FIELDS(FrontEndAnimations, DataAsset, States)

    /// Null for a name that it doesn't have.
    const State* Find(std::string_view name) const;
};

/// A hero who can stand on a stage of the menus. Whoever plays a state also starts the timeline of
/// its name, where the hero has one.
class FrontEndCharacterController final : public engine::Component {
public:
    static constexpr const char* PassiveFeEventName = "vfx_passive_fe";

    std::string PresetId;  ///< of the camera shots for him
    engine::Ref<FrontEndAnimations> AnimController;
    OBJECT_FIELDS(FrontEndCharacterController, Component, PresetId, AnimController)

    using StagedCallback = std::function<void(FrontEndCharacterController*)>;
    /// Wakes his node and makes his body, then calls back once: with null if there is none, or if
    /// he is taken away before.
    void OnAddedToStage(StagedCallback callback);
    void OnRemovedFromStage();

    bool IsModelLoaded() const { return _animator != nullptr; }
    /// Empty since he was last taken away.
    const std::string& LastEventId() const { return _lastEventId; }
    /// Null where there is none.
    engine::Node* GetBoneTransform(fight::Bones::Bone bone) const;

    /// Does nothing new for the event that he plays already, unless it is to `restart`.
    void ApplyConfig(const FrontEndCharacterConfig& config, bool restart, bool skipToEnd);
    void PlayAnimation(const std::string& state, float crossfade);
    /// Leads to the state that goes on for ever.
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
    std::string _fromClip;  // that it blends out of
    float _fromTime = 0, _blendTime = 0;
};

}  // namespace game
