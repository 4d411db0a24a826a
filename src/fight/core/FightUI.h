#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Fields.h"
#include "base/Observable.h"

/// What the interface sees of a fight's teams and fighters. Everything comes when the picture shows
/// it, not when the simulation knows it.
namespace fight {

class IVisualFighterUI;

/// A side of the field as the viewer sees it.
enum class PlayerSide { Left, Right };
ENUM_NAMES(PlayerSide, Left, Right)

/// Any entity, as the interface sees it.
class IVisualEntityUI {
public:
    virtual ~IVisualEntityUI() = default;
    /// The index of the simulation's entity.
    virtual std::uint32_t ID() const = 0;
    virtual std::uint32_t TeamID() const = 0;
    /// Null unless it is a fighter.
    virtual IVisualFighterUI* VisualFighterUI() { return nullptr; }
};

enum class StatusBadgeType { BUFF, DEBUFF, NEUTRAL };
ENUM_NAMES(StatusBadgeType, BUFF, DEBUFF, NEUTRAL)

struct UIStatusEffect {
    std::int64_t ID = 0;  ///< of the icon's data
    float NormalizedTimeRemaining = 0;
    std::string Icon;
    StatusBadgeType BadgeType = StatusBadgeType::NEUTRAL;
    bool IsDestroyed = false;
    int StackCount = 0;
};

/// The badges of a fighter. Each frame tells them anew; equal ones stack.
class UIStatusEffects {
public:
    /// The fighter's status effects as of the last complete frame.
    const std::vector<UIStatusEffect>& StatusEffectList() const { return _shown; }

    void Add(const UIStatusEffect& effect);
    /// Completes the frame. Returns whether anything is to be seen that wasn't before.
    bool Update();

private:
    bool TryAddToStack(const UIStatusEffect& effect);

    std::vector<UIStatusEffect> _effects, _shown;
};

enum class CharacterPortraitState { Default, Alt1, Alt2, Alt3 };
ENUM_NAMES(CharacterPortraitState, Default, Alt1, Alt2, Alt3)

enum class GaugeStyle { None, Fuel, Ammo };
ENUM_NAMES(GaugeStyle, None, Fuel, Ammo)
enum class GaugeState { Inactive, Ready, Active };
ENUM_NAMES(GaugeState, Inactive, Ready, Active)

/// What a fighter saves up for a power of his own.
struct UIGaugeData {
    bool Enabled = false;
    float Progress = 0;  ///< 0 to 1
    int NumPips = 0;     ///< of an `Ammo` gauge
    GaugeStyle CurrentStyle = GaugeStyle::None;
    GaugeState CurrentState = GaugeState::Inactive;
    std::string Icon;

    bool operator==(const UIGaugeData&) const = default;
};

struct VisualFighterCharacterStats {
    std::vector<float> EnergyCostForSpecials;
    int NumSpecials = 0;
};

class IVisualFighterUI {
public:
    virtual ~IVisualFighterUI() = default;
    /// Null for a fighter without any.
    virtual const VisualFighterCharacterStats* CharacterStats() const = 0;
    virtual const base::Observable<const UIStatusEffects*>& StatusEffects() const = 0;
    virtual const base::Observable<UIGaugeData>& GaugeData() const = 0;
    virtual const base::Observable<float>& HealthObservable() const = 0;
    virtual const base::Observable<float>& MaxHealthObservable() const = 0;
    virtual const base::Observable<float>& WhiteHealthObservable() const = 0;
    /// None for the usual one.
    virtual const base::Observable<std::optional<int>>& PortraitIndexObservable() const = 0;
    virtual float Health() const = 0;
    virtual float MaxHealth() const = 0;
    virtual float WhiteHealth() const = 0;
    /// Empty where there is none.
    virtual std::string CharacterName() const = 0;
};

struct ComboProgressionData {
    int LightAttacks = 0, MediumAttacks = 0;
    bool DidHeavy = false, DidTagIn = false;

    int MovesTotal() const {
        return LightAttacks + MediumAttacks + (DidHeavy ? 1 : 0) + (DidTagIn ? 1 : 0);
    }
};

enum class CalloutType { Buff, Debuff, None };
ENUM_NAMES(CalloutType, Buff, Debuff, None)

struct UICalloutData {
    std::string Message, IconAddress;
    CalloutType Type = CalloutType::Buff;
};

struct UIGameplayAffirmationData {
    std::string Message, AudioEventPath;
};

enum class CombinationSpecialState { Unavailable, Available, Queued, Active };
ENUM_NAMES(CombinationSpecialState, Unavailable, Available, Queued, Active)
/// How far both special moves are ready to be combined.
using CombinationSpecialStateData = std::array<CombinationSpecialState, 2>;

class IVisualTeamUI {
public:
    virtual ~IVisualTeamUI() = default;
    virtual std::uint32_t ID() const = 0;
    virtual const std::string& PlayerNickName() const = 0;
    /// Played on this device.
    virtual bool IsLocal() const = 0;
    /// All of its entities, and those that are fighters, in the order in which they joined.
    virtual const std::vector<std::uint32_t>& Lineup() const = 0;
    virtual const std::vector<IVisualEntityUI*>& UIEntities() const = 0;
    virtual float Energy() const = 0;
    virtual float MaxEnergy() const = 0;
    virtual std::optional<std::uint32_t> ActivePlayerId() const = 0;
    virtual std::optional<int> HitCount() const = 0;
    virtual const base::Observable<float>& EnergyObservable() const = 0;
    virtual const base::Observable<float>& MaxEnergyObservable() const = 0;
    virtual const base::Observable<std::optional<int>>& HitCountObservable() const = 0;
    virtual const base::Observable<ComboProgressionData>& ComboProgressionObservable() const = 0;
    /// The fighter on the field.
    virtual const base::Observable<IVisualEntityUI*>& ActiveEntityObservable() const = 0;
    /// How many seconds are left until the fighter can be tagged in.
    virtual const base::Observable<float>& TagInCooldownTimeRemainingObservable() const = 0;
    virtual const base::Observable<UICalloutData>& CalloutTextObservable() const = 0;
    virtual const base::Observable<UIGameplayAffirmationData>& AffirmationTextObservable()
        const = 0;
    virtual const base::Observable<CombinationSpecialStateData>& CombinationSpecialStateObservable()
        const = 0;
};

}  // namespace fight
