#pragma once

#include "modes/duels/IPvPMatchConfiguration.h"
#include "modes/lobbies/IDuoLobby.h"
#include "screens/fightsetup/FighterListData.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/texts/Requirement.h"

namespace ui {

class DuelsStatusLabelController;

struct PvPMatchModalData : ScreenData {
    /// If `configuration` is null, the `DuelsManager` is used.
    explicit PvPMatchModalData(
        modes::DuoLobbyPtr lobby = nullptr,
        std::shared_ptr<modes::IPvPMatchConfiguration> configuration = nullptr);

    const modes::DuoLobbyPtr Lobby;
    const std::shared_ptr<modes::IPvPMatchConfiguration> Configuration;
    const FighterListPtr HomeFighters = std::make_shared<FighterListData>(2);
    const FighterListPtr AwayFighters = std::make_shared<FighterListData>(2, "hero-card--opponent");
    const std::shared_ptr<TeamPowerData> HomePower = std::make_shared<TeamPowerData>();
    const std::shared_ptr<TeamPowerData> AwayPower = std::make_shared<TeamPowerData>();
};

/// Shows both teams side by side before a match. Once the opponent has connected, a countdown runs;
/// then the player is reported as ready, and the duel starts when the server sends its setup. The
/// player can't dismiss the modal. It closes by itself if the opponent leaves, nothing happens for
/// too long, or the duel can't be started.
///
/// The document must contain a `MatchScreenDuo` in "pvp-match-modal__home-fighters", a `TeamPower`
/// in "team-power__home" and a `LobbyPlayerWidget` in "home-player", the same for "away", the
/// status in "pvp-match-modal__status-container" and the label "pvp-match-modal__region-label".
class PvPMatchModal : public Screen<PvPMatchModalData> {
public:
    PvPMatchModal();
    ~PvPMatchModal() override;

protected:
    void OnInit() override;
    void Bind() override;
    void Dispose() override;

private:
    modes::IPvPMatchConfiguration* Configuration() const;
    void FollowHeroes(modes::IPvPMatchConfiguration& configuration);
    void FollowLobby();
    void CountDown();
    /// Restarts the timeout after which the modal gives up.
    void BePatient();
    /// Returns a callback that closes the modal and leaves the lobby.
    std::function<void()> Leaving() const;
    void Start(const modes::IPvPMatchConfiguration::DuelSetupPtr& duel);
    void OnLobbyEnd(const modes::DestroyReason& reason);
    void GiveUp();

    std::unique_ptr<DuelsStatusLabelController> _status;
    base::Subscription _patience;
    bool _isCounting = false;
    bool _hasStarted = false;  // the players are connecting
    bool _isOver = false;      // a notice explains why there is no duel
};

}  // namespace ui
