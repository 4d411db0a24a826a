/*
 * Shows one tier of a set bonus in whichever parts its document has. Data arrives as a whole
 * through SetData or field by field through document attributes; both ways end in UpdateElement,
 * which writes everything again from the stored fields. Classes on the row carry the state for the
 * style sheets. The switches for progress and description are kept apart from the data, so that
 * attributes can set them on their own.
 */
#include "ui/widgets/texts/RuneSetBonusRow.h"

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

void RuneSetBonusRow::SetData(RuneSetBonusRowData data) {
    // Has to come before the missing counts are filled in below: the progress is switched on only
    // if this very call passes both. A count of 0 is a passed one, as the optionals are tested and
    // not their values.
    _withProgress = data.ProgressCurrent && data.ProgressTotal;
    _withDescription = !data.Description.empty();
    // If 3 and 4 are stored and a call passes neither, both numbers stay in the labels, but the
    // row loses "with-progress".
    if (!data.ProgressCurrent) data.ProgressCurrent = _data.ProgressCurrent;
    if (!data.ProgressTotal) data.ProgressTotal = _data.ProgressTotal;
    _data = std::move(data);
    UpdateElement();
}

void RuneSetBonusRow::UpdateElement() {
    if (auto* const image = Q<AsyncImage>()) image->SetImageKey(_data.IconAddress);
    WriteText(*this, "title", _data.Title);
    WriteText(*this, "subtitle", _data.Subtitle);
    WriteText(*this, "active-tag", RuneStrings::Active);
    if (auto* const description = Q<RichTextElement>("description")) {
        description->SetRichText(_data.Description);
    }
    // A count that was never set is written as 0. The slash belongs to the total, so the two
    // labels read "3" and "/4".
    WriteText(*this, "progress-current", std::to_string(_data.ProgressCurrent.value_or(0)));
    WriteText(*this, "progress-total", "/" + std::to_string(_data.ProgressTotal.value_or(0)));
    EnableClass("with-progress", _withProgress);
    EnableClass("with-description", _withDescription);
    EnableClass("bonus-active", _data.BonusIsActive);
    // Each state has a class of its own, so exactly one of the two is on.
    EnableClass("bonus-inactive", !_data.BonusIsActive);
    EnableClass("activity-color", _data.StatusStyle == ActivityStatusStyle::COLOR);
    EnableClass("activity-opacity", _data.StatusStyle == ActivityStatusStyle::OPACITY);
}

void RuneSetBonusRow::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    // Declares an attribute that writes one field of the data. The optional counts are declared as
    // plain ints, so an attribute can set a count but not clear it.
    const auto add = [&]<class T>(const char* name, T RuneSetBonusRowData::*field) {
        using Value = std::conditional_t<std::is_same_v<T, std::optional<int>>, int, T>;
        attributes.Add<Value>(name, [field](toolkit::Element& element, const Value& value) {
            // The cast is unchecked and relies on the attributes being applied to rows of this
            // class.
            auto& row = static_cast<RuneSetBonusRow&>(element);
            row._data.*field = value;
            row.UpdateElement();
        });
    };
    const auto addSwitch = [&](const char* name, bool RuneSetBonusRow::*field) {
        attributes.Add<bool>(name, [field](toolkit::Element& element, bool value) {
            auto& row = static_cast<RuneSetBonusRow&>(element);
            row.*field = value;
            row.UpdateElement();
        });
    };
    add("icon-address", &RuneSetBonusRowData::IconAddress);
    add("title", &RuneSetBonusRowData::Title);
    add("subtitle", &RuneSetBonusRowData::Subtitle);
    add("bonus-is-active", &RuneSetBonusRowData::BonusIsActive);
    add("description", &RuneSetBonusRowData::Description);
    add("status-style", &RuneSetBonusRowData::StatusStyle);
    add("progress-current", &RuneSetBonusRowData::ProgressCurrent);
    add("progress-total", &RuneSetBonusRowData::ProgressTotal);
    // The counts don't turn these switches on, so a document that sets "progress-current" has to
    // set "with-progress" too. A later SetData overwrites both switches.
    addSwitch("with-progress", &RuneSetBonusRow::_withProgress);
    addSwitch("with-description", &RuneSetBonusRow::_withDescription);
}

}  // namespace ui
