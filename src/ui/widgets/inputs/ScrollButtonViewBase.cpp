/*
 * Routes what the press handler detects to the subclass's hooks; a press that leaves is animated
 * back before its cancellation is reported.
 */
#include "ui/widgets/inputs/ScrollButtonViewBase.h"

namespace ui {

ScrollButtonViewBase::ScrollButtonViewBase() : _press(*this) {
    _press.AnimateDown = [this] { OnAnimatePress(); };
    _press.AnimateLeave = [this] {
        OnAnimateRelease(true);
        OnClickCancelled();
    };
    _press.OnClick = [this] { OnClick(); };
}

}  // namespace ui
