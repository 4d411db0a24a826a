/*
 * Copies the description of a lost connection into a telemetry event, field by field, and hands it
 * to the telemetry manager of the current root.
 */
#include "game/fight/LattixDisconnectTelemetry.h"

#include "game/client/ZEK.h"
#include "lattix/telemetry/core/client/lattix_disconnect.pb.h"
#include "platform/core/Root.h"
#include "platform/services/ClientTelemetryManager.h"

namespace game {

void LattixDisconnectTelemetry::SendEvent(const LattixDisconnect& disconnect) {
    const auto root = ZEK::CurrentRoot();
    if (!root) return;
    lattix::telemetry::core::client::LattixDisconnectEventData event;
    event.set_fight_id(disconnect.FightId);
    event.set_room_id(disconnect.RoomId);
    // The source and the phase are sent as text, such as Realtime or MidFight, so renaming a value
    // of these enums also changes the data that is sent.
    event.set_source_name(base::TextOf(disconnect.Source));
    event.set_reason(disconnect.Reason);
    event.set_region(disconnect.Region);
    event.set_match_phase_name(base::TextOf(disconnect.MatchPhase));
    event.set_opponent_left(disconnect.OpponentLeft);
    event.set_is_host(disconnect.IsHost);
    event.set_system_connection_summary(disconnect.SystemConnectionSummary);
    root->MustGetManagerOfType<platform::ClientTelemetryManager>().SendEvent(event);
}

}  // namespace game
