#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "economy/brokerage/BrokeragePresentation.h"
#include "monetization/assets/offers/common/offers.pb.h"

namespace economy {

/// One way to pay for an offer, with the presentation of its price. Immutable.
class Pricing : public platform::WithPresentablesContainer {
public:
    using Message = monetization::assets::offers::common::Pricing;

    Pricing(std::shared_ptr<const Message> message, PresentationEntryPtr price,
            PresentationEntryPtr previousPrice);

    const Message& Asset() const { return *_message; }
    const std::string& ID() const { return _message->id(); }
    bool IsFree() const { return !_message->has_price(); }
    /// Returns true if the phone's store charges the price.
    bool IsRealMoney() const;
    /// Returns true if all prices can be presented. If not, the player currently can't pay this
    /// way.
    bool IsValid() const;

    const PresentationEntryPtr PricePresentationEntry;
    const PresentationEntryPtr PrevPricePresentationEntry;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Message> _message;
};

using PricingPtr = std::shared_ptr<const Pricing>;

/// An offer as it is currently available to the player. Immutable; a purchase creates a new object.
class OfferInstance : public platform::WithPresentablesContainer {
public:
    using Message = monetization::assets::offers::common::OfferInstance;

    OfferInstance(std::shared_ptr<const Message> message, std::vector<PricingPtr> pricings,
                  std::optional<PresentationEntries> items);

    /// The server's complete message. See `Pricings` for the ways in which the player can pay.
    const Message& Asset() const { return *_message; }
    /// Returns null if there is no pricing with that id.
    PricingPtr FindPricing(const std::string& pricingId) const;

    const std::vector<PricingPtr> Pricings;
    const std::optional<PresentationEntries> ItemsPresentationEntryList;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Message> _message;
};

using OfferInstancePtr = std::shared_ptr<const OfferInstance>;

struct OfferGroup {
    using Message = monetization::assets::offers::common::OfferGroup;

    std::shared_ptr<const Message> Asset;
    std::vector<OfferInstancePtr> Offers;
};

/// The current offers of a tab in the store.
struct StoreTabInstance {
    using Message = monetization::assets::offers::common::StoreTabInstance;

    std::shared_ptr<const Message> Asset;
    std::vector<OfferGroup> OfferGroups;

    const std::string& StoreTabID() const { return Asset->store_tab_id(); }
};

using StoreTabInstancePtr = std::shared_ptr<const StoreTabInstance>;

/// The type of brokerage entries that stand for real money. Their ids are those of products.
inline constexpr const char* RealMoneyTransactionBrokerageType = "rmt";

}  // namespace economy
