/*
 * Presents the hero's name, class, rarity, stats and level, and offers the next step of progress.
 * The base class calls `ShowHero` with the first values and after each change, and the whole page
 * is written anew from them. Whether the level has reached the gate decides the progress bar, the
 * button's label and the screen that the button opens.
 */
#include "screens/herodetails/HeroDetailsOverview.h"

#include "heroes/schemas/Characters.h"
#include "screens/herodetails/RankUpScreen.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroLevel.h"
#include "ui/widgets/heroes/LevelProgress.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/RarityTag.h"

namespace ui {

void HeroDetailsOverview::ShowHero(const heroes::CharacterValues& now) {
    using trov::assets::characters::common::Name;
    MarkAsSeen();
    const auto& hero = *now.Template;
    WriteText(*this, "hero-details__name", Name(hero));
    WriteText(*this, "hero-details__bio", hero.presentable().bio().translated());
    MustQFromInstance<HeroClassElement>(*this, "hero-details__hero-class-label")
        .SetHeroClass(hero.class_());
    MustQ<RarityTag>(*this).SetRarity(RarityOf(hero.presentables()).value_or(Rarity::Unspecified));

    const heroes::CharacterStats stats = Hero()->Stats();
    const std::pair<const char*, float> numbers[] = {
        {"hero-details__power-label", static_cast<float>(now.PowerLevel)},
        {"hero-details__hp-label", stats.HealthTotal()},
        {"hero-details__damage-label", stats.DamageTotal()},
        {"hero-details__defense-label", stats.DefenseTotal()}};
    for (const auto& [label, number] : numbers) {
        // The cast drops the fraction, so 1234.9 is shown as 1234.
        WriteText(*this, label, StringUtils::FormatNumber(static_cast<int32_t>(number)));
    }

    // At the gate, the hero has to rank up before gaining levels. With a gate of 20, level 19
    // offers a level up and level 20 a rank up.
    const bool isAtGate = now.LevelXP.Level >= now.LevelGate;
    auto& level = MustQ<HeroLevel>(*this);
    level.SetData(now.LevelXP.Level, now.Rank);
    // The bar is full at the gate, whatever XP the hero has towards a next level.
    level.SetProgress(isAtGate ? 1 : LevelProgress::Share(now.LevelXP.XP, now.NextLevelXP));

    // At the last gate there is no rank to go to, so the button says so and is disabled.
    const bool isAtEnd = isAtGate && !now.NextRank;
    MustQFromInstance<StandardButton>(*this, "hero-details-overview__level-up-button")
        .SetUp(
            StandardButtonStyle::Primary,
            isAtEnd    ? CommonStrings::Max
            : isAtGate ? CommonStrings::RankUpText
                       : CommonStrings::LevelUpText,
            [this, isAtGate, hero = Hero()] {
                auto& screens = *ScreenManager::Instance();
                if (isAtGate) {
                    screens.ShowScreen<RankUpScreen>(std::make_shared<RankUpScreenData>(hero));
                } else {
                    screens.ShowScreen<LevelUpScreen>(std::make_shared<LevelUpScreenData>(hero));
                }
                return LeadingAway(*this);
            },
            StandardButtonSize::Medium)
        ->SetIsEnabled(!isAtEnd);
}

}  // namespace ui
