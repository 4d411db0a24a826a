#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/widgets/inputs/VolumeControls.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {

/// The menu over a paused fight, with the volumes and an overview of all gestures and keys. Unless
/// the player leaves the fight, it resumes when the menu closes.
class PauseMenu final : public Screen<ScreenData> {
public:
    /// Opens the menu if the fight is paused. If there is another overlay already, resumes the
    /// fight instead.
    static void ShowOverPausedFight();

protected:
    void Bind() override;
    void OnAttach() override;
    void Dispose() override;

private:
    void Leave(bool exitFight);

    bool _isAnswered = false;
};

class PauseMenuSettingsTabContentData final : public VisualElementData {};

/// Controls for the volumes in the preferences.
class PauseMenuSettingsTabContent final
    : public VisualElementWithSubscriptionsOf<PauseMenuSettingsTabContentData> {
protected:
    void Bind() override;

private:
    std::optional<VolumeControls> _volumes;
};

struct ForfeitScreenData : ScreenData {
    explicit ForfeitScreenData(bool isNetworkGame = false) : IsNetworkGame(isNetworkGame) {}
    bool IsNetworkGame;
};

/// Asks the player to confirm leaving the fight. If the screen is closed in any other way, the
/// fight resumes.
class ForfeitScreen final : public Screen<ForfeitScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void OnInit() override;
    void OnAttach() override;
    void Dispose() override;

private:
    void Answer(bool leave);

    std::optional<bool> _leaves;
    Animation _animShowHide{*this};
};

}  // namespace ui
