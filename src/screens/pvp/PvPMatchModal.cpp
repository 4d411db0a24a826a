/*
 * Carries a player from a found opponent to the start of the match, or back out if that fails.
 * `Bind()` arms a timeout, then follows the heroes and the lobby. A connected opponent starts the
 * countdown, its end reports the player as ready, and the setup that arrives through the
 * configuration leads to `Start()`. The flags `_isCounting`, `_hasStarted` and `_isOver` let the
 * countdown, the start and the closing notice happen once, and keep a late event from undoing an
 * earlier outcome.
 */
#include "screens/pvp/PvPMatchModal.h"

#include "modes/duels/DuelsManager.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "screens/fightsetup/FighterLists.h"
#include "screens/pvp/LobbyWidgets.h"
#include "screens/pvp/PvPRegionDisplay.h"
#include "toolkit/controls/Label.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace ui {

using modes::IPvPMatchConfiguration;
using StatusType = DuelsStatusLabelController::StatusType;
using namespace multiplayer::assets::duo_lobbies::common;

// `TimeToLook` must stay well below `Patience`, because the timeout is restarted when the
// countdown begins and has to cover the countdown as well as the wait for the setup.
static constexpr auto TimeToLook = std::chrono::seconds(5);
static constexpr auto Patience = std::chrono::seconds(60);

PvPMatchModalData::PvPMatchModalData(modes::DuoLobbyPtr lobby,
                                     std::shared_ptr<IPvPMatchConfiguration> configuration)
    : Lobby(std::move(lobby)), Configuration(std::move(configuration)) {
    // An override that does nothing makes going back have no effect. Together with the next line,
    // it keeps the player in the modal.
    OnBackOverride = [] {};
    ClickBlockerToDismiss = false;
    for (const FighterListPtr& team : {HomeFighters, AwayFighters}) team->Number();
}

PvPMatchModal::PvPMatchModal() = default;
PvPMatchModal::~PvPMatchModal() = default;

void PvPMatchModal::OnInit() {
    // `side` completes the element names: "home" gives "pvp-match-modal__home-fighters" and
    // "team-power__home". The widgets get the data's own lists and powers, so what
    // `FollowHeroes()` writes to them later is what they show.
    const auto show = [this](const std::string& side, const FighterListPtr& team,
                             const std::shared_ptr<TeamPowerData>& power) {
        MustQFromInstance<MatchScreenDuo>(*this, "pvp-match-modal__" + side + "-fighters")
            .SetupForScreenInit(team, {});
        MustQFromInstance<TeamPower>(*this, "team-power__" + side).SetDataSource(power);
    };
    show("home", Data()->HomeFighters, Data()->HomePower);
    show("away", Data()->AwayFighters, Data()->AwayPower);
    // `Leaving()` sets the presence back.
    GameUIManager::SendUIMessage(TrovSetPresenceMessage(PresenceStrings::DuelPresenceText));
}

// The result may be null, so callers check it. They don't own it.
IPvPMatchConfiguration* PvPMatchModal::Configuration() const {
    return Data()->Configuration ? Data()->Configuration.get()
                                 : GameUIManager::ManagerOfType<modes::DuelsManager>();
}

void PvPMatchModal::Bind() {
    BePatient();  // first: if anything below fails, only the timeout lets the player out
    const modes::DuoLobbyPtr& lobby = Data()->Lobby;
    _status = std::make_unique<DuelsStatusLabelController>(
        MustQ(*this, "pvp-match-modal__status-container"), lobby ? lobby->Opponent() : nullptr);
    _status->UpdateStatus(StatusType::Hidden);
    PvPRegionDisplay::BindServerChosenRegion(
        MustQ<toolkit::Label>(*this, "pvp-match-modal__region-label"), lobby, Subs);
    if (auto* const configuration = Configuration()) FollowHeroes(*configuration);
    // Without a lobby no countdown runs here, so the start depends on the configuration's events
    // alone.
    if (lobby) FollowLobby();
}

void PvPMatchModal::BePatient() {
    // Assigning the new timer drops the one that was running.
    _patience = base::Timer(Patience).ObserveOnMainThread().Subscribe([this] { GiveUp(); });
}

void PvPMatchModal::Dispose() {
    _status.reset();
    // The timer isn't in `Subs`, so it has to be ended separately.
    _patience.End();
    Screen::Dispose();
}

void PvPMatchModal::FollowHeroes(IPvPMatchConfiguration& configuration) {
    const auto follow = [this](const base::Observable<heroes::ICharacterPtr>& heroes,
                               const FighterListPtr& team, int slot,
                               const std::shared_ptr<TeamPowerData>& power) {
        // Slot 0 is the main hero and slot 1 the bench hero. The power is computed again from the
        // whole team, so it is also right while just one of the two has arrived.
        Subs.Add(heroes.ObserveOnMainThread().Subscribe(
            [team, slot, power](const heroes::ICharacterPtr& hero) {
                team->Fighters()[slot]->SetCharacter(hero);
                power->SetPower(team->Power());
            }));
    };
    const PvPMatchModalData& data = *Data();
    follow(configuration.OpponentMainCharacterAsObservable(), data.AwayFighters, 0, data.AwayPower);
    follow(configuration.OpponentBenchCharacterAsObservable(), data.AwayFighters, 1,
           data.AwayPower);
    follow(configuration.SelfMainCharacterAsObservable(), data.HomeFighters, 0, data.HomePower);
    follow(configuration.SelfBenchCharacterAsObservable(), data.HomeFighters, 1, data.HomePower);
    Subs.Add(configuration.EventsAsObservable().ObserveOnMainThread().Subscribe(
        [this](const IPvPMatchConfiguration::DuelSetupPtr& duel) {
            // `Start()` reads the region from the setup, so an empty event must not get there.
            if (duel) Start(duel);
        }));
}

