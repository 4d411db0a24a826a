#pragma once

#include "economy/brokerage/BrokerageManager.h"
#include "screens/herodetails/LevelUpScreen.h"
#include "ui/widgets/items/CostData.h"

namespace ui {

struct RankUpScreenData : HeroProgressScreenData {
    explicit RankUpScreenData(heroes::ICharacterPtr hero = {})
        : HeroProgressScreenData(std::move(hero)) {}
};

/// The requirements of a hero's next rank, and how much of them the player has.
class RankUpNeeds {
public:
    /// Returns no requirements if there is no next rank, or if it is free.
    static base::Task<RankUpNeeds> Fetch(heroes::CharacterTypes::RankPtr nextRank);

    bool CanPay = true;
    /// The last requirement, if that is an amount of a currency. It is shown on the button, not in
    /// the list.
    std::optional<CostData> Price;

    /// Replaces the list's content with a row for each of the other requirements.
    /// Tooltips describe the items, unless the list is itself part of a tooltip.
    void ShowIn(toolkit::Element& list, bool withTooltips = true) const;

private:
    struct Need {
        economy::PresentationEntryPtr Shown;
        int64_t Owned;
    };
    std::vector<Need> _needs;
};

/// Lets the player pay for a hero's next rank, which raises the hero's level limit.
class RankUpScreen : public HeroProgressScreen<RankUpScreenData> {
public:
    /// Asks the player to confirm the new rank, and then opens the hero's `LevelUpScreen`.
    static void AskToRankUp(const heroes::ICharacterPtr& hero);

protected:
    void Bind() override;
    Parts PartsIn() override;

private:
    void ShowHero(const heroes::CharacterValues& now);
    void FetchNeeds();
    void ShowButton(const RankUpNeeds& needs);
};

}  // namespace ui
