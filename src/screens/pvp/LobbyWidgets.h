#pragma once

#include "modes/lobbies/IDuoLobby.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/StillElement.h"

namespace toolkit {
class Label;
}

namespace ui {

class AvatarData;

/// The name by which a player in a lobby is spoken of.
std::string NameOf(const modes::DuoLobbyPlayerPtr& player);

/// One of the two in a lobby: an `Avatar`, and the name in "lobby-player-widget__player-name".
class LobbyPlayerWidget : public VisualElementWithSubscriptions {
public:
    /// Null changes nothing.
    void BindLobbyPlayer(const modes::DuoLobbyPlayerPtr& player);
    void SetName(const std::string& name);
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

/// A titled number: the labels "title" and "stat-label".
class LobbyPowerWidget : public StillElement {
public:
    void SetTitle(const std::string& title);
    void SetStatLabel(int number);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// Tells in the labels "status" and "countdown" what a lobby waits for, and for how long yet. The
/// element that holds them outlives it.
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

    /// The opponent may be null.
    DuelsStatusLabelController(toolkit::Element& root, modes::DuoLobbyPlayerPtr opponent);

    /// Without a time it counts none. `completed` comes once that is over.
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
