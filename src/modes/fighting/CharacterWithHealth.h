#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "heroes/roster/CharacterWrapper.h"

namespace modes {

/// A hero with its health between fights, as a fraction of its full health, and with an optional
/// preview of a heal. Main thread.
///
/// The getters return the latest value of the observable of the same name. They are only up to date
/// while that observable has a subscriber.
class CharacterWithHealth : public heroes::CharacterWrapper {
public:
    static constexpr float HealthEpsilon = 0.0001f;
    static bool IsDead(float normalizedHealth) { return normalizedHealth <= HealthEpsilon; }
    static bool IsAtFullHealth(float normalizedHealth) {
        return normalizedHealth + HealthEpsilon >= 1;
    }

    /// Creates a character with constant health and without pips.
    CharacterWithHealth(heroes::ICharacterPtr character, float normalizedHealth);
    /// `pips` is only used if `initialPips` has a value.
    CharacterWithHealth(heroes::ICharacterPtr character, float initialHealth,
                        const base::Observable<float>& health, std::optional<int32_t> initialPips,
                        const base::Observable<int32_t>& pips);

    /// The character's full health, in hit points.
    float MaxHealth() const { return Stats().HealthTotal(); }
    float NormalizedHealth() const { return _now->Health; }
    const base::Observable<float>& NormalizedHealthAsObservable() const { return _health; }
    float NormalizeHealthWithPendingHeal() const { return _now->HealthWithPendingHeal; }
    const base::Observable<float>& NormalizeHealthWithPendingHealAsObservable() const {
        return _healthWithPendingHeal;
    }
    /// Previews a heal by this many hit points. 0 ends the preview.
    void SetPendingHeal(float heal) const;

    /// Returns whether the hero has pips.
    bool TracksPips() const { return _tracksPips; }
    int32_t Pips() const { return _now->Pips; }
    const base::Observable<int32_t>& PipsAsObservable() const { return _pips; }

private:
    /// Separate from the hero, because the observables may outlive it.
    struct State {
        float Health;
        float HealthWithPendingHeal;
        int32_t Pips;
    };

    const bool _tracksPips;
    const std::shared_ptr<State> _now;
    const base::BehaviorSubject<float> _pendingHeal;  ///< as a fraction of the full health
    const base::Observable<float> _health;
    const base::Observable<float> _healthWithPendingHeal;
    const base::Observable<int32_t> _pips;
};

using CharacterWithHealthPtr = std::shared_ptr<const CharacterWithHealth>;
using CharactersWithHealth = std::vector<CharacterWithHealthPtr>;

}  // namespace modes
