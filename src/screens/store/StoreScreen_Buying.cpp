/*
 * Takes the player from a tapped offer card to a sent purchase or pin request. A tap leads to a
 * notice, to an immediate purchase if the single pricing is free, or to a modal whose data carries
 * the buttons and a purchase callback. The screen remembers the offer it last asked about and a
 * weak reference to that modal's data, so that FollowAskedOffer can find the modal and renew it
 * when the offers change. Purchases and pins end as messages sent through GameUIManager, whose
 * callbacks receive the outcome.
 */
#include <algorithm>

#include "base/Equal.h"
#include "economy/inventory/InventoryState.h"
#include "engine/device/Log.h"
#include "screens/store/BundleOfferModal.h"
#include "screens/store/ModalPurchaseConfirmation.h"
#include "screens/store/ReplaceOfferModal.h"
#include "screens/store/StoreScreen.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace ui {

using namespace trov::assets::trovpresentables::client;

namespace {

// Resources and items are kept in separate inventories, so the entry's type picks the one to
// search. An entry of another type, or one that is not found, counts as 0.
int32_t OwnedCountOf(const economy::IBrokerageEntry& entry) {
    const auto state = GameUIManager::Instance().Store.State();
    if (entry.Type() == "rss") {
        const auto resource = state->InventoryResources.Find(entry.ID());
        return resource ? economy::WholeQuantity(resource->Quantity()) : 0;
    }
    const auto item = entry.Type() == "itm" ? state->InventoryItems.Find(entry.ID()) : nullptr;
    return item ? economy::WholeQuantity(static_cast<double>(item->Quantity())) : 0;
}

/// Purchases for real money are limited to one piece at a time.
bool CanPurchaseMultiple(const economy::OfferInstance& offer) {
    // One real-money pricing among several rules out multiples for the whole offer, even if the
    // player would pay with another one.
    return offer.Asset().allow_multiple_purchases() &&
           std::ranges::none_of(offer.Pricings, &economy::Pricing::IsRealMoney);
}

void PurchaseOffer(const StoreScreenData::OfferContext& context,
                   const economy::OfferInstancePtr& offer, const economy::PricingPtr& pricing,
                   int32_t quantity) {
    TrovOfferMessage message(TrovOfferMessage::OfferType::Purchase, context, offer, pricing->ID(),
                             quantity);
    // Captures nothing, so it does not depend on the screen or the modal still being there when
    // the reply arrives.
    message.Callback = [](bool succeeded) {
        if (!succeeded) return;
        GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::OfferPurchaseComplete));
    };
    GameUIManager::SendUIMessage(std::move(message));
}

}  // namespace

void StoreScreen::OnOfferCardSelected(const OfferPtr& offer) {
    const auto& asset = offer->Asset();
    // FollowAskedOffer recognises an offer by its instance ID, so an offer without one must not
    // get as far as a modal.
    if (!asset.has_offer() || asset.offer_instance_id().empty()) {
        return engine::Log::Error("OfferInstance is invalid");
    }
    // Exactly 0 means sold out, and the tap is ignored. A negative number passes, and
    // ShowModalConfirmation then reports no purchase limit.
    if (asset.num_available() == 0) return;
    const auto& pricings = offer->Pricings;
    if (pricings.empty()) {
        ModalUtils::Inform(StoreStrings::Unavailable, StoreStrings::OfferNoLongerAvailable);
    } else if (pricings.size() == 1 && pricings.front()->IsFree()) {
        PurchaseOffer(Data()->Context, offer, pricings.front(), 1);
    } else {
        AskBeforePurchase(offer);
    }
}

void StoreScreen::AskBeforePurchase(const OfferPtr& offer) {
    const auto& items = offer->Asset().items();
    // The size is tested first because entries(0) needs at least one entry. An offer with 0 or 2
    // entries thus counts as a bundle, and so does a single entry that is a character.
    const bool isBundle =
        items.entries_size() != 1 ||
        StoreUtils::IsCharacterReward(economy::BrokerageEntryAsset({offer, &items.entries(0)}));
    // Both fields change together: FollowAskedOffer compares the current offers with _askedOffer
    // for as long as the modal behind _question is open.
    _askedOffer = offer;
    _question = isBundle ? ShowBundleOfferConfirmationModal(offer) : ShowModalConfirmation(offer);
}

ScreenBase* StoreScreen::AskingModal() const {
    // The modal's data is held only weakly here, so lock() yields null once nothing else keeps it,
    // and then there is no modal to follow.
    const auto question = _question.lock();
    return question ? ScreenManager::Instance()->OverlayOf(question) : nullptr;
}

/// If the offer that the player is looking at has changed, asks again with the new version, or says
/// that it is sold out.
void StoreScreen::FollowAskedOffer() {
    ScreenBase* const modal = AskingModal();
    if (!modal) return;
    const auto& asked = _askedOffer->Asset();
    OfferPtr now;
    for (const economy::OfferGroup& group : _offers->OfferGroups) {
        for (const OfferPtr& offer : group.Offers) {
            if (offer->Asset().offer_instance_id() == asked.offer_instance_id()) now = offer;
        }
    }
    // An unchanged offer leaves the modal alone, so the player keeps what they are choosing there.
    if (now && base::SameMessage(now->Asset(), asked)) return;
    // The outdated modal has to go first, because AskBeforePurchase opens another one and points
    // _question at it.
    ScreenManager::Instance()->RemoveOverlay(*modal);
    // AskBeforePurchase checks neither stock nor pricings, so both are checked here. It is called
    // directly rather than through OnOfferCardSelected, so an offer that has just become free is
    // not bought without a tap.
    if (now && now->Asset().num_available() != 0 && !now->Pricings.empty()) {
        AskBeforePurchase(now);
    } else {
        ModalUtils::Inform(StoreStrings::SoldOut, StoreStrings::OfferNoLongerAvailable);
    }
}

