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

/// The lists that the platform's own server keeps of the player. Who makes it passes logins,
/// logouts and the shutdown on. Main thread.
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
    /// None: the platform knows no accounts outside the game.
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

    /// All lists, once the profiles of their members are known.
    base::Task<GetListsResponse> Fetch();
    void Replace(const GetListsResponse& all);
    void Clear();
    /// None, and a line in the log, for a type that isn't kept.
    std::shared_ptr<ServerList> Find(ListType type) const;
    MemberPtr NewMember(const std::string& playerId, bool isNew);
    /// Asks for the presence of members who are new.
    void OnMembersAdded(const ServerList& list);

    const services::lists::game::v1::ListsServiceClient _client;
    std::map<ListType, std::shared_ptr<ServerList>> _lists;
    const std::shared_ptr<ServerList> _nullList;
    platform::PlayerFeed _feed{*this, [this] { Clear(); }};
};

}  // namespace social
