#pragma once

#include "localserver/ClockService.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"

namespace localserver {

/// Adds every feature that the server plays for a whole game. A test adds only those that it needs.
inline void AddFeatures(Server& server) {
    server.Add<ClockService>();
    server.Add<NotificationsService>();
}

}  // namespace localserver
