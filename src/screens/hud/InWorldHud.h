#pragma once

#include "screens/hud/FightOffers.h"
#include "screens/hud/Hud.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class HeroPanel;

/// Both sides' heroes, the other side's special moves, the clock, and the buttons to skip the intro
/// and to pause.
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
    int _secondsAtFirst = 0;  // 0 where time has no limit
    Animation _animShowHideHud{*this};
};

}  // namespace ui
