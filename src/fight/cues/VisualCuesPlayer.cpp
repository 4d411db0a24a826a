/*
 * Helps cue players to find their target fighter and to describe a cue as text.
 */
#include "fight/cues/VisualCuesPlayer.h"

#include "engine/device/Log.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"

namespace fight {

VisualFighter* IVisualCuesPlayer::FindTarget(EntityRef target, const char* player) {
    auto* const fighter = _entities.GetVisualEntity<VisualFighter>(target);
    // Players may ask in every frame, so each player remembers the targets it has reported and
    // logs each one once.
    if (!fighter && std::ranges::find(_missingTargets, target) == _missingTargets.end()) {
        _missingTargets.push_back(target);
        engine::Log::Error(std::string(player) + ": No target");
    }
    return fighter;
}

std::string IVisualCuesPlayer::Describe(EntityRef target, simulation::AssetGuid asset) const {
    const VisualEntityBase* const shown = _entities.GetVisualEntity(target);
    const simulation::Frame* const f = LattixUtils::GetVerifiedFrame();
    const auto* const what = f ? f->FindAsset(simulation::AssetRef<>(asset)) : nullptr;
    // Keeps what follows the last slash, so "a/b/Hit" becomes "Hit". Without a slash, `npos + 1`
    // wraps to 0 and the whole path remains.
    return (shown ? shown->SceneNode().Name() : "?") + " -> " +
           (what ? what->Path.substr(what->Path.rfind('/') + 1) : "?");
}

}  // namespace fight
