#pragma once

#include "toolkit/controls/Slider.h"

namespace toolkit {

enum class ScrollMode : uint8_t { Vertical, Horizontal, VerticalAndHorizontal };
ENUM_NAMES(ScrollMode, Vertical, Horizontal, VerticalAndHorizontal)
enum class ScrollerVisibility : uint8_t { Auto, AlwaysVisible, Hidden };
ENUM_NAMES(ScrollerVisibility, Auto, AlwaysVisible, Hidden)
enum class TouchScroll : uint8_t { Unrestricted, Elastic, Clamped };
ENUM_NAMES(TouchScroll, Unrestricted, Elastic, Clamped)

/// The scroll offset of a scroll view along one axis, between `Low` and `High`, with its scroll
/// bar. Sends a `ChangeEvent<float>` immediately when the value changes.
class Scroller : public RangeField {
public:
    explicit Scroller(bool vertical);

    void SetVisibility(ScrollerVisibility visibility);
    /// Sets the lengths of the view and of its content.
    void SetRange(float view, float content);

protected:
    void Show(float share) override;

private:
    void ShowBar();
    /// Returns the length of the thumb as a fraction of the bar.
    float ThumbShare() const;

    const bool _vertical;
    ScrollerVisibility _visibility = ScrollerVisibility::Auto;
    float _view = 0, _content = 0;
    ElementPtr _thumb = std::make_shared<Element>();
};

/// Shows a part of its content, which may be larger than the view. Scrolls by dragging, with the
/// wheel, or from code. A press on a child stays with the child until it becomes a drag, and
/// pointers captured by a child don't scroll. Scrolling never requires a new layout.
class ScrollView : public Element {
public:
    ScrollView();

    Element& ContentContainer() override { return *_content; }
    /// The element that clips the content. To disable clipping, make its overflow visible.
    Element& Viewport() { return *_viewport; }
    Scroller& VerticalScroller() { return *_scrollers[1]; }
    Scroller& HorizontalScroller() { return *_scrollers[0]; }

    ScrollMode Mode() const { return _mode; }
    void SetMode(ScrollMode mode);
    void SetVerticalScrollerVisibility(ScrollerVisibility v) { _scrollers[1]->SetVisibility(v); }
    void SetHorizontalScrollerVisibility(ScrollerVisibility v) { _scrollers[0]->SetVisibility(v); }

    Vector2 ScrollOffset() const { return {_scrollers[0]->Value(), _scrollers[1]->Value()}; }
    /// The offset is clamped so that the view stays within the content. If the player is dragging,
    /// the drag continues from there.
    void SetScrollOffset(Vector2 offset);
    /// Scrolls just far enough to show a descendant.
    void ScrollTo(const Element& child);

    void SetTouchScroll(TouchScroll touch) { _touch = touch; }
    /// The fraction of its speed that a released drag still has after a second.
    float DecelerationRate() const { return _deceleration; }
    void SetDecelerationRate(float rate) { _deceleration = rate; }

    void DeclareAttributes(Attributes& attributes) const override;

private:
    bool Scrolls(int axis) const;
    void UpdateRange();
    void UpdateContent();
    void Press(PointerDownEvent& down);
    void StartDrag(Vector2 moved);
    /// Lets the content follow the pointer from where both are now. `moved` is the distance of the
    /// pointer from its press.
    void Follow(Vector2 moved);
    void MoveTo(Vector2 offset);
    void Move(PointerMoveEvent& move);
    void Lift(int pointerId);
    void Glide(float seconds);

    ElementPtr _viewport = std::make_shared<Element>();
    ElementPtr _content = std::make_shared<Element>();
    std::shared_ptr<Scroller> _scrollers[2] = {std::make_shared<Scroller>(false),
                                               std::make_shared<Scroller>(true)};
    ScrollMode _mode = ScrollMode::Vertical;
    TouchScroll _touch = TouchScroll::Elastic;
    float _deceleration = 0.135f;

    int _pointer = -1;
    bool _dragging = false;
    Vector2 _pressedAt, _dragFrom;  // pointer position and scroll offset at the start
    Vector2 _moved;                 // distance of the pointer from its press
    Vector2 _beyond;                // how far the content is dragged past its end
    Vector2 _speed;                 // units per second
    Vector2 _movedTo;               // scroll offset when the speed was last measured
    double _movedAt = 0;            // time of that
    ItemPtr _glide;
};

}  // namespace toolkit
