/*
 * Turns one tick of a diverged fight into a telemetry event and hands it to the telemetry manager
 * of the current root.
 */
#include "game/fight/LattixDesyncTelemetry.h"

#include "game/client/ZEK.h"
#include "modes/fighting/FightingManager.h"
#include "platform/core/Root.h"
#include "platform/services/ClientTelemetryManager.h"
#include "trov/telemetry/fighting/client/combat.pb.h"

namespace game {

void LattixDesyncTelemetry::SendEvent(int tick, const std::string& frameDump, int actor) {
    const auto root = ZEK::CurrentRoot();
    if (!root) return;
    trov::telemetry::fighting::client::DesyncLogEvent event;
    const auto fight = root->MustGetManagerOfType<modes::FightingManager>().ActiveFight();
    // Without an active fight the event is still sent, but carries no fight id.
    if (fight) event.set_fight_id(fight->FightID);
    event.set_tick(tick);
    event.add_logs(frameDump);
    // The actor travels as a second log entry after the dump.
    event.add_logs("ActorID: " + std::to_string(actor));
    root->MustGetManagerOfType<platform::ClientTelemetryManager>().SendEvent(event);
}

}  // namespace game
