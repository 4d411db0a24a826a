/*
 * Runs the screen on which two players pick their heroes and get ready for a duel. The player's
 * choices go out as messages for team and readiness, and the answers come back through the
 * observables of `DuelsManager`, which update the ready marks, the button and the opponent's
 * heroes. `Bind` sets up the widgets and then the subscriptions. The data holds what must not
 * depend on a binding: the lobby, the open question and the subscription that starts the duel.
 * `MatchHandedOff` and `_isDeclined` keep a start and a declined invite from being handled twice.
 */
#include "screens/pvp/DuelFighterSelectScreen.h"

#include "modes/duels/DuelsManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "screens/fightsetup/FighterLists.h"
#include "screens/pvp/LobbyWidgets.h"
#include "screens/pvp/PvPRegionDisplay.h"
#include "toolkit/controls/Label.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using modes::IPvPMatchConfiguration;
using multiplayer::assets::duo_lobbies::common::LOBBY_DESTROY_REASON_SUCCESS;
using StatusType = DuelsStatusLabelController::StatusType;

namespace {

constexpr const char *ReadyButton = "duel-fighter-select-screen__ready-button",
                     *RegionLabel = "duel-fighter-select-screen__region-label";

// `mode` is a local variable, so the pointer is only valid while the `DuelTeam` is being
// constructed. Without a lobby or a game mode, the team gets null.
std::shared_ptr<DuelTeam> TeamFor(const modes::DuoLobbyPtr& lobby) {
    const auto mode =
        lobby ? lobby->TryGetGameModeData<GameModeOverrides::GameMode>() : std::nullopt;
    return std::make_shared<DuelTeam>(mode ? &*mode : nullptr);
}

void StartDuel(const std::shared_ptr<DuelFighterSelectScreenData>& lobby,
               const IPvPMatchConfiguration::DuelSetupPtr& duel) {
    // `std::exchange` returns the old flag and sets it in one step: the first event sees false and
    // goes on, and a second one sees true and returns. Disposed data is turned away before the
    // flag changes.
    if (lobby->IsDisposed() || std::exchange(lobby->MatchHandedOff, true)) return;
    lobby->Question.Close();
    const std::string snapshot = "ReturnAfterFight";
    // Leaves this lobby out of the snapshot, so returning from the fight doesn't bring back a
    // lobby that has been used up.
    const auto isOther = [&](int, const ScreenStackEntry& entry) { return entry.Data != lobby; };
    ScreenManager::Instance()->TakeSnapshot(snapshot, isOther, isOther);
    GameUIManager::SendUIMessage(TrovStartDuelMessage(duel, snapshot), nullptr,
                                 [lobby](const auto&, const std::exception_ptr&) {
                                     // Must come before the screen closes. While the flag is set,
                                     // `Dispose` assumes that the fight has taken over and doesn't
                                     // leave the lobby.
                                     lobby->MatchHandedOff = false;
                                     if (auto* const screens = ScreenManager::Instance()) {
                                         screens->CloseScreen(lobby);
                                     }
                                 });
}

}  // namespace

// The team is built from the member `Lobby`, because the parameter has been moved from.
DuelFighterSelectScreenData::DuelFighterSelectScreenData(modes::DuoLobbyPtr lobby)
    : Lobby(std::move(lobby)), Home(TeamFor(Lobby)) {
    AwayFighters->Number();
    OnBackOverride = [this] { ConfirmAbandon([] { ScreenManager::Instance()->GoBack(); }); };
    // After a handoff, the screen is hidden because the fight starts, and withdrawing readiness
    // then would work against it.
    HideCallback = [this] {
        // Another screen covers the lobby, for example a chat. Don't interrupt the player there.
        if (!IsDisposed() && !MatchHandedOff) {
            GameUIManager::SendUIMessage(SetDuelReadyMessage(false));
        }
    };
    HeaderData = std::make_shared<ui::HeaderData>(TrovHeaderState::SHOW_BACK,
                                                  Text{"ID_COMMON_TITLES_BASE_SELECT_LEGENDS"});
    HeaderData->OnHomeCallback = [this] {
        ConfirmAbandon([] { ScreenManager::Instance()->ClearToScreen("HomeMenuScreen"); });
    };
}

