#include "fight/cues/VisualCuesPlayer.h"

#include "engine/device/Log.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"

namespace fight {

VisualFighter* IVisualCuesPlayer::FindTarget(EntityRef target, const char* player) {
    auto* const fighter = _entities.GetVisualEntity<VisualFighter>(target);
    if (!fighter && std::ranges::find(_missingTargets, target) == _missingTargets.end()) {
        _missingTargets.push_back(target);
        engine::Log::Error(std::string(player) + ": No target");
    }
    return fighter;
}

}  // namespace fight
