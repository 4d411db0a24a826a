#pragma once

#include "modes/lobbies/IDuoLobby.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/StillElement.h"
#include "ui/modals/ModalUtils.h"

namespace toolkit {
class Label;
}

namespace ui {

class AvatarData;

/// Returns the player's name, or a generic one if it is unknown. `player` may be null.
std::string NameOf(const modes::DuoLobbyPlayerPtr& player);

/// Tells the player why the lobby has ended: the player's own connection was lost (`reason` names
/// the player), the lobby has expired, or the opponent has left. `onConfirm` is called when the
/// dialog closes.
ModalUtils::Question InformOfLobbyEnd(const modes::IDuoLobby& lobby,
                                      const modes::DestroyReason& reason,
                                      std::function<void()> onConfirm);

/// Shows a player in a lobby: an `Avatar` and the name in "lobby-player-widget__player-name".
class LobbyPlayerWidget : public VisualElementWithSubscriptions {
public:
    /// Does nothing if `player` is null.
    void BindLobbyPlayer(const modes::DuoLobbyPlayerPtr& player);
    void SetName(std::string name);
    void SetAvatar(const std::shared_ptr<AvatarData>& avatar);

    void SetIsFlipped(bool flipped) { EnableClass("player-widget--flipped", flipped); }
    void SetShowStatus(bool show) { EnableClass("player-widget--show-status", show); }
    void SetIsReady(bool ready) { EnableClass("player-widget--ready", ready); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnAttach() override;
    void OnDetach() override { _profile.End(); }

private:
    void Follow();

    modes::DuoLobbyPlayerPtr _player;
    base::Subscription _profile;
};

/// A number with a title, in the labels "title" and "stat-label".
class LobbyPowerWidget : public StillElement {
public:
    void SetTitle(const std::string& title);
    void SetStatLabel(int number);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// Shows what a lobby is waiting for in the label "status", and the time left in "countdown". The
/// element that contains both must outlive the controller.
class DuelsStatusLabelController {
public:
    enum class StatusType : int32_t {
        Hidden,
        OpponentPending,
        YourSelectionPending,
        OpponentSelectionPending,
        PostSetupCountdown,
        Waiting,
        Connecting
    };

    /// `opponent` may be null.
    DuelsStatusLabelController(toolkit::Element& root, modes::DuoLobbyPlayerPtr opponent);

    /// Without a `target` no countdown is shown. `completed` is called when the countdown ends.
    void UpdateStatus(StatusType status, std::optional<base::UtcTime> target = {},
                      std::function<void()> completed = {});

private:
    toolkit::Element& _root;
    const modes::DuoLobbyPlayerPtr _opponent;
    toolkit::Label* const _status;
    toolkit::Label* const _countdownLabel;
    std::optional<CountdownLabelController> _countdown;
};

}  // namespace ui
