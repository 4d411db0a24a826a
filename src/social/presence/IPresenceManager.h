#pragma once

#include <memory>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"
#include "social/assets/presence/common/presence.fwd.h"

namespace social {

using PresencePtr = std::shared_ptr<const assets::presence::common::PlayerPresence>;

/// Tells who is online and what they are doing. Main thread only.
class IPresenceManager {
public:
    using Activity = assets::presence::common::Activity;
    using RichPresence = assets::presence::common::RichPresence;

    virtual ~IPresenceManager() = default;

    /// Emits the current presence, which is never null, and then each change.
    virtual base::Observable<PresencePtr> ObservePresence(const std::string& playerId) = 0;

    // These set what others see of the local player after the next update.
    virtual void SetRichPresence(const RichPresence& richPresence) = 0;
    /// Null ends the activity.
    virtual void SetActivity(const Activity* activity) = 0;
    /// Sends the local player's presence immediately.
    virtual base::Task<> UpdatePresence() = 0;
};

}  // namespace social
