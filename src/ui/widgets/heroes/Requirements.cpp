/*
 * Fills the labels that compare what a player has with what is needed, and sets style classes from
 * the numbers. Nothing is stored, so each call has to pass complete values.
 */
#include "ui/widgets/heroes/Requirements.h"

#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

void RankUpRequirement::SetData(int64_t quantity, int64_t requiredAmount) {
    WriteText(*this, "requirement__quantity-label", StringUtils::FormatNumberAbbreviated(quantity));
    WriteText(*this, "requirement__required-label",
              "/" + StringUtils::FormatNumber(requiredAmount));
    // Having exactly the required amount is enough: 5 of 5 is met, 4 of 5 is not.
    EnableClass("requirement--unmet", quantity < requiredAmount);
}

void ItemRequirement::SetIconAddress(const std::string& key) {
    auto* const icon = Q<TrovImage>("item-requirement__icon");
    // An empty key leaves the present image as it is.
    if (icon && !key.empty()) icon->SetImage(key);
}

void LevelRequirement::SetData(int32_t level, int32_t requiredLevel) {
    WriteText(*this, "level-requirement__level-label",
              std::string(HeroStrings::LevelText) + " " + std::to_string(requiredLevel));
    // The base class must be named, because a plain SetData would call this method again without
    // end.
    RankUpRequirement::SetData(level, requiredLevel);
}

void MaterialButton::SetQuantity(int64_t quantity) {
    WriteText(*this, "material-button__quantity-label", StringUtils::FormatNumber(quantity));
}

void MaterialButton::SetSelectedQuantity(int64_t quantity) {
    WriteText(*this, "material-button__selected-label", StringUtils::FormatNumber(quantity));
    EnableClass("material-button--has-selected-quantity", quantity > 0);
}

}  // namespace ui
