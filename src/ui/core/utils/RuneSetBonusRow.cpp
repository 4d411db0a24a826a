/*
 * Shows one rune set bonus as a row of texts, an icon and style classes. The data arrives either
 * whole through `SetData` or field by field through the attributes. Both ways write to `_data` and
 * then call `UpdateElement`, which fills the entire row again from it.
 */
#include "ui/core/utils/RuneSetBonusRow.h"

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/cache/AsyncImage.h"

namespace ui {

void RuneSetBonusRow::SetData(RuneSetBonusRowData data) {
    _data = std::move(data);
    UpdateElement();
}

void RuneSetBonusRow::SetLabel(const char* name, const std::string& text) {
    // A layout may leave out labels; their texts are then skipped.
    if (auto* const label = Q<toolkit::Label>(name)) label->SetText(text);
}

void RuneSetBonusRow::UpdateElement() {
    if (auto* const image = Q<AsyncImage>()) image->SetImageKey(_data.IconAddress);
    SetLabel("title", _data.Title);
    SetLabel("subtitle", _data.Subtitle);
    SetLabel("active-tag", RuneStrings::Active);
    SetLabel("description", _data.Description);
    SetLabel("progress-current", std::to_string(_data.ProgressCurrent.value_or(0)));
    SetLabel("progress-total", "/" + std::to_string(_data.ProgressTotal.value_or(0)));
    // Tests whether both numbers are present, not whether they are above zero: 0 of 4 still counts
    // as progress. If one is missing, its label reads 0 but the row doesn't get the class.
    EnableClass("with-progress", _data.ProgressCurrent && _data.ProgressTotal);
    EnableClass("with-description", !_data.Description.empty());
    // Both classes are updated each time, so a row that gets new data doesn't keep the opposite
    // one from before.
    EnableClass("bonus-active", _data.BonusIsActive);
    EnableClass("bonus-inactive", !_data.BonusIsActive);
    EnableClass("activity-color", _data.StatusStyle == ActivityStatusStyle::COLOR);
    EnableClass("activity-opacity", _data.StatusStyle == ActivityStatusStyle::OPACITY);
}

void RuneSetBonusRow::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    // The type of the attribute is deduced from the field it writes to. The two progress numbers
    // have no attribute and can be set only through `SetData`.
    const auto add = [&]<class T>(const char* name, T RuneSetBonusRowData::* field) {
        attributes.Add<T>(name, [field](toolkit::Element& element, const T& value) {
            // The cast relies on these attributes being applied only to elements of this class.
            auto& row = static_cast<RuneSetBonusRow&>(element);
            row._data.*field = value;
            row.UpdateElement();
        });
    };
    add("icon-address", &RuneSetBonusRowData::IconAddress);
    add("title", &RuneSetBonusRowData::Title);
    add("subtitle", &RuneSetBonusRowData::Subtitle);
    add("bonus-is-active", &RuneSetBonusRowData::BonusIsActive);
    add("description", &RuneSetBonusRowData::Description);
    add("status-style", &RuneSetBonusRowData::StatusStyle);
}

}  // namespace ui
