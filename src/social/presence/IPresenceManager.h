#pragma once

#include <memory>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"
#include "social/assets/presence/common/presence.fwd.h"

namespace social {

using PresencePtr = std::shared_ptr<const assets::presence::common::PlayerPresence>;

/// Who is online and what he does. Main thread.
class IPresenceManager {
public:
    using Activity = assets::presence::common::Activity;
    using RichPresence = assets::presence::common::RichPresence;

    virtual ~IPresenceManager() = default;

    /// The present one, never null, then each change.
    virtual base::Observable<PresencePtr> ObservePresence(const std::string& playerId) = 0;

    // What others are to see of the local player, from the next update on.
    virtual void SetRichPresence(const RichPresence& richPresence) = 0;
    /// None ends it.
    virtual void SetActivity(const Activity* activity) = 0;
    /// Tells the others now.
    virtual base::Task<> UpdatePresence() = 0;
};

}  // namespace social
