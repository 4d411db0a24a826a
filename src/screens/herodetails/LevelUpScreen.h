#pragma once

#include "screens/herodetails/HeroMeal.h"
#include "ui/core/utils/StagedScreen.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// The base of the data for screens that improve a hero.
struct HeroProgressScreenData : ScreenData {
    explicit HeroProgressScreenData(heroes::ICharacterPtr hero);

    const heroes::ICharacterPtr CharacterData;
};

/// The base of screens that improve a hero. They have a sound of their own when they open.
template <class T>
class HeroProgressScreen : public StagedScreen<T> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(ScreenBase::Callback done,
                                                   ScreenBase::Direction direction) override {
        PlayAudioEvent("event:/Sfx/_UI/Team Select/UI_TeamSelect_Open");
        return StagedScreen<T>::ShowSequence(std::move(done), direction);
    }
};

struct LevelUpScreenData : HeroProgressScreenData {
    explicit LevelUpScreenData(heroes::ICharacterPtr hero = {})
        : HeroProgressScreenData(std::move(hero)) {}
};

/// Lets the player feed a hero, and previews what the hero would gain. A new level is celebrated.
/// At the hero's level gate, the screen only offers to raise the rank.
class LevelUpScreen : public HeroProgressScreen<LevelUpScreenData> {
protected:
    void Bind() override;
    Parts PartsIn() override;
    Parts PartsOut() override;

private:
    void OnHero(const heroes::CharacterValues& now);
    void ShowMeal();
    void ShowFoods();
    /// Plays the celebration of a new level. It only stays on screen at the hero's level gate.
    void Celebrate(bool isAtGate);
    void ShowCelebrated();
    /// Gives the hero's level a tooltip with the requirements of the next rank.
    void ExplainRankUp(const heroes::CharacterValues& now);

    std::optional<HeroMeal> _meal;
    std::vector<std::string> _shownFoods;
    std::string _food;  // the food that the selector changes
    heroes::LevelXP _last;
    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _nextRank;
    Animation _animCelebration{*this}, _animRays{*this};
};

}  // namespace ui
