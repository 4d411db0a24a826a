#pragma once

#include "fight/timelines/TimelineClip.h"
#include "fight/visuals/VisualEntityBase.h"
#include "render/pipeline/PostProcessProfile.h"

namespace fight {

/// Gives the main camera other effects for its whole picture.
class PostProcessClip final : public TimelineClip {
public:
    engine::Ref<render::PostProcessProfile> Profile;
    float BlendOutTime = 0;  ///< seconds before its end, in which they fade
    OBJECT_FIELDS(PostProcessClip, TimelineClip, Profile, BlendOutTime)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<render::PostProcessVolume> _volume;
};

/// Lets one team lie over the other.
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

/// Lets one of its team's fighters lie over his partner.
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
