#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Fields.h"
#include "base/Observable.h"

/// Interfaces through which the HUD reads a fight's teams and fighters. A value changes when the
/// displayed frame shows the change, not when the simulation computes it.
namespace fight {

class IVisualFighterUI;

/// A side of the screen, from the viewer's perspective.
enum class PlayerSide { Left, Right };
ENUM_NAMES(PlayerSide, Left, Right)

/// An entity of the fight, as the HUD sees it.
class IVisualEntityUI {
public:
    virtual ~IVisualEntityUI() = default;
    /// Returns the entity's index in the simulation.
    virtual std::uint32_t ID() const = 0;
    virtual std::uint32_t TeamID() const = 0;
    /// Returns null unless the entity is a fighter.
    virtual IVisualFighterUI* VisualFighterUI() { return nullptr; }
};

enum class StatusBadgeType { BUFF, DEBUFF, NEUTRAL };
ENUM_NAMES(StatusBadgeType, BUFF, DEBUFF, NEUTRAL)

struct UIStatusEffect {
    std::int64_t ID = 0;  ///< ID of the icon's data asset
    float NormalizedTimeRemaining = 0;
    std::string Icon;
    StatusBadgeType BadgeType = StatusBadgeType::NEUTRAL;
    bool IsDestroyed = false;
    int StackCount = 0;
};

/// The status badges of one fighter. They are collected anew in each frame; badges with the same ID
/// are stacked.
class UIStatusEffects {
public:
    /// The fighter's status effects as of the last complete frame.
    const std::vector<UIStatusEffect>& StatusEffectList() const { return _shown; }

    void Add(const UIStatusEffect& effect);
    /// Completes the frame. Returns whether the badges look different from those of the frame
    /// before.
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

/// The gauge that some fighters fill for a power of their own.
struct UIGaugeData {
    bool Enabled = false;
    float Progress = 0;  ///< 0 to 1
    int NumPips = 0;     ///< only for `Ammo` gauges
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
    /// Returns null if the fighter has no stats.
    virtual const VisualFighterCharacterStats* CharacterStats() const = 0;
    virtual const base::Observable<const UIStatusEffects*>& StatusEffects() const = 0;
    virtual const base::Observable<UIGaugeData>& GaugeData() const = 0;
    virtual const base::Observable<float>& HealthObservable() const = 0;
    virtual const base::Observable<float>& MaxHealthObservable() const = 0;
    virtual const base::Observable<float>& WhiteHealthObservable() const = 0;
    /// No value stands for the default portrait.
    virtual const base::Observable<std::optional<int>>& PortraitIndexObservable() const = 0;
    virtual float Health() const = 0;
    virtual float MaxHealth() const = 0;
    virtual float WhiteHealth() const = 0;
    /// Returns an empty string if the fighter has no name.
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
/// For each of the two specials of the benched fighter, whether it can be combined with the special
/// of the fighter on the field.
using CombinationSpecialStateData = std::array<CombinationSpecialState, 2>;

class IVisualTeamUI {
public:
    virtual ~IVisualTeamUI() = default;
    virtual std::uint32_t ID() const = 0;
    virtual const std::string& PlayerNickName() const = 0;
    /// Returns whether the team is played on this device.
    virtual bool IsLocal() const = 0;
    /// `Lineup` has the IDs of all entities in the team and `UIEntities` only the fighters, both in
    /// the order in which they joined.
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
    /// The fighter who is on the field.
    virtual const base::Observable<IVisualEntityUI*>& ActiveEntityObservable() const = 0;
    /// Seconds until the benched fighter can be tagged in again.
    virtual const base::Observable<float>& TagInCooldownTimeRemainingObservable() const = 0;
    virtual const base::Observable<UICalloutData>& CalloutTextObservable() const = 0;
    virtual const base::Observable<UIGameplayAffirmationData>& AffirmationTextObservable()
        const = 0;
    virtual const base::Observable<CombinationSpecialStateData>& CombinationSpecialStateObservable()
        const = 0;
};

}  // namespace fight
