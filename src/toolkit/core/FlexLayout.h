#pragma once

#include <vector>

#include "toolkit/core/Element.h"

namespace toolkit {

/// Computes the position and size of every displayed element and notifies those for which they have
/// changed. Sizes include border and padding. Only elements affected by a change are laid out.
///
/// The layout follows the rules of CSS flexbox: widths are computed first, then the heights of the
/// content at these widths. It differs in two ways. Automatic minimum sizes only apply to widths,
/// so a column that is too short shrinks its content. And elements that clip their content have no
/// automatic minimum width.
class FlexLayout {
public:
    /// `unsettled` contains elements that must be laid out even if their ancestors are up to date.
    /// Returns whether anything was laid out.
    static bool Update(Element& root, const std::vector<std::weak_ptr<Element>>& unsettled);
    /// Returns whether the element's position and size are independent of its content.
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
    /// The space inside a container, and the sizes that percentages refer to. Heights may be
    /// unknown.
    struct Room {
        float Size[2], Whole[2];
    };

    void Refresh(Element& element);
    /// Returns the width of the content if no lines are broken, or if all possible line breaks are
    /// used.
    float ContentWidth(Element& element, bool broken);
    float AutomaticMin(Element& part, float whole, float edge);
    float FitWidth(Element& element, float room, float edge);
    float HeightAt(Element& element, float width, float outerWidth);
    /// Lays out the children and, if `place` is set, places them. Returns the height of the
    /// content.
    float Arrange(Element& element, const Room& room, bool place);
    Item MakeItem(Element& container, Element& part, int main, const Room& room);
    void Flex(size_t begin, size_t end, int main, const Room& room);
    void PlaceLine(Element& container, const Line& line, int main, const Room& room, float cross);
    void PlaceAbsolute(Element& container, Element& part, const Room& room);
    /// Lays out the element's content for this size.
    void Settle(Element& element, Vector2 size);
    void SetPlace(Element& part, const Rect& place, float outerWidth, bool definiteHeight);

    std::vector<Item> _items;  // of all containers being laid out, the innermost last
    std::vector<ElementPtr> _moved;
};

}  // namespace toolkit