// Leaves the lobby only if it is still the current one. If this data belongs to lobby A and the
// player is already in B, no request is sent. The checks come before the base class is disposed,
// so a second call doesn't leave again. Nothing waits for the request to finish.
void DuelFighterSelectScreenData::Dispose() {
    auto* const lobbies = GameUIManager::ManagerOfType<modes::DuoLobbyManager2>();
    const auto current = lobbies ? lobbies->CurrentLobby() : nullptr;
    if (!IsDisposed() && !MatchHandedOff && Lobby && current &&
        current->LobbyID() == Lobby->LobbyID()) {
        base::FireAndForget(lobbies->LeaveLobby(Lobby->LobbyID()));
    }
    Question.Close();
    ScreenData::Dispose();
}

std::string DuelFighterSelectScreenData::OpponentName() const {
    return NameOf(Lobby ? Lobby->Opponent() : nullptr);
}

void DuelFighterSelectScreenData::ConfirmAbandon(std::function<void()> exit) {
    // Pressing back again while the question is open doesn't stack a second one, and once the duel
    // is starting, `exit` is dropped.
    if (MatchHandedOff || Question.IsOpen()) return;
    using namespace DuelsStrings;
    Question = ModalUtils::Confirm(AbandonDuelTitle,
                                   StringUtils::Format(AbandonDuelDescription, OpponentName()),
                                   std::move(exit), {}, CommonStrings::LeaveText);
}

DuelFighterSelectScreen::DuelFighterSelectScreen() = default;
DuelFighterSelectScreen::~DuelFighterSelectScreen() = default;

void DuelFighterSelectScreen::OnInit() {
    const std::string prefix = "duel-fighter-select-screen__";
    // Sets up one side. For "home", it looks up "duel-fighter-select-screen__home-fighters" and
    // the matching team power, but "home-team-ready" without the prefix. The ready marks stay
    // hidden until `FollowDuel` hears otherwise.
    const auto show = [&](const std::string& side, const FighterListPtr& team,
                          const std::shared_ptr<TeamPowerData>& power, auto tapped) {
        MustQFromInstance<MatchScreenDuo>(*this, prefix + side + "-fighters")
            .SetupForScreenInit(team, tapped);
        MustQFromInstance<TeamPower>(*this, prefix + side + "-team-power").SetDataSource(power);
        ui::Hide(Q(side + "-team-ready"));
    };
    using Tapped = ItemViewSingleSelectionContainer::Selected;
    show("home", Data()->Home->Fighters, Data()->Home->Power,
         Tapped([this](int, const auto&) { ChooseTeam(); }));
    // The empty handler means that tapping the opponent's heroes does nothing.
    show("away", Data()->AwayFighters, Data()->AwayPower, Tapped());
}

// The button and `_status` have to exist before the `Follow` methods run, because a subscription
// may deliver its first value at once and the handlers use both.
void DuelFighterSelectScreen::Bind() {
    _cache.emplace();
    const modes::DuoLobbyPtr& lobby = Data()->Lobby;
    MustQFromInstance<StandardButton>(*this, ReadyButton)
        .SetUp(
            StandardButtonStyle::Primary, Text{"ID_COMMON_STATUS_BASE_READY"},
            [this] {
                // Disabled before the message goes out, so a second tap can't send it again while
                // the first is pending.
                SetCanBeReady(false);
                GameUIManager::SendUIMessage(
                    SetDuelReadyMessage(true), {}, WhileAlive(*this, [this] {
                        // Looks at the team when the callback runs, not when the button was
                        // tapped, as it may have changed in between.
                        SetCanBeReady(!Data()->Home->Fighters->Team().empty());
                    }));
            },
            StandardButtonSize::Large);
    _status = std::make_unique<DuelsStatusLabelController>(
        MustQ(*this, "duel-fighter-status-container"), lobby ? lobby->Opponent() : nullptr);
    _status->UpdateStatus(StatusType::Hidden);
    PvPRegionDisplay::BindServerChosenRegion(MustQ<toolkit::Label>(*this, RegionLabel), lobby,
                                             Subs);
    if (auto* const duels = GameUIManager::ManagerOfType<modes::DuelsManager>()) {
        FollowDuel(*duels);
    }
    FollowInvites();
    if (lobby) FollowLobby();
    FollowTeam();
}

void DuelFighterSelectScreen::Dispose() {
    _status.reset();
    _cache.reset();
    Screen::Dispose();
}

