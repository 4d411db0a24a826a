/*
 * Fills the parts of a mission briefing: opponents, modifiers, recommended power and cost. The
 * setters look up their target element by name, and those that build a list empty the holder
 * first, so they can be called again with other data. Costs take two steps: a brokerage list is
 * turned into MissionCostData, which reaches the caller through a callback and can then be given
 * to MissionCost.
 */
#include "screens/missions/select/MissionBrief.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void Enemies::SetData(const modes::CharactersWithHealth& heroes) {
    Element& holder = MustQ(*this, "enemy-holder");
    holder.Clear();
    // These are plain pointers to cards in the holder, so they must be dropped together with its
    // children.
    _cards.clear();
    for (const auto& hero : heroes) {
        _cards.push_back(&AddInstance<HeroCard>(holder, "HeroCardSmall"));
        _cards.back()->SetData(hero);
    }
}

void Enemies::SetToBasicView() {
    // Reaches only the cards of the last SetData, so it has to be called again after new data.
    for (HeroCard* const card : _cards) card->SetBasic(true);
}

void MissionModifiers::SetData(const std::vector<std::string>& modifiers) {
    Element& icons = MustQ(*this, "background");
    icons.Clear();
    for (const std::string& modifier : modifiers) {
        const auto icon = std::make_shared<Element>();
        icon->AddClass("modifiers-icon");
        icon->AddClass(modifier);
        icons.Add(icon);
    }
}

void RecommendedPower::SetData(std::optional<int32_t> power) {
    // An empty power clears the text, while a power of 0 is still written as a number.
    WriteText(*this, "power-value", power ? StringUtils::FormatNumber(*power) : "");
}

void MissionCostData::CreateFromBrokerageList(economy::BrokerageListPtr list,
                                              std::function<void(MissionCostData)> callback) {
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    // Here the callback runs before this function returns, with no costs in it.
    if (!presentations || !list) return callback({});
    presentations->ConvertToPresentationCallback(
        std::move(list), [callback = std::move(callback)](const auto& entries) {
            MissionCostData data;
            // Without entries the loop is skipped and the callback still gets its data, with empty
            // Costs.
            for (const auto& entry : entries.value_or(economy::PresentationEntries())) {
                data.Costs.push_back({entry->Icon, StringUtils::FormatNumber(entry->Quantity)});
            }
            callback(std::move(data));
        });
}

void MissionCost::SetTitle(const std::string& title) { WriteText(*this, "cost-title", title); }

void MissionCost::SetData(const MissionCostData& data) {
    Element& holder = MustQ(*this, "cost-holder");
    holder.Clear();
    for (const MissionCostItem& item : data.Costs) {
        const auto row = std::make_shared<Element>();
        const auto icon = std::make_shared<Element>();
        const auto value = std::make_shared<toolkit::Label>(item.CostValue);
        row->AddClass("cost");
        icon->AddClass("cost-icon");
        icon->AddClass(item.CostType);
        value->AddClass("cost-value");
        row->Add(icon);
        row->Add(value);
        holder.Add(row);
    }
}

}  // namespace ui
