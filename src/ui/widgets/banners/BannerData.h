#pragma once

#include "heroes/roster/ICharacter.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/RewardChest.h"
#include "ui/widgets/stats/StatDelta.h"
#include "ui/widgets/stats/StatsBlock.h"

namespace ui {

/// The content of a `Banner`. Each kind of banner reads the fields that it needs.
struct BannerData {
    using Selected = std::vector<int>;

    std::string Title, SubTitle, Info;
    std::string BannerIcon;  ///< an image key
    std::vector<StandardButtonConfig> Buttons;

    economy::BrokerageListPtr Rewards;
    std::optional<RewardChestData> Chest;
    StatsLines BattleStatsList;
    std::vector<StatDeltaData> UpgradeStatsList;

    // The options of a choice. A selected reward is identified by its entry's index in the original
    // brokerage list, and a selected hero by its index in `Heroes`.
    economy::PresentationEntries Choices;
    std::vector<heroes::ICharacterPtr> Heroes;
    std::optional<int> MaxSelections;
    std::function<void(const Selected& selected, std::optional<int> max)> OnSelectionChanged;
};

}  // namespace ui
