/*
 * Routes the incoming health and pip streams through one shared state, so that each value on its
 * way to a subscriber is also stored where the plain getters read it. The heal preview adds the
 * amount set by SetPendingHeal to the current health and caps the sum at 1.
 */
#include "modes/fighting/CharacterWithHealth.h"

#include <algorithm>

#include "base/Operators.h"

namespace modes {

namespace {

template <class State, class T>
base::Observable<T> Follow(const base::Observable<T>& source, const std::shared_ptr<State>& now,
                           T State::*value) {
    return source.Do([now, value](const T& latest) { (*now).*value = latest; });
}

}  // namespace

CharacterWithHealth::CharacterWithHealth(heroes::ICharacterPtr character, float normalizedHealth)
    : CharacterWithHealth(std::move(character), normalizedHealth, base::Return(normalizedHealth),
                          std::nullopt, {}) {}

// The initialisers use _now, _pendingHeal and _health, so these fields must stay declared before
// the observables that are built from them.
CharacterWithHealth::CharacterWithHealth(heroes::ICharacterPtr character, float initialHealth,
                                         const base::Observable<float>& health,
                                         std::optional<int32_t> initialPips,
                                         const base::Observable<int32_t>& pips)
    : CharacterWrapper(std::move(character)),
      _tracksPips(initialPips.has_value()),
      _now(std::make_shared<State>(initialHealth, initialHealth, initialPips.value_or(0))),
      _health(Follow(health, _now, &State::Health)),
      _healthWithPendingHeal(
          Follow(base::CombineLatest(
                     [](float now, float heal) { return std::clamp(now + heal, 0.0f, 1.0f); },
                     _health, _pendingHeal),
                 _now, &State::HealthWithPendingHeal)),
      _pips(Follow(initialPips ? pips : base::Return(0), _now, &State::Pips)) {}

void CharacterWithHealth::SetPendingHeal(float heal) const {
    const float most = MaxHealth();
    // With 2000 hit points, a heal of 500 becomes 0.25, and at a health of 0.9 the preview stops
    // at 1. A full health of 1 or less gives no preview, which also rules out a division by zero.
    _pendingHeal.OnNext(most <= 1 ? 0 : std::clamp(heal / most, 0.0f, 1.0f));
}

}  // namespace modes
