#pragma once

#include "heroes/roster/ICharacter.h"
#include "heroes/roster/StatCalculation.h"
#include "screens/herodetails/Feeding.h"

namespace toolkit {
class Element;
}

namespace ui {

/// A hero's meal, which lets him gain levels up to his gate.
class HeroMeal : public Feeding {
public:
    explicit HeroMeal(heroes::ICharacterPtr hero);

    /// Where it leads, in the element's `LevelProgressBar` and its rows of `StatDelta`: power,
    /// damage and health.
    void ShowGain(toolkit::Element& in) const;
    /// Lets him eat what is chosen. If that fails it is still there.
    base::Task<> Eat(std::function<void()> done);

private:
    const heroes::ICharacterPtr _hero;
    base::Subscription _missing;
};

/// What is known of a hero, in the element's rows: power, damage and health.
void ShowNumbers(toolkit::Element& in, const heroes::ICharacter& hero,
                 const std::optional<heroes::CalculatedStats>& next = {});

}  // namespace ui
