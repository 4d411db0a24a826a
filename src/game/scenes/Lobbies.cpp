#include "game/scenes/Lobbies.h"

#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "screens/pvp/DuelFighterSelectScreen.h"
#include "screens/pvp/PvPMatchModal.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

using multiplayer::assets::matchmaking::common::GameMode;
using multiplayer::assets::matchmaking::common::TEAM_SELECT_MODE_AHEAD;

base::Subscription FollowLobbies() {
    // Outlives the subscription. A player who returns from a short duel may still be in its lobby,
    // which mustn't open again.
    static std::string last;
    static std::weak_ptr<ui::ScreenData> lastScreen;
    return ui::GameUIManager::Instance()
        .Store.Select(ui::RootSelectors::SelectCurrentDuoLobby)
        .Subscribe([](const modes::DuoLobbyPtr& lobby) {
            auto* const screens = ui::ScreenManager::Instance();
            const std::string previous = std::exchange(last, lobby ? lobby->LobbyID() : "");
            if (!lobby || !screens || last == previous) return;
            const auto mode = lobby->TryGetGameModeData<GameMode>();
            if (mode && mode->team_select_mode() == TEAM_SELECT_MODE_AHEAD) {
                screens->ShowOverlay<ui::PvPMatchModal>(
                    std::make_shared<ui::PvPMatchModalData>(lobby));
            } else {
                // The previous lobby's notice may still be open. If two players have invited each
                // other at the same time, its screen may not even have appeared yet.
                const auto open = lastScreen.lock();
                if (open && !open->IsDisposed()) screens->CloseScreen(open);
                const auto data = std::make_shared<ui::DuelFighterSelectScreenData>(lobby);
                lastScreen = data;
                screens->ShowScreen<ui::DuelFighterSelectScreen>(data);
            }
        });
}

}  // namespace game
