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

/// Going back from the lobby, or home, asks first; whoever goes leaves the lobby.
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
    /// The duel has begun, and needs the lobby.
    bool MatchHandedOff = false;
    /// Whether he wants to leave; settled once there is nothing left to leave.
    ModalUtils::Question Question;

private:
    void ConfirmAbandon(std::function<void()> exit);
};

/// The lobby in which both players choose their heroes. Once both are ready the duel starts.
///
/// Its parts are a `MatchScreenDuo` in "duel-fighter-select-screen__home-fighters" and a
/// `TeamPower` in "duel-fighter-select-screen__home-team-power", the same for "away", the
/// `LobbyPlayerWidget`s of "home-player" and "away-player", the marks "home-team-ready" and
/// "away-team-ready", the button in "duel-fighter-select-screen__ready-button", the status in
/// "duel-fighter-status-container" and the label "duel-fighter-select-screen__region-label".
class DuelFighterSelectScreen : public Screen<DuelFighterSelectScreenData> {
public:
    DuelFighterSelectScreen();
    ~DuelFighterSelectScreen() override;

protected:
    void OnInit() override;
    void Bind() override;
    void Dispose() override;

private:
    void FollowTeam();
    void SendTeam();
    void FollowLobby();
    void FollowDuel(modes::DuelsManager& duels);
    void FollowInvites();
    void UpdateStatus();
    void Start(const modes::IPvPMatchConfiguration::DuelSetupPtr& duel);
    void SetCanBeReady(bool can);

    std::unique_ptr<DuelsStatusLabelController> _status;
    std::optional<HeroCardCache> _cache;
    std::optional<std::string> _sentTeam;  ///< as the lobby has it
    LatestRequest _teamRequest;
    bool _isDeclined = false;
};

}  // namespace ui
