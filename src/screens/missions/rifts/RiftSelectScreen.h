#pragma once

#include <map>

#include "missions/state/MissionManager.h"
#include "screens/missions/rifts/RiftCardData.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class RiftSelectScreenData : public ScreenData {
public:
    RiftSelectScreenData();

    const std::shared_ptr<RiftListData> RiftList = std::make_shared<RiftListData>();
    std::vector<RiftCardDataPtr> Rifts;  ///< the cards, which hold the chosen difficulties
    RiftCardDataPtr CurrentRift;         ///< null if no rift is open
};

/// Lists the open rifts, starting with those that close first. The player can enter a rift or
/// continue it, and sees when the next one opens.
class RiftSelectScreen final : public Screen<RiftSelectScreenData> {
protected:
    void Bind() override;

private:
    using Activations = missions::MissionManager::ActivationList;
    using Time = std::optional<base::UtcTime>;

    /// Updates the list in the next frame.
    void Refresh() { _refresh->ExecuteLater(0); }
    void ShowRifts();
    RiftCardData::DifficultyList DifficultiesOf(const missions::MissionPtr& mission,
                                                const Activations& activations);
    /// Refreshes the list whenever the mission changes. Returns false while the mission's
    /// definition is still being loaded.
    bool Follow(const missions::MissionPtr& mission);
    void Choose(const RiftCardDataPtr& rift);
    void ShowNext(Time next);

    std::map<missions::MissionPtr, base::Subscription> _missions;
    toolkit::ItemPtr _refresh;
    std::optional<CountdownLabelController> _next;
};

}  // namespace ui
