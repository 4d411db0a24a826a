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

/// The player's friends, requests and blocked ones as Discord knows them, in the game and outside.
/// Whatever changes there, all lists are made anew and publish what differs. Main thread.
class DiscordLists {
public:
    explicit DiscordLists(DiscordManager& manager);

    /// None for a type that isn't kept here.
    std::shared_ptr<const ISocialServerList> Find(ListType type) const;
    void SetMaxFriends(int32_t count);
    /// The server is to hear of the friends again, as after each login.
    void ForgetStored() { _areStored = false; }
    void Clear();

    /// Once, after what else is to be done, however often it is called until then.
    void SyncRelationships();

    /// Fails with what Discord or the game's server says against it.
    base::Task<> ChangeByPlayer(DiscordFriendOperation operation, std::string playerId);
    base::Task<> ChangeExternal(DiscordFriendOperation operation, MemberPtr member);
    base::Task<> Remove(MemberPtr member);
    base::Task<> LockInvites(bool locked);

    MemberActions GetActions(const MemberPtr& member) const;
    MemberActions GetActions(const std::string& playerId) const;
    /// For developers: a line for everybody to whom the player stands in some way.
    std::vector<std::string> DescribeRelationships() const;

private:
    using Relationships = std::vector<DiscordRelationship>;

    ServerList& List(ListType type) const { return *_lists.at(type); }

    // The steps of a sync.
    base::Task<> SyncRelationshipsAsync();
    /// Learns whom the users themselves name, and gives the others.
    std::vector<uint64_t> GetDiscordIdsToFetch(const DiscordSession& session,
                                               const Relationships& relationships);
    /// False when the server doesn't answer.
    base::Task<bool> FetchPlayerIds(DiscordSessionPtr session, std::vector<uint64_t> discordIds);
    void UpdateLists(const DiscordSessionPtr& session, const Relationships& relationships);
    base::Task<> StoreGameFriends(DiscordSessionPtr session);

    base::Task<> Change(DiscordFriendOperation operation, uint64_t discordId);
    uint64_t DiscordIdOf(const MemberPtr& member) const;
    MemberActions ActionsFor(uint64_t discordId) const;
    /// What can be done with a player whom only the platform knows.
    MemberActions ActionsFromLists(const std::string& playerId, const PresencePtr& presence) const;

    DiscordManager& _manager;
    std::map<ListType, std::shared_ptr<ServerList>> _lists;
    bool _isSyncQueued = false;
    /// The server knows who the friends and the blocked ones are.
    bool _areStored = false;
    base::Subscription _nextSync;
};

}  // namespace social
