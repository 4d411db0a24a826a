/*
 * Shows a title, a formatted amount and an icon in the child elements of a cost display. The
 * setters, which document attributes also call, store their value before writing it, and `Awake`
 * applies the stored values again.
 */
#include "ui/core/utils/CostInfo.h"

#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void CostInfo::Awake() {
    SetTitle(_title);
    SetAmount(_amount);
    SetIconAddress(_iconAddress);
}

void CostInfo::SetTitle(const std::string& title) {
    _title = title;
    ShowText(*this, "title", title);
}

void CostInfo::SetAmount(int amount) {
    _amount = amount;
    WriteText(*this, "amount", StringUtils::FormatNumber(amount));
}

void CostInfo::SetIconAddress(const std::string& address) {
    _iconAddress = address;
    // The address is stored even if nothing is loaded, so `Awake` can try again once the icon
    // element exists.
    if (!Q("currency-icon") || address.empty()) return;
    _icon = engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::ImageAsset>(
        address, [this](engine::ImageAsset* image) {
            // Looked up again because the load may finish later, when the children can have
            // changed. If loading fails, the icon keeps its background.
            toolkit::Element* const icon = Q("currency-icon");
            if (icon && image) SetBackgroundImage(*icon, PictureOf(*image));
        });
}

void CostInfo::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("title", &CostInfo::SetTitle);
    attributes.Add("amount", &CostInfo::SetAmount);
    attributes.Add("icon-address", &CostInfo::SetIconAddress);
}

}  // namespace ui
