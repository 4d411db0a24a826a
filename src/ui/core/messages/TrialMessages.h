#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "heroes/roster/ICharacter.h"
#include "trov/services/trials/game/v1/trials.fwd.h"
#include "ui/core/messages/ErrorContexts.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

// Requests by the screens of trials. Each callback receives the server's response. It isn't called
// if there is none.

struct TrialsFetchActiveMessage : IUIMessage {
    std::function<void(const std::vector<std::string>& trialIds)> OnActiveTrials;
};

/// Fetches the player's own rank. It is empty if the player has no score.
struct TrialsFetchRankMessage : IUIMessage {
    std::string LeaderboardId;
    std::function<void(std::optional<int64_t>)> OnRank;
};

/// Fetches the points that a fight with these heroes would give.
struct TrialsPreviewPointsMessage : IUIMessage {
    std::string TrialId;
    std::vector<std::string> HeroIds;
    std::function<void(const trov::services::trials::game::v1::PreviewPointsResponse&)> OnPreview;
};

/// Starts a fight. Afterwards, the screen snapshot with the id `ScreenOnReturn` is restored;
/// without one, the player returns to the home screen.
struct TrialsStartFightMessage : IUIMessage {
    std::string TrialId;
    std::vector<heroes::ICharacterPtr> TeamHeroes;
    std::string ScreenOnReturn;
};

struct TrialsCashOutMessage : IUIMessage {
    std::string TrialId;
    std::function<void(const trov::services::trials::game::v1::CashoutResponse&)> OnCashedOut;
};

struct TrialsRecoverMessage : IUIMessage, INsfReplayable {
    std::string TrialId;
    std::function<void(const trov::services::trials::game::v1::RecoverResponse&)> OnRecovered;
};

/// If `MissionId` is empty, the mission of the trial is used.
struct TrialsAbandonLockedFightMessage : IUIMessage {
    std::string TrialId, MissionId;
    std::function<void(const trov::services::trials::game::v1::AbandonLockedFightResponse&)>
        OnAbandoned;
};

}  // namespace ui
