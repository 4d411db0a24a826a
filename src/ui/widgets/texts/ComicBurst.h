#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// A text that bursts out of three blasts and is gone within a second. Its parts are "blasts", in
/// it "blast", "blast-blue" and "blast-pink", each with a "…-mask" and a "…-label", and
/// "blast-text" with "blast-text-label".
class ComicBurst final : public VisualElementWithSubscriptions {
public:
    /// Takes its parent, the document's instance, out of the tree when it is over.
    bool DoRemoveOnComplete = false;

    void SetLabel(const std::string& text);
    /// The animation, which plays at once.
    MarbolenTween::Sequence Show();
    /// "3", "2", "1" and again "3".
    const char* GetLabel();

protected:
    void Awake() override;

private:
    int _labelIndex = 0;
    Animation _animShowHide{*this};
};

}  // namespace ui
