#pragma once

#include <optional>

#include "base/UtcTime.h"
#include "missions/state/MissionWithState.h"
#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/foundation/screens/ScreenData.h"
#include "ui/widgets/brokerage/BrokerageLists.h"

namespace ui {

enum class RiftCardStatus : int32_t { Unknown, Ready, InProgress, Complete };

/// A difficulty of a rift. Each one is a separate mission.
struct RiftDifficultyOption {
    missions::MissionPtr Mission;
    std::string Label;
    std::optional<base::UtcTime> ClosesAt;  ///< empty if it doesn't close

    bool operator==(const RiftDifficultyOption&) const = default;
};

/// An open rift, at the difficulty that the player has selected.
class RiftCardData : public ItemVisualElementData {
public:
    using DifficultyList = std::vector<RiftDifficultyOption>;
    using RewardsPtr = std::shared_ptr<BrokerageListData>;
    using Time = std::optional<base::UtcTime>;

    /// Called after the player has selected another difficulty.
    std::function<void()> OnDifficultyChanged;

    /// Keeps the selected difficulty if it is still there. Otherwise selects the first one in
    /// progress, or else the first one. `difficulties` must not be empty.
    void SetDifficulties(DifficultyList difficulties);
    const DifficultyList& Difficulties() const { return _difficulties; }
    int SelectedDifficultyIndex() const { return _selected; }
    const RiftDifficultyOption& SelectedDifficulty() const { return _difficulties[_selected]; }
    const missions::MissionPtr& Mission() const { return SelectedDifficulty().Mission; }
    /// Moves the selection by `step`, within the list. Does nothing once the rift has been started.
    void StepDifficulty(int step);

    UI_PROP(std::string, Name)
    UI_PROP(std::string, Description)
    UI_PROP(RiftCardStatus, Status)
    UI_PROP(std::string, StatusText)  ///< a localization key
    UI_PROP(Time, EndDate)
    UI_PROP(bool, IsClosingSoon)
    UI_PROP(RewardsPtr, Rewards)  ///< for the first time
    UI_PROP(float, Progress, 1)   ///< the share of the rewards that has been claimed
    UI_PROP(std::string, BackgroundImage, "rift_bg_1")
    UI_PROP(std::string, DifficultyLabel)
    UI_PROP(bool, CanChangeDifficulty, true)

private:
    /// Updates all properties that depend on the selected mission.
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
