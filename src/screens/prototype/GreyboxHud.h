#pragma once

#include "screens/boot/BootScreens.h"
#include "ui/foundation/elements/HudSection.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class Modal;

/// The settings for music and sound, with a button that closes the panel.
class GreyboxSettingsPanel final : public Screen<CallbackScreenData> {
protected:
    void OnInit() override;
};

/// A menu with four buttons that drops in from the top. It hides when the player resumes or opens
/// the settings, and after the fight.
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

/// Lets developers tap one of the two heroes in a fight to inspect it. The details appear in a
/// `Modal` on the opposite side.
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

/// Switches the AI of the right team on and off. Only visible if developers have enabled it.
class AIToggle final : public VisualElementWithSubscriptions {
protected:
    void Bind() override;
};

}  // namespace ui
