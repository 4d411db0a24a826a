/*
 * Fills a group of offers with its heading, columns of cards, an info button and a countdown.
 * SetData keeps a copy of the data, because the info button and the timer read it after SetData
 * has returned. The countdown starts in Count, which needs both the data and an attached element,
 * so SetData and OnAttach each call it.
 */
#include "screens/store/OfferCardGroup.h"

#include "screens/store/OfferCard.h"
#include "screens/store/SideDrawerRandomizedStore.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

void OfferCardGroup::SetData(const OfferCardGroupData& data, const OfferSelected& offerSelected) {
    _data = data;
    WriteText(*this, "heading", data.CategoryHeading);
    if (Element* const info = Q("info-button")) {
        SetVisible(info, data.GroupItems != nullptr);
        _info.SetTarget(info);
        // ShowPossibleOffers dereferences GroupItems, which holds because the button is hidden for
        // a group without them.
        _info.OnClick = [this] { ShowPossibleOffers(); };
    }
    Element& holder = MustQ(*this, "column-container");
    holder.Clear();
    for (const StoreListColumnData& column : data.Columns) {
        const auto element = std::make_shared<Element>();
        element->AddClass("offer-group__column");
        for (const StoreListItemData& item : column) {
            // The callback holds its own copies of the handler and the offer, so it doesn't depend
            // on the arguments of SetData.
            AddOfferCard(*element, item).ButtonCallback =
                [offerSelected, offer = item.OfferInstance] { offerSelected(offer); };
        }
        holder.Add(element);
    }
    // Before attachment this is left to OnAttach.
    if (IsAttached()) Count();
}

void OfferCardGroup::ShowPossibleOffers() {
    ScreenManager::Instance()->ShowOverlay<SideDrawerRandomizedStore>(
        std::make_shared<SideDrawerRandomizedStoreData>(StoreStrings::PossibleOffersTitle,
                                                        StoreStrings::PossibleOffersDesc,
                                                        _data.GroupItems->BrokerageEntries()));
}

void OfferCardGroup::Count() {
    // An expiration takes precedence over a refresh time. With neither, the timer is hidden.
    const auto& end = _data.GroupExpiration ? _data.GroupExpiration : _data.GroupRefresh;
    SetVisible(Q("timer-container"), end.has_value());
    auto* const label = Q<toolkit::Label>("timer-label");
    if (!end || !label) return;
    WriteText(*this, "timer-prefix",
              _data.GroupExpiration ? std::string(CommonStrings::TimerExpiresPrefix)
                                    : StringUtils::Format(StoreStrings::RefreshesIn, ""));
    // Replaces the countdown of an earlier call, so that two don't run for one label.
    _countdown.emplace(*label);
    _countdown->Start(*end);
}

void OfferCardGroup::Dispose() {
    _countdown.reset();
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
