#pragma once

#include <map>

#include "base/SingletonWithObservable.h"
#include "base/Task.h"
#include "economy/inventory/InventoryState.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

/// Draws some types of entries in a way of its own, such as heroes.
class IBrokerageCardDataProvider {
public:
    virtual ~IBrokerageCardDataProvider() = default;
    /// Null leaves the entry to others, and so does a failure.
    virtual base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr entry) = 0;
};

/// Makes the cards of rewards and costs. Main thread.
class BrokerageCardDataManager : public base::SingletonWithObservable<BrokerageCardDataManager> {
public:
    using ProviderPtr = std::shared_ptr<IBrokerageCardDataProvider>;
    using Converted = std::function<void(const BrokerageItemCards&)>;

    /// Those that register first are asked first.
    void RegisterBrokerageTemplateProvider(const std::string& type, const ProviderPtr& provider);
    void UnregisterBrokerageTemplateProvider(const ProviderPtr& provider);

    /// None for a null list. The cards of a requirement tell how much of it the player has.
    base::Task<BrokerageItemCards> ConvertToBrokerageItemCardDataAsync(
        economy::BrokerageListPtr list, std::optional<economy::BrokerageContext> context = {},
        bool isRequirement = false);
    /// For whoever doesn't await: calls back on the main thread, unless the conversion fails, which
    /// is logged.
    void ConvertToBrokerageItemCardData(economy::BrokerageListPtr list, Converted callback,
                                        BrokerageCardOrigin origin = BrokerageCardOrigin::Unknown,
                                        std::optional<economy::BrokerageContext> context = {},
                                        bool isRequirement = false);
    base::Task<BrokerageItemCards> ConvertToPresentationAsync(economy::PresentationEntries entries);
    /// Null where no provider knows the entry.
    base::Task<BrokerageItemCardDataPtr> TryGetProviderCardAsync(economy::BrokerageEntryPtr entry);

    /// Those that look the same as one, which counts for them all.
    static BrokerageItemCards MergeEquivalentCards(const BrokerageItemCards& cards);

private:
    base::Task<BrokerageItemCardDataPtr> AskProviders(economy::PresentationEntryPtr entry);

    std::map<std::string, std::vector<ProviderPtr>> _providers;
};

/// Of something in the player's inventory. A negative quantity stands for the item's own.
BrokerageItemCardDataPtr ToCardData(const economy::InventoryItemState& item,
                                    int32_t requiredQuantity, int32_t quantityOverride = -1);

/// A card that also names and describes the reward.
BrokerageItemCardDataPtr CreateRichBrokerageCard(const economy::PresentationEntryPtr& entry);
BrokerageItemCards CreateRichBrokerageCards(const economy::PresentationEntries& entries);

}  // namespace ui
