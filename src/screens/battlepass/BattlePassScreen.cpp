/*
 * Shows a season as a horizontal track of level columns, with buttons to claim rewards and to buy.
 * A pass from the store enters through ShowPass, which rebuilds the track only when the season's
 * config has changed and otherwise refreshes progress, cards and buttons. Scrolling and layout
 * lead to FollowScroll, which creates the columns around the viewport and picks the reward for the
 * fixed column. Rewards load level by level and come back through ShowCards, while offers and
 * prices have their own subscriptions that end in ShowButtons. When the season ends, a notice
 * leads to the home screen.
 */
#include "screens/battlepass/BattlePassScreen.h"

#include <cmath>

#include "base/Equal.h"
#include "economy/offers/OffersManager.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "screens/battlepass/BattlePassSideMenu.h"
#include "screens/battlepass/ModalUnlockLevels.h"
#include "screens/home/HomeMenuScreen.h"
#include "screens/store/BundleOfferModal.h"
#include "screens/store/StoreListItem.h"
#include "toolkit/controls/ScrollView.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/drawers/SideDrawerHeroInfo.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/banners/BannerContents.h"
#include "ui/widgets/banners/ScreenBanner.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

using economy::OffersManager;
using pursuits::BattlepassesManager;
using pursuits::BattlepassPtr;
using Message = TrovBattlepassMessage;
using Messages = Message::BattlepassType;

BattlePassScreenData::BattlePassScreenData() {
    BgType = TrovBackgroundType::GACHA_REGULAR;
    HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = BattlePassStrings::BattlePassText;
    HeaderData = std::make_shared<TrovHeaderData>(*HeaderState, ResourceBarState::Hidden);
    OnBackOverride = BattlePassScreen::GoBack;
}

// Being static, it needs no living screen, so the season-end notice can keep it as a callback
// after the track has closed. Without a screen manager it does nothing.
void BattlePassScreen::GoBack() {
    auto* const screens = ScreenManager::Instance();
    if (!screens) return;
    screens->ClearToScreen<HomeMenuScreen>();
    // Overlays opened by this screen may still be open when the season ends.
    for (const std::string& id :
         {ScreenManager::IdOf<ModalUnlockLevels>(), ScreenManager::IdOf<BundleOfferModal>(),
          ScreenManager::IdOf<SideDrawerHeroInfo>()}) {
        if (screens->IsShowing(id)) screens->CloseOverlay(id);
    }
}

// The order matters: the pass is followed last, because ShowPass uses the track and all three
// buttons and may be called as soon as the subscription exists.
void BattlePassScreen::Bind() {
    _track = &MustQ<toolkit::ScrollView>(*this, "bp-screen__list-view");
    WriteText(*this, "bp-screen__premium-label", BattlePassStrings::PremiumText);
    WriteText(*this, "bp-screen__free-label", BattlePassStrings::FreeText);
    WriteText(*this, "bp-screen__complete-message", BattlePassStrings::CompleteText);
    // For a season without levels FollowScroll returns early and doesn't get to ShowChase, so
    // these two stay as they are set here.
    for (const char* const part :
         {"bp-screen__complete-message-container", "bp-screen__chase-column-container"}) {
        ui::Hide(Q(part));
    }

    auto& buttons = MustQ<StandardButtonRow>(*this, "bp-screen__button-container");
    buttons.ClearButtons();
    _unlock = buttons.AddButton(
        StandardButtonStyle::Primary, BattlePassStrings::UnlockPremiumText,
        [this] { AskForPremium(); }, StandardButtonSize::Large);
    _unlock->SetName("battle-pass__premium-button");
    _claim = buttons.AddButton(
        StandardButtonStyle::Secondary, CommonStrings::ClaimAllText,
        [] { return GameUIManager::Ask(Message(Messages::ClaimAll)); }, StandardButtonSize::Large);
    _claim->SetName("battle-pass__claim-button");
    _addLevels = &MustQFromInstance<StandardButton>(*this, "bp-screen__add-level-button");
    _addLevels->SetUp(StandardButtonStyle::Tertiary, "", [this] { return AskForLevels(); })
        ->SetIcon("icon-plus");
    ShowButtons();

    Subs.Add(_track->HorizontalScroller().On<toolkit::ChangeEvent<float>>([this](auto&) {
        // While an offset waits to be restored, the new columns may not be laid out and the
        // scroller can report a position that isn't the player's. Recording it would lose the
        // saved offset.
        if (!_scrollBack) Data()->ScrollOffset = _track->ScrollOffset().x;
        FollowScroll();
    }));
    for (Element* const part : {static_cast<Element*>(_track), &_track->ContentContainer()}) {
        Subs.Add(part->On<toolkit::GeometryEvent>([this](auto&) {
            // The exchange empties _scrollBack before SetScrollOffset runs, so a change event
            // caused by that call is recorded as the current position again.
            if (_scrollBack && !_places.empty()) {
                _track->SetScrollOffset({*std::exchange(_scrollBack, {}), 0});
            }
            FollowScroll();
        }));
    }
    Subs.Add(
        BattlePassTrack::Follow().Subscribe([this](const BattlepassPtr& pass) { ShowPass(pass); }));
}

