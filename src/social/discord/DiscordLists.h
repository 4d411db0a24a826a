#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Subscription.h"
#include "base/Task.h"
#include "social/discord/DiscordSession.h"
#include "social/discord/MemberActions.h"
#include "social/lists/ISocialServerList.h"
#include "social/lists/ServerList.h"

namespace social {

class DiscordManager;

/// The player's friends, friend requests and blocked users as Discord knows them, in the game and
/// outside of it. After every change, all lists are rebuilt, and those that differ are published.
/// Main thread only.
class DiscordLists {
public:
    explicit DiscordLists(DiscordManager& manager);

    /// Returns null if there is no list of that type here.
    std::shared_ptr<const ISocialServerList> Find(ListType type) const;
    void SetMaxFriends(int32_t count);
    /// Makes the next sync send the friends to the server again. Necessary after each login.
    void ForgetStored() { _areStored = false; }
    void Clear();

    /// Schedules a sync after all pending operations. Further calls have no effect until it starts.
    void SyncRelationships();

    /// Throws if Discord or the game's server refuses the change.
    base::Task<> ChangeByPlayer(DiscordFriendOperation operation, std::string playerId);
    base::Task<> ChangeExternal(DiscordFriendOperation operation, MemberPtr member);
    base::Task<> Remove(MemberPtr member);
    base::Task<> LockInvites(bool locked);

    MemberActions GetActions(const MemberPtr& member) const;
    MemberActions GetActions(const std::string& playerId) const;
    /// For developers: returns a line for each user to whom the player has a relationship.
    std::vector<std::string> DescribeRelationships() const;

private:
    using Relationships = std::vector<DiscordRelationship>;

    ServerList& List(ListType type) const { return *_lists.at(type); }

    // The steps of a sync.
    base::Task<> SyncRelationshipsAsync();
    /// Records the player ids that users state themselves. Returns the users whose player ids are
    /// still unknown.
    std::vector<uint64_t> GetDiscordIdsToFetch(const DiscordSession& session,
                                               const Relationships& relationships);
    /// Returns false if the request fails.
    base::Task<bool> FetchPlayerIds(DiscordSessionPtr session, std::vector<uint64_t> discordIds);
    void UpdateLists(const DiscordSessionPtr& session, const Relationships& relationships);
    base::Task<> StoreGameFriends(DiscordSessionPtr session);

    base::Task<> Change(DiscordFriendOperation operation, uint64_t discordId);
    uint64_t DiscordIdOf(const MemberPtr& member) const;
    MemberActions ActionsFor(uint64_t discordId) const;
    /// Returns the actions for a player whom only the platform knows.
    MemberActions ActionsFromLists(const std::string& playerId, const PresencePtr& presence) const;

    DiscordManager& _manager;
    std::map<ListType, std::shared_ptr<ServerList>> _lists;
    bool _isSyncQueued = false;
    /// True if the server knows the current friends and blocked users.
    bool _areStored = false;
    base::Subscription _nextSync;
};

}  // namespace social
