#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/widgets/inputs/VolumeControls.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {

/// Over a paused fight: the volumes, and what all gestures and keys do. Whoever closes it in
/// another way than by leaving the fight goes on with that.
class PauseMenu final : public Screen<ScreenData> {
public:
    /// Unless something else lies there already: the fight goes on after that.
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

/// The volumes as the preferences have them.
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

/// Asks whether the player really leaves the fight. Each other way out of the question goes on with
/// it.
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