// The popper only explains a missing hero. With an empty team, the disabled button asks the player
// to choose one. With a hero chosen, it is disabled without a hint, for example while a request is
// pending.
void DuelFighterSelectScreen::SetCanBeReady(bool can) {
    const auto button = MustQFromInstance<StandardButton>(*this, ReadyButton).GetOrCreateData();
    button->SetIsEnabled(can);
    button->SetPopperWhenDisabled(Data()->Home->Fighters->Team().empty());
    button->SetPopperText(Text{"ID_SCREENS_TEAMSELECT_BASE_CHOOSE_LEGEND"});
}

void DuelFighterSelectScreen::ChooseTeam() {
    // Withdraw the player's readiness. Otherwise the duel could start while they are choosing.
    GameUIManager::SendUIMessage(SetDuelReadyMessage(false));
    // The player may close the drawer without changing anything. `SendTeam` then has nothing new
    // to send and wouldn't enable the button.
    SetCanBeReady(!Data()->Home->Fighters->Team().empty());
    Data()->Home->OpenDrawer(DrawerSide::Right);
}

// Forgets the team sent last, so the first report after a bind goes out even if the team is the
// same. The button stays disabled until a report contains a hero.
void DuelFighterSelectScreen::FollowTeam() {
    SetCanBeReady(false);
    _sentTeam.reset();
    Subs.Add(Data()->Home->Follow([this] { SendTeam(); }));
}

// Uses the serialized matchmaking data of both slots to detect a change. Going from one hero to
// two changes the data and is sent, while a report that leaves it the same is dropped.
void DuelFighterSelectScreen::SendTeam() {
    const FighterListData& team = *Data()->Home->Fighters;
    std::string sent = modes::DuelsManager::CreatePlayerDataForMatchMaking(team.At(0), team.At(1))
                           .SerializeAsString();
    // Returning here also preserves readiness, which the messages below would withdraw. After a
    // reset, `_sentTeam` has no value and equals no string, so the team is sent.
    if (sent == _sentTeam) return;
    _sentTeam = std::move(sent);
    // A new team withdraws the player's readiness. Otherwise the duel could start while they are
    // still choosing.
    GameUIManager::SendUIMessage(SetDuelReadyMessage(false));
    // The callback forgets the team, so the same choice can be sent again. `WhileLatest` ties it
    // to the newest request, so an older one can't erase the record of a later team.
    GameUIManager::SendUIMessage(SetDuelTeamMessage(team.At(0), team.At(1)), {},
                                 WhileLatest(*this, _teamRequest, [this] { _sentTeam.reset(); }));
    SetCanBeReady(!team.Team().empty());
}

// Slot 0 is the main hero and slot 1 the one on the bench. They arrive separately, so the power is
// worked out again after each. The handlers change the UI and therefore run on the main thread.
void DuelFighterSelectScreen::FollowDuel(modes::DuelsManager& duels) {
    const auto follow = [this](const base::Observable<heroes::ICharacterPtr>& hero, int slot) {
        Subs.Add(hero.ObserveOnMainThread().Subscribe([this, slot](const auto& character) {
            Data()->AwayFighters->Fighters()[slot]->SetCharacter(character);
            Data()->AwayPower->SetPower(Data()->AwayFighters->Power());
        }));
    };
    follow(duels.OpponentMainCharacterAsObservable(), 0);
    follow(duels.OpponentBenchCharacterAsObservable(), 1);
    Subs.Add(duels.SelfIsReadyAsObservable().ObserveOnMainThread().Subscribe([this](bool isReady) {
        // Being ready disables the button, but losing readiness doesn't enable it here, because
        // that also depends on whether a hero is chosen. `SendTeam` and `ChooseTeam` decide that.
        if (isReady) SetCanBeReady(false);
        SetVisible(Q("home-team-ready"), isReady);
    }));
    Subs.Add(duels.LobbyOpponentIsReadyAsObservable().ObserveOnMainThread().Subscribe(
        [this](bool isReady) { SetVisible(Q("away-team-ready"), isReady); }));
    Subs.Add(duels.EventsAsObservable().ObserveOnMainThread().Subscribe(
        [this](const IPvPMatchConfiguration::DuelSetupPtr& duel) {
            // The events can begin with an empty value, as in a `BotSetup` before the player is
            // ready.
            if (!duel) return;
            PvPRegionDisplay::SetAssignedRegion(MustQ<toolkit::Label>(*this, RegionLabel),
                                                duel->room_setup().region());
            _status->UpdateStatus(StatusType::Connecting);
        }));
    // Kept in the data instead of `Subs`, so it isn't tied to the bindings of the screen. The data
    // owns this subscription, so the handler holds it weakly. A shared pointer would form a cycle
    // and keep the data alive.
    Data()->Start = duels.EventsAsObservable().ObserveOnMainThread().Subscribe(
        [lobby = std::weak_ptr(Data())](const IPvPMatchConfiguration::DuelSetupPtr& duel) {
            const auto data = lobby.lock();
            if (data && duel) StartDuel(data, duel);
        });
}

