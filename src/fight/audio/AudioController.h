#pragma once

#include <functional>

#include "base/DisposableCollection.h"
#include "engine/core/Component.h"
#include "fight/core/FightUI.h"
#include "fight/core/TimelineEvent.h"
#include "simulation/model/Enums.h"

namespace fight {

/// A fighter's own sounds, and the parameters that tell them how his fight goes. It stands on his
/// view.
class AudioController final : public engine::Component {
public:
    std::string CharacterAudioBank;  ///< its address
    /// For the ear alone: the `TimelineController` beside it plays them with its own ones of the
    /// same names, or by themselves.
    std::vector<TimelineEvent> Events;
    OBJECT_FIELDS(AudioController, Component, CharacterAudioBank, Events)

    /// As `MovesTotal` and its parts ask for.
    enum class ComboGlobalHitType { Regular, Weak, Decent, Good, Great };
    static ComboGlobalHitType TypeOf(const ComboProgressionData& combo);

    /// Follows the team from now on. `isOnField` says whether he is its main fighter.
    void OnAddedToTeamSide(const IVisualTeamUI& team, PlayerSide side,
                           std::function<bool()> isOnField);
    void ClearSubscriptions() { _subscriptions.Clear(); }
    /// A blow of his has hit. `source` is what has hit; null where that is gone.
    void NotifyHitMarker(simulation::AttackType type, engine::Node* source);

    void OnCreate() override;
    void OnDestroy() override;

private:
    int _comboAmount = 0;
    simulation::AttackType _lastAttackType = simulation::AttackType::None;
    base::DisposableCollection _subscriptions;
};

}  // namespace fight
