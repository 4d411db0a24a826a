#pragma once

#include "screens/store/PricingButtonData.h"
#include "screens/store/StoreListItem.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace monetization::assets::offers::client {
class StoreTab;
}

namespace ui {

struct StoreScreenData : ScreenData {
    using OfferContext = monetization::assets::offers::common::OfferContext;

    explicit StoreScreenData(OfferContext context = {}, std::string storeTabId = {},
                             std::string offerId = {});

    OfferContext Context;    ///< what brought the player here
    std::string StoreTabId;  ///< the chosen tab; empty for the first one
    std::string OfferId;     ///< the offer for which the player has come, if any
    /// Where the player left each tab.
    std::map<std::string, float> ScrollOffsets;
};

/// The store: its tabs in a `TabMenu`, and the offers of one of them in a `ScrollView`, which grows
/// with the room in "store-screen__content".
class StoreScreen : public Screen<StoreScreenData> {
public:
    /// Has the present one fetched anew. One that there isn't changes nothing.
    void SelectTab(std::string id);

protected:
    void Bind() override;
    void Dispose() override;

private:
    using OfferPtr = economy::OfferInstancePtr;
    using StoreTab = monetization::assets::offers::client::StoreTab;
    using StoreTabs = std::vector<std::shared_ptr<const StoreTab>>;

    void ShowTabs(StoreTabs tabs);
    void FetchOffers();
    void FollowOffers();
    void RefreshInTime();
    void ShowOffers();
    void FitRow();
    void ScrollBack();

    void OnOfferCardSelected(const OfferPtr& offer);
    void AskBeforePurchase(const OfferPtr& offer);
    ScreenDataPtr ShowModalConfirmation(const OfferPtr& offer);
    ScreenDataPtr ShowBundleOfferConfirmationModal(const OfferPtr& offer);
    /// None once the player has answered.
    ScreenBase* AskingModal() const;
    void FollowAskedOffer();
    PricingButtons GetOfferButtons(const OfferPtr& offer);
    void SaveOffer(const OfferPtr& offer);
    void ConfirmSaveOffer(const OfferPtr& offer) const;
    void ShowReplaceOfferModal(const OfferPtr& existing, const OfferPtr& offer);

    StoreTabs _tabs;
    economy::StoreTabInstancePtr _offers;  // null until the tab's are known
    toolkit::ItemPtr _showOffers;          // once for all changes of a frame
    std::optional<float> _scrollBack;      // until the new offers have their places
    Animation _coming{*this};
    base::Subscription _following, _refresh;
    // The offer about which the player is asked, and the modal that does so.
    OfferPtr _askedOffer;
    std::weak_ptr<ScreenData> _question;
};

}  // namespace ui
