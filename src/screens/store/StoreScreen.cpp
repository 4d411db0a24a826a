/*
 * Shows the tabs of the store with the offers of the selected one, and keeps both current while
 * the screen is open. Bind subscribes to the tabs, ShowTabs chooses which of them to select, and
 * SelectTab both fetches its offers and subscribes to them. The offers that arrive are kept in
 * `_offers`, from which ShowOffers rebuilds the row, so it must not run while that is null. The
 * selected tab and the scroll positions live in the screen's data. A timer fetches the offers
 * again when they are due to change.
 */
#include "screens/store/StoreScreen.h"

#include <algorithm>

#include "economy/offers/OffersManager.h"
#include "screens/store/OfferCardGroup.h"
#include "toolkit/controls/ScrollView.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "ui/widgets/menus/TabMenu.h"

namespace ui {

using namespace std::chrono_literals;
using namespace trov::assets::trovpresentables::client;
using economy::OffersManager;

namespace {

constexpr float BaseContentHeight = 278, MaxContentScale = 2, ContentFillRatio = 0.9f;

/// How long to wait after the offers were due to change, and before retrying if they couldn't be
/// fetched.
constexpr base::Ticks RefreshDelay = 1s, RetryDelay = 30s;

// Falls back to the ID, so that a tab without a translated label still has a caption: "daily"
// becomes "DAILY".
std::string LabelOf(const monetization::assets::offers::client::StoreTab& tab) {
    const std::string& label = tab.label().translated();
    return label.empty() ? StringUtils::ToUpper(tab.id()) : label;
}

}  // namespace

StoreScreenData::StoreScreenData(OfferContext context, std::string storeTabId, std::string offerId)
    : Context(std::move(context)), StoreTabId(std::move(storeTabId)), OfferId(std::move(offerId)) {
    HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderData = std::make_shared<TrovHeaderData>(*HeaderState, ResourceBarState::Currencies);
    HeaderTitle = "ID_COMMON_TITLES_BASE_STORE";
    BgType = TrovBackgroundType::ABSTRACT;
}

void StoreScreen::Bind() {
    auto* const offers = GameUIManager::ManagerOfType<OffersManager>();
    if (!offers) return;
    offers->SetStoreScreenVisible(true);

    auto& row = MustQ<toolkit::ScrollView>(*this);
    // Starts out paused because ShowOffers dereferences `_offers`, which is null until
    // FollowOffers receives something. FollowOffers then wakes it with ExecuteLater.
    _showOffers = Schedule([this](auto) { ShowOffers(); });
    _showOffers->Pause();
    Subs.Add(MustQ(*this, "store-screen__content").On<toolkit::GeometryEvent>([this](auto&) {
        FitRow();
    }));
    Subs.Add(row.ContentContainer().On<toolkit::GeometryEvent>([this](auto&) { ScrollBack(); }));
    Subs.Add(row.HorizontalScroller().On<toolkit::ChangeEvent<float>>([this, &row](auto&) {
        // While a position is being restored, the scroller moves because of the rebuilt row rather
        // than the player, and recording that would overwrite the position to restore.
        if (!_scrollBack) Data()->ScrollOffsets[Data()->StoreTabId] = row.ScrollOffset().x;
    }));
    // Replacing the tabs would lose a tap on one of them, so ignore those that haven't changed.
    Subs.Add(offers->StoreTabs()
                 .Select([](const auto& tabs) { return tabs.Entities(); })
                 .DistinctUntilChanged()
                 .ObserveOnMainThread()
                 .Subscribe([this](const StoreTabs& tabs) { ShowTabs(tabs); }));
}

void StoreScreen::Dispose() {
    if (auto* const offers = GameUIManager::ManagerOfType<OffersManager>()) {
        offers->SetStoreScreenVisible(false);
    }
    _following.End();
    _refresh.End();
    Screen::Dispose();
}

void StoreScreen::ShowTabs(StoreTabs tabs) {
    std::ranges::stable_sort(tabs, {}, [](const auto& tab) { return tab->sort_order(); });
    _tabs = std::move(tabs);
    std::vector<TabMenuItemData> items;
    for (const auto& tab : _tabs) {
        items.push_back({.Label = LabelOf(*tab), .Callback = [this, id = tab->id()] {
                             if (id != Data()->StoreTabId) SelectTab(id);
                         }});
    }
    MustQ<TabMenu>(*this).SetData(items);
    if (_tabs.empty()) return;
    // The selected ID may be empty or belong to a tab that has gone; then the first tab in sort
    // order is taken.
    const bool isKnown = std::ranges::find(_tabs, Data()->StoreTabId, &StoreTab::id) != _tabs.end();
    SelectTab(isKnown ? Data()->StoreTabId : _tabs.front()->id());
}

void StoreScreen::SelectTab(std::string id) {
    const auto tab = std::ranges::find(_tabs, id, &StoreTab::id);
    if (tab == _tabs.end()) return;
    MustQ<TabMenu>(*this).SetInitialHighlightIndex(static_cast<int>(tab - _tabs.begin()));
    const std::string background =
        StoreUtils::GetAssetOverride((*tab)->presentables(), ASSET_OVERRIDE_TYPE_BACKGROUND);
    ScreenManager::Instance()->SetBackgroundType(
        background.empty() ? TrovBackgroundType::ABSTRACT : background, ScreenDirection::Forward);
    // Stores the new ID and compares the old one with it. On a real change the row and `_offers`
    // are emptied, so that the next offers count as new, and a rebuild still pending for the old
    // tab is paused, as it would dereference null. The modal closes since its offer belongs to the
    // tab being left.
    if (std::exchange(Data()->StoreTabId, id) != id) {
        MustQ<toolkit::ScrollView>(*this).Clear();
        _offers = nullptr;
        _showOffers->Pause();
        if (auto* const modal = AskingModal()) ScreenManager::Instance()->RemoveOverlay(*modal);
    }
    FetchOffers();
    FollowOffers();
}

void StoreScreen::FetchOffers() {
    MustQ<FetchedContent>(*this).Fetch(
        [context = Data()->Context, id = Data()->StoreTabId] {
            return GameUIManager::ManagerOfType<OffersManager>()->GetOffers(context, id);
        },
        [](const economy::StoreTabInstancePtr& tab) { return tab && !tab->OfferGroups.empty(); });
}

void StoreScreen::FollowOffers() {
    _following = GameUIManager::ManagerOfType<OffersManager>()
                     ->ObserveOffers(Data()->Context, Data()->StoreTabId)
                     .Subscribe([this](const economy::StoreTabInstancePtr& tab) {
                         const bool isFirst = !std::exchange(_offers, tab);
                         // If offers have appeared or disappeared since the content was fetched,
                         // its state is outdated.
                         const auto told = MustQ<FetchedContent>(*this).State();
                         const auto isTrue =
                             tab->OfferGroups.empty() ? ContentState::Empty : ContentState::Ready;
                         // A fetch that is still waiting will set the state itself. Otherwise, for
                         // example, if the state is Ready and a tab without groups arrives,
                         // fetching again turns it to Empty.
                         if (told != ContentState::Waiting && told != isTrue) FetchOffers();
                         RefreshInTime();
                         FollowAskedOffer();
                         isFirst ? ShowOffers() : _showOffers->ExecuteLater(0);
                     });
}

void StoreScreen::RefreshInTime() {
    _refresh.End();
    const auto next =
        GameUIManager::ManagerOfType<OffersManager>()->GetNextRefreshTime(Data()->StoreTabId);
    if (!next) return;
    const base::Ticks left = *next - AvailabilityWindow::ServerNow();
    // A change due in 10 s gives a timer of 11 s. One that is overdue, as after a failed fetch,
    // gives 30 s, which limits the rate of requests.
    _refresh = base::Timer(left > base::Ticks::zero() ? left + RefreshDelay : RetryDelay)
                   .ObserveOnMainThread()
                   .Subscribe([this](auto) {
                       FetchOffers();
                       RefreshInTime();  // in case the fetch fails
                   });
}

void StoreScreen::ShowOffers() {
    auto& row = MustQ<toolkit::ScrollView>(*this);
    // Must be read before the row is cleared. If the row is empty, there is nothing to replace, so
    // the offers slide in; otherwise they are swapped in place.
    const bool areNew = row.ChildCount() == 0;
    row.Clear();
    for (const OfferCardGroupData& group :
         StoreListItemFactory::GenerateStoreTabOfferData(*_offers)) {
        AddInstance<OfferCardGroup>(row).SetData(
            group, [this](const OfferPtr& offer) { OnOfferCardSelected(offer); });
    }
    if (!areNew) return;  // keep the scroll position
    // A tab without a recorded position gets 0 from the map and so starts at the left.
    _scrollBack = Data()->ScrollOffsets[Data()->StoreTabId];
    Schedule([this](auto) {
        ScrollBack();
        _scrollBack.reset();
    });
    const auto coming = _coming.Begin();
    // Columns that are still waiting for their turn hold the first values of their tweens, shifted
    // and transparent. The third one, for instance, begins at 0.08 s.
    coming->FillsBackwards = true;
    float at = 0;
    for (Element* const column : row.All<Element>({}, "offer-group__column")) {
        coming->Insert(at, MarbolenTween::TranslateXFromTo(*column, 60, 0, 0.3f));
        coming->Insert(at, MarbolenTween::FadeFromTo(*column, 0, 1, 0.2f));
        at += 0.04f;
    }
}

/// Restores the scroll position of the tab, as soon as the row is long enough.
void StoreScreen::ScrollBack() {
    if (_scrollBack) MustQ<toolkit::ScrollView>(*this).SetScrollOffset({*_scrollBack, 0});
}

void StoreScreen::FitRow() {
    Element& content = MustQ(*this, "store-screen__content");
    const toolkit::Rect room = content.Layout();
    if (!(room.width > 0 && room.height > 0)) return;
    // A room 400 high gives 360 / 278, a scale of about 1.29. Below about 309 the scale stays 1,
    // and from about 618 it stays 2.
    const float scale =
        std::clamp(room.height * ContentFillRatio / BaseContentHeight, 1.f, MaxContentScale);
    auto& row = MustQ<toolkit::ScrollView>(*this);
    row.SetTransformScale({scale, scale, 1});
    row.InlineStyle().SetWidth(room.width / scale);
    // The row extends to the edges of the screen, and its offers begin within the safe area.
    const float left = content.Parent()->ResolvedLength(toolkit::StyleProperty::PaddingLeft);
    const float right = content.Parent()->ResolvedLength(toolkit::StyleProperty::PaddingRight);
    // The negative margins cancel the parent's padding, which widens the content and so triggers
    // this method again with the final width.
    content.InlineStyle().SetMarginLeft(-left);
    content.InlineStyle().SetMarginRight(-right);
    row.ContentContainer().InlineStyle().SetPaddingLeft(left / scale);
    row.ContentContainer().InlineStyle().SetPaddingRight(right / scale);
}

}  // namespace ui
