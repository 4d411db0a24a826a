#pragma once

#include <map>
#include <memory>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"

namespace engine {

/// The way by which servers reach the device while the app doesn't run. Any thread; publishes on
/// threads of its own.
class PushMessaging {
public:
    struct Message {
        std::string Id;
        std::map<std::string, std::string> Data;
        std::string Title, Body;
        bool Opened = false;  ///< the player has tapped it
    };

    virtual ~PushMessaging() = default;

    /// The device's own, or what `SetCurrent` has put in its place. A desktop has none: it has no
    /// token, and no message ever comes.
    static PushMessaging& Current();
    static void SetCurrent(std::shared_ptr<PushMessaging> messaging);

    virtual base::Observable<Message> Received() const = 0;

    /// What servers name the device by. Empty where there is none.
    virtual base::Task<std::string> GetToken() = 0;
    /// Each new one.
    virtual base::Observable<std::string> TokenReceived() const = 0;
};

}  // namespace engine
