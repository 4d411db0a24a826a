#pragma once

#include <string>

#include "base/Observable.h"

namespace localserver {

class Server;

/// Stores which notification categories each player has muted. Never sends anything to a device.
/// Thread-safe.
class PushNotificationsService {
public:
    explicit PushNotificationsService(Server& server);

    /// Emits "token/id" for each registration: the device's token and the id of the request that it
    /// answers.
    base::Observable<std::string> Registered() const { return _registered; }

private:
    const base::Subject<std::string> _registered;
};

}  // namespace localserver
