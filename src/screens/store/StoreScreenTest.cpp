/*
 * Checks the store from the config of an offer to the tap that orders it, against a local server.
 * The tests based directly on Store need no screen: they build offers by hand or search the
 * server's assets. Those based on StoreScreenTest log in, open the screen in a TestScreens and
 * compare what it shows or what its buttons send, which is collected in `Sent`. Answers arrive
 * asynchronously, so a test has to run frames, and often poll with WaitFor, before it looks at the
 * result. Several tests replace a handler of the server to make it fail or answer differently.
 */
#include "screens/store/StoreScreen.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/offers/OffersManager.h"
#include "localserver/AssetsService.h"
#include "localserver/OffersService.h"
#include "localserver/economy.pb.h"
#include "monetization/services/offers/game/v1/offers.methods.h"
#include "platform/assets/Any.h"
#include "screens/ScreensTesting.h"
#include "screens/store/ModalNotEnoughResources.h"
#include "screens/store/ModalPurchaseConfirmation.h"
#include "screens/store/OfferCard.h"
#include "screens/store/OfferCardGroup.h"
#include "screens/store/ReplaceOfferModal.h"
#include "toolkit/controls/ScrollView.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "ui/widgets/menus/TabMenu.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {
namespace {

using namespace std::chrono_literals;
using namespace trov::assets::trovpresentables::client;
using namespace zek::assets::presentables::common::presentables;
using economy::OfferInstance, economy::OffersManager;
using platform::Parse;
using trov::assets::cosmetics::common::presentables::CosmeticPresentable;
using Presentable = zek::assets::proto2any::common::Any;

/// Uses the game's own offers.
class Store : public HeroCatalogTest {
protected:
    Store()
        : HeroCatalogTest({platform::CreateManager<OffersManager>}, {"offers", "server-offers"}) {
        client.Server.Get<localserver::OffersService>();
    }

    template <class T>
    static Presentable Says(const std::string& text) {
        // Packing into the same wrapper type lets presentables of different kinds stand in one
        // vector.
        return zek::assets::proto2any::common::Pack(Parse<T>(text));
    }

