#pragma once

#include <map>
#include <memory>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"

namespace engine {

/// Receives messages from servers, even while the app isn't running. Can be used on any thread, and
/// publishes on threads of its own.
class PushMessaging {
public:
    struct Message {
        std::string Id;
        std::map<std::string, std::string> Data;
        std::string Title, Body;
        bool Opened = false;  ///< the player has tapped it
    };

    virtual ~PushMessaging() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`. On a
    /// desktop, there is no token, and no message ever arrives.
    static PushMessaging& Current();
    static void SetCurrent(std::shared_ptr<PushMessaging> messaging);

    virtual base::Observable<Message> Received() const = 0;

    /// Returns the token by which servers address the device, or an empty string if there is none.
    virtual base::Task<std::string> GetToken() = 0;
    /// Sent for each new token.
    virtual base::Observable<std::string> TokenReceived() const = 0;
};

}  // namespace engine
