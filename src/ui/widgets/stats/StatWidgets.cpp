/*
 * Fills the small widgets for stats: a meter, a group with an icon, and lists of numbers or
 * attributes. The setters look up their children by name on each call and write to them directly.
 * `StatMeter` also animates its bars, and `StatGroup` remembers its icon class so that it can be
 * replaced.
 */
#include "ui/widgets/stats/StatWidgets.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using toolkit::Label;

void StatMeter::SetData(const StatMeterData& data) {
    SetLabel(data.StatLabel);
    SetValue(data.Percentage);
}

void StatMeter::SetLabel(const std::string& text) { WriteText(*this, "stat-label", text); }

// Converts to float before dividing, so 3 of 4 gives 0.75. A `max` of 0 or less gives an empty
// meter instead of a division by zero.
void StatMeter::SetValue(int current, int max, bool animate) {
    SetValue(max > 0 ? static_cast<float>(current) / static_cast<float>(max) : 0, animate);
}

void StatMeter::SetValue(float percentage, bool animate) {
    // Besides limiting the bars, this makes the comparison with 1 below reliable: 1.2 becomes
    // exactly 1 and counts as full.
    percentage = std::clamp(percentage, 0.f, 1.f);
    const auto sequence = _animSetValue.Begin();
    for (const char* const name : {"bar-1", "bar-2", "bar-3"}) {
        Element* const bar = Q(name);
        if (!bar) continue;
        sequence->Insert(0,
                         MarbolenTween::ScaleX(*bar, percentage, 0.25f, engine::Ease::InOutQuad));
    }
    // "full" goes as soon as the value drops, but comes only after 0.25 seconds, when the bars
    // have reached the end.
    if (percentage < 1) RemoveClass("full");
    sequence->InsertCallback(0.25f, [this, percentage] { EnableClass("full", percentage == 1); });
    if (!animate) sequence->Complete();
}

void StatGroup::SetTexts(const std::string& label, const std::string& value) {
    WriteText(*this, "stat-label", label);
    WriteText(*this, "stat-value", value);
}

void StatGroup::SetData(const std::string& iconClass, const std::string& label,
                        const std::string& value) {
    // Clears an image that `SetDataAddressable` may have set, so it doesn't stay along with the
    // icon from the style sheets.
    if (auto* const image = Q<AsyncImage>("stat-icon")) image->SetImageKey("");
    ReplaceClass(Q("stat-icon"), _iconClass, iconClass);
    SetTexts(label, value);
}

void StatGroup::SetDataAddressable(const std::string& iconKey, const std::string& label,
                                   const std::string& value) {
    // Has to come first, because it removes the old icon class and also resets the image key that
    // is set next.
    SetData("", label, value);
    if (auto* const icon = Q<AsyncImage>("stat-icon")) icon->SetImageKey(iconKey);
}

void StatNumberList::ClearList() {
    if (Element* const contents = Q("contents")) contents->Clear();
}

void StatNumberList::AddRow(const std::string& label, const std::string& stat) {
    Element* const contents = Q("contents");
    if (!contents) return;
    const auto row = std::make_shared<Element>();
    row->AddClass("row");
    // Counts the rows before this one is added, so the first row is even and the second odd.
    row->AddClass(contents->ChildCount() % 2 ? "row-odd" : "row-even");
    for (const std::string& text : {label, stat}) {
        const auto cell = std::make_shared<Label>(text);
        cell->AddClass("row-text");
        row->Add(cell);
    }
    contents->Add(row);
}

void StatAttribute::SetData(const std::string& iconClass, const std::string& stat) {
    if (Element* const icon = Q("icon")) {
        // Removes the icon class of the previous call without having to know it. "icon" goes as
        // well and is added again.
        icon->ClearClasses();
        icon->AddClass("icon");
        icon->AddClass(iconClass);
    }
    WriteText(*this, "stat", stat);
}

void GearAttributes::SetData(const std::vector<Attribute>& attributes) {
    WriteText(*this, "title", HeroStrings::Attributes);
    // A missing container is tolerated here, but `AddAttribute` requires it as soon as there is an
    // attribute.
    if (Element* const container = Q("attributes-container")) container->Clear();
    for (const Attribute& attribute : attributes) AddAttribute(attribute.IconClass, attribute.Stat);
}

void GearAttributes::AddAttribute(const std::string& iconClass, const std::string& stat) {
    AddInstance<StatAttribute>(MustQ(*this, "attributes-container")).SetData(iconClass, stat);
}

}  // namespace ui
