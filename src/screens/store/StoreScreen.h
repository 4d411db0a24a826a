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
    std::string StoreTabId;  ///< the selected tab; empty for the first one
    std::string OfferId;     ///< the offer named by a link, if any; the screen doesn't select it
    /// The scroll positions of the tabs.
    std::map<std::string, float> ScrollOffsets;
};

/// The store: the tabs in a `TabMenu`, and the offers of the selected one in a `ScrollView` that is
/// scaled to fit "store-screen__content".
class StoreScreen : public Screen<StoreScreenData> {
public:
    /// Selects a tab. If it is selected already, its offers are fetched again. Unknown IDs are
    /// ignored.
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
    /// Returns the modal that asks about `_askedOffer`, or null if it has closed.
    ScreenBase* AskingModal() const;
    void FollowAskedOffer();
    PricingButtons GetOfferButtons(const OfferPtr& offer);
    void SaveOffer(const OfferPtr& offer);
    void ConfirmSaveOffer(const OfferPtr& offer) const;
    void ShowReplaceOfferModal(const OfferPtr& existing, const OfferPtr& offer);

    StoreTabs _tabs;
    economy::StoreTabInstancePtr _offers;  // null until the tab's offers are known
    toolkit::ItemPtr _showOffers;          // combines all changes of a frame
    std::optional<float> _scrollBack;      // until the new offers are laid out
    Animation _coming{*this};
    base::Subscription _following, _refresh;
    // The offer that the player is asked to buy, and the data of the modal that asks.
    OfferPtr _askedOffer;
    std::weak_ptr<ScreenData> _question;
};

}  // namespace ui
