#pragma once

#include "economy/brokerage/BrokerageManager.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/heroes/HeroCard.h"

// What describes a mission before it starts. Each shows what it was given last.

namespace ui {

/// The heroes against the player, as small cards in "enemy-holder".
class Enemies final : public VisualElementWithSubscriptions {
public:
    void SetData(const modes::CharactersWithHealth& heroes);
    void SetToBasicView();

private:
    std::vector<HeroCard*> _cards;
};

/// An icon for each modifier, in "background". Its look is the style class of the modifier's name.
class MissionModifiers final : public VisualElementWithSubscriptions {
public:
    void SetData(const std::vector<std::string>& modifiers);
};

/// The power of the team against the player, in "power-value".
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

    /// Calls back once the server has told how they are shown.
    static void CreateFromBrokerageList(economy::BrokerageListPtr list,
                                        std::function<void(MissionCostData)> callback);
};

/// What a mission costs: a row for each in "cost-holder", below "cost-title".
class MissionCost final : public VisualElementWithSubscriptions {
public:
    void SetTitle(const std::string& title);
    void SetData(const MissionCostData& data);
};

}  // namespace ui
