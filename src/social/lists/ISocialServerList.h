#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "social/assets/lists/common/lists.fwd.h"
#include "social/discordclient/DiscordUser.h"
#include "social/presence/IPresenceManager.h"
#include "zek/assets/profile/common/playerprofile.fwd.h"

namespace social {

using assets::lists::common::ListType;
using ProfilePtr = std::shared_ptr<const zek::assets::profile::common::PlayerProfile>;

/// The name to show for a person.
struct MemberDisplayName {
    std::string Name;
    /// True if it is the name of the person's account outside the game.
    bool IsExternal = false;

    bool operator==(const MemberDisplayName&) const = default;
};

/// A person in the player's social lists. All streams start with the current value. Main thread
/// only.
class ISocialServerListMember {
public:
    virtual ~ISocialServerListMember() = default;

    /// Empty if the person doesn't play the game.
    virtual std::string PlayerId() const = 0;
    virtual base::Observable<std::string> PlayerIdObservable() const = 0;
    /// Null if the person has no account outside the game. Each change creates a new object.
    virtual DiscordUserPtr ExternalAccount() const = 0;
    virtual base::Observable<DiscordUserPtr> ExternalAccountObservable() const = 0;
    /// Returns true if invites to a fight reach the person while they aren't playing.
    virtual bool CanSendInviteOffline() const = 0;
    virtual base::Observable<ProfilePtr> Profile() const = 0;
    virtual base::Observable<PresencePtr> Presence() const = 0;
    virtual base::Observable<MemberDisplayName> DisplayName() const = 0;
};

using MemberPtr = std::shared_ptr<const ISocialServerListMember>;
using MemberList = std::vector<MemberPtr>;

/// One of the player's social lists. Main thread only.
class ISocialServerList {
public:
    virtual ~ISocialServerList() = default;

    virtual social::ListType ListType() const = 0;
    /// The members in the list's order.
    virtual MemberList Members() const = 0;
    /// Emits all members, now and after each change.
    virtual base::Observable<MemberList> MembersObservable() const = 0;
    // These emit single members, after the new list has been published.
    virtual base::Observable<MemberPtr> MemberAddedObservable() const = 0;
    virtual base::Observable<MemberPtr> MemberRemovedObservable() const = 0;
    // Observers aren't notified of changes to these two.
    virtual int32_t MaxSize() const = 0;
    /// Returns true if others can't add themselves.
    virtual bool Locked() const = 0;
};

}  // namespace social
