#pragma once

#include "engine/core/Component.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// A section of the fight's HUD, with named states and transitions between them. Tutorials can hide
/// its elements.
class HudSection : public VisualElementWithSubscriptions {
public:
    using Done = std::function<void(toolkit::Element&)>;
    static constexpr float TRANSITION_TIME = 0.6f;

    virtual void GoToState(const std::string& state, Done done = {}) {
        if (done) done(*this);
    }
    /// Completes a running transition at once.
    virtual void StopTransition();
    virtual void OnTransitionComplete();
    virtual void Show(bool skipAnimation);
    virtual void Hide(bool skipAnimation);
    /// Shows or hides all elements found by a path of names, see `GetElementsByName`.
    virtual void ToggleHudElement(bool visible, const std::string& names);
    /// Shows or hides all elements of the class "tutorial-disable" except those with the given
    /// names.
    virtual void ToggleAllElementsExcept(bool visible, const std::vector<std::string>& names);

protected:
    Done TransitionCompleteCallback;
    MarbolenTween::Tween Tween;
};

/// Aligns the `UIDocument` on the same node to one edge of the screen.
class HudEdge : public engine::Component {
public:
    void OnEnable() override;

protected:
    virtual void Align(toolkit::Element& root) = 0;
};

#define UI_HUD_EDGE(Name)                                   \
    class Name final : public HudEdge {                     \
    public:                                                 \
        OBJECT_FIELDS(Name, Component)                      \
        static Name* Instance() { return _instance.Get(); } \
        void OnCreate() override { _instance = this; }      \
                                                            \
    protected:                                              \
        void Align(toolkit::Element& root) override;        \
                                                            \
    private:                                                \
        static inline engine::Ref<Name> _instance;          \
    };
UI_HUD_EDGE(HudTop)
UI_HUD_EDGE(HudBottom)
UI_HUD_EDGE(HudLeft)
UI_HUD_EDGE(HudRight)
#undef UI_HUD_EDGE

}  // namespace ui
