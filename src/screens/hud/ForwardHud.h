#pragma once

#include "screens/hud/Hud.h"
#include "ui/foundation/tween/Animation.h"

namespace fight {
class IVisualTeamUI;
}

namespace ui {

/// The player's own part of the fight: his special moves, and what is told of both sides' blows.
/// All its elements may be missing.
class ForwardHud final : public TrovHudSection {
public:
    void Show(bool isInstant) override;
    void Hide(bool isInstant) override;

protected:
    void Bind() override;
    void Awake() override;
    void Dispose() override;

private:
    /// What either side has, by the names' prefix: "forward-hud__player" or "forward-hud__enemy".
    void SetTeam(const std::string& side, const fight::IVisualTeamUI* team);
    /// For developers who want a fight to be over.
    void RenderDebugButton();

    Animation _animShowHideHud{*this};
};

}  // namespace ui
