/*
 * Turns a list of rewards into selectable cards and keeps the player's picks in step with them.
 * The list is converted asynchronously; the callback rebuilds the cards, restores the picks made
 * earlier and then publishes "Items". Later selection changes go through
 * `OnSelectedIndicesChanged`, which puts the earlier picks back if nothing can be picked.
 * Selections are positions in `_cards`, whereas `Chosen` and the constructor's `Index` use
 * positions in the brokerage list, so the two must not be mixed.
 */
#include "screens/missions/map/NofMList.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/inventory/InventoryManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/LabelFormat.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

/// Returns "300 Coins" for resources, but "3 × Comic Strip" for anything else.
static std::string TitleWithAmount(const economy::StandardPresentationEntry& entry) {
    if (entry.Quantity <= 1) return entry.Title;
    const bool isResource =
        entry.Source && entry.Source->Type() == economy::InventoryManager::ResourceBrokerType;
    return (isResource ? Counted : Times)(StringUtils::FormatNumber(entry.Quantity), entry.Title);
}

NofMCardData::NofMCardData(const economy::StandardPresentationEntry& entry)
    : Index(entry.IndexInBrokerageList) {
    SetTitle(TitleWithAmount(entry));
    SetDescription(entry.Description);
    SetIcon(entry.Icon);
}

void NofMCard::Bind() {
    auto& icon = MustQ<AsyncImage>(*this, "n-of-m-card__icon");
    auto& description = MustQFromInstance<RichTextElement>(*this, "n-of-m-card__rich-description");
    RegisterPropertyChangeCallback("Icon",
                                   [&icon](NofMCardData& data) { icon.SetImageKey(data.Icon()); });
    RegisterPropertyChangeCallback("Description", [&description](NofMCardData& data) {
        description.SetRichText(data.Description(), "rich-plaintext");
    });
}

void NofMListData::SetBrokerageList(economy::BrokerageListPtr list, std::vector<int> chosen) {
    auto* const manager = GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!manager) return;
    // Owns its copy of `chosen`, because the conversion may finish after this method has returned.
    const auto show = [this, chosen = std::move(chosen)](
                          const std::optional<economy::PresentationEntries>& entries) {
        _cards.clear();
        _given.clear();
        for (const auto& entry : entries.value_or(economy::PresentationEntries())) {
            const auto& card = _cards.emplace_back(std::make_shared<NofMCardData>(*entry));
            if (std::ranges::count(chosen, card->Index) > 0) {
                // Stores the position of the card, not its `Index`: if the cards have the indices
                // 0, 2 and 5 and `chosen` is {5}, `_given` becomes {2}.
                _given.push_back(static_cast<int>(_cards.size()) - 1);
            }
        }
        // `_cards` and `_given` must be complete here, as the handler for selection changes reads
        // both.
        SetSelectedIndices(_given);
        NotifyAndPublish("Items");
    };
    manager->ConvertToPresentationCallback(std::move(list), WhileAlive(*this, show));
}

std::vector<int> NofMListData::Chosen() const {
    std::vector<int> chosen;
    for (const int card : SelectedIndices()) chosen.push_back(_cards[card]->Index);
    return chosen;
}

void NofMListData::OnSelectedIndicesChanged(const std::vector<int>& indices) {
    // The comparison with `_given` lets the restored selection itself through; without it,
    // restoring would trigger itself again.
    if (MaxSelections == 0 && indices != _given) return SetSelectedIndices(_given);
    for (int i = 0; i < std::ssize(_cards); ++i) {
        const bool isSelected = std::ranges::count(indices, i) > 0;
        _cards[i]->SetIsItemSelected(isSelected);
        _cards[i]->SetIsItemDisabled(!isSelected);
    }
    // With a maximum of 2, the selection {0, 3} is full. A maximum of 0 never counts as full,
    // although an empty selection would equal it.
    SetIsFull(MaxSelections > 0 && std::ssize(indices) == MaxSelections);
    NotifyAndPublish("SelectedIndices");
}

void NofMList::Bind() {
    ItemHorizontalListViewMultiSelectionContainer::Bind();
    RegisterPropertyChangeCallback("IsFull", [this](MultiSelectDataContract& data) {
        EnableClass("n-of-m-list--full", dynamic_cast<NofMListData&>(data).IsFull());
    });
}

}  // namespace ui
