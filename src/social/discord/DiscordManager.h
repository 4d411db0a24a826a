#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "modes/invites/InvitesManager.h"
#include "platform/core/Manager.h"
#include "social/discord/DiscordChats.h"
#include "social/discord/DiscordInvites.h"
#include "social/discord/DiscordLists.h"
#include "social/discord/DiscordPlayers.h"
#include "social/discord/DiscordPresence.h"
#include "social/discord/DiscordResults.h"
#include "social/discord/DiscordSession.h"
#include "social/lists/ListsManager.h"
#include "social/lists/SocialUnifiedList.h"
#include "social/services/discord/game/v1/discord.client.h"

namespace social {

/// Connects the player to Discord, which provides friends, presence and invites. Each player has an
/// account that Discord has created for them, until they link their own. Main thread only.
///
/// Most of the work is done by its parts. This class handles the login, the token and the queue of
/// operations.
class DiscordManager : public platform::Manager,
                       public platform::LoginCallbacks,
                       public platform::IUpdateable,
                       public ISocialListsManager,
                       public IPresenceManager,
                       public modes::IInvitesManager {
public:
    explicit DiscordManager(platform::Root& root);
    ~DiscordManager() override;
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    void Update() override;

    // The account.

    /// Lets the player sign in with an account of their own. Does nothing if one is already linked.
    base::Task<> LinkAccount();
    base::Task<> UnlinkAccount();
    /// 0 while nobody is signed in.
    uint64_t LocalUserDiscordId() const;
    bool LocalAccountLinked() const;
    /// Null while nobody is signed in.
    base::Observable<DiscordUserPtr> LocalAccountObservable() const { return _localUser; }

    // Lists.
    bool IsAgeRestricted() const override { return _isAgeRestricted.Value(); }
    base::Observable<bool> IsAgeRestrictedObservable() const override { return _isAgeRestricted; }
    base::Observable<MemberIdentityChange> IdentityChanges() const override;
    std::shared_ptr<const ISocialServerList> GetList(ListType listType) const override;
    base::Task<> Invite(std::string playerId) override;
    base::Task<> Accept(std::string playerId) override;
    base::Task<> Reject(std::string playerId) override;
    base::Task<> Remove(std::string playerId) override;
    base::Task<> Remove(MemberPtr member) override;
    base::Task<> Block(std::string playerId) override;
    base::Task<> Unblock(std::string playerId) override;
    /// These two do nothing, because Discord has no such list.
    base::Task<> Ignore(std::string playerId) override;
    base::Task<> Unignore(std::string playerId) override;
    base::Task<> LockInvites(bool locked) override;
    base::Task<> InviteExternal(MemberPtr member) override;
    base::Task<> AcceptExternal(MemberPtr member) override;
    base::Task<> RejectExternal(MemberPtr member) override;
    MemberActions GetActions(const MemberPtr& member) const { return _lists.GetActions(member); }
    MemberActions GetActions(const std::string& playerId) const {
        return _lists.GetActions(playerId);
    }
    std::vector<std::string> DescribeRelationships() const {
        return _lists.DescribeRelationships();
    }

    // Presence.
    base::Observable<PresencePtr> ObservePresence(const std::string& playerId) override;
    void SetRichPresence(const RichPresence& richPresence) override;
    void SetActivity(const Activity* activity) override;
    base::Task<> UpdatePresence() override;

    // Invites.
    base::Observable<modes::Invites> InvitesAsObservable() const override;
    base::Observable<modes::Invites> SentInvitesAsObservable() const override;
    base::Observable<modes::Invites> ReceivedInvitesAsObservable() const override;
    base::Observable<modes::InvitePtr> InviteEventAsObservable() const override;
    base::Task<modes::InvitePtr> SendInvite(std::string playerId, std::string message) override;
    base::Task<modes::InviteResponse> AcceptInvite(modes::InvitePtr invite) override;
    base::Task<> RejectInvite(modes::InvitePtr invite) override;

    /// The conversations between the player and friends.
    DiscordChats& Chats() { return _chats; }

    // Used by its parts.

    /// The lists that the platform's own server keeps.
    const ListsManager& PlatformLists() const { return *_zekListsManager; }

    /// Null while there is no client.
    DiscordSessionPtr Session() const { return _clientSession.Value(); }
    base::Observable<DiscordSessionPtr> SessionObservable() const { return _clientSession; }
    /// Throws if there is no client.
    DiscordSessionPtr RequireSession() const;
    /// Returns null if the client isn't ready within ten seconds.
    base::Task<DiscordSessionPtr> WaitForReady();
    /// Queues an operation. Operations run one after the other, and each starts in a frame of its
    /// own. Those that are still waiting at a logout are dropped.
    void RunAsyncTask(std::function<base::Task<>()> operation);
    /// Returns true if no operation is waiting or running.
    bool IsIdle() const { return !_currentOperation && _operations.empty(); }

    const services::discord::game::v1::DiscordServiceClient& Service() const { return _service; }
    DiscordResults& Results() { return _results; }
    DiscordPlayers& Players() { return _players; }
    DiscordPresence& Presence() { return _presence; }
    DiscordInvites& Invites() { return _invites; }

private:
    using GetTokenResponse = services::discord::game::v1::GetTokenResponse;

    std::unique_ptr<DiscordClient> NewClient(const DiscordSessionPtr& session);
    void EndSession();

    // The token.
    base::Task<> FetchToken(DiscordSessionPtr session, DiscordAuthorization authorization);
    void HandleTokenResult(const DiscordSessionPtr& session, const GetTokenResponse& response);
    base::Task<> UpdateToken(DiscordSessionPtr session, std::string token);
    base::Task<> Authenticate(DiscordSessionPtr session);

    void OnStatusChanged(const DiscordSessionPtr& session, DiscordClientStatus status);
    void OnUserChanged(const DiscordSessionPtr& session, uint64_t userId);
    void FetchLocalUser();
    /// The name in the player's profile.
    std::string LocalPlayerName() const;
    base::Task<> UpdateSDKName();
    void ScheduleSDKNameRetry(base::Ticks delay);

    const services::discord::game::v1::DiscordServiceClient _service;
    const std::shared_ptr<modes::InvitesManager> _zekInvitesManager;
    /// Knows with whom the player has recently played.
    const std::shared_ptr<ListsManager> _zekListsManager;

    /// Exists from login to logout; null if the player is age-restricted.
    DiscordSessionPtr _session;
    /// The session as soon as it has a client.
    const base::BehaviorSubject<DiscordSessionPtr> _clientSession;
    const base::BehaviorSubject<DiscordUserPtr> _localUser;
    const base::BehaviorSubject<bool> _isAgeRestricted;
    base::Subscription _nameRetry;

    std::deque<std::function<base::Task<>()>> _operations;
    base::Task<> _currentOperation;

    DiscordResults _results{*this};
    DiscordPlayers _players{*this};
    DiscordLists _lists{*this};
    DiscordPresence _presence{*this};
    DiscordInvites _invites;
    DiscordChats _chats{*this};
    const std::shared_ptr<ServerList> _nullList;
    std::vector<std::shared_ptr<const ISocialServerList>> _unifiedLists;
    base::DisposableCollection _subs;
};

}  // namespace social
