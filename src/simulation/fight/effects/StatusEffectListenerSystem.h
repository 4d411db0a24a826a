/*
 * Turns the signals for added and removed effects into one notification for the listeners of the
 * effect's target. The message carries only the target, so a listener must look up for itself what
 * changed.
 */
#pragma once

#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/runtime/Listeners.h"

namespace simulation {

/// Notifies scripts when an entity's status effects change.
class StatusEffectListenerSystem : public ListenersSystem<StatusEffectListenerComponent>,
                                   public IOnEffectAdded,
                                   public IOnEffectRemoved {
public:
    void OnEffectAdded(Frame& f, const EffectInstanceComponent& effect, int32_t) override {
        Notify(f, effect);
    }
    void OnEffectRemoved(Frame& f, const EffectInstanceComponent& effect) override {
        Notify(f, effect);
    }

private:
    static void Notify(Frame& f, const EffectInstanceComponent& effect) {
        // Looking the asset up as StatusEffectData finds nothing for other kinds of effect, which
        // are ignored.
        if (!f.FindAsset(AssetRef<StatusEffectData>(effect.EffectData))) return;
        f.Service<ListenersService<StatusEffectListenerComponent>>().Notify(
            f, {.Entity = effect.Target});
    }
};

}  // namespace simulation
