#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "base/Observable.h"

namespace localserver {

class Server;

/// Keeps which notifications the player has muted. Nothing is ever sent to a device. Any thread.
class PushNotificationsService {
public:
    explicit PushNotificationsService(Server& server);

    /// The token of each registration with the id of the request that it answers: "token/id".
    base::Observable<std::string> Registered() const { return _registered; }

private:
    const base::Subject<std::string> _registered;
    std::mutex _lock;
    std::vector<std::string> _muted;
};

}  // namespace localserver
