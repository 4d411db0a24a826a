#pragma once

#include "screens/hud/FightOffers.h"
#include "screens/hud/Hud.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class HeroPanel;

/// The HUD section with both teams' heroes, the opponent's special moves, the clock, and the
/// buttons for skipping the intro and for pausing.
class InWorldHud final : public TrovHudSection {
public:
    void GoToState(const std::string& state, Done done = {}) override;
    void Show(bool isInstant) override;
    void Hide(bool isInstant) override;

protected:
    void Bind() override;
    void Awake() override;
    void Dispose() override;

private:
    void OfferButtons(const FightOffers& offers = FightOffers::Now());
    void OnPauseGame();
    void SetupButton(const char* instance, const char* icon, std::function<void()> click);

    HeroPanel *_left = nullptr, *_right = nullptr;
    int _secondsAtFirst = 0;  // the fight's time limit; 0 for none
    Animation _animShowHideHud{*this};
};

}  // namespace ui
