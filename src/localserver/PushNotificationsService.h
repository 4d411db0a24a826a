#pragma once

#include <string>

#include "base/Observable.h"

namespace localserver {

class Server;

/// Keeps which notifications each player has muted. Nothing is ever sent to a device. Any thread.
class PushNotificationsService {
public:
    explicit PushNotificationsService(Server& server);

    /// The token of each registration with the id of the request that it answers: "token/id".
    base::Observable<std::string> Registered() const { return _registered; }

private:
    const base::Subject<std::string> _registered;
};

}  // namespace localserver
