#pragma once

#include "screens/hud/Hud.h"
#include "ui/foundation/tween/Animation.h"

namespace fight {
class IVisualTeamUI;
}

namespace ui {

/// The HUD section with the player's special moves and both teams' hit counters, callouts and
/// damage numbers. All its elements are optional.
class ForwardHud final : public TrovHudSection {
public:
    void Show(bool isInstant) override;
    void Hide(bool isInstant) override;

protected:
    void Bind() override;
    void Awake() override;
    void Dispose() override;

private:
    /// Passes the team to the elements of one side. `side` is the prefix of their names:
    /// "forward-hud__player" or "forward-hud__enemy".
    void SetTeam(const std::string& side, const fight::IVisualTeamUI* team);
    /// Adds a button with which developers can knock out a fighter, if the preferences enable it.
    void RenderDebugButton();

    Animation _animShowHideHud{*this};
};

}  // namespace ui