void BattlePassScreen::Dispose() {
    for (base::Subscription* const each : {&_offers, &_prices, &_end}) each->End();
    Screen::Dispose();
}

// --- The track.

void BattlePassScreen::ShowPass(const BattlepassPtr& pass) {
    // Before the first pass, null just means that there is nothing to show yet. After one has been
    // shown, it counts as the season's end.
    if (!pass) {
        if (_pass) EndSeason();
        return;
    }
    _pass = pass;
    // A new pass may differ only in its progress. Comparing the configs by content then keeps the
    // columns, their loaded rewards and the scroll position.
    if (!_config || !base::SameMessage(*_config, *pass->Data())) {
        _config = pass->Data();
        BuildTrack();
        FollowPrices();
        BattlePassSideMenu::Open();
    }
    FollowEnd();
    ShowProgress();
    ShowButtons();
}

// Creates an empty frame for each level and the bars between them, and leaves the columns to
// FollowScroll. Clearing _places also makes the weak pointers of outstanding requests expire, and
// resetting _chase drops an index that belonged to the former levels.
void BattlePassScreen::BuildTrack() {
    using namespace trov::assets::trovpresentables::client;
    const std::string pose =
        StoreUtils::GetAssetOverride(_config->presentables(), ASSET_OVERRIDE_TYPE_POSE);
    if (auto* const hero = Q<TrovImage>("bp-screen__featured-hero")) hero->SetImageOrNone(pose);

    Element& columns = MustQ(*this, "bp-screen__column-container");
    Element& bars = MustQ(*this, "bp-screen__track-container");
    columns.Clear();
    bars.Clear();
    _places.clear();
    _chase.reset();
    _scrollBack = Data()->ScrollOffset;
    const auto addBar = [&bars](const char* className) {
        Element& instance = AddInstance(bars, "BattlePassProgressBar");
        instance.AddClass(className);
        return instance.Q<BattlePassProgressBar>();
    };
    // This bar leads to the first level and stays full, as it isn't in _places. With the last
    // level having none, 10 levels get 1 + 9 = 10 bars.
    addBar("bp-screen__track-progress-bar-first")->SetCurrentProgress(1);
    for (const auto& level : _config->levels()) {
        const auto frame = std::make_shared<Element>();
        frame->AddClass("bp-screen__track-column");
        columns.Add(frame);
        _places.push_back(std::make_shared<Place>(Place{.Frame = frame.get()}));
        if (level.level() >= _config->max_level()) continue;
        _places.back()->Behind = addBar("bp-screen__track-progress-bar");
    }
    LetColumnsIn();
}

