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

/// What to call somebody.
struct MemberDisplayName {
    std::string Name;
    /// Whether it is the name of the player's account outside the game.
    bool IsExternal = false;

    bool operator==(const MemberDisplayName&) const = default;
};

/// Somebody in the player's social lists. All streams begin with what is known. Main thread.
class ISocialServerListMember {
public:
    virtual ~ISocialServerListMember() = default;

    /// Empty for somebody who doesn't play the game.
    virtual std::string PlayerId() const = 0;
    virtual base::Observable<std::string> PlayerIdObservable() const = 0;
    /// Null without an account outside the game. A changed account is another record.
    virtual DiscordUserPtr ExternalAccount() const = 0;
    virtual base::Observable<DiscordUserPtr> ExternalAccountObservable() const = 0;
    /// Whether an invitation to a fight reaches him while he doesn't play.
    virtual bool CanSendInviteOffline() const = 0;
    virtual base::Observable<ProfilePtr> Profile() const = 0;
    virtual base::Observable<PresencePtr> Presence() const = 0;
    virtual base::Observable<MemberDisplayName> DisplayName() const = 0;
};

using MemberPtr = std::shared_ptr<const ISocialServerListMember>;
using MemberList = std::vector<MemberPtr>;

/// One of the player's social lists. Main thread.
class ISocialServerList {
public:
    virtual ~ISocialServerList() = default;

    virtual social::ListType ListType() const = 0;
    /// The members in the list's order.
    virtual MemberList Members() const = 0;
    /// All of them, now and after each change.
    virtual base::Observable<MemberList> MembersObservable() const = 0;
    // One by one, after the change has been published as a whole.
    virtual base::Observable<MemberPtr> MemberAddedObservable() const = 0;
    virtual base::Observable<MemberPtr> MemberRemovedObservable() const = 0;
    // These two change unheard.
    virtual int32_t MaxSize() const = 0;
    /// Others can't add themselves.
    virtual bool Locked() const = 0;
};

}  // namespace social
