#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that play timelines. If `Source` isn't connected, the script's owner is used. The same
/// applies to `Target`, except that `PlayTimelineStateNode` requires it.
namespace simulation {

class PlayTimelineActionNode : public TrovActionNode {
public:
    InputValuePort Source, Target;
    InputValuePort OffsetX, OffsetY;    // if neither is connected, it plays at the target
    AssetRef<SimString> TimelineEvent;  // without one, the flow ends here
    bool IgnoreTimeModifier = false;
    OBJECT_FIELDS(PlayTimelineActionNode, TrovActionNode, Source, Target, OffsetX, OffsetY,
                  TimelineEvent, IgnoreTimeModifier)
    void Execute(ExecutionContext& ctx) const override;
};

/// Plays a timeline until it is over or the node ends.
class PlayTimelineStateNode : public UpdatingStateNode<ActivePlayTimelineComponent> {
public:
    InputValuePort Source, Target, Duration;
    InputValuePort NormalizedTime;  // 0 to 1; if not connected, the timeline plays by itself
    AssetRef<SimString> TimelineEvent;
    ActiveTimelineRemoveAction RemoveAction{};
    bool IgnoreTimeModifier = false;
    OBJECT_FIELDS(PlayTimelineStateNode, TrovStateNode, Source, Target, Duration, NormalizedTime,
                  TimelineEvent, RemoveAction, IgnoreTimeModifier)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActivePlayTimelineComponent& state) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActivePlayTimelineComponent& state) const override;

private:
    void SetTime(ExecutionContext& ctx, EntityRef timeline) const;
};

/// The presentation shows the charge while the node is active.
class DisplayStickyChargeStateNode
    : public TrovStateNodeTyped<ActiveDisplayStickyChargeStateNodeComponent> {
public:
    InputValuePort Source, Target;
    AssetRef<SimString> StickyTimeline;
    OBJECT_FIELDS(DisplayStickyChargeStateNode, TrovStateNode, Source, Target, StickyTimeline)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
};

}  // namespace simulation
