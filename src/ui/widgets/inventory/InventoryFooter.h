#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// How much of the room for things is taken, in a `LineHeightLabel`. It warns when ten places or
/// fewer are left, and once there is none.
class InventoryOverflow : public TrovVisualElement {
public:
    static constexpr int32_t NoLimit = std::numeric_limits<int32_t>::max();

    /// `text` names the things; where the limit is near it has a place for "95/100", too.
    void UpdateOverflowLabel(const std::string& text, int32_t countCurrent, int32_t countMax);

    void SetIsSoftWarning(bool warns) { EnableClass("inventory-overflow--soft-warning", warns); }
    void SetIsWarning(bool warns) { EnableClass("inventory-overflow--warning", warns); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// What stands under a list of things that the player has: the `InventoryOverflow` and a button,
/// which begins the sale of many.
class InventoryFooter : public VisualElementWithSubscriptions {
public:
    void SetButtonLabelText(const std::string& text);
    void SetButtonCallback(std::function<void()> callback);
    void SetFooterOverflowText(const std::string& text, int32_t countCurrent, int32_t countMax);

protected:
    void Bind() override;
};

}  // namespace ui
