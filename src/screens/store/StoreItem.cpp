/*
 * Writes an item's icon and quantity, with the same text in the quantity label and its outline.
 */
#include "screens/store/StoreItem.h"

#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

void StoreItem::SetData(const std::string& icon, std::optional<int32_t> quantity) {
    auto* const image = Q<TrovImage>("store-item__icon");
    // An empty icon leaves the current image in place.
    if (image && !icon.empty()) image->SetImage(icon);
    // A quantity of 5 gives "x5". Only a missing quantity clears the labels; zero still gets a
    // text.
    const std::string text = quantity ? "x" + StringUtils::FormatNumber(*quantity) : "";
    WriteText(*this, "store-item__quantity", text);
    WriteText(*this, "store-item__quantity-outline", text);
}

}  // namespace ui
