#pragma once

#include <vector>

#include "toolkit/core/Element.h"

namespace toolkit {

/// Gives every displayed element its place and tells those whose place changed. Sizes are those of
/// the border box. Only what lies on the way to a change is laid out.
class FlexLayout {
public:
    /// Whether there was something to do.
    static bool Update(Element& root);

private:
    /// How much room there is on an axis: exactly that, or at most.
    struct Limit {
        float Value;
        bool Exact;
    };
    struct Item {
        Element* Is;
        float Basis;  // before growing and shrinking
        float Size[2];
        float Before[2], After[2];  // margins
        float Min, Max;             // on the main axis
        bool AutoBefore[2], AutoAfter[2];
        bool Frozen;
        Align Aligned;
    };
    struct Line {
        size_t Begin, End;
        float Cross;
    };
    struct Size {
        float Of[2];
    };

    Size Measure(Element& element, Limit x, Limit y, float outerWidth);
    void Place(Element& element, float width, float height, float outerWidth);
    Size Arrange(Element& element, Limit x, Limit y, bool place);
    void Prepare(Element& element, float outerWidth);
    Item MakeItem(Element& container, Element& part, int main, const Limit (&inner)[2]);
    void Flex(size_t begin, size_t end, int main, float room);
    void PlaceLine(Element& container, const Line& line, int main, const float (&inner)[2],
                   float cross);
    void PlaceAbsolute(Element& container, Element& part, float width, float height);
    void SetPlace(Element& part, const Rect& place, float outerWidth);

    std::vector<Item> _items;  // of all containers under way, the innermost last
    std::vector<ElementPtr> _moved;
};

}  // namespace toolkit
