#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "economy/brokerage/BrokeragePresentation.h"
#include "monetization/assets/offers/common/offers.pb.h"

namespace economy {

/// One way to pay for an offer, with what the player sees of the price. Never changes.
class Pricing : public platform::WithPresentablesContainer {
public:
    using Message = monetization::assets::offers::common::Pricing;

    Pricing(std::shared_ptr<const Message> message, PresentationEntryPtr price,
            PresentationEntryPtr previousPrice);

    const Message& Asset() const { return *_message; }
    const std::string& ID() const { return _message->id(); }
    bool IsFree() const { return !_message->has_price(); }
    /// The price is asked for by the phone's store.
    bool IsRealMoney() const;
    /// Whether all prices can be shown: else the player can't pay so at present.
    bool IsValid() const;

    const PresentationEntryPtr PricePresentationEntry;
    const PresentationEntryPtr PrevPricePresentationEntry;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Message> _message;
};

using PricingPtr = std::shared_ptr<const Pricing>;

/// An offer as the player has it now. Never changes: a purchase makes a new one.
class OfferInstance : public platform::WithPresentablesContainer {
public:
    using Message = monetization::assets::offers::common::OfferInstance;

    OfferInstance(std::shared_ptr<const Message> message, std::vector<PricingPtr> pricings,
                  std::optional<PresentationEntries> items);

    /// All that the server tells of it. What the player can pay with stands in `Pricings`.
    const Message& Asset() const { return *_message; }
    /// Null when there is no such.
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

/// What a tab of the store offers the player now.
struct StoreTabInstance {
    using Message = monetization::assets::offers::common::StoreTabInstance;

    std::shared_ptr<const Message> Asset;
    std::vector<OfferGroup> OfferGroups;

    const std::string& StoreTabID() const { return Asset->store_tab_id(); }
};

using StoreTabInstancePtr = std::shared_ptr<const StoreTabInstance>;

/// Real money, in the types of brokerage entries; the id is a product's.
inline constexpr const char* RealMoneyTransactionBrokerageType = "rmt";

}  // namespace economy
