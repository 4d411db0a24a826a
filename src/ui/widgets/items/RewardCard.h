#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/widgets/items/ItemCard.h"

namespace ui {

/// A card that also shows the reward's rarity.
class RewardCard : public ItemCard {
public:
    using ItemCard::SetRarity;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// Replaces the content of the container with a card for each entry. A null container is ignored.
void ShowRewards(toolkit::Element* container, const economy::PresentationEntries& rewards,
                 bool skipAnim = false, ItemCardSize size = ItemCardSize::Large);
/// Does the same for a brokerage list, which may be null. The cards are added once their
/// presentation is known, unless the container has been given another list in the meantime.
void ShowRewardsOf(economy::BrokerageListPtr rewards, toolkit::Element* container,
                   ItemCardSize size = ItemCardSize::Large, bool skipAnim = true);

}  // namespace ui
