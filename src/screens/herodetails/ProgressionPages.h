#pragma once

#include "screens/herodetails/HeroDetailsPage.h"
#include "screens/herodetails/HeroMeal.h"
#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// Feeds a hero beside a menu, with a row for each food. No screen offers it.
class LevelUp : public HeroDetailsPage {
public:
    /// What the button does at his gate.
    std::function<void()> RankUpCallback;

protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    void ShowMeal();

    std::optional<HeroMeal> _meal;
};

/// What a hero's next rank asks for, beside a menu. No screen offers it.
class RankUp : public HeroDetailsPage {
protected:
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _missing;
};

}  // namespace ui