void BattlePassScreen::ShowProgress() {
    for (int place = 0; place < std::ssize(_places); ++place) {
        const Place& at = *_places[place];
        if (at.Behind) {
            at.Behind->SetCurrentProgress(
                BattlePassTrack::ProgressBehind(*_pass, _config->levels(place).level()));
        }
        if (at.Column) ShowCards(place);
    }
    FollowScroll();
}

// Creates the missing columns from one viewport width before the visible part to one after it, and
// keeps those already made. With a viewport of 1280, columns of 86 and offset 0, the places run
// from max(-14, 0) = 0 to 2560 / 86 = 29, capped at the last place. The division relies on all
// frames being equally wide.
void BattlePassScreen::FollowScroll() {
    if (_places.empty() || !_pass) return;
    const float width = _track->Layout().width;
    const float column = _places.front()->Frame->Layout().width;
    if (!(width > 0) || !(column > 0)) return;  // not laid out yet
    const float from = _track->ScrollOffset().x, to = from + width;
    const int last = static_cast<int>(_places.size()) - 1;
    const int nearFrom = std::max(static_cast<int>((from - width) / column), 0);
    const int nearTo = std::min(static_cast<int>((to + width) / column), last);
    for (int place = nearFrom; place <= nearTo; ++place) {
        Place& at = *_places[place];
        if (at.Column) continue;
        Element& instance = AddInstance(*at.Frame, "BattlePassColumn");
        instance.AddClass("flex-grow");
        at.Column = &MustQ<BattlePassColumn>(instance);
        ShowCards(place);
    }
    // The search starts at the first place wholly outside the view. In the example above, 1280 /
    // 86 = 14.9 rounds up to 15, since place 14 is still partly visible.
    ShowChase(BattlePassTrack::ChaseFrom(*_pass, static_cast<int>(std::ceil(to / column))));
}

// Without a place, or with the one already shown, only the visibility changes. _chase has to be
// set before the call of ShowCards, which compares it with the place to decide whether to fill the
// fixed column.
void BattlePassScreen::ShowChase(std::optional<int> place) {
    const bool isComplete = BattlePassTrack::IsComplete(*_pass);
    SetVisible(Q("bp-screen__complete-message-container"), isComplete);
    SetVisible(Q("bp-screen__chase-column-container"), !isComplete && place);
    if (!place || place == _chase) return;
    const bool isFirst = !_chase;
    _chase = place;
    ShowCards(*place);
    Element* const column = Q("bp-screen__chase-column");
    if (column && !isFirst) {
        _animChase.Begin()->Insert(0, MarbolenTween::ScaleXFromTo(*column, 0, 1, 0.25f));
    }
}

/// Updates the cards of a level in its column, and in the fixed column if that shows the same
/// level.
void BattlePassScreen::ShowCards(int place) {
    const Place& at = *_places[place];
    // The first call for a place starts loading its rewards; until they arrive the column has just
    // its level. The states are computed from _pass on every call, so a claim shows without
    // loading again.
    if (!at.Data) AskForCards(place);
    BattlePassColumnData column =
        at.Data ? *at.Data : BattlePassColumnData{_config->levels(place).level()};
    column.TrackState = BattlePassTrack::ColumnState(*_pass, place);
    for (const auto& [card, track] :
         {std::pair(&column.PremiumCardData, BattlePassTrackType::Premium),
          std::pair(&column.FreeCardData, BattlePassTrackType::Free)}) {
        if (*card) (*card)->State = BattlePassTrack::CardState(*_pass, place, track);
    }
    if (at.Column) at.Column->SetData(column);
    auto* const chase = TryQFromInstance<BattlePassColumn>(*this, "bp-screen__chase-column");
    if (chase && _chase == place) chase->SetData(column);
}

