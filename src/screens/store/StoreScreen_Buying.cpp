#include <algorithm>

#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/inventory/InventoryState.h"
#include "engine/device/Log.h"
#include "platform/assets/StandardPresentables.h"
#include "screens/store/BundleOfferModal.h"
#include "screens/store/ModalPurchaseConfirmation.h"
#include "screens/store/StoreScreen.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using namespace trov::assets::trovpresentables::client;
using namespace zek::assets::presentables::common::presentables;

namespace {

int32_t OwnedCountOf(const economy::IBrokerageEntry& entry) {
    const auto state = GameUIManager::Instance().Store.State();
    if (entry.Type() == "rss") {
        const auto resource = state->InventoryResources.Find(entry.ID());
        return resource ? economy::WholeQuantity(resource->Quantity()) : 0;
    }
    const auto item = entry.Type() == "itm" ? state->InventoryItems.Find(entry.ID()) : nullptr;
    return item ? economy::WholeQuantity(static_cast<double>(item->Quantity())) : 0;
}

/// The title and the description: the offer's own, or those of what is in it.
std::pair<std::string, std::string> TextsOf(const economy::OfferInstance& offer) {
    const auto& items = offer.ItemsPresentationEntryList;
    std::pair<std::string, std::string> texts;
    if (items && !items->empty()) texts = {items->front()->Title, items->front()->Description};
    if (const auto own = offer.TryGetPresentable<NameDescriptionIconPresentable>()) {
        if (const std::string name = Name(*own); !name.empty()) texts.first = name;
        texts.second = Description(*own);
    }
    return texts;
}

/// The phone's store sells one piece at a time.
bool CanPurchaseMultiple(const economy::OfferInstance& offer) {
    return offer.Asset().allow_multiple_purchases() &&
           std::ranges::none_of(offer.Pricings, &economy::Pricing::IsRealMoney);
}

}  // namespace

void StoreScreen::OnOfferCardSelected(const OfferPtr& offer) {
    const auto& asset = offer->Asset();
    if (!asset.has_offer() || asset.offer_instance_id().empty()) {
        return engine::Log::Error("OfferInstance is invalid");
    }
    if (asset.num_available() == 0) return;
    const auto& pricings = offer->Pricings;
    if (pricings.empty()) {
        ModalUtils::Inform(StoreStrings::ConnectionFailedTitle,
                           StoreStrings::ConnectionFailedDescription);
    } else if (pricings.size() == 1 && pricings.front()->IsFree()) {
        PurchaseOffer(offer, pricings.front(), 1);
    } else if (asset.items().entries_size() != 1 ||
               StoreUtils::IsCharacterReward(
                   economy::BrokerageEntryAsset({offer, &asset.items().entries(0)}))) {
        ShowBundleOfferConfirmationModal(offer);
    } else {
        ShowModalConfirmation(offer);
    }
}

void StoreScreen::ShowModalConfirmation(const OfferPtr& offer) {
    const auto& asset = offer->Asset();
    const economy::BrokerageEntryAsset entry({offer, &asset.items().entries(0)});
    const StoreListItemData item = StoreListItemFactory::ConvertFromOffer(offer);
    const auto data = std::make_shared<ModalPurchaseConfirmationScreenData>();
    data->OfferRewards = item.OfferCardData.OfferRewards;
    std::tie(data->Title, data->Description) = TextsOf(*offer);
    data->OwnedCount = OwnedCountOf(entry);
    data->AvailableCount = asset.num_available();
    data->Quantity = economy::WholeQuantity(entry.Q());
    data->AddressableIconName = item.Icon.empty() ? "icon-placeholder-light" : item.Icon;
    data->ButtonData = GetOfferButtons(offer);
    data->CanPurchaseMultiple = CanPurchaseMultiple(*offer);
    data->HasPurchaseLimit = asset.num_available() > 0;
    data->IsSaved = asset.is_saved();
    data->StorePurchaseCallback =
        WhileAlive(*this, [this, offer](int32_t quantity, const auto& pricing) {
            PurchaseOffer(offer, pricing, quantity);
        });
    ScreenManager::Instance()->ShowOverlay<ModalPurchaseConfirmation>(data);
}

void StoreScreen::ShowBundleOfferConfirmationModal(const OfferPtr& offer) {
    const StoreListItemData item = StoreListItemFactory::ConvertFromOffer(offer);
    const OfferCardData& card = item.OfferCardData;
    const auto data = std::make_shared<BundleOfferModalScreenData>();
    data->Title = card.Title;
    data->Subtitle = card.Subtitle;
    data->SubtitleType = card.SubtitleType;
    data->Rarity = card.Rarity;
    data->Description = item.Description;
    data->AvailableCount = offer->Asset().num_available();
    data->HasPurchaseLimit = offer->Asset().num_available() > 0;
    data->OfferRewards = card.OfferRewards;
    data->IsPinnable = card.Pinnable;
    data->IsSaved = card.Saved;
    if (const auto& hero = item.OfferCharacterData) {
        data->CharacterTemplateId = hero->CharacterTemplateID();
        data->CosmeticPresentable = hero->CosmeticPresentable;
        data->ShowRole = hero->ShowRole();
    }
    data->ButtonData = GetOfferButtons(offer);
    data->StorePurchaseCallback =
        WhileAlive(*this, [this, offer](int32_t quantity, const auto& pricing) {
            PurchaseOffer(offer, pricing, quantity);
        });
    data->BackgroundAddress =
        StoreUtils::GetAssetOverride(*offer, ASSET_OVERRIDE_TYPE_MODAL_BACKGROUND);
    data->TimerData = item.ExpiryData;
    ScreenManager::Instance()->ShowOverlay<BundleOfferModal>(data);
}

PricingButtons StoreScreen::GetOfferButtons(const OfferPtr& offer) {
    PricingButtons buttons;
    for (auto pricing = offer->Pricings.rbegin(); pricing != offer->Pricings.rend(); ++pricing) {
        PricingButtonData& button = buttons.emplace_back();
        button.Label = (*pricing)->IsFree() ? CommonStrings::ClaimText : StoreStrings::Buy;
        button.OfferPricing = *pricing;
        if (const auto cost = StoreListItemFactory::CreateCostData(**pricing, 1)) {
            button.CostData = cost->Cost;
        }
    }
    return buttons;
}

void StoreScreen::PurchaseOffer(const OfferPtr& offer, const economy::PricingPtr& pricing,
                                int32_t quantity) const {
    TrovOfferMessage message(TrovOfferMessage::OfferType::Purchase, Data()->Context, offer,
                             pricing->ID(), quantity);
    message.Callback = [](bool succeeded) {
        if (!succeeded) return;
        GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::OfferPurchaseComplete));
    };
    GameUIManager::SendUIMessage(std::move(message));
}

}  // namespace ui
