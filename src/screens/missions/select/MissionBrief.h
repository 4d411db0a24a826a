#pragma once

#include "economy/brokerage/BrokerageManager.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/heroes/HeroCard.h"

// Elements that describe a mission before it starts. Each shows the data that was set last.

namespace ui {

/// Shows the opponents as small cards in "enemy-holder".
class Enemies final : public VisualElementWithSubscriptions {
public:
    void SetData(const modes::CharactersWithHealth& heroes);
    void SetToBasicView();

private:
    std::vector<HeroCard*> _cards;
};

/// Shows an icon for each modifier in "background". The modifier's name is the style class of its
/// icon.
class MissionModifiers final : public VisualElementWithSubscriptions {
public:
    void SetData(const std::vector<std::string>& modifiers);
};

/// Shows the power of the opposing team in "power-value".
class RecommendedPower final : public VisualElementWithSubscriptions {
public:
    void SetData(std::optional<int32_t> power);
};

struct MissionCostItem {
    std::string CostType;  ///< the icon's style class
    std::string CostValue;
};

struct MissionCostData {
    std::vector<MissionCostItem> Costs;

    /// Calls `callback` once the presentation of the costs has been loaded.
    static void CreateFromBrokerageList(economy::BrokerageListPtr list,
                                        std::function<void(MissionCostData)> callback);
};

/// The costs of a mission, with a row for each in "cost-holder", below "cost-title".
class MissionCost final : public VisualElementWithSubscriptions {
public:
    void SetTitle(const std::string& title);
    void SetData(const MissionCostData& data);
};

}  // namespace ui
