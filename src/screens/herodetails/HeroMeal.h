#pragma once

#include "heroes/roster/ICharacter.h"
#include "heroes/roster/StatCalculation.h"
#include "screens/herodetails/Feeding.h"

namespace toolkit {
class Element;
}

namespace ui {

/// The food selected for a hero, who can gain levels up to the level gate.
class HeroMeal : public Feeding {
public:
    explicit HeroMeal(heroes::ICharacterPtr hero);

    /// Shows what the selection would bring, in the element's `LevelProgressBar` and its rows of
    /// `StatDelta`: power, damage and health.
    void ShowGain(toolkit::Element& in) const;
    /// Feeds the selection to the hero, and calls `done` on success. If it fails, the selection
    /// remains.
    base::Task<> Eat(std::function<void()> done);

private:
    const heroes::ICharacterPtr _hero;
    base::Subscription _missing;
};

/// Shows the hero's power, damage and health in the element's rows, with the difference to `next`
/// if given.
void ShowNumbers(toolkit::Element& in, const heroes::ICharacter& hero,
                 const std::optional<heroes::CalculatedStats>& next = {});

}  // namespace ui
