#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// Base class of large pressable elements in a scroll view, such as mission cards. A press is
/// canceled if it turns into a scroll or the finger slides off.
class ScrollButtonViewBase : public TrovVisualElement {
public:
    ScrollButtonViewBase();

    // These enable and disable presses.
    void RegisterCallbacks() { _press.SetTarget(this); }
    void UnregisterCallbacks() { _press.SetTarget(nullptr); }

protected:
    virtual void OnAnimatePress() = 0;
    virtual void OnAnimateRelease(bool isCancelled) = 0;
    virtual void OnClick() = 0;
    virtual void OnClickCancelled() = 0;

private:
    PressHandler _press;
};

}  // namespace ui
