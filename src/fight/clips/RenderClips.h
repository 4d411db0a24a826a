#pragma once

#include "fight/timelines/TimelineClip.h"
#include "fight/visuals/VisualEntityBase.h"
#include "render/pipeline/PostProcessProfile.h"

namespace fight {

/// Applies post-processing effects to the main camera.
class PostProcessClip final : public TimelineClip {
public:
    engine::Ref<render::PostProcessProfile> Profile;
    float BlendOutTime = 0;  ///< length of the fade at the end of the clip, in seconds
    OBJECT_FIELDS(PostProcessClip, TimelineClip, Profile, BlendOutTime)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<render::PostProcessVolume> _volume;
};

/// Draws one team in front of the other.
class TeamRenderingPriorityClip final : public TimelineClip {
public:
    enum class PriorityType { Team, EnemyTeam };
    PriorityType OnTop = PriorityType::Team;
    OBJECT_FIELDS(TeamRenderingPriorityClip, TimelineClip, OnTop)

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    int _priorityHandle = -1;
};
ENUM_NAMES(TeamRenderingPriorityClip::PriorityType, Team, EnemyTeam)

/// Draws one fighter of the character's team in front of the other.
class FighterRenderingPriorityClip final : public TimelineClip {
public:
    enum class PriorityType { Self, Teammate };
    PriorityType OnTop = PriorityType::Self;
    OBJECT_FIELDS(FighterRenderingPriorityClip, TimelineClip, OnTop)

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    int _priorityHandle = -1;
    PlayerSide _side = PlayerSide::Left;
};
ENUM_NAMES(FighterRenderingPriorityClip::PriorityType, Self, Teammate)

}  // namespace fight