// Needs a lobby, which `Bind` checks before calling this.
void DuelFighterSelectScreen::FollowLobby() {
    const modes::IDuoLobby& lobby = *Data()->Lobby;
    MustQFromInstance<LobbyPlayerWidget>(*this, "home-player").BindLobbyPlayer(lobby.Self());
    MustQFromInstance<LobbyPlayerWidget>(*this, "away-player").BindLobbyPlayer(lobby.Opponent());
    Subs.Add(lobby.Changed().ObserveOnMainThread().Subscribe([this] { UpdateStatus(); }));
    // If the lobby has already ended, the presence status has been reset.
    Subs.Add(lobby.DestroyReasonAsObservable().Subscribe([](const auto& reason) {
        using PresenceStrings::DuelPresenceText;
        if (!reason) GameUIManager::SendUIMessage(TrovSetPresenceMessage(DuelPresenceText));
    }));
    // A successful end needs no message, and after a declined invite `FollowInvites` has already
    // shown one.
    Subs.Add(lobby.DestroyReasonAsObservable().ObserveOnMainThread().Subscribe(
        [this](const std::optional<modes::DestroyReason>& reason) {
            // If the data is disposed, the player left the lobby by leaving the screen.
            if (!reason || reason->Reason == LOBBY_DESTROY_REASON_SUCCESS || _isDeclined ||
                Data()->IsDisposed()) {
                return;
            }
            // Holds the data itself and not `this`, so the message can still close the right entry
            // when the player confirms it later.
            const auto close = [data = Data()] { ScreenManager::Instance()->CloseScreen(data); };
            if (reason->PlayerInitiated) return close();
            // An open question about leaving has lost its point, so it makes way for the news.
            Data()->Question.Close();
            Data()->Question = InformOfLobbyEnd(*Data()->Lobby, *reason, close);
        }));
}

void DuelFighterSelectScreen::FollowInvites() {
    Subs.Add(GameUIManager::Instance().Store.ObserveAction<SetInviteEvent>().Subscribe(
        [this](const SetInviteEvent& event) {
            const auto& invite = event.InviteEvent;
            const auto opponent = Data()->Lobby ? Data()->Lobby->Opponent() : nullptr;
            // Invites are matched by recipient: if the opponent is B, a refusal from C is ignored.
            // The exchange comes last, so `_isDeclined` is only set once all other checks have
            // passed, and a repeated event stops there.
            if (Data()->IsDisposed() || !invite ||
                invite->State() != modes::InviteState::Declined || !opponent ||
                invite->To() != opponent->PlayerID() || std::exchange(_isDeclined, true)) {
                return;
            }
            using namespace DuelsStrings;
            Data()->Question.Close();
            Data()->Question = ModalUtils::Inform(
                ChallengeDeclinedTitle,
                StringUtils::Format(ChallengeDeclinedDescription, Data()->OpponentName()),
                [data = Data()] { ScreenManager::Instance()->CloseScreen(data); });
        }));
}

void DuelFighterSelectScreen::UpdateStatus() {
    const auto* const duels = GameUIManager::ManagerOfType<modes::DuelsManager>();
    const modes::IDuoLobby& lobby = *Data()->Lobby;
    const auto opponent = lobby.Opponent();
    // The first case that applies wins, so a missing or disconnected opponent hides all later
    // ones. If the opponent is connected and only the local player is ready, the result is
    // `OpponentSelectionPending`. If both are ready, it is `Hidden`. Without a `DuelsManager`, the
    // player counts as not ready.
    const auto status = !opponent || !opponent->IsConnected() ? StatusType::OpponentPending
                        : !duels || !duels->SelfIsReady()     ? StatusType::YourSelectionPending
                        : !duels->LobbyOpponentIsReady()      ? StatusType::OpponentSelectionPending
                                                              : StatusType::Hidden;
    _status->UpdateStatus(status, lobby.ExpiresAt());
}

}  // namespace ui
