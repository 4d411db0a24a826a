/*
 * Drives a filter button and a sort button, each with a press handler that plays a click sound and
 * a pulse. The setters store their values and then rewrite all texts and the sort icon from them
 * through UpdateElement.
 */
#include "ui/widgets/inputs/FilterButtons.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/LabelFormat.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {

using engine::Ease;

// The first two entries shrink the label to 0.85 and the icon to 0.45, and the other two bring
// both back to 1.
template <const char* Label, const char* Icon>
constexpr PressTween Pulse[] = {{Label, PressTween::Scale, {}, 0.85f, 0.15f},
                                {Icon, PressTween::Scale, {}, 0.45f, 0.15f},
                                {Label, PressTween::Scale, {}, 1, 0.25f, Ease::OutCirc, 0.15f},
                                {Icon, PressTween::Scale, {}, 1, 0.5f, Ease::OutBack, 0.15f}};

// Named arrays are needed because a string literal cannot be a template argument of Pulse.
constexpr char FilterLabel[] = "filter-label", FilterIcon[] = "filter-icon",
               SortLabel[] = "sort-label", SortIcon[] = "sort-icon";

}  // namespace

FilterButtons::FilterButtons()
    : _filter(*this, {.Up = Pulse<FilterLabel, FilterIcon>, .ClickSound = AudioEvents::Click}),
      _sort(*this, {.Up = Pulse<SortLabel, SortIcon>, .ClickSound = AudioEvents::Click}) {}

void FilterButtons::Bind() {
    _filter.SetTarget(Q("filter-button"));
    _sort.SetTarget(Q("sort-button"));
    TrovVisualElement::Bind();
}

void FilterButtons::UpdateElement() {
    // An empty filter text shows the default caption.
    WriteText(*this, FilterLabel, _filterText.empty() ? SortingStrings::FilterText : _filterText);
    WriteText(*this, SortLabel, Labeled(SortingStrings::SortByText, _sortLabel));
    // The icon is turned by 180 degrees for descending order, and skipped if the part does not
    // exist.
    if (auto* const icon = Q(SortIcon))
        icon->SetTransformRotation({0, 0, _ascending ? 0.f : 180.f});
}

void FilterButtons::SetFilterText(const std::string& text) {
    _filterText = text;
    UpdateElement();
}

void FilterButtons::UpdateSort(bool ascending, const std::string& sortLabel) {
    _ascending = ascending;
    _sortLabel = sortLabel;
    UpdateElement();
}

void FilterButtons::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("filter-text", &FilterButtons::SetFilterText);
}

}  // namespace ui
