#pragma once

#include <functional>
#include <string>

#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

struct GetMultiplayerTokenMessage : IUIMessage {
    explicit GetMultiplayerTokenMessage(std::function<void(const std::string&)> onSuccess)
        : OnSuccess(std::move(onSuccess)) {}
    std::function<void(const std::string&)> OnSuccess;
};

/// A silent one tells the player nothing of a failure.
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

struct CancelMatchMakingMessage : IUIMessage {};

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

}  // namespace ui
