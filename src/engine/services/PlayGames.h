#pragma once

#include <memory>
#include <string>

#include "base/Task.h"

namespace engine {

/// The phone's own game service, in which its user has a player account. Main thread only.
class PlayGames {
public:
    virtual ~PlayGames() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`. Passing
    /// null restores the device's own. On a desktop, nothing is configured and nobody is ever
    /// signed in.
    static PlayGames& Current();
    static void SetCurrent(std::shared_ptr<PlayGames> service);

    // The ids under which this build is registered; empty if it isn't.
    virtual std::string ApplicationId() const = 0;
    virtual std::string WebClientId() const = 0;

    virtual bool IsAuthenticated() const = 0;
    /// Signs the player in, which may involve a question to the player. Returns whether that
    /// succeeded.
    virtual base::Task<bool> Authenticate() = 0;
    /// Returns a code with which a server can identify the player, or an empty string if that is
    /// refused.
    virtual base::Task<std::string> RequestServerSideAccess() = 0;
};

}  // namespace engine