void PvPMatchModal::FollowLobby() {
    const modes::IDuoLobby& lobby = *Data()->Lobby;
    MustQFromInstance<LobbyPlayerWidget>(*this, "home-player").BindLobbyPlayer(lobby.Self());
    MustQFromInstance<LobbyPlayerWidget>(*this, "away-player").BindLobbyPlayer(lobby.Opponent());
    Subs.Add(lobby.DestroyReasonAsObservable().ObserveOnMainThread().Subscribe(
        [this](const std::optional<modes::DestroyReason>& reason) {
            if (reason && reason->Reason != LOBBY_DESTROY_REASON_SUCCESS) OnLobbyEnd(*reason);
        }));
    Subs.Add(lobby.Changed().ObserveOnMainThread().Subscribe([this](const auto& changed) {
        const auto opponent = changed->Opponent();
        // The flag is exchanged last, so it is set only once the opponent is connected. Later
        // changes of the lobby don't restart the countdown.
        if (opponent && opponent->IsConnected() && !std::exchange(_isCounting, true)) CountDown();
    }));
}

void PvPMatchModal::CountDown() {
    // An opponent who connects after 58 of the 60 seconds would otherwise leave 2 seconds, less
    // than the countdown takes.
    BePatient();
    _status->UpdateStatus(StatusType::PostSetupCountdown,
                          AvailabilityWindow::ServerNow() + TimeToLook, [this] {
                              _status->UpdateStatus(StatusType::Waiting);
                              if (auto* const configuration = Configuration()) {
                                  base::FireAndForget(configuration->SetLobbyPlayerReady(true));
                              }
                          });
}

void PvPMatchModal::Start(const IPvPMatchConfiguration::DuelSetupPtr& duel) {
    // The first setup wins. After a notice has been shown, a setup is ignored and `_hasStarted`
    // stays false.
    if (_isOver || std::exchange(_hasStarted, true)) return;
    // The setup names the final region, which replaces the one taken from the lobby's data.
    PvPRegionDisplay::SetAssignedRegion(
        MustQ<toolkit::Label>(*this, "pvp-match-modal__region-label"), duel->room_setup().region());
    _status->UpdateStatus(StatusType::Connecting);
    auto& screens = *ScreenManager::Instance();
    const std::string id = Id();
    // The filter leaves this modal out, so that applying the snapshot doesn't bring it back.
    screens.TakeSnapshot(id, ScreenManager::AcceptAllScreens, ScreenManager::AcceptAllScreens,
                         [&id](int, const ScreenStackEntry& entry) { return entry.Id != id; });
    GameUIManager::SendUIMessage(TrovStartDuelMessage(duel, id), nullptr,
                                 [leave = Leaving()](const auto&, const auto&) { leave(); });
}

std::function<void()> PvPMatchModal::Leaving() const {
    // Captures copies instead of `this`, since the callback may run when the modal no longer
    // exists.
    return [id = Id(), lobby = Data()->Lobby] {
        if (auto* const screens = ScreenManager::Instance()) screens->CloseOverlay(id);
        if (lobby) base::FireAndForget(lobby->LeaveLobby());
        // The presence is reset here because the server, which has no lobby for a match against a
        // bot, won't do it.
        GameUIManager::SendUIMessage(TrovSetPresenceMessage(PresenceStrings::HomePresenceText));
    };
}

void PvPMatchModal::OnLobbyEnd(const modes::DestroyReason& reason) {
    // `_hasStarted` isn't tested: an opponent who leaves while the players are connecting must
    // still be reported.
    if (std::exchange(_isOver, true)) return;
    modes::DestroyReason shown = reason;
    // If the opponent doesn't join, the lobby expires. Nobody has challenged the player, so don't
    // call it an expired challenge.
    if (shown.Reason == LOBBY_DESTROY_REASON_DESTROYED_TIMEOUT) {
        shown.Reason = LOBBY_DESTROY_REASON_PLAYER_LEFT_TIMEOUT;
    }
    // The lobby can't be null here, as `FollowLobby()` subscribes only if there is one. The modal
    // stays below the notice until the callback closes it.
    InformOfLobbyEnd(*Data()->Lobby, shown, [id = Id()] {
        auto* const screens = ScreenManager::Instance();
        if (screens) screens->CloseOverlay(id);
    });
}

void PvPMatchModal::GiveUp() {
    // The exchange comes last, so a timeout that is ignored because the duel has started doesn't
    // mark the modal as over.
    if (!GetPanel() || _hasStarted || std::exchange(_isOver, true)) return;
    ModalUtils::Inform(DuelsStrings::ConnectionFailedTitle,
                       DuelsStrings::ConnectionFailedDescription, Leaving());
}

}  // namespace ui
