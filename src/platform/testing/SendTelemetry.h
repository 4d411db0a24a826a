#pragma once

#include "platform/core/Root.h"
#include "platform/services/ClientTelemetryManager.h"

namespace platform {

/// Sends all telemetry events that the client has queued, also if a batch is already being sent.
inline void SendTelemetry(Root& root) {
    auto& telemetry = root.MustGetManagerOfType<ClientTelemetryManager>();
    do telemetry.Flush().Get();
    while (telemetry.EventCount() > 0);
}

}  // namespace platform
