#pragma once

#include "screens/store/StoreListItem.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace ui {

/// A button that shows an offer in the store. Classes that begin with "offer-card--" tell the style
/// sheet the card's size, state and rarity, and which parts to hide. The creator sets
/// `ButtonCallback`. All parts of the document are optional.
class OfferCard : public AnimatedButtonBase {
public:
    using Size = OfferCardSize;
    using State = OfferCardState;

    virtual void SetData(const StoreListItemData& item);

    void SetOfferSize(Size size);
    void SetOfferState(State state);
    void SetRarity(Rarity rarity);
    void SetHasBorder(bool has) { EnableClass("offer-card--has-border", has); }
    void SetTitle(const std::string& title);
    /// If `message` is empty, a generic text says that the offer is locked.
    void SetLockedMessage(const std::string& message);
    /// The label is hidden if `count` is less than 1.
    void SetAvailableCount(int count);
    void SetIsFree(bool isFree) { EnableClass("offer-card--is-free", isFree); }
    void SetHasNotification(bool has);
    void SetHasTimer(bool has) { EnableClass("offer-card--has-timer", has); }
    void SetPinnable(bool pinnable) { EnableClass("offer-card--pinnable", pinnable); }
    void SetSaved(bool saved) { EnableClass("offer-card--saved", saved); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;

private:
    void ShowPrices(const StoreListItemData& item);
    void ShowLabel(const char* part, const char* hasClass,
                   const std::optional<MarketingLabelData>& data);
    void ShowBundle(const economy::BrokerageListPtr& rewards);

    Size _size = Size::Small;
    LatestRequest _bundle;
};

/// The card of an offer with a hero. Adds the images "hero-card__hero-pose" and
/// "hero-card__hero-logo", and a `HeroClassElement` in "hero-card__role-flag".
class HeroOfferCard : public OfferCard {
public:
    void SetData(const StoreListItemData& item) override;

    void SetHeroPoseAddress(const std::string& key);
    void SetHeroLogoAddressable(const std::string& key);
    void SetHeroClass(const std::string& heroClass);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// The card of an offer with an item. Adds the quantity and the image "item-card__item-icon", or a
/// `BrokerageItemCard` in "item-card__brokerage-slot" for items that have a card of their own.
class ItemOfferCard : public OfferCard {
public:
    void SetData(const StoreListItemData& item) override;

    /// The label is hidden if `quantity` is less than 2.
    void SetQuantity(int quantity);
    void SetAddressableIconName(const std::string& key);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void ShowItemCard(const BrokerageItemCardDataPtr& card);

    LatestRequest _card;
};

/// Appends the matching kind of card to the container. It is named "item-card__root__" plus the ID
/// of the offer instance, by which tutorials find it.
OfferCard& AddOfferCard(toolkit::Element& container, const StoreListItemData& item);

}  // namespace ui