// Reads entries(0), so the offer needs at least one entry; AskBeforePurchase sends only offers
// with exactly one. The returned data is what AskingModal later uses to find the overlay.
ScreenDataPtr StoreScreen::ShowModalConfirmation(const OfferPtr& offer) {
    const auto& asset = offer->Asset();
    const economy::BrokerageEntryAsset entry({offer, &asset.items().entries(0)});
    const StoreListItemData item = StoreListItemFactory::ConvertFromOffer(offer);
    const auto data = std::make_shared<ModalPurchaseConfirmationScreenData>();
    data->Title = item.OfferCardData.Title;
    data->Description = item.Description;
    data->OfferRewards = item.OfferCardData.OfferRewards;
    data->OwnedCount = OwnedCountOf(entry);
    data->AvailableCount = asset.num_available();
    data->Quantity = economy::WholeQuantity(entry.Q());
    data->AddressableIconName = item.Icon.empty() ? "icon-placeholder-light" : item.Icon;
    data->ButtonData = GetOfferButtons(offer);
    data->CanPurchaseMultiple = CanPurchaseMultiple(*offer);
    data->HasPurchaseLimit = asset.num_available() > 0;
    data->IsSaved = asset.is_saved();
    // Carries its own copies of the context and the offer pointer, so the purchase is for the
    // offer this modal was opened with, even if _askedOffer has moved on.
    data->StorePurchaseCallback = [context = Data()->Context, offer](
                                      int32_t quantity, const economy::PricingPtr& pricing) {
        PurchaseOffer(context, offer, pricing, quantity);
    };
    ScreenManager::Instance()->ShowOverlay<ModalPurchaseConfirmation>(data);
    return data;
}

ScreenDataPtr StoreScreen::ShowBundleOfferConfirmationModal(const OfferPtr& offer) {
    const auto data = MakeBundleOfferData(offer);
    data->ButtonData = GetOfferButtons(offer);
    data->StorePurchaseCallback = [context = Data()->Context, offer](
                                      int32_t quantity, const economy::PricingPtr& pricing) {
        PurchaseOffer(context, offer, pricing, quantity);
    };
    ScreenManager::Instance()->ShowOverlay<BundleOfferModal>(data);
    return data;
}

PricingButtons StoreScreen::GetOfferButtons(const OfferPtr& offer) {
    PricingButtons buttons;
    // The pin button comes before the prices and is left out for an offer that is already pinned.
    if (offer->Asset().can_be_saved() && !offer->Asset().is_saved()) {
        buttons.push_back({.Style = StandardButtonStyle::Tertiary,
                           .Label = StoreStrings::SaveOffer,
                           .Callback = WhileAlive(*this, [this, offer] { SaveOffer(offer); }),
                           .Icon = "icon-pin"});
    }
    std::ranges::copy(PricingButtonsOf(*offer), std::back_inserter(buttons));
    return buttons;
}

/// Pins an offer. Only one offer per tab can be pinned, so the player may have to replace another.
void StoreScreen::SaveOffer(const OfferPtr& offer) {
    // The search ends at the first pinned offer, which becomes the one to replace. If there is
    // none, the request goes out without a further question.
    for (const economy::OfferGroup& group : _offers->OfferGroups) {
        for (const OfferPtr& other : group.Offers) {
            if (other->Asset().is_saved()) return ShowReplaceOfferModal(other, offer);
        }
    }
    ConfirmSaveOffer(offer);
}

void StoreScreen::ConfirmSaveOffer(const OfferPtr& offer) const {
    TrovOfferMessage message(TrovOfferMessage::OfferType::SaveForLater, Data()->Context, offer, "");
    message.Callback = [](bool succeeded) {
        if (succeeded) {
            GameUIManager::SendUIMessage(TrovToastMessage({.Title = StoreStrings::SavedToast}));
        } else {
            ModalUtils::Inform(StoreStrings::SaveFailedTitle, StoreStrings::SaveFailedDescription);
        }
    };
    GameUIManager::SendUIMessage(std::move(message));
}

void StoreScreen::ShowReplaceOfferModal(const OfferPtr& existing, const OfferPtr& offer) {
    const auto data = std::make_shared<ReplaceOfferModalData>();
    // The order matters to the modal's data: the pinned offer comes first, its replacement second.
    for (const OfferPtr& each : {existing, offer}) {
        data->Items.push_back(StoreListItemFactory::ConvertFromOffer(each));
        data->Items.back().OfferCardData.Size = OfferCardSize::Small;
    }
    data->ConfirmCallback = WhileAlive(*this, [this, offer] { ConfirmSaveOffer(offer); });
    ScreenManager::Instance()->ShowOverlay<ReplaceOfferModal>(data);
}

}  // namespace ui
