#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// Shows how full the inventory is, in a `LineHeightLabel`. It warns when at most ten places are
/// left, and when there are none.
class InventoryOverflow : public TrovVisualElement {
public:
    static constexpr int32_t NoLimit = std::numeric_limits<int32_t>::max();

    /// `text` names the items. Near the limit it needs a placeholder, which is replaced by a text
    /// such as "95/100".
    void UpdateOverflowLabel(const std::string& text, int32_t countCurrent, int32_t countMax);

    void SetIsSoftWarning(bool warns) { EnableClass("inventory-overflow--soft-warning", warns); }
    void SetIsWarning(bool warns) { EnableClass("inventory-overflow--warning", warns); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// The footer of an inventory list: the `InventoryOverflow`, and a button that starts a sale of
/// several items.
class InventoryFooter : public VisualElementWithSubscriptions {
public:
    void SetButtonLabelText(const std::string& text);
    void SetButtonCallback(std::function<void()> callback);
    void SetFooterOverflowText(const std::string& text, int32_t countCurrent, int32_t countMax);

protected:
    void Bind() override;
};

}  // namespace ui
