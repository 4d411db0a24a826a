/*
 * Connects duel lobbies and the relay to the UI store, the presence manager and the latency
 * measurement. Both entry points look up managers in the root, subscribe to observables and add
 * the subscriptions to `subs`, which thus controls how long the wiring lasts. Each lobby emission
 * goes to the store first and then to the presence. A stream derived from it, without nulls and
 * repeats, starts the measurement and follows the lobby's end. Callbacks keep references to
 * managers, so the subscriptions must not outlive these.
 */
#include "base/Crypto.h"
#include "base/Encoding.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/fight/MultiplayerUtil.h"
#include "game/wiring/ZEKOnInit.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/assets/ferrox/common/config.pb.h"
#include "platform/core/Root.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/presence/IPresenceManager.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/SocialStrings.h"

namespace game {
namespace {

/// Shows the lobby to friends, who can join it.
void ShowLobby(social::IPresenceManager& presence, const modes::IDuoLobby* lobby) {
    if (!lobby) return presence.SetActivity(nullptr);
    const auto host = lobby->Host(), guest = lobby->Guest();
    // A guest who has a place but isn't connected doesn't count: the activity then shows 1 of 2
    // players.
    const bool isFull = host && guest && host->IsConnected() && guest->IsConnected();
    social::assets::presence::common::Activity activity;
    // The hash depends on the lobby's id alone, so later updates for the same lobby keep the same
    // activity id.
    activity.set_activity_id(base::ToBase64(base::Sha256(lobby->LobbyID())));
    activity.set_current_players(isFull ? 2 : 1);
    activity.set_max_players(2);
    activity.set_state(ui::PresenceStrings::DuelActivityStateText);
    activity.set_join_id(lobby->LobbyID());
    *activity.mutable_start_time() = base::ToTimestamp(lobby->CreatedAt());
    presence.SetActivity(&activity);
}

/// Requests a measurement of the latencies of the relay's regions, unless they are already known.
/// Does so only once.
class RegionMeasurement {
public:
    explicit RegionMeasurement(platform::Root& root)
        : _relay(root.MustGetManagerOfType<modes::FerroxManager>()) {}

    void Ask(bool silent) {
        // The order matters: if the regions are known, the function returns before the flag is
        // set, so the one request isn't used up. The flag belongs to the instance, and each entry
        // point below creates its own.
        if (_relay.Regions() || std::exchange(_isAsked, true)) return;
        ui::GameUIManager::SendUIMessage(ui::MultiplayerMeasurePingMessage({}, silent));
    }

private:
    const modes::FerroxManager& _relay;
    bool _isAsked = false;
};

/// Called when a lobby ends. If that happens without a duel, stops waiting for the opponent, so
/// that the next duel can start, and resets the player's presence status.
void OnLobbyEnded(const std::optional<modes::DestroyReason>& end) {
    using multiplayer::assets::duo_lobbies::common::LOBBY_DESTROY_REASON_SUCCESS;
    // An empty value carries no reason, so waiting continues.
    if (!end || end->Reason == LOBBY_DESTROY_REASON_SUCCESS) return;
    DuelMultiplayerHandler::CancelWaiting();
    ui::GameUIManager::SendUIMessage(
        ui::TrovSetPresenceMessage(ui::PresenceStrings::HomePresenceText));
}

}  // namespace

void ZEKOnInit_DuoLobby(platform::Root& root, base::DisposableCollection& subs) {
    const auto current =
        root.MustGetManagerOfType<modes::DuoLobbyManager2>().CurrentLobbyAsObservable();
    subs.Add(current.Subscribe([&presence = root.MustGetManagerOfType<social::IPresenceManager>()](
                                   const modes::DuoLobbyPtr& lobby) {
        ui::GameUIManager::Instance().Store.Dispatch(ui::SetCurrentDuoLobby(lobby));
        ShowLobby(presence, lobby.get());
    }));
    // Nulls are removed before the comparison, so a lobby that is emitted, followed by null and
    // emitted again counts as a repeat and passes once.
    const auto lobbies = current.WhereNotNull().DistinctUntilChanged();
    // The shared pointer keeps a single flag even if the callback is copied.
    subs.Add(lobbies.Subscribe([measurement = std::make_shared<RegionMeasurement>(root)](
                                   const modes::DuoLobbyPtr&) { measurement->Ask(false); }));
    // Switching drops the previous lobby's stream when another lobby arrives, so a late reason
    // from the old one can't cancel the waiting for the new one. Because nulls don't get here, the
    // last lobby is still followed after the current one becomes null.
    subs.Add(lobbies
                 .SelectSwitch([](const modes::DuoLobbyPtr& lobby) {
                     return lobby->DestroyReasonAsObservable();
                 })
                 .Subscribe(OnLobbyEnded));
}

/// Sets the app version for matchmaking. Only players with the same build are matched.
void ZEKOnInit_Ferrox(platform::Root& root, base::DisposableCollection& subs) {
    auto& manager = root.MustGetManagerOfType<modes::FerroxManager>();
    subs.Add(ui::GameUIManager::Instance()
                 .Store.Select(ui::RootSelectors::SelectAppVersion)
                 .Subscribe([&manager](const std::string& version) {
                     // For example, "1.2" and "34" give "1.2.34". A later change of the selected
                     // version sets the joined text again.
                     manager.SetAppVersion(version + "." + MultiplayerUtil::AppVersion());
                 }));
    subs.Add(manager.ConfigObservable().WhereNotNull().Subscribe(
        [measurement = std::make_shared<RegionMeasurement>(root)](
            const modes::FerroxManager::ConfigPtr& config) {
            // The request is silent here, unlike the one made for a lobby.
            if (config->ping().measure_at_login()) measurement->Ask(true);
        }));
}

}  // namespace game