// IsAsked is set before the request starts, so later calls from ShowCards don't start another. The
// callback holds the Place weakly: an answer for a track that has been replaced is dropped and
// can't end up in the new level at the same index.
void BattlePassScreen::AskForCards(int place) {
    if (std::exchange(_places[place]->IsAsked, true)) return;
    base::FireAndForget<BattlePassColumnData>(
        BattlePassTrack::ColumnOf(_pass, place), {},
        WhileAlive(*this, [this, place,
                           at = std::weak_ptr(_places[place])](const BattlePassColumnData& column) {
            const auto known = at.lock();  // null if the track has been rebuilt since
            if (!known) return;
            known->Data = column;
            ShowCards(place);
        }));
}

/// Reveals the visible columns one after the other. The others are already in place when the player
/// scrolls to them.
void BattlePassScreen::LetColumnsIn() {
    constexpr int most = 8;
    // The new frames may have no layout yet, so the column width is a constant here and has to
    // match the real one. An offset of 430 gives place 5, and places 5 to 12 come in, the last one
    // 7 * 0.04 = 0.28 s after the first.
    const int first = static_cast<int>(Data()->ScrollOffset / 86);
    const auto coming = _animColumns.Begin();
    coming->FillsBackwards = true;
    for (int i = 0; i < most && first + i < std::ssize(_places); ++i) {
        coming->Insert(0.04f * static_cast<float>(i),
                       MarbolenTween::ScaleFromTo(*_places[first + i]->Frame, 0.3f, 0, 1,
                                                  engine::Ease::OutBack));
    }
}

std::shared_ptr<engine::Sequence> BattlePassScreen::ShowSequence(Callback done,
                                                                 Direction direction) {
    const auto sequence = _animShow.Begin();
    sequence->OnComplete = std::move(done);
    if (Element* const hero = Q("bp-screen__featured-hero")) {
        sequence->Insert(0, MarbolenTween::TranslateXFromTo(*hero, toolkit::Length(-160),
                                                            toolkit::Length(0), 0.5f));
        sequence->Insert(0, MarbolenTween::FadeFromTo(*hero, 0, 1, 0.3f));
    }
    return sequence;
}

// --- Buttons and purchases.

void BattlePassScreen::ShowButtons() {
    // The pass, the offer and the prices arrive in any order and each leads here, so every button
    // checks all that it depends on.
    const bool hasOffer = _pass && _offer && !_pass->PremiumUnlocked();
    _unlock->GetOrCreateData()->SetIsVisible(hasOffer);
    const auto claim = _claim->GetOrCreateData();
    claim->SetIsVisible(_pass && _pass->UnclaimedLevels().HasUnclaimedLevels());
    const auto* const passes = GameUIManager::ManagerOfType<BattlepassesManager>();
    // Zero keeps the general label. A limit of 5 gives "CLAIM 5 LEVELS", so the player can see
    // that one press won't claim everything.
    const uint32_t most = passes ? passes->NumLevelsForClaimAll() : 0;
    claim->SetLabelText(most == 0 ? std::string(CommonStrings::ClaimAllText)
                                  : StringUtils::Format(BattlePassStrings::ClaimNLevels, most));
    const auto add = _addLevels->GetOrCreateData();
    add->SetIsVisible(_pass && !_levelPrices.empty());
    add->SetIsEnabled(_pass && !BattlePassTrack::IsMaxLevel(*_pass));
}

// Forgets the former season's offer and prices first, so ShowButtons hides both purchases until
// new ones arrive. Without a premium offer ID no offer is followed and the premium button stays
// hidden.
void BattlePassScreen::FollowPrices() {
    _offer = nullptr;
    _levelPrices.clear();
    auto* const offers = GameUIManager::ManagerOfType<OffersManager>();
    const std::string& offer = _pass->PremiumOfferId();
    _offers.End();
    if (offers && !offer.empty()) {
        OffersManager::OfferContext context;
        context.set_source(Id());
        _offers = offers->ObserveOfferInstances(context, offer, _pass->BattlepassStoreTabId())
                      .ObserveOnMainThread()
                      .Subscribe([this](const std::vector<economy::OfferInstancePtr>& instances) {
                          _offer = instances.empty() ? nullptr : instances.front();
                          ShowButtons();
                      });
    }
    const auto* const store = GameUIManager::ManagerOfType<economy::GamestoreManager>();
    _prices.End();
    if (!store) return;
    _prices =
        store
            ->ObservePricingsForEntry(pursuits::BattlepassConstants::BattlepassAddLevelBrokerType,
                                      _pass->BattlepassID())
            .ObserveOnMainThread()
            .Subscribe([this](const economy::GamestoreManager::Prices& prices) {
                _levelPrices = prices.Entities();
                ShowButtons();
            });
}

