#pragma once

#include "modes/matchmaking/MatchMakingManager.h"
#include "screens/heroes/HeroCardGrid.h"
#include "screens/pvp/GameModeData.h"
#include "screens/social/SocialPlayerListItemData.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class PvPGameModeSubScreenNonDuelsData;

class PvPHubScreenData : public ScreenData {
public:
    PvPHubScreenData();

    GameModes AvailableGameModes;
    bool IsMatchmaking = false;

    /// By its id; the player's last one, if it isn't set.
    UI_PROP(std::string, SelectedGameModeId)
    /// The player wants to play, and the server hasn't answered yet.
    UI_PROP(bool, Processing, false)
};

/// Where the player chooses a game mode and two heroes, and looks for an opponent, or a friend for
/// a duel.
///
/// Its parts are "pvp-hub-screen__game-mode-content" with the `SubScreen` of
/// "pvp-hub-screen__content" and the `GameInfo` of "pvp-hub-screen__game-mode", the buttons of
/// "pvp-hub-screen__game-mode-button" and "pvp-hub-screen__play-button" in
/// "pvp-hub-screen__buttons-container", "pvp-hub-screen__no-game-modes" for when there is nothing
/// to play, and the label "pvp-hub-screen__region-label".
class PvPHubScreen : public Screen<PvPHubScreenData> {
protected:
    void Bind() override;
    void OnAttach() override;
    void OnDetach() override;

private:
    using BotMatchNotification = modes::MatchMakingManager::BotMatchNotification;

    void FollowSearches(modes::MatchMakingManager& searches);
    void HandleServerGameModes(
        const std::vector<platform::TypedAsset<GameModeData::GameMode>>& modes);
    /// The one to begin with; null where there is none at all.
    GameModeData::Ptr ChooseGameMode() const;
    GameModeData::Ptr FindGameMode(const std::string& id) const;
    void HandleGameModeSelected(const GameModeData::Ptr& mode);
    void ShowGameMode(const GameModeData::Ptr& mode);
    void OpenGameModes();
    void FollowAvailability(const GameModeData::Ptr& mode);
    void UpdatePlayButtonState();
    void ShowTeamFor(const GameModeData::Ptr& mode);
    void ShowFriends();
    void HandlePlayClicked();
    void HandleTicket(const std::string& ticket);
    void HandleBotMatch(const BotMatchNotification& match);

    std::shared_ptr<PvPGameModeSubScreenNonDuelsData> _team;  ///< null for duels
    PlayerRow _opponent;                                      ///< of a duel; null for none
    std::optional<HeroCardCache> _cache;
    base::Subscription _teamChanges, _availability;
};

}  // namespace ui
