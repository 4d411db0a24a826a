/*
 * Registers the first component as the instance and starts its repeating pulse; a later one
 * returns before either step.
 */
#include "ui/core/utils/NotificationPulseManager.h"

#include "engine/core/World.h"

namespace ui {
namespace {
NotificationPulseManager* instance = nullptr;
}

NotificationPulseManager* NotificationPulseManager::Instance() { return instance; }

void NotificationPulseManager::OnCreate() {
    if (instance) return engine::Destroy(SceneNode());
    instance = this;
    engine::World::Current().KeepAcrossLoads(SceneNode());
    Invoke([this] { _pulses.OnNext({}); }, 0, pulseInterval);
}

void NotificationPulseManager::OnDestroy() {
    // Destroyed duplicates also get here and must leave the pointer alone.
    if (instance == this) instance = nullptr;
}

}  // namespace ui
