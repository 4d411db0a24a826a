/*
 * Shows either a piece of gear or an item with a quantity in the same tile. `_item` decides which:
 * it is null for gear, and for an item the base class gets null gear instead. Both
 * `SetDataForInventory` overloads set `_item`, call the base class and then restart the quantity
 * label. `UpdateElement` lets the base class draw first and then adjusts the parts that differ.
 */
#include "ui/widgets/inventory/InventoryItem.h"

#include "heroes/gears/GearWithState.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/heroes/Badges.h"

namespace ui {

namespace {

constexpr PressTween Down[] = {{"", PressTween::Scale, {}, 0.9f, 0.1f}},
                     Up[] = {{"", PressTween::Scale, {}, 1, 0.25f, engine::Ease::OutBack}};
// Leaving the tile plays the same tween as releasing it, so a press that is dragged away also
// returns to full size.
constexpr PressLook Look{.Down = Down, .Leave = Up, .Up = Up, .ClickSound = AudioEvents::Select};

}  // namespace

InventoryItem::InventoryItem() : _press(*this, Look) {}

void InventoryItem::Bind() {
    GearElement::Bind();
    _press.SetTarget(this);
}

void InventoryItem::SetDataForInventory(ItemPtr item, bool hasNotification) {
    // Set before the base call, so that any update during that call already sees the new item.
    _item = std::move(item);
    GearElement::SetDataForInventory(nullptr, hasNotification);
    FollowQuantity();
}

void InventoryItem::SetDataForInventory(GearPtr gear, bool hasNotification) {
    _item.reset();
    GearElement::SetDataForInventory(std::move(gear), hasNotification);
    FollowQuantity();
}

void InventoryItem::FollowQuantity() {
    // Ends the old subscription first, so that a former item can't write to the label. The empty
    // text hides the quantity, which is how it stays for gear.
    _quantity.End();
    SetLabel({});
    if (!_item) return;
    _quantity = _item->QuantityAsObservable().Subscribe([this](int64_t quantity) {
        SetLabel(StringUtils::FormatNumber(quantity));
        // The label is already up to date when the callback runs.
        if (quantity == 0 && OnItemQuantityReachedZero) OnItemQuantityReachedZero(*this);
    });
}

void InventoryItem::UpdateElement() {
    GearElement::UpdateElement();
    SetVisible(Q<GearRarityElement>(), !_item);
    auto* const icon = Q<TrovImage>("icon");
    if (Gear() && icon) icon->SetImageOrNone(Gear()->Now()->Presentable.Icon);
    // From here on, item values replace what the base class drew without gear, so its call has to
    // come first.
    if (!_item) return;
    using zek::assets::presentables::common::presentables::RarityPresentable;
    const auto rarity = _item->TryGetPresentable<RarityPresentable>();
    // The cast relies on both enums using the same numbers. An item without a rarity counts as
    // `Unspecified`.
    SetRarity(rarity ? static_cast<Rarity>(rarity->rarity()) : Rarity::Unspecified);
    if (icon) icon->SetImageIfThere(_item->Icon());
    WriteText(*this, "level-label-number", "");
    SetIsMax(false);
}

void InventoryItem::SetQuantityTo(int64_t quantity) {
    // Stops following the item, so that its real quantity can't overwrite this number. Following
    // resumes with the next `SetDataForInventory` for an item; until then
    // `OnItemQuantityReachedZero` isn't called.
    _quantity.End();
    SetLabel(StringUtils::FormatNumber(quantity));
}

void InventoryItem::SetLabel(const std::string& text) {
    WriteText(*this, "quantity-label", text);
    SetVisible(Q("quantity-container"), !text.empty());
}

void InventoryItem::SetBind(const std::string& heroIcon) {
    auto* const badge = Q<EquipBadge>();
    if (!badge) return;
    badge->SetType(EquipBadgeStyle::Equipped);
    badge->SetHeroIcon(heroIcon);
    // An empty icon means that no hero is shown, so the badge is hidden.
    heroIcon.empty() ? badge->Hide(true) : badge->Show(true);
}

}  // namespace ui
