#pragma once

#include "modes/duels/IPvPMatchConfiguration.h"
#include "modes/lobbies/IDuoLobby.h"
#include "screens/fightsetup/DuelTeam.h"
#include "screens/heroes/HeroCardGrid.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/modals/ModalUtils.h"

namespace modes {
class DuelsManager;
}

namespace ui {

class DuelsStatusLabelController;

/// The back and home buttons ask for confirmation first. Disposing the data leaves the lobby.
class DuelFighterSelectScreenData : public ScreenData {
public:
    explicit DuelFighterSelectScreenData(modes::DuoLobbyPtr lobby = nullptr);
    void Dispose() override;

    std::string OpponentName() const;

    const modes::DuoLobbyPtr Lobby;
    const std::shared_ptr<DuelTeam> Home;
    const FighterListPtr AwayFighters =
        std::make_shared<FighterListData>(DuelTeam::Size, "hero-card--opponent");
    const std::shared_ptr<TeamPowerData> AwayPower = std::make_shared<TeamPowerData>();
    /// True once the duel has started. The lobby must then be kept when this data is disposed.
    bool MatchHandedOff = false;
    /// The dialog that asks whether to leave the duel, or tells why there won't be one. Closed when
    /// it no longer applies, for example because the player has accepted another invite.
    ModalUtils::Question Question;
    /// Starts the duel, even if another screen covers the lobby at that moment.
    base::Subscription Start;

private:
    void ConfirmAbandon(std::function<void()> exit);
};

/// The lobby in which both players choose their heroes. The duel starts once both are ready.
///
/// The document must contain:
/// - a `MatchScreenDuo` in "duel-fighter-select-screen__home-fighters" and a `TeamPower` in
///   "duel-fighter-select-screen__home-team-power", and the same for "away"
/// - a `LobbyPlayerWidget` in "home-player" and in "away-player"
/// - the check marks "home-team-ready" and "away-team-ready"
/// - a button in "duel-fighter-select-screen__ready-button"
/// - the status in "duel-fighter-status-container"
/// - the label "duel-fighter-select-screen__region-label"
class DuelFighterSelectScreen : public Screen<DuelFighterSelectScreenData> {
public:
    DuelFighterSelectScreen();
    ~DuelFighterSelectScreen() override;

protected:
    void OnInit() override;
    void Bind() override;
    void Dispose() override;

private:
    void ChooseTeam();
    void FollowTeam();
    void SendTeam();
    void FollowLobby();
    void FollowDuel(modes::DuelsManager& duels);
    void FollowInvites();
    void UpdateStatus();
    void SetCanBeReady(bool can);

    std::unique_ptr<DuelsStatusLabelController> _status;
    std::optional<HeroCardCache> _cache;
    std::optional<std::string> _sentTeam;  ///< the team last sent to the lobby, serialized
    LatestRequest _teamRequest;
    bool _isDeclined = false;
};

}  // namespace ui
