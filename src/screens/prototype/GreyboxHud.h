#pragma once

#include "screens/boot/BootScreens.h"
#include "ui/foundation/elements/HudSection.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class Modal;

/// Music and sound, and a button that closes it.
class GreyboxSettingsPanel final : public Screen<CallbackScreenData> {
protected:
    void OnInit() override;
};

/// Drops in from the top with four buttons. It leaves with the first choice, and after the fight.
class GreyboxPauseMenu final : public HudSection {
public:
    std::function<void()> CallbackRestart, CallbackResume, CallbackSettings, CallbackQuit;

    void Show(bool skipAnimation) override;
    void Hide(bool skipAnimation) override;
    void GoToState(const std::string& state, Done done = {}) override;

protected:
    void Bind() override;

private:
    void Drop(float top, bool skipAnimation);
    void OnSettings();

    Animation _animShowHide{*this};
};

enum class InspectState : int32_t { HIDDEN, START, LEFT, RIGHT };

/// Lets developers tap one of the two heroes in a fight, and tells about it on the other side, in a
/// `Modal`.
class HeroInspect final : public VisualElementWithSubscriptions {
public:
    std::function<void()> OnStartInspectionLeftCallback, OnStartInspectionRightCallback,
        OnEndInspectionCallback;

    InspectState State() const { return _state; }
    void SetState(InspectState state);
    Modal* HeroModal();

protected:
    void Bind() override;

private:
    void ShowState();

    InspectState _state = InspectState::HIDDEN;
    Animation _animShowHide{*this};
};

/// Whether the computer plays for the right team. Shown only where developers want it.
class AIToggle final : public VisualElementWithSubscriptions {
protected:
    void Bind() override;
};

}  // namespace ui
