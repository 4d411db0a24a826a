/*
 * Fetches what a hero's next rank costs, compares it with what the player owns, and shows the
 * result on a screen that can start the rank-up. Changes of the hero, the items or the resources
 * each trigger a new fetch, whose result fills the requirement list and then sets the button's
 * price and state. The button leads to a confirmation, which sends the request and moves on to the
 * level-up screen. The fetching and the confirmation are static and depend on no open screen, so
 * other pages can use them too.
 */
#include "screens/herodetails/RankUpScreen.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "heroes/schemas/Characters.h"
#include "screens/herodetails/HeroDetailsPage.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroLevel.h"
#include "ui/widgets/heroes/LevelProgress.h"
#include "ui/widgets/heroes/Requirements.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using zek::assets::presentables::common::presentables::WhereToAcquirePresentable;

namespace {

constexpr const char* RankUpButton = "rank-up-screen__rank-up-button";

/// Tells where the item can be acquired.
void ShowSources(toolkit::Element& list, const economy::StandardPresentationEntry& item) {
    // One label for each source is added to the same list as the requirement rows, so the labels
    // appear below the row that was added last.
    for (const auto& source : item.TryGetPresentables<WhereToAcquirePresentable>()) {
        const auto label = std::make_shared<toolkit::Label>();
        label->SetText(source.where_to_acquire_localized().translated());
        label->AddClass("need__source");
        label->AddClass("trov-paragraph-sm");
        label->AddClass("quiet");
        list.Add(label);
    }
}

}  // namespace

// Each early return before the affordability check leaves `CanPay` at its default of true: no next
// rank, a manager that isn't available, or an empty cost. Callers therefore have to check for a
// next rank themselves before they enable a button.
base::Task<RankUpNeeds> RankUpNeeds::Fetch(heroes::CharacterTypes::RankPtr nextRank) {
    RankUpNeeds needs;
    auto* const brokerage = GameUIManager::ManagerOfType<economy::BrokerageManager>();
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!nextRank || !brokerage || !presentations) co_return needs;
    // The inner pointer shares ownership of the whole rank but points at its cost field. The cost
    // thus stays valid across the awaits below without being copied.
    const auto cost = std::make_shared<const economy::BrokerageListAsset>(
        std::shared_ptr<const economy::BrokerageListAsset::Message>(nextRank,
                                                                    &nextRank->rankup_cost()));
    if (cost->BrokerageEntries().empty()) co_return needs;
    const auto taken = co_await brokerage->CanTake(cost, true);
    const auto shown = co_await presentations->ConvertToPresentation(cost);
    needs.CanPay = taken.CanTake;
    // If the conversion gives no value, there are no rows and no price, but `CanPay` still holds
    // the result of the check.
    for (const auto& entry : shown.value_or(economy::PresentationEntries())) {
        const size_t at = entry->IndexInBrokerageList;
        // Balances are found by the entry's index in the cost list, not by its place among the
        // presentations. An entry without a balance is dropped: with 2 balances, index 2 is
        // skipped.
        if (at >= taken.Balances.size() || !taken.Balances[at]) continue;
        needs._needs.push_back({entry, static_cast<int64_t>(taken.Balances[at]->Balance)});
    }
    if (needs._needs.empty()) co_return needs;
    // Only the final entry can become the price; a currency earlier in the list stays an ordinary
    // row. `last` refers into the vector, so the price has to be built before pop_back() destroys
    // that entry.
    const auto& last = needs._needs.back().Shown;
    if (last->Source && last->Source->Type() == economy::InventoryManager::ResourceBrokerType) {
        needs.Price = CostData{StringUtils::FormatNumber(last->Quantity), last->Icon};
        needs._needs.pop_back();
    }
    co_return needs;
}

void RankUpNeeds::ShowIn(toolkit::Element& list, bool withTooltips) const {
    list.Clear();
    for (const Need& need : _needs) {
        auto& row = AddInstance<ItemRequirement>(list, "itemRequirement");
        row.SetIconAddress(need.Shown->Icon);
        row.SetTitle(need.Shown->Title);
        row.SetData(need.Owned, need.Shown->Quantity);
        // Sources are listed only for a shortfall: owning 3 of 5 shows them, owning 5 of 5
        // doesn't.
        if (need.Owned < need.Shown->Quantity) ShowSources(list, *need.Shown);
        if (!withTooltips) continue;
        // An entry without a source still gets a tooltip, with an empty ID.
        row.SetTooltip(need.Shown->Source ? need.Shown->Source->ID() : "", need.Shown->Title,
                       need.Shown->Description);
    }
}

