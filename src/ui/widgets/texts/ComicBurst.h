#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// A text that bursts out of three blasts and disappears within a second. Its parts are "blasts"
/// with "blast", "blast-blue" and "blast-pink", each of which has a "…-mask" and a "…-label", and
/// "blast-text" with "blast-text-label".
class ComicBurst final : public VisualElementWithSubscriptions {
public:
    /// Removes the parent, which is the document's instance, from the tree when the animation has
    /// ended.
    bool DoRemoveOnComplete = false;

    void SetLabel(const std::string& text);
    /// Starts the animation and returns it.
    MarbolenTween::Sequence Show();
    /// Returns "3", "2" and "1" in turn.
    const char* GetLabel();

protected:
    void Awake() override;

private:
    int _labelIndex = 0;
    Animation _animShowHide{*this};
};

}  // namespace ui
