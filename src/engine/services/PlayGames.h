#pragma once

#include <memory>
#include <string>

#include "base/Task.h"

namespace engine {

/// The phone's own service for games, which knows its user as a player. Main thread.
class PlayGames {
public:
    virtual ~PlayGames() = default;

    /// The device's own, or what `SetCurrent` has put in its place until it is given null. A
    /// desktop has none: nothing is configured, and nobody is ever signed in.
    static PlayGames& Current();
    static void SetCurrent(std::shared_ptr<PlayGames> service);

    // What the build is registered as; empty where it isn't.
    virtual std::string ApplicationId() const = 0;
    virtual std::string WebClientId() const = 0;

    virtual bool IsAuthenticated() const = 0;
    /// Signs the player in, who may be asked; tells whether that succeeded.
    virtual base::Task<bool> Authenticate() = 0;
    /// A code by which a server finds out who the player is. Empty when it is refused.
    virtual base::Task<std::string> RequestServerSideAccess() = 0;
};

}  // namespace engine
