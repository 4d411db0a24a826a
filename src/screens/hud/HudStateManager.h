#pragma once

#include "base/SingletonWithObservable.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace fight {
class IVisualTeamUI;
}

namespace ui {

enum class FlyUpKind { Damage, Heal };
enum class NumberType { Critical, Basic, Healing, Mitigated };
ENUM_NAMES(NumberType, Critical, Basic, Healing, Mitigated)
enum class NumberSide { Left, Right };

/// A number that flies up where a fighter has lost or gained health.
struct FlyUpData {
    float Amount = 0;
    uint32_t Id = 0;  ///< the fighter's ID
    FlyUpKind Kind = FlyUpKind::Damage;
    NumberType Type = NumberType::Basic;
    NumberSide Side = NumberSide::Left;  ///< the fighter's side
    toolkit::Vector2 Position;           ///< the fighter's position on screen, in pixels, y up
    bool IsCrit = false;
};

/// The clock of a fight, in the label "timer-label" and the label "timer-label-outline" behind it.
/// It is hidden until a time is set.
class MatchTimer final : public VisualElementWithSubscriptions {
public:
    void SetSeconds(int totalSeconds);

protected:
    void Bind() override;

private:
    int _lastSeconds = -1;
};

/// Shows each text as a burst, even while earlier bursts are still animated.
class FightCountdown final : public VisualElementWithSubscriptions {
public:
    void SetLabel(const std::string& text);
};

/// Passes on to the HUD what the fight reports, apart from what is in the store. There is one
/// instance for each fight.
class HudStateManager final : public base::SingletonWithObservable<HudStateManager> {
public:
    /// If true, no countdown is shown.
    static inline bool DebugDisable = true;

    void AddFlyUp(const FlyUpData& number) { _flyUps.OnNext(number); }
    const base::Observable<FlyUpData>& FlyUps() const { return _flyUps; }
    void UpdateMatchTime(int seconds);
    /// Takes 3, 2 and 1, and 0 for the beginning of the fight.
    void UpdateCountdown(int secondsRemaining);

    /// The left team is the player's own. Null if there is no team; reset before the team is
    /// destroyed.
    base::BehaviorSubject<fight::IVisualTeamUI*> LeftTeam, RightTeam;

    // Null if there is no such element. The elements reset these themselves.
    MatchTimer* FightMatchTimer = nullptr;
    FightCountdown* Countdown = nullptr;

protected:
    void OnDispose() override { FightMatchTimer = nullptr, Countdown = nullptr; }

private:
    base::Subject<FlyUpData> _flyUps;
};

}  // namespace ui
