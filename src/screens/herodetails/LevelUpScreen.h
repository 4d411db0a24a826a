#pragma once

#include "screens/herodetails/HeroMeal.h"
#include "ui/core/utils/StagedScreen.h"
#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// What the screens begin with that make a hero stronger.
struct HeroProgressScreenData : ScreenData {
    explicit HeroProgressScreenData(heroes::ICharacterPtr hero);

    const heroes::ICharacterPtr CharacterData;
};

struct LevelUpScreenData : HeroProgressScreenData {
    explicit LevelUpScreenData(heroes::ICharacterPtr hero = {})
        : HeroProgressScreenData(std::move(hero)) {}
};

/// Here the player feeds a hero, and sees beforehand what he gains. A new level is celebrated. At
/// his gate there is only the way to the next rank.
class LevelUpScreen : public StagedScreen<LevelUpScreenData> {
protected:
    void Bind() override;
    Parts PartsIn() override;

private:
    void OnHero(const heroes::CharacterValues& now);
    void ShowMeal();
    void ShowFoods();
    /// Only at the hero's gate the celebration stays.
    void Celebrate(bool isAtGate);
    void ShowCelebrated();
    /// A tap on his level tells what the next rank asks for.
    void ExplainRankUp(const heroes::CharacterValues& now);

    std::optional<HeroMeal> _meal;
    std::vector<std::string> _shownFoods;
    std::string _food;  // that the selector is for
    heroes::LevelXP _last;
    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _nextRank;
    Animation _animCelebration{*this}, _animRays{*this};
};

}  // namespace ui
