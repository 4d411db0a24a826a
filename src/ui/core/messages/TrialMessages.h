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

// What the screens of trials ask. Each callback gets the server's answer, if there is one.

struct TrialsFetchActiveMessage : IUIMessage {
    std::function<void(const std::vector<std::string>& trialIds)> OnActiveTrials;
};

/// The player's own rank; none for who has no score.
struct TrialsFetchRankMessage : IUIMessage {
    std::string LeaderboardId;
    std::function<void(std::optional<int64_t>)> OnRank;
};

/// What a fight with these heroes would bring.
struct TrialsPreviewPointsMessage : IUIMessage {
    std::string TrialId;
    std::vector<std::string> HeroIds;
    std::function<void(const trov::services::trials::game::v1::PreviewPointsResponse&)> OnPreview;
};

/// After the fight, the screens are as in the snapshot of that id; without one, at home.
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

/// The mission is that of the trial where none is named.
struct TrialsAbandonLockedFightMessage : IUIMessage {
    std::string TrialId, MissionId;
    std::function<void(const trov::services::trials::game::v1::AbandonLockedFightResponse&)>
        OnAbandoned;
};

}  // namespace ui
