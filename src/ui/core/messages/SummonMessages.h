#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

/// Loads a stage and switches to it.
struct TrovSummonLoadStage : IUIMessage {
    explicit TrovSummonLoadStage(std::string stageAddressable, std::function<void()> callback = {})
        : StageAddressable(std::move(stageAddressable)), Callback(std::move(callback)) {}
    std::string StageAddressable;
    std::function<void()> Callback;
};

struct TrovSummonPreloadStage : IUIMessage {
    explicit TrovSummonPreloadStage(std::string stageAddressable)
        : StageAddressable(std::move(stageAddressable)) {}
    std::string StageAddressable;
};

struct TrovSummonUnloadStages : IUIMessage {
    explicit TrovSummonUnloadStages(std::vector<std::string> stageAddressables)
        : StageAddressables(std::move(stageAddressables)) {}
    std::vector<std::string> StageAddressables;
};

struct TrovSummonSwitchStage : IUIMessage {
    explicit TrovSummonSwitchStage(std::string stageAddressable = "default",
                                   std::function<void()> onComplete = {})
        : StageAddressable(std::move(stageAddressable)), OnComplete(std::move(onComplete)) {}
    std::string StageAddressable;
    std::function<void()> OnComplete;
};

struct TrovSummonPlayTimeline : IUIMessage {
    TrovSummonPlayTimeline(std::string timelineName, std::function<void()> onComplete)
        : TimelineName(std::move(timelineName)), OnComplete(std::move(onComplete)) {}
    std::string TimelineName;
    std::function<void()> OnComplete;
};

struct TrovSummonStopTimeline : IUIMessage {
    explicit TrovSummonStopTimeline(std::string timelineName)
        : TimelineName(std::move(timelineName)) {}
    std::string TimelineName;
};

/// For developers.
struct TrovSummonOpenScreenDebugMessage : IUIMessage {
    enum class ActionType : int32_t { ForceSilhouetteReveal };
    explicit TrovSummonOpenScreenDebugMessage(ActionType type) : Type(type) {}
    ActionType Type;
};

}  // namespace ui
