#pragma once

#include <map>
#include <memory>
#include <vector>

#include "base/DisposableCollection.h"
#include "fight/visuals/SyncedEventListener.h"
#include "screens/hud/HudStateManager.h"
#include "simulation/model/Events.h"

namespace fight {
class VisualEntityManager;
}

namespace game {

/// Forwards what the fight's presentation shows to the interface: the fighters, changes of health,
/// the time, and the visibility of the HUD.
class PresToUI {
public:
    explicit PresToUI(fight::VisualEntityManager& entities);

    /// Called when both teams exist.
    void OnMatchStart();
    /// Called once for each rendered frame.
    void OnFrame(const fight::Frames& frames);

private:
    using FlyUps = std::map<uint32_t, ui::FlyUpData>;

    void OnHealthModified(const simulation::EventModifyHealthEvent& event,
                          const simulation::EventDamageEvent* damage);
    int CountdownSeconds(const simulation::Frame& f) const;

    fight::VisualEntityManager& _entities;
    int _countdown = 0;
    FlyUps _damageOverTime, _healingOverTime;  // of the current frame, by fighter
    std::vector<std::unique_ptr<fight::ISyncedEventListener>> _listeners;
    base::DisposableCollection _subs;
};

}  // namespace game