void BattlePassScreen::AskForPremium() {
    if (!_offer) return;
    const auto data = MakeBundleOfferData(_offer);
    data->AvailableCount = 1;
    // The callbacks capture values and not the screen, since the modal may still be open when the
    // track has closed.
    data->StorePurchaseCallback = [offer = _offer, source = Id()](
                                      int32_t, const economy::PricingPtr& pricing) {
        Message message(Messages::UnlockPremium, [](bool succeeded) {
            if (!succeeded) return;
            ScreenManager::Instance()->ShowOverlay<ScreenBanner>(
                std::make_shared<TitleBannerScreenData>(BattlePassStrings::PremiumUnlocked));
        });
        const auto context = std::make_shared<OffersManager::OfferContext>();
        context->set_source(source);
        message.OfferContext = context;
        message.OfferInstance = offer;
        message.Pricing = pricing;
        GameUIManager::SendUIMessage(std::move(message));
    };
    ScreenManager::Instance()->ShowOverlay<BundleOfferModal>(data);
}

// At level 4 of 10 the player can buy 6 levels; at level 9 just 1, so CanPurchaseMultiple is
// false. What follows the co_await uses only locals and the screen manager, and so doesn't depend
// on the members of this screen.
base::Task<> BattlePassScreen::AskForLevels() {
    const auto pass = _pass;
    if (!pass || BattlePassTrack::IsMaxLevel(*pass)) co_return;
    const auto data = std::make_shared<ModalUnlockLevelsScreenData>();
    data->StartingLevel = static_cast<int32_t>(pass->Progress().Level);
    data->AvailableCount = static_cast<int32_t>(pass->Data()->max_level()) - data->StartingLevel;
    data->CanPurchaseMultiple = data->AvailableCount > 1;
    data->ButtonData = co_await ModalUnlockLevels::ButtonsFor(_levelPrices);
    data->GameStorePurchaseCallback = [](const economy::GamestoreManager::PricePtr& price,
                                         int32_t quantity) {
        Message message(Messages::UnlockLevels);
        message.Price = price;
        message.Quantity = quantity;
        GameUIManager::SendUIMessage(std::move(message));
    };
    ScreenManager::Instance()->ShowOverlay<ModalUnlockLevels>(data);
}

// --- The season's end.

void BattlePassScreen::FollowEnd() {
    _end = AvailabilityWindow{.EndAt = _pass->EndDate()}.Observe().Subscribe(
        [this](AvailabilityState state) {
            if (state == AvailabilityState::Ended) EndSeason();
        });
}

// Both the end date and the loss of the active pass lead here, in either order. _isOver is never
// reset, so a screen gives the notice once.
void BattlePassScreen::EndSeason() {
    if (!std::exchange(_isOver, true)) TellEnd();
}

void BattlePassScreen::TellEnd() {
    const auto data = std::make_shared<ModalConfirmationScreenData>();
    data->Title = BattlePassStrings::SeasonEndTitleText;
    data->Description = BattlePassStrings::SeasonEndDescText;
    data->ConfirmButtonText = BootStrings::Confirm;
    data->IncludeCloseButton = data->IncludeCancelButton = false;
    // With no close or cancel button, and closing treated as confirming, leaving the notice leads
    // to GoBack.
    data->ClosingConfirms = true;
    data->IsInSnapshots = false;
    data->OnConfirmClicked = GoBack;
    ModalUtils::Ask(data);
}

}  // namespace ui
