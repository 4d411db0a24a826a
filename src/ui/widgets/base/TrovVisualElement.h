#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// Base class of widgets that display their own fields. `UpdateElement` copies the fields to the
/// child elements. It is called at each attach, and by setters while the widget is bound.
template <class T>
class TrovVisualElementOf : public VisualElementWithEditorConfigSwitch<T> {
public:
    /// Called at the first layout after each attach.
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
    /// Sets the start values of the animation in `AnimateIn`.
    virtual void AnimateSetup() {}
};

using TrovVisualElement = TrovVisualElementOf<VisualElementData>;

}  // namespace ui
