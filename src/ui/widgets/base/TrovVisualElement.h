#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// The base of widgets that show fields of their own. `UpdateElement` writes those into the parts:
/// at each attach, and whenever a setter calls it on a bound widget.
template <class T>
class TrovVisualElementOf : public VisualElementWithEditorConfigSwitch<T> {
public:
    /// At each first layout after an attach.
    std::function<void()> AwakeCallback;

protected:
    void Bind() override { ApplicationBind(); }
    void OnAttach() override {
        UpdateElement();
        AnimateSetup();
    }
    void Awake() override {
        if (AwakeCallback) AwakeCallback();
    }

    virtual void ApplicationBind() {}
    virtual void UpdateElement() {}
    /// Prepares what `AnimateIn` plays.
    virtual void AnimateSetup() {}
};

using TrovVisualElement = TrovVisualElementOf<VisualElementData>;

}  // namespace ui
