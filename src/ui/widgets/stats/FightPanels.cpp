/*
 * Fills two panels that pass their content on to the `ItemContainer` in their own document.
 * Rewards are unpacked if they are a choice, merged and then shown; heroes become card instances.
 * Neither panel keeps data of its own.
 */
#include "ui/widgets/stats/FightPanels.h"

#include "economy/brokerage/BrokerageChoicesManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/items/ItemContainer.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

void FightRewards::SetData(economy::BrokerageListPtr rewards, const std::string& title) {
    // A choice is replaced by its options: a list that offers one pick from 2 and 3 shows both,
    // and the description names the 1 pick. Null has to be ruled out before the list is
    // dereferenced.
    const auto choice = rewards ? economy::TryAsChoiceEntry(*rewards) : std::nullopt;
    if (choice) rewards = choice->Choices;
    if (auto* const description = Q<toolkit::Label>("description")) {
        SetVisible(description, choice.has_value());
        if (choice) {
            description->SetText(
                StringUtils::Format(MissionStrings::SelectRewardOptions, choice->NumPicks));
        }
    }
    auto* const container = Q<ItemContainer>();
    if (!container) return;
    // Sets the title with no items, so it is visible while the rewards are still loading.
    container->SetData({}, title, 16);
    ShowRewardsOf(rewards ? economy::MergeBrokerageLists({rewards}) : nullptr,
                  container->Q("container"));
}

void FightStats::SetData(const std::vector<heroes::ICharacterPtr>& topCharacters) {
    std::vector<toolkit::ElementPtr> cards;
    for (const heroes::ICharacterPtr& hero : topCharacters) {
        cards.push_back(UserInterface::Current().Documents().Instantiate("HeroCardSmall"));
        if (auto* const card = cards.back()->Q<HeroCard>()) card->SetData(hero);
    }
    auto* const container = Q<ItemContainer>();
    if (container) container->SetData(cards, MissionStrings::TopCharactersUsed, 24);
}

}  // namespace ui
