#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// Arrows to the previous and the next page: the buttons "btn-left" and "btn-right" with the arrows
/// "arrow-left" and "arrow-right". An arrow that leads nowhere is invisible and inactive.
class PageArrows final : public VisualElementWithSubscriptions {
public:
    std::function<void()> CallbackLeft, CallbackRight;

    void ShowLeftArrow(bool show) { _left.Show(show); }
    void ShowRightArrow(bool show) { _right.Show(show); }

protected:
    void Bind() override;

private:
    /// One of the two arrows.
    struct Arrow {
        PageArrows& Owner;
        const char* Name;
        float Nudge;
        bool IsActive = false;
        Animation Anim{Owner};

        void Show(bool show);
        void Appear();
        void Press(const std::function<void()>& callback);
    };
    Arrow _left{*this, "arrow-left", -30}, _right{*this, "arrow-right", 30};
};

/// Shows a dot for each page, and highlights that of the current page. A tap on a dot selects its
/// page.
class PageMeter final : public toolkit::Element {
public:
    std::function<void(int page)> Callback;  ///< called when a dot is tapped

    /// Also clears the selection.
    void SetNumPages(int count);
    int CurIndex() const { return _index; }  ///< -1 for none
    void SetIndex(int index);

private:
    int _index = -1;
    Animation _anim{*this};
};

}  // namespace ui
