#pragma once

#include "economy/brokerage/BrokerageManager.h"
#include "screens/herodetails/LevelUpScreen.h"
#include "ui/widgets/items/CostData.h"

namespace ui {

struct RankUpScreenData : HeroProgressScreenData {
    explicit RankUpScreenData(heroes::ICharacterPtr hero = {})
        : HeroProgressScreenData(std::move(hero)) {}
};

/// What a hero's next rank asks for, and what the player has of it.
class RankUpNeeds {
public:
    /// Nothing where there is no next rank, or where it costs nothing.
    static base::Task<RankUpNeeds> Fetch(heroes::CharacterTypes::RankPtr nextRank);

    bool CanPay = true;
    /// The price in a currency, which stands last; none for no such price.
    std::optional<CostData> Price;

    /// A row for each of the other things, in the place of what is there.
    void ShowIn(toolkit::Element& list) const;

private:
    struct Need {
        economy::PresentationEntryPtr Shown;
        int64_t Owned;
    };
    std::vector<Need> _needs;
};

/// Lets the player pay for a hero's next rank, which lets him gain more levels.
class RankUpScreen : public StagedScreen<RankUpScreenData> {
public:
    /// Whoever confirms sees the hero's levels next.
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
