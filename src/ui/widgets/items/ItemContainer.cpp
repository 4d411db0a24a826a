/*
 * Fills a titled box with elements and spaces its wrapped rows by giving items a bottom margin.
 * `SetData` and `SetItemSpacing` store the spacing and call `ApplySpacing`, which returns early
 * while the container or its first item has no layout. `OnAttach` therefore runs it again on each
 * geometry change of the container, and that is when newly added items get their margins.
 */
#include "ui/widgets/items/ItemContainer.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using toolkit::Length;

void ItemContainerHeader::SetData(const std::string& text) {
    WriteText(*this, "header-label", text);
    SetVisible(this, !text.empty());
}

void ItemContainer::SetData(const std::vector<toolkit::ElementPtr>& items,
                            const std::string& header, std::optional<float> spacing,
                            bool isHorizontal) {
    // The title is set before the container is looked up, so it changes even in a document that
    // has no "container".
    if (auto* const title = Q<ItemContainerHeader>()) title->SetData(header);
    Element* const container = Q("container");
    if (!container) return;
    container->Clear();
    _spacing = spacing.value_or(_spacing);
    container->EnableClass("container-horizontal", isHorizontal);
    container->EnableClass("container-vertical", !isHorizontal);
    for (const toolkit::ElementPtr& item : items) container->Add(item);
    ApplySpacing();
}

void ItemContainer::OnAttach() {
    // The number of items in a row is known after the first layout, and may change with the width.
    if (Element* const container = Q("container")) {
        // `ApplySpacing` reads only widths and writes only bottom margins, so running it again at
        // the same widths gives the same margins.
        Subs.Add(container->On<toolkit::GeometryEvent>([this](auto&) { ApplySpacing(); }));
    }
}

void ItemContainer::ApplySpacing() {
    Element* const container = Q("container");
    if (!container || container->ChildCount() == 0) return;
    const toolkit::Rect& first = container->Children().front()->Layout();
    if (!toolkit::IsPlaced(first) || !toolkit::IsPlaced(container->Layout())) return;
    const float step = first.width + _spacing;
    if (step <= 0) return;
    // The first item's width stands for all of them. One spacing is added to the container's width
    // because the last item of a row needs no gap after it: with width 320, items of 100 and
    // spacing 10, 330 / 110 gives 3 in a row.
    const int inRow = std::max(1, static_cast<int>((container->Layout().width + _spacing) / step));
    // Counts the items that get a margin. With 7 items and 3 in a row it is 4: item 4 alone keeps
    // the second row apart from the third, and items 5 to 7 get 0.
    int below = container->ChildCount() - inRow;
    for (const toolkit::ElementPtr& item : container->Children()) {
        item->InlineStyle().SetMarginBottom(Length(below-- > 0 ? _spacing : 0));
    }
}

void ItemContainer::SetContainerJustify(const std::string& justify) {
    Element* const container = Q("container");
    // Another value leaves the present alignment as it is.
    if (!container || (justify != JUSTIFY_START && justify != JUSTIFY_SPACE)) return;
    container->EnableClass("justify-space-between", justify == JUSTIFY_SPACE);
    container->EnableClass("justify-flex-start", justify == JUSTIFY_START);
}

void ItemContainer::SetContainerSpacing(float spacing) {
    if (Element* const container = Q("container")) {
        container->InlineStyle().SetMarginTop(Length(spacing));
    }
}

void ItemContainer::SetItemSpacing(float spacing) {
    _spacing = spacing;
    ApplySpacing();
}

}  // namespace ui
