#pragma once

#include "modes/duels/IPvPMatchConfiguration.h"
#include "modes/lobbies/IDuoLobby.h"
#include "screens/fightsetup/FighterListData.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/texts/Requirement.h"

namespace ui {

class DuelsStatusLabelController;

struct PvPMatchModalData : ScreenData {
    /// Without a configuration, the manager of duels is it.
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

/// Both teams face to face. Once the opponent is there it counts down, says that the player is
/// ready, and starts the duel as soon as the server says so. It can't be left, except by those who
/// are left, or wait for too long.
///
/// Its parts are a `MatchScreenDuo` in "pvp-match-modal__home-fighters", a `TeamPower` in
/// "team-power__home" and a `LobbyPlayerWidget` in "home-player", the same for "away", the status
/// in "pvp-match-modal__status-container" and the label "pvp-match-modal__region-label".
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
    /// Gives up if nothing happens for long.
    void BePatient();
    /// Goes out of the lobby too.
    std::function<void()> Leaving() const;
    void Start(const modes::IPvPMatchConfiguration::DuelSetupPtr& duel);
    void OpponentLeft();
    void GiveUp();

    std::unique_ptr<DuelsStatusLabelController> _status;
    base::Subscription _patience;
    bool _isCounting = false;
    bool _isOver = false;  // it has led into the duel, or the player has read why it doesn't
};

}  // namespace ui
