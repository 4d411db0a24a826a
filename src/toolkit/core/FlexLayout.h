#pragma once

#include <vector>

#include "toolkit/core/Element.h"

namespace toolkit {

/// Gives every displayed element its place and tells those whose place changed. Sizes are those of
/// the border box. Only what lies on the way to a change is laid out.
///
/// The rules are those of CSS's flexible boxes: widths come first, then the heights that the
/// content takes at them. Two things are simpler. An automatic minimum is one of widths only, so a
/// column without room squeezes what is in it; and what clips its content asks for no width.
class FlexLayout {
public:
    /// `unsettled` are those that have to be laid out even where nothing around them is. Returns
    /// whether there was something to do.
    static bool Update(Element& root, const std::vector<std::weak_ptr<Element>>& unsettled);
    /// Whether an element has a place and a size that don't depend on its content.
    static bool KeepsItsSize(const Element& element);

private:
    using Edges = LayoutState::Edges;
    struct Item {
        Element* Is;
        float Basis;  // before growing and shrinking
        float Size[2];
        float Before[2], After[2];  // margins
        float Edge[2];              // border and padding
        float Min[2], Max[2];
        bool AutoBefore[2], AutoAfter[2];
        bool Frozen;
        Align Aligned;
    };
    struct Line {
        size_t Begin, End;
        float Cross;
    };
    /// The room inside a container, and what percentages refer to. A height may be unknown.
    struct Room {
        float Size[2], Whole[2];
    };

    void Refresh(Element& element);
    /// What its content takes, with no line broken or with all.
    float ContentWidth(Element& element, bool broken);
    float AutomaticMin(Element& part, float whole, float edge);
    float FitWidth(Element& element, float room, float edge);
    float HeightAt(Element& element, float width, float outerWidth);
    /// Returns the height of the content.
    float Arrange(Element& element, const Room& room, bool place);
    Item MakeItem(Element& container, Element& part, int main, const Room& room);
    void Flex(size_t begin, size_t end, int main, const Room& room);
    void PlaceLine(Element& container, const Line& line, int main, const Room& room, float cross);
    void PlaceAbsolute(Element& container, Element& part, const Room& room);
    /// Lays out its content for that size.
    void Settle(Element& element, Vector2 size);
    void SetPlace(Element& part, const Rect& place, float outerWidth, bool definiteHeight);

    std::vector<Item> _items;  // of all containers under way, the innermost last
    std::vector<ElementPtr> _moved;
};

}  // namespace toolkit
