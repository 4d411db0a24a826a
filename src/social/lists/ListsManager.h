#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/core/Manager.h"
#include "platform/notifications/PlayerFeed.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "social/lists/ISocialListsManager.h"
#include "social/lists/ServerList.h"
#include "social/services/lists/game/v1/lists.client.h"

namespace social {

/// The player's lists on the platform's own server. Whoever creates this object has to forward
/// logins, logouts and the shutdown. Main thread only.
class ListsManager : public platform::Manager,
                     public platform::LoginCallbacks,
                     public ISocialListsManager {
public:
    explicit ListsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    bool IsAgeRestricted() const override;
    base::Observable<bool> IsAgeRestrictedObservable() const override;
    /// Emits nothing, because the platform has no accounts outside the game.
    base::Observable<MemberIdentityChange> IdentityChanges() const override { return {}; }
    std::shared_ptr<const ISocialServerList> GetList(ListType listType) const override;

    base::Task<> Invite(std::string playerId) override;
    base::Task<> Accept(std::string playerId) override;
    base::Task<> Reject(std::string playerId) override;
    base::Task<> Remove(std::string playerId) override;
    base::Task<> Remove(MemberPtr member) override;
    base::Task<> Block(std::string playerId) override;
    base::Task<> Unblock(std::string playerId) override;
    base::Task<> Ignore(std::string playerId) override;
    base::Task<> Unignore(std::string playerId) override;
    base::Task<> LockInvites(bool locked) override;
    // These do nothing.
    base::Task<> InviteExternal(MemberPtr) override { co_return; }
    base::Task<> AcceptExternal(MemberPtr) override { co_return; }
    base::Task<> RejectExternal(MemberPtr) override { co_return; }

private:
    using GetListsResponse = services::lists::game::v1::GetListsResponse;

    /// Fetches all lists, and then the profiles of their members.
    base::Task<GetListsResponse> Fetch();
    void Replace(const GetListsResponse& all);
    void Clear();
    /// Returns null and logs a warning if there is no list of that type.
    std::shared_ptr<ServerList> Find(ListType type) const;
    MemberPtr NewMember(const std::string& playerId, bool isNew);
    /// Requests the presence of new friends.
    void OnMembersAdded(const ServerList& list);

    const services::lists::game::v1::ListsServiceClient _client;
    std::map<ListType, std::shared_ptr<ServerList>> _lists;
    const std::shared_ptr<ServerList> _nullList;
    platform::PlayerFeed _feed{*this, [this] { Clear(); }};
};

}  // namespace social
