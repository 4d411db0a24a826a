#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

class LineHeightLabel;

/// The position of the tail on a speech bubble.
enum class TailPosition {
    TopLeft,
    TopCenter,
    TopRight,
    RightTop,
    RightCenter,
    RightBottom,
    BottomRight,
    BottomCenter,
    BottomLeft,
    LeftTop,
    LeftCenter,
    LeftBottom,
    Center,
    TopMidLeft,
    TopMidRight,
    BottomMidLeft,
    BottomMidRight,
    None
};
ENUM_NAMES(TailPosition, TopLeft, TopCenter, TopRight, RightTop, RightCenter, RightBottom,
           BottomRight, BottomCenter, BottomLeft, LeftTop, LeftCenter, LeftBottom, Center,
           TopMidLeft, TopMidRight, BottomMidLeft, BottomMidRight, None)

enum class BubbleSize { Small, Medium, Large, Wide };
ENUM_NAMES(BubbleSize, Small, Medium, Large, Wide)

/// A speech bubble, whose size depends on the length of the text. Its parts are "bubble__holder"
/// and the `LineHeightLabel` "bubble__label", which is created if it is missing.
class ComicBubble final : public TrovVisualElement {
public:
    void SetTailPosition(TailPosition position);
    void SetSize(BubbleSize size);
    void SetText(const std::string& text);
    /// Moves the bubble's holder.
    void SetOffset(float x, float y);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;

private:
    std::string _text;
    TailPosition _tail = TailPosition::TopLeft;
    BubbleSize _size = BubbleSize::Small;
    float _x = 0, _y = 0;
    LineHeightLabel* _label = nullptr;
};

}  // namespace ui
