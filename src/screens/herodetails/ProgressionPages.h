#pragma once

#include "screens/herodetails/HeroDetailsPage.h"
#include "screens/herodetails/HeroMeal.h"
#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// Feeds a hero beside a side menu, with a row for each food. Currently no screen offers this page.
class LevelUp : public HeroDetailsPage {
public:
    /// Called when the button is pressed while the hero is at the level gate.
    std::function<void()> RankUpCallback;

protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    void ShowMeal();

    std::optional<HeroMeal> _meal;
};

/// Shows the requirements of a hero's next rank beside a side menu. Currently no screen offers this
/// page.
class RankUp : public HeroDetailsPage {
protected:
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _missing;
};

}  // namespace ui