    /// Creates an offer as `OffersManager` does. `says` are its presentables.
    economy::OfferInstancePtr Make(const std::string& text, const std::vector<Presentable>& says) {
        // The offer, its pricings and its items share this message. It has to be complete before
        // they are created, since they point into it.
        auto asset = std::make_shared<OfferInstance::Message>(Parse<OfferInstance::Message>(text));
        for (const Presentable& each : says) {
            *asset->mutable_presentables()->add_sources()->mutable_data() = each;
        }
        auto& presentations = client.Get<economy::BrokeragePresentationManager>();
        // Converts a single price by wrapping it in a list of one entry. Get blocks until the
        // presentation is there, and front takes the only entry out again.
        const auto present = [&](const economy::BrokerageEntryAsset::Message& price) {
            return presentations
                .ConvertToPresentation(std::make_shared<const economy::BrokerageEntryAsset>(
                    std::make_shared<const economy::BrokerageEntryAsset::Message>(price)))
                .Get()
                ->front();
        };
        std::vector<economy::PricingPtr> pricings;
        for (const auto& pricing : asset->pricings()) {
            // The pointer to the pricing shares ownership of the whole asset, so the pricing stays
            // valid for as long as either is in use. A missing price becomes null, which the card
            // shows as free; a missing previous price means that nothing is struck through.
            pricings.push_back(std::make_shared<const economy::Pricing>(
                std::shared_ptr<const economy::Pricing::Message>(asset, &pricing),
                pricing.has_price() ? present(pricing.price()) : nullptr,
                pricing.has_prev_price() ? present(pricing.prev_price()) : nullptr));
        }
        auto items = presentations
                         .ConvertToPresentation(std::make_shared<const economy::BrokerageListAsset>(
                             std::shared_ptr<const economy::BrokerageListAsset::Message>(
                                 asset, &asset->items())))
                         .Get();
        return std::make_shared<const OfferInstance>(asset, std::move(pricings), std::move(items));
    }
};

/// Describes an offer as its card shows it.
std::string Describe(const StoreListItemData& item) {
    // Values that are the default, such as the state Available or an unspecified rarity, are left
    // out, so that an expected text names just what the config of its offer brings about.
    const OfferCardData& card = item.OfferCardData;
    std::string text(base::TextOf(card.Size));
    const auto add = [&](const std::string& word) {
        if (!word.empty()) text += " " + word;
    };
    if (card.State != OfferCardState::Available) add(std::string(base::TextOf(card.State)));
    add(card.LockedMessage);
    add(card.Title);
    if (!card.Subtitle.empty()) {
        add(std::string(base::TextOf(card.SubtitleType)) + ":" + card.Subtitle);
    }
    if (card.AvailableCount) add("left:" + std::to_string(*card.AvailableCount));
    if (card.Rarity != Rarity::Unspecified) add(std::string(base::TextOf(card.Rarity)));
    if (card.IsFeatured) add("bordered");
    if (card.IsFree) add("free");
    // A reduced price reads "1,500<2,000", with the price to pay first and the struck-through one
    // after it.
    for (const auto& price : {item.OfferCostData.PrimaryCost, item.OfferCostData.SecondaryCost}) {
        if (!price) continue;
        add(price->Cost.Cost + (price->StrikethroughPrice.empty() ? "" : "<") +
            price->StrikethroughPrice);
    }
    for (const auto& label : {item.MarketingLabelData, item.DiscountData}) {
        if (label) add("[" + label->Title + label->Subtitle + "]");
    }
    // A hero takes the place of the quantity and the icon. The wording for a costume depends on
    // ShowRole, which is false for costumes.
    if (const auto& hero = item.OfferCharacterData) {
        add(hero->CharacterTemplateID() + (hero->ShowRole() ? "" : "'s other look"));
    } else {
        add(std::to_string(item.Quantity) + "x" + item.Icon);
    }
    return text;
}

TEST_F(Store, CardsShowTheConfigOfAnOffer) {
    // The text ends with a closing brace, so more fields can be appended to it without a
    // separator, as the cases below do.
    const std::string heal =
        "offer {} items {entries {type: 'itm' i_d: 'consumable/healing' quantity: '3'}}";
    const std::string two =
        "offer {} items {entries {type: 'rss' i_d: 'currency/sc' quantity: '900'}"
        "entries {type: 'itm' i_d: 'cxp/small' quantity: '2'}}";
    // A `before` of 0 stands for no previous price, so that field is left out of the text.
    const auto price = [](int coins, int before = 0) {
        const auto entry = [](int q) {
            return " {type: 'rss' i_d: 'currency/sc' quantity: '" + std::to_string(q) + "'}";
        };
        return " pricings {price" + entry(coins) + (before ? " prev_price" + entry(before) : "") +
               "}";
    };
    // The second case has pricings of 1, nothing, 2 and 3. The one without a price only sets
    // "free", and 1 and 2 fill the two places for costs, so 3 isn't shown. It also lacks a number
    // available, which counts as 0 and makes the offer sold out, whereas -1 in the fifth case
    // shows no number at all. In the third case two items together have a quantity of 1, and only
    // the color applied to the border gives "bordered".
    const struct {
        std::string Offer;
        std::vector<Presentable> Says;
        const char* Card;
    } cases[] = {
        {heal + "num_available: 5" + price(1500, 2000),
         {Says<CardSizePresentable>("size: CARD_SIZE_TYPE_XSMALL")},
         "XSmall Field Dressing left:5 T1 1,500<2,000 3xicon-consumables-heal"},
        {heal + price(1) + " pricings {}" + price(2) + price(3),
         {Says<CardSizePresentable>("")},
         "Medium SoldOut Field Dressing left:0 T1 free 1 2 3xicon-consumables-heal"},
        {two + "num_available: 1",
         {Says<NameDescriptionIconPresentable>("name_localized {translated: 'Purse'} icon: 'bag'"),
          Says<SubtitlePresentable>("subtitle_localized {translated: 'New'}"),
          Says<CategoryPresentable>("category: CATEGORY_TYPE_SPECIAL"),
          Says<RarityPresentable>("rarity: 4"),
          Says<ColorPresentable>("application: COLOR_APPLICATION_TEXT"),
          Says<ColorPresentable>("application: COLOR_APPLICATION_BORDER")},
         "Medium Purse Special:New T4 bordered 1xbag"},
        {heal + "num_available: 1",
         {Says<LockTextPresentable>("lock_text_localized {translated: 'Later'}"),
          Says<AssetOverridePresentable>("asset_type: ASSET_OVERRIDE_TYPE_ICON asset_id: 'own'"),
          Says<DiscountPresentable>("discount: DISCOUNT_TYPE_OFF value: 30"),
          Says<MarketingDataPresentable>("title {translated: 'Hot'}")},
         "Medium Locked Later Field Dressing left:1 T1 [Hot] [30%OFF] 3xown"},
        {two + "num_available: -1",
         {Says<CharacterTemplatePresentable>("character_template_id: 'torv'"),
          Says<DiscountPresentable>("discount: DISCOUNT_TYPE_TIMES_X value: 2")},
         "Medium T1 [x2] torv"},
        {"offer {} num_available: 1 items {entries {type: 'itm' i_d: 'cosmetic/aska-lifeguard' "
         "quantity: '1'}}",
         {},
         "Medium Lifeguard aska's other look"},
    };
    for (const auto& [offer, says, card] : cases) {
        EXPECT_EQ(Describe(StoreListItemFactory::ConvertFromOffer(Make(offer, says))), card);
    }
    // The unknown costume makes ConvertFromOffer throw. The bad offer comes first to show that the
    // list goes on after it, which leaves 1 item of 2.
    const auto good = Make(heal, {}), bad = Make(heal, {Says<CosmeticPresentable>("i_d: 'none'")});
    EXPECT_EQ(StoreListItemFactory::GenerateStoreListItemData({bad, good}).size(), 1);
}

// Guards the game's config rather than code: a hero whose rank-up needs an item that no tab offers
// would be stuck. Only the IDs are compared, not quantities or prices.
TEST_F(Store, SellsEverythingThatHeroesNeedToRankUp) {
    auto& assets = client.Server.Get<localserver::AssetsService>();
    // Collected from all tabs and groups first, as an item may be sold in a different tab than the
    // others that a rank needs.
    std::set<std::string> sold;
    for (const auto& [id, tab] : assets.All<localserver::StoreTabOffers>()) {
        for (const auto& offers : tab->groups()) {
            for (const auto& offer : offers.group().offers()) {
                for (const auto& item : offer.items().entries()) sold.insert(item.i_d());
            }
        }
    }
    for (const auto& [id, hero] : assets.All<trov::assets::characters::common::Template>()) {
        for (const auto& rank : hero->level_profile().ranks()) {
            for (const auto& cost : rank.rankup_cost().entries()) {
                // An expectation rather than an assertion, so that one run names all missing items
                // together with their heroes.
                EXPECT_TRUE(sold.contains(cost.i_d())) << id << " needs " << cost.i_d();
            }
        }
    }
}

// Two neighbors share a column only if both have the same small size. Of the three Small cards,
// the first two form a column and the third stays alone, because the next card is Large. XSmall
// has no partner, and the two Medium cards aren't stacked although they are equal. So 7 items give
// 6 columns, the first of them with 2.
TEST_F(Store, SmallCardsOfTheSameSizeShareAColumn) {
    using enum OfferCardSize;
    StoreListItems items;
    for (const OfferCardSize size : {Small, Small, Small, Large, XSmall, Medium, Medium}) {
        items.emplace_back().OfferCardData.Size = size;
    }
    std::string columns;
    for (const auto& column : StoreListItemLayout::LayoutStoreListItems(items)) {
        columns += std::to_string(column.size());
    }
    EXPECT_EQ(columns, "211111");
}

class StoreScreenTest : public Store {
protected:
    // Waits until the manager has finished its work at login, so that a screen opened by a test
    // finds the manager ready.
    StoreScreenTest() {
        Login();
        client.Get<OffersManager>().OnLogin().Get();
    }
    // The callback writes to `Sent`, so it must not be called once the members of the test are
    // destroyed.
    ~StoreScreenTest() override { Listening.End(); }

