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

/// Lets the server look for an opponent. The search ends with a lobby, with a match against the
/// computer, or when the player gives it up: then a match that comes all the same is declined. Main
/// thread.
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

    /// The ticket of the search that is under way; empty while there is none.
    base::Observable<std::string> CurrentTicketId() const { return _ticket; }

    base::Observable<GameModeList> GameModes() const { return _gameModes->AllValues(); }
    /// The modes with the dates of the config data, which may end one before its own time.
    base::Observable<std::vector<platform::TypedAsset<GameMode>>> GameModesWithMetadata() const {
        return _gameModes->All();
    }

    // How searches end, for whoever listens at that moment.
    base::Observable<JoinLobbyNotification> OnJoinLobbyNotification() const { return _matchFound; }
    base::Observable<BotMatchNotification> OnBotMatchNotification() const { return _botMatch; }

    /// Begins a search, in the place of the present one, and gives its ticket. Fails with a
    /// `CancelledError` if the player has given it up meanwhile. Each of the messages may be null.
    base::Task<std::string> Start(std::string gameMode, const google::protobuf::Message* playerData,
                                  const google::protobuf::Message* rating,
                                  const google::protobuf::Message* playerPrivateData);
    /// Ends the search, one that is just beginning too: at once for the player. The task ends when
    /// the server knows, or can't be told.
    base::Task<> Cancel();

private:
    using StartRequest = multiplayer::services::matchmaking::game::StartMatchMakingRequest;

    base::Task<std::string> Start(StartRequest request);
    base::Task<std::string> Search(StartRequest request, std::string lastTicket, int search);
    /// Gives the ticket that it has ended.
    std::string GiveUp();
    base::Task<> CancelTicket(std::string ticket);
    /// Whether the player still waits for this match.
    bool TakeMatch(const std::string& ticket);
    void Decline(const JoinLobbyNotification& match);

    const multiplayer::services::matchmaking::game::MatchMakingServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<GameMode>> _gameModes;
    const base::BehaviorSubject<std::string> _ticket;
    std::set<std::string> _endedTickets;  ///< by a match, or by the player
    int _search = 0;                      ///< another number when one begins or is given up
    bool _hasGivenUp = true;              ///< or has begun none since the login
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
