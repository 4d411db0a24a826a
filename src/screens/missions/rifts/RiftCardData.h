#pragma once

#include <optional>

#include "base/UtcTime.h"
#include "missions/state/MissionWithState.h"
#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/foundation/screens/ScreenData.h"
#include "ui/widgets/brokerage/BrokerageLists.h"

namespace ui {

enum class RiftCardStatus : int32_t { Unknown, Ready, InProgress, Complete };

/// One of the missions as which a rift can be played.
struct RiftDifficultyOption {
    missions::MissionPtr Mission;
    std::string Label;
    std::optional<base::UtcTime> ClosesAt;  ///< none: it stays

    bool operator==(const RiftDifficultyOption&) const = default;
};

/// A rift that is open, at the difficulty that the player has chosen.
class RiftCardData : public ItemVisualElementData {
public:
    using DifficultyList = std::vector<RiftDifficultyOption>;
    using RewardsPtr = std::shared_ptr<BrokerageListData>;
    using Time = std::optional<base::UtcTime>;

    /// Called once the player has chosen another difficulty.
    std::function<void()> OnDifficultyChanged;

    /// The first one that is begun is chosen, where nothing was chosen before, or else the first.
    /// Must not be empty.
    void SetDifficulties(DifficultyList difficulties);
    const DifficultyList& Difficulties() const { return _difficulties; }
    int SelectedDifficultyIndex() const { return _selected; }
    const RiftDifficultyOption& SelectedDifficulty() const { return _difficulties[_selected]; }
    const missions::MissionPtr& Mission() const { return SelectedDifficulty().Mission; }
    /// No further than there are any, and only before the rift is begun.
    void StepDifficulty(int step);

    UI_PROP(std::string, Name)
    UI_PROP(std::string, Description)
    UI_PROP(RiftCardStatus, Status)
    UI_PROP(std::string, StatusText)  ///< an id
    UI_PROP(Time, EndDate)
    UI_PROP(bool, IsClosingSoon)
    UI_PROP(RewardsPtr, Rewards)  ///< for the first time
    UI_PROP(float, Progress, 1)   ///< so much of them has been claimed
    UI_PROP(std::string, BackgroundImage, "rift_bg_1")
    UI_PROP(std::string, DifficultyLabel)
    UI_PROP(bool, CanChangeDifficulty, true)

private:
    /// All that follows from the mission.
    void Update();

    DifficultyList _difficulties;
    int _selected = 0;
    missions::MissionPtr _shown;
};
using RiftCardDataPtr = std::shared_ptr<RiftCardData>;

class RiftListData : public VisualElementData {
    UI_PROP(toolkit::ItemsPtr, Rifts)
};

}  // namespace ui
