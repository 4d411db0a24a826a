#pragma once

#include "heroes/roster/ICharacter.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/RewardChest.h"
#include "ui/widgets/stats/StatDelta.h"
#include "ui/widgets/stats/StatsBlock.h"

namespace ui {

/// What a banner shows. Each kind of banner reads what it needs.
struct BannerData {
    using Selected = std::vector<int>;

    std::string Title, SubTitle, Info;
    std::string BannerIcon;  ///< its key
    std::vector<StandardButtonConfig> Buttons;

    economy::BrokerageListPtr Rewards;
    std::optional<RewardChestData> Chest;
    StatsLines BattleStatsList;
    std::vector<StatDeltaData> UpgradeStatsList;

    // What there is to choose from. A choice is told by its entry's place in the list that was
    // converted, or by the hero's place here.
    economy::PresentationEntries Choices;
    std::vector<heroes::ICharacterPtr> Heroes;
    std::optional<int> MaxSelections;
    std::function<void(const Selected& selected, std::optional<int> max)> OnSelectionChanged;
};

}  // namespace ui
