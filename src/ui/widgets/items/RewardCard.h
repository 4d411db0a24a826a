#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/widgets/items/ItemCard.h"

namespace ui {

/// A card that also tells how rare the reward is.
class RewardCard : public ItemCard {
public:
    using ItemCard::SetRarity;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// Fills the container with a card for each entry, in the place of what is there. None is ignored.
void ShowRewards(toolkit::Element* container, const economy::PresentationEntries& rewards,
                 bool skipAnim = false, ItemCardSize size = ItemCardSize::Large);
/// The same for a list of config data, or null: its cards come as soon as it is known how they
/// look, unless the container has been given another list by then.
void ShowRewardsOf(economy::BrokerageListPtr rewards, toolkit::Element* container,
                   ItemCardSize size = ItemCardSize::Large, bool skipAnim = true);

}  // namespace ui
