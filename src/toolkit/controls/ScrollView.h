#pragma once

#include "toolkit/controls/Slider.h"

namespace toolkit {

enum class ScrollMode : uint8_t { Vertical, Horizontal, VerticalAndHorizontal };
ENUM_NAMES(ScrollMode, Vertical, Horizontal, VerticalAndHorizontal)
enum class ScrollerVisibility : uint8_t { Auto, AlwaysVisible, Hidden };
ENUM_NAMES(ScrollerVisibility, Auto, AlwaysVisible, Hidden)
enum class TouchScroll : uint8_t { Unrestricted, Elastic, Clamped };
ENUM_NAMES(TouchScroll, Unrestricted, Elastic, Clamped)

/// The offset of a scroll view on one axis, between `Low` and `High`, with its bar. It sends a
/// `ChangeEvent<float>` at once when the value changes.
class Scroller : public RangeField {
public:
    explicit Scroller(bool vertical);

    void SetVisibility(ScrollerVisibility visibility);
    /// How long the view and the content are.
    void SetRange(float view, float content);

protected:
    void Show(float share) override;

private:
    void ShowBar();

    const bool _vertical;
    ScrollerVisibility _visibility = ScrollerVisibility::Auto;
    float _view = 0, _content = 0;
    ElementPtr _thumb = std::make_shared<Element>();
};

/// Shows a part of what may be larger than itself, and moves it by drags, the wheel or code. A
/// press on a child stays the child's until it has become a drag; a pointer that a child has
/// captured is left alone. Scrolling never lays out.
class ScrollView : public Element {
public:
    ScrollView();

    Element& ContentContainer() override { return *_content; }
    /// What clips the content. Its overflow may be made visible.
    Element& Viewport() { return *_viewport; }
    Scroller& VerticalScroller() { return *_scrollers[1]; }
    Scroller& HorizontalScroller() { return *_scrollers[0]; }

    ScrollMode Mode() const { return _mode; }
    void SetMode(ScrollMode mode);
    void SetVerticalScrollerVisibility(ScrollerVisibility v) { _scrollers[1]->SetVisibility(v); }
    void SetHorizontalScrollerVisibility(ScrollerVisibility v) { _scrollers[0]->SetVisibility(v); }

    Vector2 ScrollOffset() const { return {_scrollers[0]->Value(), _scrollers[1]->Value()}; }
    /// Clamped to 0 … what the content is larger than the view.
    void SetScrollOffset(Vector2 offset);
    /// Scrolls no further than needed to show a descendant.
    void ScrollTo(const Element& child);

    void SetTouchScroll(TouchScroll touch) { _touch = touch; }
    /// The share of its speed that a released drag keeps after a second.
    float DecelerationRate() const { return _deceleration; }
    void SetDecelerationRate(float rate) { _deceleration = rate; }

    void DeclareAttributes(Attributes& attributes) const override;

private:
    bool Scrolls(int axis) const;
    void UpdateRange();
    void UpdateContent();
    void Press(PointerDownEvent& down);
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
    Vector2 _pressedAt, _dragFrom;  // the pointer and the offset
    Vector2 _beyond;                // how far it is dragged past its end
    Vector2 _speed;                 // units a second
    double _movedAt = 0;
    ItemPtr _glide;
};

}  // namespace toolkit
