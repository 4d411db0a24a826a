#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/AsyncSemaphore.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "multiplayer/services/matchmaking/game/matchmaking.client.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"

namespace modes {

/// Lets the server search for an opponent. The search ends with a lobby, with a match against the
/// computer, or when the player cancels it. A match that is found after the cancellation is
/// declined. Main thread.
class MatchMakingManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using GameMode = multiplayer::assets::matchmaking::common::GameMode;
    using JoinLobbyNotification = multiplayer::assets::matchmaking::common::JoinLobbyNotification;
    using BotMatchNotification = multiplayer::assets::matchmaking::common::BotMatchNotification;
    using GameModeList = std::vector<std::shared_ptr<const GameMode>>;

    static constexpr const char* DefaultGameMode = "quick-match";

    explicit MatchMakingManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The ticket of the current search, or an empty string.
    base::Observable<std::string> CurrentTicketId() const { return _ticket; }

    base::Observable<GameModeList> GameModes() const { return _gameModes->AllValues(); }
    /// The game modes with the dates of the config data, which may end a mode before its own end
    /// date.
    base::Observable<std::vector<platform::TypedAsset<GameMode>>> GameModesWithMetadata() const {
        return _gameModes->All();
    }

    // The results of searches. They are only delivered to current subscribers.
    base::Observable<JoinLobbyNotification> OnJoinLobbyNotification() const { return _matchFound; }
    base::Observable<BotMatchNotification> OnBotMatchNotification() const { return _botMatch; }

    /// Starts a search, which replaces the current one, and returns its ticket. Fails with a
    /// `CancelledError` if the player cancels the search in the meantime. Each of the messages may
    /// be null.
    base::Task<std::string> Start(std::string gameMode, const google::protobuf::Message* playerData,
                                  const google::protobuf::Message* rating,
                                  const google::protobuf::Message* playerPrivateData);
    /// Cancels the search, even if it is only just starting. For the player it ends immediately;
    /// the task completes when the server has been told or can't be reached.
    base::Task<> Cancel();

private:
    using StartRequest = multiplayer::services::matchmaking::game::StartMatchMakingRequest;

    base::Task<std::string> Start(StartRequest request);
    base::Task<std::string> Search(StartRequest request, std::string lastTicket, int search);
    /// Ends the search locally and returns its ticket.
    std::string GiveUp();
    base::Task<> CancelTicket(std::string ticket);
    /// Returns whether the player is still waiting for this match.
    bool TakeMatch(const std::string& ticket);
    void Decline(const JoinLobbyNotification& match);

    const multiplayer::services::matchmaking::game::MatchMakingServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<GameMode>> _gameModes;
    const base::BehaviorSubject<std::string> _ticket;
    std::set<std::string> _endedTickets;  ///< ended by a match or by the player
    int _search = 0;                      ///< changes when a search starts or is cancelled
    bool _hasGivenUp = true;              ///< also true if no search has started since the login
    base::AsyncSemaphore _oneAtATime;
    const base::Subject<JoinLobbyNotification> _matchFound;
    const base::Subject<BotMatchNotification> _botMatch;
    platform::PlayerFeed _feed{*this, [this] {
                                   ++_search;
                                   _endedTickets.clear();
                                   _hasGivenUp = true;
                                   _ticket.SetValue("");
                               }};
};

}  // namespace modes
