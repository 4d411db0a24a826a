/*
 * Shows how full the inventory is, next to a button. The footer only passes values on: counts go
 * to its overflow label, and the button's text, style and action go into the button's data object.
 * That object is created on demand, so the setters don't depend on `Bind` having run.
 */
#include "ui/widgets/inventory/InventoryFooter.h"

#include "base/CompositeFormat.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/LabelFormat.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

namespace {
constexpr int64_t FewPlaces = 10;
}

void InventoryOverflow::UpdateOverflowLabel(const std::string& text, int32_t countCurrent,
                                            int32_t countMax) {
    const bool hasLimit = countMax != NoLimit;
    // Subtracts in 64 bits, so that extreme counts can't overflow. With 95 of 100, 5 places are
    // left and the text gets "95/100"; with 80 of 100, 20 are left and only the current count is
    // shown. Exactly 10 places left already counts as nearly full.
    const bool isNearlyFull = hasLimit && int64_t{countMax} - countCurrent <= FewPlaces;
    SetIsSoftWarning(isNearlyFull);
    // At or above the limit both warnings are on, since the soft one stays set, for example for
    // 103 of 100.
    SetIsWarning(hasLimit && countCurrent >= countMax);
    if (auto* const label = Q<LineHeightLabel>()) {
        label->SetText(isNearlyFull
                           ? StringUtils::Format(
                                 text, base::CompositeFormat("{0}/{1}", countCurrent, countMax))
                           : Counted(std::to_string(countCurrent), text));
    }
}

void InventoryOverflow::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("is-soft-warning", &InventoryOverflow::SetIsSoftWarning);
    attributes.Add("is-warning", &InventoryOverflow::SetIsWarning);
}

void InventoryFooter::Bind() {
    const auto data = MustQFromInstance<StandardButton>(*this, "button").GetOrCreateData();
    // The default text only fills a gap, so a text set before binding is kept. The style is set in
    // any case.
    if (data->LabelText().empty()) data->SetLabelText(InventoryStrings::StartBulkSell);
    data->SetStyle(StandardButtonStyle::Tertiary);
}

void InventoryFooter::SetButtonLabelText(const std::string& text) {
    MustQFromInstance<StandardButton>(*this, "button").GetOrCreateData()->SetLabelText(text);
}

void InventoryFooter::SetButtonCallback(std::function<void()> callback) {
    MustQFromInstance<StandardButton>(*this, "button").GetOrCreateData()->OnClick =
        std::move(callback);
}

void InventoryFooter::SetFooterOverflowText(const std::string& text, int32_t countCurrent,
                                            int32_t countMax) {
    MustQ<InventoryOverflow>(*this).UpdateOverflowLabel(text, countCurrent, countMax);
}

}  // namespace ui