    void Open(TestScreens& player, const std::string& tab) {
        // Has to come before the screen is shown: Bind looks up the OffersManager through
        // GameUIManager and sets nothing up if there is none.
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        player.Show<StoreScreen>(
            std::make_shared<StoreScreenData>(StoreScreenData::OfferContext(), tab));
        ShowTab(player, tab);
    }
    // Selects a tab and runs the game until an offer card is there. Switching tabs clears the row,
    // so the card that ends the wait belongs to the new tab. With the current or an unknown tab
    // the old cards remain, and one round is enough. A tab without offers can't be awaited this
    // way.
    void ShowTab(TestScreens& player, const std::string& tab) {
        auto& screen = dynamic_cast<StoreScreen&>(*player.Screens->CurrentScreen());
        screen.SelectTab(tab);
        WaitFor([&] {
            // Both are needed in each round: the client has to process the answers of the server,
            // and the screen needs frames to show them.
            client.Root->Update();
            player.Run(0.1f);
            return screen.Q<OfferCard>() != nullptr;
        });
    }
    // Finds a card by its element name, which ends with the ID of the offer, so the offer has to
    // be in the tab that is shown.
    static OfferCard& CardOf(TestScreens& player, const std::string& offer) {
        return MustQFromInstance<OfferCard>(*player.Screens->CurrentScreen(),
                                            "item-card__root__" + offer);
    }

