/*
 * Connects the choice of food with the hero who eats it. Changes to the hero flow into the base
 * class as the XP still missing up to the level gate, which limits the choice. ShowGain and Eat
 * both ask the roster for the same preview, so the level that the player sees is the one that the
 * request carries.
 */
#include "screens/herodetails/HeroMeal.h"

#include "heroes/roster/CharactersManager.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/heroes/LevelProgress.h"
#include "ui/widgets/stats/StatDelta.h"

namespace ui {

namespace {

heroes::CharactersManager& Roster() {
    return *GameUIManager::ManagerOfType<heroes::CharactersManager>();
}

void TellTutorials(FteEventType event) { GameUIManager::SendUIMessage(TrovFteEventMessage(event)); }

}  // namespace

HeroMeal::HeroMeal(heroes::ICharacterPtr hero)
    : Feeding(*GameUIManager::ManagerOfType<economy::InventoryManager>(), "cxp/",
              Roster().XPPriceItemsAsObservable()),
      _hero(std::move(hero)) {
    // The callback holds `this`, so a meal must stay where it was created. If no amount can be
    // calculated, the hero counts as needing 0 XP.
    _missing = _hero->NowAsObservable().Subscribe([this](const heroes::ICharacter::ValuesPtr& now) {
        const auto& curve = now->Template->level_profile().level_curve();
        SetMissingXP(economy::TrovInventory::CalculateXPToLevelCap(curve, now->LevelXP.Level,
                                                                   now->LevelXP.XP, now->LevelGate)
                         .value_or(0));
    });
}

void HeroMeal::ShowGain(toolkit::Element& in) const {
    const auto now = _hero->Now();
    const auto next = Roster().PreviewXPGain(*_hero, XP());
    using economy::TrovInventory::NewLevelXP;
    // Without a preview the bar gets no gain and shows just the current level and XP.
    const LevelProgress progress =
        Progress(now->LevelXP, now->NextLevelXP, now->LevelGate,
                 next ? std::optional(NewLevelXP{next->NewLevel, next->NewXP, next->NewLevelXP})
                      : std::nullopt);
    MustQ<LevelProgressBar>(in).SetDataAnimated(progress);
    ShowNumbers(in, *_hero, next ? next->NewStats : std::nullopt);
    if (progress.LevelsToGain > 0) TellTutorials(FteEventType::LevelUpActive);
}

base::Task<> HeroMeal::Eat(std::function<void()> done) {
    const auto next = Roster().PreviewXPGain(*_hero, XP());
    // Nothing to gain means no request: the task is empty, the tutorials hear nothing, and `done`
    // isn't called.
    if (!next) return {};
    TellTutorials(FteEventType::CharacterLevelUpStarted);
    return GameUIManager::Ask(
        TrovHeroLevelUpMessage(_hero->ID(), Chosen(), next->NewLevel, next->NewXP),
        [done = std::move(done)] {
            TellTutorials(FteEventType::CharacterLevelUpComplete);
            done();
        });
}

void ShowNumbers(toolkit::Element& in, const heroes::ICharacter& hero,
                 const std::optional<heroes::CalculatedStats>& next) {
    using enum heroes::CharacterStatId;
    const heroes::CharacterStats now = hero.Stats();
    const auto row = [&](const Text& title, const char* icon, float value, float then) {
        // The fraction is cut off, so a rise from 120.4 to 121.1 counts as 0 and is left out,
        // while one to 122.1 shows as 1. Without `next` the gain would be the negative of the
        // whole value, hence the check below.
        const float gain = std::trunc(then - value);
        return StatDeltaData{{value, title, icon},
                             next && gain != 0 ? std::optional(gain) : std::nullopt};
    };
    const auto then = [&](heroes::CharacterStatId stat) {
        return next ? heroes::AsShown(stat, next->Stats[stat].Total) : 0;
    };
    const StatDeltaData stats[] = {
        row(HeroStrings::PowerText, "icon-stat-power", static_cast<float>(hero.PowerLevel()),
            next ? std::round(next->PowerIndex.Total.ToFloat()) : 0),
        row(HeroStrings::DamageText, "icon-role-attack", now.DamageTotal(), then(Damage)),
        row(HeroStrings::HealthText, "icon-stat-health", now.HealthTotal(), then(Health))};
    const auto rows = in.All<StatElement>();
    const auto changes = in.All<StatDelta>();
    // Rows are matched by position: power, damage, health. An element with fewer rows shows the
    // first of these, and each row needs its own StatDelta in the same order.
    for (size_t i = 0; i < std::min(rows.size(), std::size(stats)); ++i) {
        rows[i]->SetData(stats[i]);
        changes[i]->SetData(stats[i]);
    }
}

}  // namespace ui
