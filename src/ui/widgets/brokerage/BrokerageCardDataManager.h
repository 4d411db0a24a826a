#pragma once

#include <map>

#include "base/SingletonWithObservable.h"
#include "base/Task.h"
#include "economy/inventory/InventoryState.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// Creates the cards for certain types of entries, such as heroes.
class IBrokerageCardDataProvider {
public:
    virtual ~IBrokerageCardDataProvider() = default;
    /// Returns null to leave the entry to the next provider. An exception has the same effect.
    virtual base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr entry) = 0;
};

/// Creates the item cards of rewards and costs. Main thread only.
class BrokerageCardDataManager : public base::SingletonWithObservable<BrokerageCardDataManager> {
public:
    using ProviderPtr = std::shared_ptr<IBrokerageCardDataProvider>;
    using Converted = std::function<void(const BrokerageItemCards&)>;

    /// Providers are asked in the order of their registration.
    void RegisterBrokerageTemplateProvider(const std::string& type, const ProviderPtr& provider);
    void UnregisterBrokerageTemplateProvider(const ProviderPtr& provider);

    /// Returns no cards for a null list. With `isRequirement`, the cards also show how much the
    /// player has.
    base::Task<BrokerageItemCards> ConvertToBrokerageItemCardDataAsync(
        economy::BrokerageListPtr list, std::optional<economy::BrokerageContext> context = {},
        bool isRequirement = false);
    /// Does the same with a callback on the main thread. If the conversion fails, the error is
    /// logged and `callback` isn't called.
    void ConvertToBrokerageItemCardData(economy::BrokerageListPtr list, Converted callback,
                                        BrokerageCardOrigin origin = BrokerageCardOrigin::Unknown,
                                        std::optional<economy::BrokerageContext> context = {},
                                        bool isRequirement = false);
    base::Task<BrokerageItemCards> ConvertToPresentationAsync(economy::PresentationEntries entries);
    /// Returns null if no provider creates a card for the entry.
    base::Task<BrokerageItemCardDataPtr> TryGetProviderCardAsync(economy::BrokerageEntryPtr entry);

    /// Merges cards that look the same into one with their total quantity.
    static BrokerageItemCards MergeEquivalentCards(const BrokerageItemCards& cards);

private:
    base::Task<BrokerageItemCardDataPtr> AskProviders(economy::PresentationEntryPtr entry);

    std::map<std::string, std::vector<ProviderPtr>> _providers;
};

/// Creates the card of an item in the player's inventory. It shows the item's own quantity if
/// `quantityOverride` is negative.
BrokerageItemCardDataPtr ToCardData(const economy::InventoryItemState& item,
                                    int32_t requiredQuantity, int32_t quantityOverride = -1);

/// Creates a card that also shows the reward's name and description.
BrokerageItemCardDataPtr CreateRichBrokerageCard(const economy::PresentationEntryPtr& entry);
BrokerageItemCards CreateRichBrokerageCards(const economy::PresentationEntries& entries);

}  // namespace ui
