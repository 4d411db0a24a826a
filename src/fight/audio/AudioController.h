#pragma once

#include <functional>

#include "base/DisposableCollection.h"
#include "engine/core/Component.h"
#include "fight/core/FightUI.h"
#include "fight/core/TimelineEvent.h"
#include "simulation/model/Enums.h"

namespace fight {

/// Manages a fighter's own sounds: loads their bank and sets the audio parameters that reflect the
/// course of the fight. Belongs to the root node of the fighter's view.
class AudioController final : public engine::Component {
public:
    std::string CharacterAudioBank;  ///< address of the bank
    /// Timelines that only play sounds. The `TimelineController` on the same node plays them
    /// together with its own timelines of the same names, or alone if it has none.
    std::vector<TimelineEvent> Events;
    OBJECT_FIELDS(AudioController, Component, CharacterAudioBank, Events)

    /// Rates a combo by the number and kinds of its moves.
    enum class ComboGlobalHitType { Regular, Weak, Decent, Good, Great };
    static ComboGlobalHitType TypeOf(const ComboProgressionData& combo);

    /// Subscribes to the team's events. `isOnField` returns whether the fighter is currently on the
    /// field.
    void OnAddedToTeamSide(const IVisualTeamUI& team, PlayerSide side,
                           std::function<bool()> isOnField);
    void ClearSubscriptions() { _subscriptions.Clear(); }
    /// Called when an attack of this fighter hits. `source` is the node of what has hit, such as a
    /// projectile, or null if it no longer exists.
    void NotifyHitMarker(simulation::AttackType type, engine::Node* source);

    void OnCreate() override;
    void OnDestroy() override;

private:
    int _comboAmount = 0;
    simulation::AttackType _lastAttackType = simulation::AttackType::None;
    base::DisposableCollection _subscriptions;
};

}  // namespace fight