    std::string Sent;  // the messages sent by the player's actions
    base::Subscription Listening = GameUIManager::OnUIMessage<TrovOfferMessage>().Subscribe(
        [this](const TrovOfferMessage& message) {
            // A purchase is noted as offer, pricing and quantity, as in "heal coinsx4", and saving
            // an offer for later as in "hedda-look pin".
            const bool isPin = message.Type == TrovOfferMessage::OfferType::SaveForLater;
            Sent += message.Instance->Asset().offer_instance_id() + " " +
                    (isPin ? "pin" : message.PricingId + "x" + std::to_string(message.Quantity));
        });
};

// The free gift is ordered by the tap itself, without a dialog, hence its empty overlay. The
// others first open a modal, whose button at index `Button` sends the message. In the modal of
// "hedda-look" the first button pins the offer and the second buys it, while "tock" has its
// purchase button in first place.
TEST_F(StoreScreenTest, TappingAnOfferOpensItsPurchase) {
    const struct {
        const char *Tab, *Offer, *Overlay;
        size_t Button;
        const char* Sent;
    } cases[] = {
        {"daily", "gift", "", 0, "gift freex1"},
        {"featured", "hedda-look", "BundleOfferModal", 0, "hedda-look pin"},
        {"featured", "hedda-look", "BundleOfferModal", 1, "hedda-look gemsx1"},
        {"featured", "tock", "BundleOfferModal", 0, "tock gemsx1"},
        {"featured", "rookie-chests", "ModalPurchaseConfirmation", 0, "rookie-chests coinsx1"},
        {"currencies", "coins/purse", "ModalPurchaseConfirmation", 0, "coins/purse gemsx1"},
    };
    TestScreens player;
    Open(player, "daily");
    // The cases share one screen, so each has to leave it without an overlay for the next one.
    for (const auto& [tab, offer, overlay, button, sent] : cases) {
        SCOPED_TRACE(offer);
        ShowTab(player, tab);
        // Cleared right before the tap, so that only messages of this case are compared.
        Sent.clear();
        CardOf(player, offer).ButtonCallback();
        player.Run(1);
        EXPECT_EQ(player.Screens->TopOfOverlayStackID(), overlay);
        // Tests the first character, which is the terminator if no overlay is expected.
        if (*overlay) {
            auto& row = MustQ<StandardButtonRow>(*player.Screens->OverlayScreens().back());
            row.GetButtons().at(button)->Send(toolkit::ClickEvent());
            player.Run(1);
            EXPECT_EQ(player.Screens->TopOfOverlayStackID(), "");
        }
        EXPECT_EQ(Sent, sent);
    }
}

// The second tap of a double tap can land on the purchase button of the modal that the first one
// has just opened. After 0.1 s the modal is there but its button sends nothing; after 0.6 s the
// same tap buys.
TEST_F(StoreScreenTest, ADoubleTapOnAnOfferDoesNotBuyIt) {
    TestScreens player;
    Open(player, "daily");
    CardOf(player, "revive").ButtonCallback();
    // Looks the button up anew on each call and taps it as a player would, instead of sending it a
    // click event directly.
    const auto buy = [&] {
        auto& row = MustQ<StandardButtonRow>(*player.Screens->OverlayScreens().back());
        player.Tap(*row.GetButtons().front());
    };
    player.Run(0.1f);
    buy();
    EXPECT_EQ(Sent, "");
    player.Run(0.5f);
    buy();
    player.Run(0.1f);
    EXPECT_EQ(Sent, "revive coinsx1");
}

// Compares the screen with stored pictures, for a plain tab as well as for the modals and the
// lists of possible items that can be opened from it.
TEST_F(StoreScreenTest, MatchesItsPictures) {
    Give("rss", "currency/sc", 100);
    // Returns an action rather than performing it, as the screen it applies to is created later,
    // once for each shape.
    const auto ask = [](const char* offer) {
        return [offer](TestScreens& player) { CardOf(player, offer).ButtonCallback(); };
    };
    // Fills the data of the modal by hand, so that its amounts don't depend on the balance or on
    // the prices in the config.
    const auto lack = [&](TestScreens& player) {
        const auto data = std::make_shared<ModalNotEnoughResourcesScreenData>();
        const auto entry = [](const char* id, double q) {
            return std::make_shared<economy::SimpleBrokerageEntry>("rss", id, q);
        };
        data->CostBrokerageEntry = entry("currency/sc", 2520);
        data->OwnedAmount = 12480;
        data->ConfirmCosts = entry("currency/hc", 126);
        data->ConfirmBalance.emplace(*data->ConfirmCosts, 350);
        data->WhereToAcquire = {Parse<WhereToAcquirePresentable>(
            "where_to_acquire_localized {translated: 'Missions in the harbor'} link: 'play'")};
        player.Screens->ShowOverlay<ModalNotEnoughResources>(data);
    };
    const auto pin = [&](TestScreens& player) {
        const auto data = std::make_shared<ReplaceOfferModalData>();
        const auto tab =
            base::FirstAsync(client.Get<OffersManager>().ObserveOffers({}, "featured")).Get();
        // Takes real offers from the second group of the tab, which therefore needs at least two
        // of them. Resizing cuts the list to the two shown, and the first is marked as saved.
        data->Items = StoreListItemFactory::GenerateStoreListItemData(tab->OfferGroups[1].Offers);
        data->Items.resize(2);
        data->Items[0].OfferCardData.Saved = true;
        player.Screens->ShowOverlay<ReplaceOfferModal>(data);
    };
    const auto look = [](TestScreens& player) {
        for (auto* const group : player.Screens->CurrentScreen()->All<OfferCardGroup>()) {
            player.Tap(MustQ(*group, "info-button"));
        }
    };
    // A case without an action shows the tab as it is after opening.
    const struct {
        const char *Picture, *Tab;
        std::function<void(TestScreens&)> Do;
    } cases[] = {{"Featured", "featured", nullptr},  {"Bundle", "featured", ask("hedda-look")},
                 {"Purchase", "daily", ask("heal")}, {"NotEnough", "currencies", lack},
                 {"Replace", "featured", pin},       {"Possible", "daily", look}};
    for (const auto& [name, tab, act] : cases) {
        EXPECT_TRUE(
            LooksInEachShape(std::string("screens/store/testing/") + name, [&](float width) {
                // Each width gets its own screens, so that neither scroll positions nor open
                // modals carry over from one picture to the next.
                TestScreens player({}, TestScreens::Outputs::Offscreen, width);
                const auto ground = std::make_shared<AsyncImage>();
                ground->AddClass("layer");
                ground->AddClass("background");
                ground->SetImageKey("screen_bg_08");
                // Index 0 puts the picture behind the other layers.
                player.Screens->Root()->Insert(0, ground);
                Open(player, tab);
                // Lets the columns finish sliding in before the action: the tenth, for example,
                // begins at 0.36 s and arrives at 0.66 s. The longer run after the action does the
                // same for whatever it has opened.
                player.Run(1);
                if (act) act(player);
                player.Run(2);
                return player.Test.Application.ReadScreen();
            }));
    }
}

// The button for the maximum selects 5 pieces, which at 500 each cost 2,500. One step down leaves
// 4, and that is the quantity ordered, so both the price shown and the message follow the
// selector.
TEST_F(StoreScreenTest, ShowsTheTotalPriceOfSeveralItems) {
    TestScreens player;
    Open(player, "daily");
    CardOf(player, "heal").ButtonCallback();
    player.Run(1);
    auto& modal = *player.Screens->OverlayScreens().back();
    MustQFromInstance<SelectorButton>(modal, "purchase-modal__max-button").ButtonCallback();
    auto& buy = *MustQ<StandardButtonRow>(modal).GetButtons().front();
    EXPECT_EQ(buy.GetOrCreateData()->Cost()->Cost, "2,500");
    MustQ<MinMaxSelector>(modal).SelectorButtonCallback(-1);
    buy.Send(toolkit::ClickEvent());
    EXPECT_EQ(Sent, "heal coinsx4");
}

// The row stays the same element across tabs, so its offset has to be stored for each tab and
// restored. "daily" starts at 0 although "featured" was left at 120, and going back brings 120 and
// later 40. The unknown tab "nowhere" is ignored, so the offset of "featured" remains.
TEST_F(StoreScreenTest, EachTabKeepsItsScrollPosition) {
    TestScreens player;
    Open(player, "featured");
    auto& row = MustQ<toolkit::ScrollView>(*player.Screens->CurrentScreen());
    const auto go = [&](const char* tab) {
        ShowTab(player, tab);
        return row.ScrollOffset().x;
    };
    row.SetScrollOffset({120, 0});
    EXPECT_EQ(go("daily"), 0);
    row.SetScrollOffset({40, 0});
    EXPECT_EQ(go("featured"), 120);
    EXPECT_EQ(go("nowhere"), 120);
    EXPECT_EQ(go("daily"), 40);
}

// FitRow turns the padding of the safe area into padding within the row. The row itself thus
// begins at 0 and its first group at 60. Since the row is scaled, the padding set on it is
// smaller: at a scale of 1.5 it would be 40.
TEST_F(StoreScreenTest, OffersBeginBesideANotchAndScrollToTheEdgeOfTheScreen) {
    TestScreens player;
    Open(player, "featured");
    auto& screen = *player.Screens->CurrentScreen();
    constexpr float notch = 60;
    screen.Q<SafeAreaContentFitter>()->InlineStyle().SetPaddingLeft(notch);
    // The new padding takes effect through a geometry event, which needs a frame.
    player.Run(0.1f);
    auto& row = MustQ<toolkit::ScrollView>(screen);
    EXPECT_NEAR(row.WorldBound().x, 0, 0.1f);
    EXPECT_NEAR(row.Q<OfferCardGroup>()->WorldBound().x, notch, 0.1f);
}

TEST_F(StoreScreenTest, KeepsItsTabsWhenOtherConfigChanges) {
    TestScreens player;
    Open(player, "featured");
    // Holding a shared pointer keeps the item alive even if the menu replaces it, so GetPanel can
    // tell at the end whether it is still part of the screen.
    const auto tab = player.Screens->CurrentScreen()->Q<TabMenuItem>()->shared_from_this();
    // Changes the config without touching the tabs. Reloading announces the tabs again, and the
    // screen has to recognize them as equal.
    PutItem("new-in-the-config");
    client.LoadAssets();
    player.Run(0.1f);
    EXPECT_TRUE(tab->GetPanel());
}

TEST_F(StoreScreenTest, RefreshesExpiredOffersWithALimitedRate) {
    TestScreens player;
    Open(player, "daily");
    std::atomic<int> asked = 0;
    using namespace monetization::services::offers::game::v1;
    // Installed only after the tab has opened, so the first offers come from the regular service
    // and only the refresh fails.
    client.Server.Handle(OffersServiceMethods::GetOffers,
                         [&](const auto&, localserver::Call&) -> GetOffersResponse {
                             ++asked;
                             throw localserver::BadRequest("not now");
                         });
    // Moves the clock, lets pending work finish and runs a frame, then returns the total number of
    // requests since the handler was installed.
    const auto wait = [&](base::Ticks span) {
        client.Clock.Advance(span);
        Settle();
        player.Run(0.1f);
        return asked.load();
    };
    // The offers are due to change about 8 h after the start, but the screen waits 1 s longer, so
    // the first request comes with the next 2 s. It fails, and the retry follows 30 s later: after
    // 20 s the count is still 1, and after 10 more it is 2.
    EXPECT_EQ(wait(8h), 0);
    EXPECT_EQ(wait(2s), 1);
    EXPECT_EQ(wait(20s), 1);
    EXPECT_EQ(MustQ<FetchedContent>(*player.Screens->CurrentScreen()).State(),
              ContentState::Failed);
    EXPECT_EQ(wait(10s), 2);
}

// Buys behind the back of the open dialog, directly through the manager, and expects the dialog to
// count down from 3 to 2. When nothing is left, another modal has to take its place.
TEST_F(StoreScreenTest, ThePurchaseDialogFollowsChangesOfItsOffer) {
    TestScreens player;
    Open(player, "featured");
    auto& offers = client.Get<OffersManager>();
    Give("rss", "currency/sc", 20000);
    CardOf(player, "rookie-chests").ButtonCallback();
    player.Run(1);
    // Returns 0 as soon as the modal on top is of another kind, because the cast then gives null.
    const auto left = [&] {
        player.Run(0.1f);
        const auto data = std::dynamic_pointer_cast<ModalPurchaseConfirmationScreenData>(
            player.Screens->TopOfOverlayStack()->Data);
        return data ? data->AvailableCount : 0;
    };
    EXPECT_EQ(left(), 3);
    const auto tab = base::FirstAsync(offers.ObserveOffers({}, "featured")).Get();
    // The index relies on the order of offers in the config. The reference stays valid because
    // `tab` holds the snapshot it points into.
    const auto& chests = tab->OfferGroups[0].Offers[2];
    offers.PurchaseOffer(chests, "coins", 1).Get();
    WaitFor([&] { return left() == 2; });
    offers.PurchaseOffer(chests, "coins", 1).Get();
    offers.PurchaseOffer(chests, "coins", 1).Get();
    WaitFor([&] { return left() == 0; });
    player.Run(1);
    EXPECT_EQ(player.Screens->TopOfOverlayStackID(), "ModalConfirmation");
    // A single overlay shows that the purchase dialog was removed and not just covered by the new
    // one.
    EXPECT_EQ(player.Screens->OverlayScreens().size(), 1);
}

// Uses one offer for each kind of modal, since a bundle and a single item are confirmed by
// different ones.
TEST_F(StoreScreenTest, SwitchingToAnotherTabClosesThePurchaseDialog) {
    TestScreens player;
    Open(player, "featured");
    for (const char* const offer : {"hedda-look", "rookie-chests"}) {
        ShowTab(player, "featured");
        CardOf(player, offer).ButtonCallback();
        player.Run(1);
        EXPECT_EQ(player.Screens->OverlayScreens().size(), 1);
        ShowTab(player, "daily");
        player.Run(1);
        EXPECT_EQ(player.Screens->TopOfOverlayStackID(), "");
    }
}

// A change of prices leaves a rebuild of "featured" pending when the tab is switched. SelectTab
// has to pause it, or it would run without offers in the next frame.
TEST_F(StoreScreenTest, ChangedOffersOfAnotherTabAreNotShown) {
    TestScreens player;
    Open(player, "featured");
    client.Get<OffersManager>().OnPricesChanged();
    using namespace monetization::services::offers::game::v1;
    // Holding back the answer keeps the new tab without offers, so that a card found below could
    // only come from the old one. For the same reason the tab is selected directly: ShowTab would
    // wait for a card.
    const auto release = client.Server.HoldNext(OffersServiceMethods::GetOffers);
    dynamic_cast<StoreScreen&>(*player.Screens->CurrentScreen()).SelectTab("currencies");
    player.Run(0.1f);
    EXPECT_FALSE(player.Screens->CurrentScreen()->Q<OfferCard>());
    // Lets the held request finish before the test ends.
    release();
}

// Leads the state of the content through Failed, Ready, Empty and Ready again. After the refresh
// has failed, the offers arrive by a request or group refresh that the screen didn't make itself.
// It notices in FollowOffers that its state no longer fits them and fetches again.
TEST_F(StoreScreenTest, ExplainsWhyThereAreNoOffers) {
    TestScreens player;
    Open(player, "daily");
    auto& offers = client.Get<OffersManager>();
    // Kept as a genuine answer, which the handlers below send back unchanged or without its
    // groups.
    const auto tab = offers.GetOffers({}, "daily").Get();
    // Switches the handler from failing to answering without installing another one; atomic
    // because the handler may run on a different thread.
    std::atomic<bool> isAway = true;
    using namespace monetization::services::offers::game::v1;
    client.Server.Handle(OffersServiceMethods::GetOffers,
                         [&](const auto&, localserver::Call&) -> GetOffersResponse {
                             if (isAway) throw localserver::BadRequest("not now");
                             GetOffersResponse response;
                             *response.add_tabs() = *tab->Asset;
                             return response;
                         });
    const auto comesTo = [&](ContentState state) {
        WaitFor([&] {
            player.Run(0.1f);
            return MustQ<FetchedContent>(*player.Screens->CurrentScreen()).State() == state;
        });
    };
    // The time at which the offers change, plus enough to get past the delay of 1 s.
    client.Clock.Advance(8h + 2s);
    comesTo(ContentState::Failed);
    isAway = false;
    offers.GetOffers({}, "daily").Get();
    comesTo(ContentState::Ready);

    client.Server.Handle(OffersServiceMethods::GroupRefresh,
                         [&](const GroupRefreshRequest& request, localserver::Call&) {
                             GetOffersResponse response;
                             *response.add_tabs() = *tab->Asset;
                             if (request.group_id() == "none") {
                                 // Clears the groups in the response only, so the saved tab can
                                 // still be sent in full for "all".
                                 response.mutable_tabs(0)->clear_offer_groups();
                             }
                             return response;
                         });
    offers.RefreshGroup({}, "none").Get();
    comesTo(ContentState::Empty);
    offers.RefreshGroup({}, "all").Get();
    comesTo(ContentState::Ready);
}

}  // namespace
}  // namespace ui
