/*
 * Lets the player choose how many of each item to use. The grid shows a card for each item, and
 * the card's selector writes the choice into the item's data as a negative pending quantity.
 * Property callbacks carry the data's quantities back to the selector, while a subscription to the
 * inventory item keeps them current and takes used items off the choice.
 */
#include "screens/fightsetup/InventoryItemUse.h"

#include <algorithm>
#include <limits>

#include "modes/fighting/FightingUseUtils.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/widgets/inputs/Selector.h"

namespace ui {

static constexpr const char* CacheName = "InventoryItem";  // holds the cards' pictures

InventoryItemUseData::InventoryItemUseData(ItemPtr item, base::Observable<bool> isAtMax)
    : Item(std::move(item)), IsAtMax(std::move(isAtMax)) {
    SetImage(Item->Icon());
    SetName(Item->Name());
    SetUseDescription(modes::FightingUseUtils::GetItemUseDescription(Item.get(), nullptr));
    _amount = Item->Changed().Subscribe([this](const ItemPtr& now) {
        // These have been used, even if other items of the same request failed.
        const int64_t used = std::max<int64_t>(Quantity() - now->Quantity(), 0);
        // `used` is measured against the old quantity, so `SetQuantity` must come last. With 5
        // owned and 2 chosen, a change to 4 leaves -2 + 1 = -1 pending; a change to 2 would give
        // +1, which is cut to 0. A rise counts as 0 used.
        SetPendingQuantity(static_cast<int32_t>(std::min<int64_t>(PendingQuantity() + used, 0)));
        SetQuantity(now->Quantity());
    });
}

void InventoryItemUseData::UpdateComputedProperties() {
    SetQ(Quantity() + PendingQuantity());
    ItemVisualElementData::UpdateComputedProperties();
}

float InventoryItemUseData::HealAmount(const modes::CharacterWithHealth& character) const {
    using namespace modes::FightingUseUtils;
    if (!IsHealOrReviveItem(Item.get())) return 0;
    return static_cast<float>(-PendingQuantity()) *
           static_cast<float>(GetHealAmountFromItem(Item.get(), &character).second);
}

int InventoryItemUseData::Max() const {
    int64_t most = std::min<int64_t>(Quantity(), std::numeric_limits<int>::max());
    // A `MaxUse` of 0 sets no limit. With 5 owned and a `MaxUse` of 3, the result is 3.
    if (Item && Item->MaxUse()) most = std::min<int64_t>(most, Item->MaxUse());
    return static_cast<int>(most);
}

void InventoryItemUseCard::Bind() {
    auto& selector = MustQFromInstance<MinMaxSelector>(*this, "inventory-use-card__selector");
    selector.SelectorButtonCallback = [this](int step) {
        auto* const data = DataSourceOfType();
        if (!data) return;
        // A step of +1 takes a pending 0 to -1, which the "PendingQuantity" callback shows as an
        // amount of 1.
        data->SetPendingQuantity(data->PendingQuantity() - step);
        if (data->OnSelectedQuantityChanged) data->OnSelectedQuantityChanged();
    };
    RegisterPropertyChangeCallback(
        "Quantity", [&selector](InventoryItemUseData& data) { selector.SetMax(data.Max()); });
    RegisterPropertyChangeCallback("PendingQuantity", [&selector](InventoryItemUseData& data) {
        selector.SetAmount(-data.PendingQuantity());
    });
}

bool InventoryItemUseCard::OnDataSourceChanged(InventoryItemUseData* data) {
    // Without data, the lock of the previous item is dropped.
    MustQFromInstance<MinMaxSelector>(*this, "inventory-use-card__selector")
        .SetRightLockedSource(data ? std::optional(data->IsAtMax) : std::nullopt);
    return true;
}

void InventoryItemUseGrid::Bind() {
    auto& grid = MustQ<ItemGridView>(*this, "inventory-item-use-grid__grid");
    RegisterPropertyChangeCallback("InventoryItems", [&grid](InventoryItemUseGridData& data) {
        grid.SetItemsSource(toolkit::MakeItems(data.InventoryItems()));
    });
}

void InventoryItemUseGrid::OnAttach() { AsyncImageCacheManager::Get().SetupCache(CacheName, 100); }

void InventoryItemUseGrid::OnDetach() { AsyncImageCacheManager::Get().ReleaseCache(CacheName); }

}  // namespace ui
