/*
 * Two hero pages whose primary button depends on whether the hero has reached the level gate. The
 * feeding page stores that answer as a class on itself, which its meal refresh reads back, so the
 * class has to be set before the refresh runs. The rank page starts with its button off and a
 * tooltip saying why, then a fetch of the requirements settles the price, the enabled state and
 * whether the tooltip still appears.
 */
#include "screens/herodetails/ProgressionPages.h"

#include "screens/herodetails/FoodRows.h"
#include "screens/herodetails/RankUpScreen.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {

void LevelUp::Bind() {
    // ShowMeal() and ShowHero() dereference `_meal`, so it is filled before the base class binds.
    if (SideMenuContentData()) {
        _meal.emplace(Hero());
        _meal->Follow([this] { ShowMeal(); });
    }
    HeroDetailsPage::Bind();
}

void LevelUp::ShowHero(const heroes::CharacterValues& now) {
    const bool isAtGate = now.LevelXP.Level >= now.LevelGate;
    EnableClass("level-up--max-level", isAtGate);
    MustQFromInstance<StandardButton>(*this, "button-level-up")
        .SetUp(StandardButtonStyle::Primary,
               isAtGate ? CommonStrings::RankUpText : CommonStrings::LevelUpText,
               [this, isAtGate]() -> base::Task<> {
                   if (!isAtGate) return _meal->Eat(WhileAlive(*this, [this] { _meal->Clear(); }));
                   // Calls a copy, which stays valid even if the call replaces `RankUpCallback` or
                   // destroys the page.
                   if (const auto rankUp = RankUpCallback) rankUp();
                   return {};
               });
    ShowMeal();
}

void LevelUp::ShowMeal() {
    _meal->ShowGain(*this);
    ShowFoods(MustQ(*this, "xp-item-scroll-view").ContentContainer(), *_meal);
    const auto button =
        MustQFromInstance<StandardButton>(*this, "button-level-up").GetOrCreateData();
    // The meal's own changes also lead here, without hero values, so the gate state comes from the
    // class that ShowHero() set.
    const bool isAtGate = HasClass("level-up--max-level");
    button->SetCost(isAtGate ? std::nullopt
                             : std::optional(CostData{StringUtils::FormatNumber(_meal->Cost()),
                                                      "icon-currencies-soft"}));
    // Below the gate, a cost of 0 keeps the button off even though it could be paid. At the gate,
    // the meal doesn't matter.
    button->SetIsEnabled(isAtGate || (_meal->Cost() > 0 && _meal->CanPay()));
}

void RankUp::ShowHero(const heroes::CharacterValues& now) {
    auto& button = MustQFromInstance<StandardButton>(*this, "button-rank-up");
    const auto data = button.SetUp(StandardButtonStyle::Primary, CommonStrings::RankUpText,
                                   [hero = Hero()] { RankUpScreen::AskToRankUp(hero); });
    data->SetIsEnabled(false);
    const bool isAtGate = now.LevelXP.Level >= now.LevelGate;
    const auto why = std::make_shared<TrovTooltipData>();
    why->Description =
        isAtGate ? std::string(Text{"ID_SCREENS_HERO_DETAILS_RANK_UP_NEEDS_ITEMS"})
                 : StringUtils::Format(Text{"ID_SCREENS_HERO_DETAILS_RANK_UP_NEEDS_LEVEL"},
                                       now.LevelGate);
    _missing = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(
        button, isAtGate ? "rank_up_need_gear" : "rank_up_need_level", why,
        TooltipOptions{.FullscreenOverlay = false});
    MustQ<FetchedContent>(*this).Fetch(
        [next = now.NextRank] { return RankUpNeeds::Fetch(next); },
        [this, data, isAtGate, hasNext = now.NextRank != nullptr](const RankUpNeeds& needs) {
            needs.ShowIn(MustQ(*this, "equip"));
            data->SetCost(needs.Price);
            // `CanPay` stays true when there is no next rank, so `hasNext` has to be checked as
            // well.
            data->SetIsEnabled(isAtGate && hasNext && needs.CanPay);
            _missing->SuppressTooltip(data->IsEnabled());
            return true;
        });
}

}  // namespace ui
