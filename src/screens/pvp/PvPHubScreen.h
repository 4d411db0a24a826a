#pragma once

#include "modes/matchmaking/MatchMakingManager.h"
#include "screens/heroes/HeroCardGrid.h"
#include "screens/pvp/GameModeData.h"
#include "screens/social/SocialPlayerListItemData.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class PvPGameModeSelectionOverlayData;
class PvPGameModeSubScreenNonDuelsData;

class PvPHubScreenData : public ScreenData {
public:
    PvPHubScreenData();

    GameModes AvailableGameModes;
    bool IsMatchmaking = false;

    /// ID of the selected mode. If it is empty, the screen selects the mode played last.
    UI_PROP(std::string, SelectedGameModeId)
    /// True from the tap on "Play" until the server has answered.
    UI_PROP(bool, Processing, false)
};

/// The screen on which the player chooses a game mode and either a team of two heroes, to look for
/// an opponent, or a friend to challenge to a duel.
///
/// The document must contain:
/// - a `FetchedContent` "pvp-hub-screen__modes" with a `SubScreen` in "pvp-hub-screen__content" and
///   a `GameInfo` in "pvp-hub-screen__game-mode"
/// - "pvp-hub-screen__buttons-container" with the buttons "pvp-hub-screen__game-mode-button" and
///   "pvp-hub-screen__play-button"
/// - the label "pvp-hub-screen__region-label"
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
    /// Returns the mode to select after the modes have changed; null if there are none.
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
    std::weak_ptr<PvPGameModeSelectionOverlayData> _choice;   ///< null if the drawer isn't open
    PlayerRow _opponent;  ///< the friend to challenge; null for none
    std::optional<HeroCardCache> _cache;
    base::Subscription _teamChanges, _availability;
};

}  // namespace ui