RankUpScreen::Parts RankUpScreen::PartsIn() {
    return {Q("rank-up-screen__button-bar"), Q("rank-up__details-container"),
            Q("rank-up__hero-level")};
}

void RankUpScreen::Bind() {
    const auto& hero = Data()->CharacterData;
    const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
    // Without a hero or an inventory, nothing is subscribed, so the later methods can use the hero
    // without a check.
    if (!hero || !inventory) return;
    WriteText(*this, "rank-up__requirements-label", CommonStrings::Requirements);
    // The button stays off until ShowButton() has the fetched requirements.
    MustQFromInstance<StandardButton>(*this, RankUpButton)
        .SetUp(
            StandardButtonStyle::Primary, CommonStrings::RankUpText, [hero] { AskToRankUp(hero); },
            StandardButtonSize::Medium)
        ->SetIsEnabled(false);
    Subs.Add(hero->NowAsObservable().Subscribe(
        [this](const heroes::ICharacter::ValuesPtr& now) { ShowHero(*now); }));
    // These also emit when a quantity changes.
    Subs.Add(inventory->ObserveItemsAll().ObserveOnMainThread().Subscribe(
        [this](const auto&) { FetchNeeds(); }));
    Subs.Add(inventory->ObserveResourcesAll().ObserveOnMainThread().Subscribe(
        [this](const auto&) { FetchNeeds(); }));
    ShowOnStage(*hero, TrovHeroDetailsMessage::HeroDetailsType::OnEnterUpgradeScreen);
}

void RankUpScreen::ShowHero(const heroes::CharacterValues& now) {
    auto& level = MustQ<HeroLevelWithDetails>(*this);
    level.SetData(now.LevelXP.Level, now.Rank);
    level.SetMaxLevel(now.LevelGate);
    level.SetProgress(1);
    MustQ<LevelIndicator>(*this).SetDataAnimated(
        now.Rank, now.NextRank ? 1 : 0, StringUtils::ToUpper(std::string(HeroStrings::RankText)));
    WriteText(*this, "rank-up__progress-label",
              now.NextRank
                  ? StringUtils::Format(HeroStrings::MaxLevelIncreaseTo, now.NextRank->level_gate())
                  : "");
    MustQ<LevelRequirement>(*this).SetData(now.LevelXP.Level, now.LevelGate);
    // The new values may bring another next rank, so the requirements are fetched again.
    FetchNeeds();
}

void RankUpScreen::FetchNeeds() {
    MustQ<FetchedContent>(*this).Fetch(
        [hero = Data()->CharacterData] { return RankUpNeeds::Fetch(hero->NextRank()); },
        [this](const RankUpNeeds& needs) {
            needs.ShowIn(MustQ(*this, "rank-up__item-requirement-list"));
            ShowButton(needs);
            return true;
        });
}

// Reads the hero's values again, because they may have changed while the requirements were being
// fetched.
void RankUpScreen::ShowButton(const RankUpNeeds& needs) {
    const auto now = Data()->CharacterData->Now();
    const auto button = MustQFromInstance<StandardButton>(*this, RankUpButton).GetOrCreateData();
    const std::string rankUp = CommonStrings::RankUpText;
    button->SetIcon(needs.Price ? needs.Price->Icon : "");
    // A price of "500" puts "500 | " in front of the usual label. Without a price, the label
    // stands alone.
    button->SetLabelText(needs.Price ? needs.Price->Cost + " | " + rankUp : rankUp);
    // The next rank is checked separately because `CanPay` is also true when there is none.
    button->SetIsEnabled(needs.CanPay && now->NextRank && now->LevelXP.Level == now->LevelGate);
}

// The callback holds the hero itself and no screen, so it doesn't matter whether the caller still
// exists when the player confirms.
void RankUpScreen::AskToRankUp(const heroes::ICharacterPtr& hero) {
    const std::string rankUp = CommonStrings::RankUpText;
    ModalUtils::Confirm(
        StringUtils::Format(
            HeroStrings::RankUpTitle,
            StringUtils::ToUpper(trov::assets::characters::common::Name(*hero->Template()))),
        HeroStrings::RankUpDescription,
        [hero] {
            // The next screen shows the result.
            GameUIManager::SendUIMessage(TrovHeroRankUpMessage(hero->ID()));
            // This runs right after the message is sent, without waiting for an answer. The new
            // screen gets the same hero object, through which it can follow the change.
            ScreenManager::Instance()->ClearToScreenWith("HeroInfoScreen", "LevelUpScreen",
                                                         std::make_shared<LevelUpScreenData>(hero));
        },
        {}, rankUp);
}

}  // namespace ui
