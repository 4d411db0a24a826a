#pragma once

#include "ui/foundation/toasts/Toast.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class AvatarData;

enum class ToastStyle : int32_t { DEFAULT, ICON, AVATAR };
ENUM_NAMES(ToastStyle, DEFAULT, ICON, AVATAR)

/// The game's standard toast: a title and a description with an icon or a player's avatar, and
/// optionally two buttons. It can be swiped away to either side. A tap runs its action. Either can
/// happen only once, and ends the toast.
///
/// Its parts are "toast__container", which opens vertically, and in it "toast__body", which opens
/// horizontally; "contents" with the "icon" on its "tray-bg", and their "shadow"; the labels
/// "title" and "description"; "half-tone"; "avatar"; and "accept-button" and "cancel-button" in
/// "button-holder".
class TrovToast : public Toast {
public:
    void SetToastStyle(ToastStyle style);
    void SetHasButtons(bool hasButtons);
    /// Takes the style class of the icon.
    void SetIconClassName(const std::string& name);

    void Initialize(const std::string& title, const std::string& description,
                    const std::string& iconKey) override;
    void SetAvatarData(std::shared_ptr<AvatarData> data);
    void SetAcceptAndCancelActions(std::function<void()> accept, std::function<void()> cancel);
    /// Sets the action of a tap.
    void SetPressAction(std::function<void()> action) { _press = std::move(action); }

    MarbolenTween::Sequence Show() override;
    /// Hides the toast after a second, or at once if it is still opening. Does nothing if it is
    /// already being hidden.
    MarbolenTween::Sequence Hide() override { return _isHiding ? nullptr : HideAfter(1); }
    void SetPosition(toolkit::Element& target, float scale, float position) override;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;

private:
    MarbolenTween::Sequence HideAfter(float seconds);
    void HideParts();
    /// Runs the action, unless the toast has already been used, and hides the toast.
    void Execute(const std::function<void()>& action);
    void OnPointerDown(const toolkit::PointerDownEvent& event);
    void OnPointerMove(const toolkit::PointerMoveEvent& event);
    void OnPointerUp(const toolkit::PointerUpEvent& event);
    void EndSwipe();

    ToastStyle _style = ToastStyle::DEFAULT;
    std::string _iconClassName;
    std::function<void()> _press;
    bool _isDone = false;    // whether it was tapped or swiped away
    bool _isHiding = false;  // whether it is being hidden
    std::optional<int> _pointer;
    float _swipeStart = 0;
    Animation _animShowHide{*this}, _animPosition{*this};
};

}  // namespace ui
