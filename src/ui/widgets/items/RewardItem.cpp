/*
 * Writes an amount as "x " and the formatted number, and swaps the icon's style class for the new
 * type.
 */
#include "ui/widgets/items/RewardItem.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void RewardItem::SetData(const std::string& type, int amount) {
    ReplaceClass(Q("reward-asset"), _type, type);
    WriteText(*this, "amount-label", "x " + StringUtils::FormatNumber(amount));
}

}  // namespace ui
