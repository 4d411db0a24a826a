/*
 * Provides the widgets and dialogs of a two-player lobby, fed by the lobby and its players. The
 * player widget keeps its player across detaching but subscribes to the profile only while
 * attached, and shows a placeholder until a profile arrives. The status controller finds its
 * labels once and replaces the status text and the countdown together on each update. Dialogs and
 * status texts share one lookup of the opponent's name, which falls back to a generic one.
 */
#include "screens/pvp/LobbyWidgets.h"

#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/items/Avatar.h"

namespace ui {

using multiplayer::assets::duo_lobbies::common::LOBBY_DESTROY_REASON_DESTROYED_TIMEOUT;
using pursuits::TrovPlayerProfile;

// A null player, a null profile and an empty name all end in the same fallback, so callers can
// format the result without checks.
std::string NameOf(const modes::DuoLobbyPlayerPtr& player) {
    const auto profile = player ? player->Profile() : nullptr;
    const std::string name = profile ? TrovPlayerProfile::Map(*profile).Name : "";
    return name.empty() ? std::string(DuelsStrings::OpponentNameFallback) : name;
}

ModalUtils::Question InformOfLobbyEnd(const modes::IDuoLobby& lobby,
                                      const modes::DestroyReason& reason,
                                      std::function<void()> onConfirm) {
    const modes::DuoLobbyPlayerPtr self = lobby.Self();
    // Tested before the timeout, because a reason that names this player wins even if it is also a
    // timeout. The ID must not be empty, or a reason without a player could match a player without
    // an ID.
    if (self && !reason.PlayerID.empty() && reason.PlayerID == self->PlayerID()) {
        return ModalUtils::Inform(DuelsStrings::ConnectionLostTitle,
                                  DuelsStrings::ConnectionLostTimeoutDescription,
                                  std::move(onConfirm));
    }
    if (reason.Reason == LOBBY_DESTROY_REASON_DESTROYED_TIMEOUT) {
        return ModalUtils::Inform(MultiplayerStrings::DuelInviteExpiredTitle,
                                  MultiplayerStrings::DuelInviteExpiredDescription,
                                  std::move(onConfirm));
    }
    // Whatever is left counts as the opponent's leaving, for example a reason that names the
    // opponent and isn't a timeout.
    return ModalUtils::OpponentLeftMatchDialog(NameOf(lobby.Opponent()), std::move(onConfirm));
}

void LobbyPlayerWidget::BindLobbyPlayer(const modes::DuoLobbyPlayerPtr& player) {
    if (!player) return;
    // Kept even while the widget is detached, since OnAttach follows it later. If the widget is
    // already attached, it has to follow at once.
    _player = player;
    if (IsAttached()) Follow();
}

void LobbyPlayerWidget::OnAttach() {
    // The level is unknown until the profile has loaded.
    if (auto* const avatar = Q<Avatar>()) avatar->HideLevel(true);
    // Set before Follow, so that the placeholder can't replace the avatar of a profile that is
    // delivered on subscription.
    SetAvatar(AvatarData::FromProfile(TrovPlayerProfile()));
    Follow();
}

void LobbyPlayerWidget::Follow() {
    if (!_player) return;
    _profile = _player->ProfileAsObservable().ObserveOnMainThread().Subscribe(
        [this](const modes::IDuoLobbyPlayer::ProfilePtr& profile) {
            if (!profile) return;
            const auto shown = TrovPlayerProfile::Map(*profile);
            SetName(shown.DisplayName);
            SetAvatar(AvatarData::FromProfile(shown));
            if (auto* const avatar = Q<Avatar>()) avatar->HideLevel(false);
        });
}

void LobbyPlayerWidget::SetName(std::string name) {
    // Lets a long name wrap before its tag, as in "Cleopatra#3901".
    const size_t tag = name.rfind('#');
    // Inserts a zero-width space. In the example `tag` is 9, just after the nine letters. In
    // "A#B#12" it is 3, so a '#' within the name doesn't split it. A name without '#' stays
    // unchanged.
    if (tag != name.npos) name.insert(tag, "\u200B");
    WriteText(*this, "lobby-player-widget__player-name", name);
}

void LobbyPlayerWidget::SetAvatar(const std::shared_ptr<AvatarData>& data) {
    if (auto* const avatar = Q<Avatar>()) avatar->SetDataSource(data);
}

void LobbyPlayerWidget::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("is-flipped", &LobbyPlayerWidget::SetIsFlipped);
    attributes.Add("show-status", &LobbyPlayerWidget::SetShowStatus);
    attributes.Add("is-ready", &LobbyPlayerWidget::SetIsReady);
}

void LobbyPowerWidget::SetTitle(const std::string& title) { WriteText(*this, "title", title); }

void LobbyPowerWidget::SetStatLabel(int number) {
    WriteText(*this, "stat-label", std::to_string(number));
}

void LobbyPowerWidget::DeclareAttributes(toolkit::Attributes& attributes) const {
    StillElement::DeclareAttributes(attributes);
    attributes.Add("title", &LobbyPowerWidget::SetTitle);
}

// Either label may be absent. They are looked up only here, so a label that is added to `root`
// later isn't found.
DuelsStatusLabelController::DuelsStatusLabelController(toolkit::Element& root,
                                                       modes::DuoLobbyPlayerPtr opponent)
    : _root(root),
      _opponent(std::move(opponent)),
      _status(root.Q<toolkit::Label>("status")),
      _countdownLabel(root.Q<toolkit::Label>("countdown")) {}

void DuelsStatusLabelController::UpdateStatus(StatusType status,
                                              std::optional<base::UtcTime> target,
                                              std::function<void()> completed) {
    using namespace DuelsStrings;
    // The opponent's name is read on each call, so a profile that loads later shows up only with
    // the next update.
    const auto text = [&]() -> std::string {
        switch (status) {
            case StatusType::OpponentPending:
                return StringUtils::Format(StatusOpponentPending, NameOf(_opponent));
            case StatusType::YourSelectionPending:
                return StatusYourSelectionPending;
            case StatusType::OpponentSelectionPending:
                return StringUtils::Format(StatusOpponentSelectionPending, NameOf(_opponent));
            case StatusType::PostSetupCountdown:
                return StatusPostSetupCountdown;
            case StatusType::Waiting:
                return StatusWaiting;
            case StatusType::Connecting:
                return StatusConnecting;
            default:
                return "";
        }
    };
    if (_status) _status->SetText(text());
    SetVisible(&_root, status != StatusType::Hidden);
    // Drops the previous countdown even if the new status has none. Otherwise its time would stay
    // under the new text.
    _countdown.reset();
    if (_countdownLabel) _countdownLabel->SetText("");
    // `completed` is dropped here: without a label or a target nothing counts down, so nothing
    // will call it.
    if (!_countdownLabel || !target) return;
    _countdown.emplace(*_countdownLabel,
                       CountdownLabelController::Options{
                           .Format = CountdownLabelController::FormatSpecificity::Numeric,
                           .Completed = std::move(completed)});
    _countdown->Start(*target);
}

}  // namespace ui
