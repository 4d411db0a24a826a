#pragma once

#include <functional>
#include <string>

#include "heroes/roster/ICharacter.h"
#include "modes/duels/IPvPMatchConfiguration.h"
#include "modes/invites/IInvite.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

struct GetMultiplayerTokenMessage : IUIMessage {
    explicit GetMultiplayerTokenMessage(std::function<void(const std::string&)> onSuccess)
        : OnSuccess(std::move(onSuccess)) {}
    std::function<void(const std::string&)> OnSuccess;
};

/// Measures the quality of the connection. If `Silent` is true, the player isn't told of a failure.
struct MultiplayerMeasurePingMessage : IUIMessage {
    explicit MultiplayerMeasurePingMessage(std::function<void(bool)> onComplete = {},
                                           bool silent = false)
        : OnComplete(std::move(onComplete)), Silent(silent) {}
    std::function<void(bool)> OnComplete;
    bool Silent;
};

struct JoinLobbyMessage : IUIMessage {
    explicit JoinLobbyMessage(std::string lobbyId) : LobbyID(std::move(lobbyId)) {}
    std::string LobbyID;
};

/// Searches for an opponent in a game mode. The heroes may be null.
struct StartMatchMakingMessage : IUIMessage {
    explicit StartMatchMakingMessage(std::string mode, heroes::ICharacterPtr mainCharacter = {},
                                     heroes::ICharacterPtr benchCharacter = {})
        : Mode(std::move(mode)),
          MainCharacter(std::move(mainCharacter)),
          BenchCharacter(std::move(benchCharacter)) {}
    std::string Mode;
    heroes::ICharacterPtr MainCharacter;
    heroes::ICharacterPtr BenchCharacter;
};

struct CancelMatchMakingMessage : IUIMessage {};

struct SetDuelTeamMessage : IUIMessage {
    SetDuelTeamMessage(heroes::ICharacterPtr mainCharacter, heroes::ICharacterPtr benchCharacter)
        : MainCharacter(std::move(mainCharacter)), BenchCharacter(std::move(benchCharacter)) {}
    heroes::ICharacterPtr MainCharacter;
    heroes::ICharacterPtr BenchCharacter;
};

struct SetDuelReadyMessage : IUIMessage {
    explicit SetDuelReadyMessage(bool ready) : Ready(ready) {}
    bool Ready;
};

struct TrovSendDuelInvite : IUIMessage {
    TrovSendDuelInvite(std::string toPlayerId, std::string message)
        : ToPlayerID(std::move(toPlayerId)), Message(std::move(message)) {}
    std::string ToPlayerID;
    std::string Message;
};

struct TrovRespondToInvite : IUIMessage {
    TrovRespondToInvite(modes::InvitePtr invite, bool accept)
        : Invite(std::move(invite)), Accept(accept) {}
    modes::InvitePtr Invite;
    bool Accept;
};

/// Starts a duel. After the duel, or if it can't start, the screen snapshot with the given id is
/// restored; without one, the player returns to the home screen.
struct TrovStartDuelMessage : IUIMessage {
    explicit TrovStartDuelMessage(modes::IPvPMatchConfiguration::DuelSetupPtr duelSetup,
                                  std::string screenSnapshotIDOnReturn = "")
        : DuelSetup(std::move(duelSetup)),
          ScreenSnapshotIDOnReturn(std::move(screenSnapshotIDOnReturn)) {}
    modes::IPvPMatchConfiguration::DuelSetupPtr DuelSetup;
    std::string ScreenSnapshotIDOnReturn;
};

}  // namespace ui
