#pragma once

#include "screens/hud/Hud.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class HeroPanel;

/// Both sides' heroes, the other side's special moves, the clock, and the buttons to skip the intro
/// and to pause. Who fights online can do neither.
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
    enum class Offer { None, Skip, Pause };
    Offer Offered() const;
    void OfferButton(Offer offer);
    void OnPauseGame();
    void SetupButton(const char* instance, const char* icon, std::function<void()> click);

    HeroPanel *_left = nullptr, *_right = nullptr;
    std::optional<bool> _isNetworkGame;
    bool _pausingDisabled = false;
    int _secondsAtFirst = 0;  // 0 where time has no limit
    std::string _currentState;
    Animation _animShowHideHud{*this};
};

}  // namespace ui
