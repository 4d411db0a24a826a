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

/// A number that flies up over a fighter who lost or won health.
struct FlyUpData {
    float Amount = 0;
    uint32_t Id = 0;  ///< the fighter's
    FlyUpKind Kind = FlyUpKind::Damage;
    NumberType Type = NumberType::Basic;
    NumberSide Side = NumberSide::Left;  ///< on which he stands
    toolkit::Vector2 Position;           ///< of his in the picture, in pixels, y up
    bool IsCrit = false;
};

/// The clock over a fight: the labels "timer-label" and, behind it, "timer-label-outline". It shows
/// with the first time that it is given.
class MatchTimer final : public VisualElementWithSubscriptions {
public:
    void SetSeconds(int totalSeconds);

protected:
    void Bind() override;

private:
    int _lastSeconds = -1;
};

/// Shows each text that it is given as a burst, whatever other ones are still on their way.
class FightCountdown final : public VisualElementWithSubscriptions {
public:
    void SetLabel(const std::string& text);
};

/// How a fight reaches its HUD, where it doesn't by the store. There is one for each fight.
class HudStateManager final : public base::SingletonWithObservable<HudStateManager> {
public:
    /// While it holds, nobody counts down.
    static inline bool DebugDisable = true;

    void AddFlyUp(const FlyUpData& number) { _flyUps.OnNext(number); }
    const base::Observable<FlyUpData>& FlyUps() const { return _flyUps; }
    void UpdateMatchTime(int seconds);
    /// 3, 2, 1, and 0 for the fight's beginning.
    void UpdateCountdown(int secondsRemaining);

    /// The player's own team is the left one. Null where there is none; each is taken off before it
    /// is gone.
    base::BehaviorSubject<fight::IVisualTeamUI*> LeftTeam, RightTeam;

    // Null where there is none; they take themselves off.
    MatchTimer* FightMatchTimer = nullptr;
    FightCountdown* Countdown = nullptr;

protected:
    void OnDispose() override { FightMatchTimer = nullptr, Countdown = nullptr; }

private:
    base::Subject<FlyUpData> _flyUps;
};

}  // namespace ui
