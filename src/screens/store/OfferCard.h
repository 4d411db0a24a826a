#pragma once

#include "screens/store/StoreListItem.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace ui {

/// An offer in the store, as a button. The style sheet shows its size, state and rarity and hides
/// what it has nothing of, by classes that begin with "offer-card--". Whoever makes one sets
/// `ButtonCallback`. All its parts may be missing.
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
    /// Without one it just says that the offer is locked.
    void SetLockedMessage(const std::string& message);
    /// Only shown from 1 on.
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

/// With the hero who is offered: the images "hero-card__hero-pose" and "hero-card__hero-logo", and
/// a `HeroClassElement` in "hero-card__role-flag".
class HeroOfferCard : public OfferCard {
public:
    void SetData(const StoreListItemData& item) override;

    void SetHeroPoseAddress(const std::string& key);
    void SetHeroLogoAddressable(const std::string& key);
    void SetHeroClass(const std::string& heroClass);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// With what is offered and how much of it: the image "item-card__item-icon", or a
/// `BrokerageItemCard` in "item-card__brokerage-slot" for things that have a card of their own.
class ItemOfferCard : public OfferCard {
public:
    void SetData(const StoreListItemData& item) override;

    /// Only shown from 2 on.
    void SetQuantity(int quantity);
    void SetAddressableIconName(const std::string& key);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void ShowItemCard(const BrokerageItemCardDataPtr& card);

    LatestRequest _card;
};

/// The card that goes with the offer, as the last one in the container. Tutorials find it by the
/// name "item-card__root__" with the offer instance's id.
OfferCard& AddOfferCard(toolkit::Element& container, const StoreListItemData& item);

}  // namespace ui
