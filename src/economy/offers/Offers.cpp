/*
 * Wraps offer messages and the presentations made for them in immutable objects that share
 * ownership of their message, so that the references and raw pointers they return stay valid as
 * long as the object lives.
 */
#include "economy/offers/Offers.h"

#include <algorithm>

#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace economy {

Pricing::Pricing(std::shared_ptr<const Message> message, PresentationEntryPtr price,
                 PresentationEntryPtr previousPrice)
    : PricePresentationEntry(std::move(price)),
      PrevPricePresentationEntry(std::move(previousPrice)),
      _message(std::move(message)) {}

bool Pricing::IsRealMoney() const {
    return _message->price().type() == RealMoneyTransactionBrokerageType;
}

// A null entry is a defect only if the message has that price. A free pricing with two null
// entries is valid; one with a price but no entry isn't, and `OffersManager` leaves it out.
bool Pricing::IsValid() const {
    return (!_message->has_price() || PricePresentationEntry) &&
           (!_message->has_prev_price() || PrevPricePresentationEntry);
}

const Pricing::PresentablesContainer* Pricing::PresentablesContainerFrom() const {
    return _message->has_presentables() ? &_message->presentables() : nullptr;
}

OfferInstance::OfferInstance(std::shared_ptr<const Message> message,
                             std::vector<PricingPtr> pricings,
                             std::optional<PresentationEntries> items)
    : Pricings(std::move(pricings)),
      ItemsPresentationEntryList(std::move(items)),
      _message(std::move(message)) {}

PricingPtr OfferInstance::FindPricing(const std::string& pricingId) const {
    const auto found = std::ranges::find(Pricings, pricingId, &Pricing::ID);
    return found == Pricings.end() ? nullptr : *found;
}

const OfferInstance::PresentablesContainer* OfferInstance::PresentablesContainerFrom() const {
    return _message->has_presentables() ? &_message->presentables() : nullptr;
}

}  // namespace economy
