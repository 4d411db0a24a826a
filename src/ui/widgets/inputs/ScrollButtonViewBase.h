#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// The base of large things in a scroll view that can be pressed, such as mission cards. A scroll
/// may begin on them; that, or a finger that slides off, cancels the press.
class ScrollButtonViewBase : public TrovVisualElement {
public:
    ScrollButtonViewBase();

    // It can be pressed between these two.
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
