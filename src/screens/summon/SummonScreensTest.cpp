/*
 * Drives the summon screens with simulated touches and time, from the banners through the cubes
 * and the reveal to the summary, odds and wishlist, and checks which screen, overlay and texts
 * result. A test first calls Begin, which builds a fresh player and subscribes Answer to the UI
 * messages. Answer replies at once to requests for the stage, timelines and downloads, and records
 * toasts, reveals and summons in fields that the tests read. A summon request waits in Asked until
 * the test answers it through the callbacks of the message. The lengths of the runs between
 * touches matter, because they decide whether a touch lands during a transition or after it.
 */
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/drops/WeightedPickManager.h"
#include "economy/drops/WishlistsManager.h"
#include "heroes/summoning/SummoningManager.h"
#include "screens/ScreensTesting.h"
#include "screens/herodetails/HeroScreensTesting.h"
#include "screens/heroes/GridHeroCard.h"
#include "screens/summon/GachaHeroDetailBadge.h"
#include "screens/summon/GachaOddsModal.h"
#include "screens/summon/GachaOpenScreen.h"
#include "screens/summon/GachaScreen.h"
#include "screens/summon/GachaSummaryScreen.h"
#include "screens/summon/GachaSummonsScreen.h"
#include "screens/summon/GachaUtil.h"
#include "screens/summon/GachaWishlistScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/frontstage/SummonBackgroundAnimator.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace ui {
namespace {

// Parses the text form of a protobuf message, so that a test can write the answer to a summon
// inline. A summoned hero is one ledger entry of type 'chr' whose i_d is the template ID.
economy::ExchangeResultPtr Exchange(const std::string& ledger) {
    using economy::ExchangeResult;
    return std::make_shared<const ExchangeResult>(platform::Parse<ExchangeResult::Message>(ledger));
}

/// Shows the summon screens to a test player. The test answers the messages that the game would
/// handle.
class SummonScreens : public HeroCatalogTest {
protected:
    // The tests take their summons from the SummoningManager registered here: the first one for
    // the cubes and reveals, the last one for the wishlist.
    SummonScreens()
        : HeroCatalogTest({platform::CreateManager<economy::WeightedPickManager>,
                           platform::CreateManager<economy::WishlistsManager>,
                           platform::CreateManager<heroes::SummoningManager>},
                          {"summoning", "weightedpick", "wishlists"}) {}

    // Starts over with a new player, and can be called repeatedly within a test, once for each
    // case. The fields below, such as HasStage, Silhouette and Revealed, are not reset, so a value
    // set for one case also holds in the next.
    void Begin(TestScreens::Outputs output = TestScreens::Outputs::None, float width = 1280) {
        player.reset();
        player.emplace(std::map<std::string, std::string>(), output, width);
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        // Assigning replaces the subscription of an earlier Begin. It follows the creation of the
        // player, so messages sent while the player is being built are not answered.
        _game = GameUIManager::OnUIMessage().Subscribe(
            [this](const UICommand& command) { Answer(*command.Message); });
    }
    // Runs inside the dispatch of the message, so the callbacks called here return to the screen
    // before its own call has finished. Messages of other types are ignored.
    void Answer(const IUIMessage& message) {
        if (const auto* const load = dynamic_cast<const TrovSummonLoadStage*>(&message)) {
            // Without a stage the callback below still runs. The screen then has to notice for
            // itself that there is no animator, which AMissingStageReturnsToTheSummonsWithAnError
            // relies on.
            if (HasStage) engine::Node::Create("Stage").AddComponent<SummonBackgroundAnimator>();
            load->Callback();
        } else if (const auto* const turn = dynamic_cast<const TrovSummonSwitchStage*>(&message)) {
            // The callback is optional for this message, unlike for the others answered here.
            if (turn->OnComplete) turn->OnComplete();
        } else if (const auto* const play = dynamic_cast<const TrovSummonPlayTimeline*>(&message)) {
            // An engaged Silhouette means that the test wants to end the timeline itself. A later
            // timeline overwrites the stored callback, so a test that needs the earlier one must
            // copy it first.
            if (Silhouette) {
                *Silhouette = play->OnComplete;
            } else {
                play->OnComplete();
            }
        } else if (const auto* const heroes =
                       dynamic_cast<const TrovSummonDownloadCharacters*>(&message)) {
            heroes->OnComplete(false);
        } else if (const auto* const toasts =
                       dynamic_cast<const TrovToastSilenceMessage*>(&message)) {
            AreToastsHeld = toasts->Silent;
        } else if (const auto* const hero = dynamic_cast<const TrovHeroDetailsMessage*>(&message)) {
            using enum TrovHeroDetailsMessage::HeroDetailsType;
            const bool isReveal =
                hero->Type == OnGachaReveal || hero->Type == OnGachaRevealLegendary;
            // Collects the template IDs in the order of the reveals, each followed by a space:
            // revealing aska and then hedda gives "aska hedda ".
            if (isReveal) Revealed += hero->TemplateID + " ";
        } else if (const auto* const summon = dynamic_cast<const TrovSummonMessage*>(&message)) {
            // Copies the message, because the test answers it after the dispatch has ended.
            Asked.emplace(*summon);
        }
    }

    // Half a second lets the screen finish appearing. A tap during its appearance does not open
    // the cubes, as ATapWhileTheScreenAppearsDoesNotBlockIt shows.
    GachaScreen& ShowSummons() {
        auto& screen = player->Show<GachaScreen>(std::make_shared<GachaScreenData>());
        player->Run(0.5f);
        return screen;
    }
    /// Opens the screen with the cubes for the first banner.
    GachaSummonsScreen* ShowCubes() {
        // The six seconds cover loading the stage and changing to the cubes.
        player->Tap(MustQ(ShowSummons(), "button-summon"));
        player->Run(6);
        // The cast gives null if another screen is current, for example when the stage could not
        // be loaded, so callers must check the result before they use it.
        return dynamic_cast<GachaSummonsScreen*>(player->Screens->CurrentScreen().get());
    }
    // Presses the centre of the element, moves to the given point in a single step and releases
    // there. The final run gives the screen time to react, for instance to let a cube glide back.
    void Drag(toolkit::Element& what, toolkit::Vector2 to) {
        using enum toolkit::PointerInput::Kind;
        // Taken before the first touch, since the element itself may move during the drag.
        const toolkit::Vector2 from = what.WorldBound().Center();
        // The first entry spells out the pair type, which lets the other two be plain braces.
        for (const auto& [kind, at] : {std::pair(Down, from), {Move, to}, {Up, to}}) {
            player->Test.Touch(*what.GetPanel(), kind, at);
        }
        player->Run(0.5f);
    }

    // Describes one hero of a reveal. A duplicate rises from surge level 1 to 2, while a new hero
    // stays at 1, so the old and new levels agree with the flag.
    GachaOpenHeroPage Page(const char* templateId, bool isDupe) {
        GachaHeroData hero(GachaUtil::CreateProxy(templateId));
        hero.IsDupe = isDupe;
        hero.IsOverSurgeUpgrade = isDupe;
        hero.OverSurgeOldLevel = 1;
        hero.OverSurgeNewLevel = isDupe ? 2 : 1;
        return {std::move(hero), {}};
    }
    // Wraps the pages in the data of either the reveal or the summary, with the first summon as
    // their source.
    template <class Data>
    std::shared_ptr<Data> Revealing(std::vector<GachaOpenHeroPage> pages) {
        const auto heroes = std::make_shared<GachaOpenData>();
        heroes->GachaOpenPages = std::move(pages);
        const auto summon = client.Get<heroes::SummoningManager>().Summons().front()->Data;
        // The two data types take their arguments in different orders, and the reveal also needs
        // pricing and a list of strings, so the constructor is chosen at compile time.
        if constexpr (std::same_as<Data, GachaOpenScreenData>) {
            return std::make_shared<Data>(summon, SummoningPricingData(), heroes,
                                          std::vector<std::string>());
        } else {
            return std::make_shared<Data>(heroes, summon);
        }
    }

    // HasStage is an input that a test sets before it opens the cubes, whereas AreToastsHeld is an
    // output that holds the latest request to silence the toasts or to release them.
    bool HasStage = true, AreToastsHeld = false;
    std::string Revealed;
    /// Completes the silhouette, which plays until the test calls this.
    std::optional<std::function<void()>> Silhouette;
    // The last summon that a screen requested. A test that summons repeatedly must empty it in
    // between, or it could not tell a new request from an old one.
    std::optional<TrovSummonMessage> Asked;
    std::optional<TestScreens> player;

private:
    // Declared last and therefore destroyed first, before the player and the fields that Answer
    // writes to. Messages sent while the fixture takes down the player thus find no listener.
    base::Subscription _game;
};

TEST_F(SummonScreens, ThePlayerCanContinueAfterAnyOutcome) {
    // Put before LoadAssets, so that the catalog knows this hero when the summon below gives it.
    // The reveal has to cope with a hero that it cannot show.
    client.Assets.Put("characters", "nobody",  // has no appearance
                      platform::Parse<heroes::CharactersManager::Template>("i_d: 'nobody'"));
    client.LoadAssets();
    const auto none = [](const TrovSummonMessage&) {};
    // Each case gives one answer to the same request and the state expected afterwards. IsCubeBack
    // counts only if the cubes are still the current screen; for the cases that end elsewhere it
    // is not looked at.
    const struct {
        const char* Name;
        std::function<void(const TrovSummonMessage&)> Answer;
        const char *Screen, *Overlay;
        bool IsCubeBack, AreToastsHeld;
    } cases[] = {
        {"no answer yet", none, "GachaSummonsScreen", "", false, true},
        {"refused", [](auto& asked) { asked.OnError(); }, "GachaSummonsScreen", "", true, false},
        {"no money", [](auto& asked) { asked.OnNSFCancel()(); }, "GachaSummonsScreen", "", true,
         false},
        {"not enough money, and the store opens",
         [&](auto& asked) {
             // Leaves the cubes before the answer arrives, so the cancellation reaches a screen
             // that is no longer wanted. It must not bring the cubes back.
             player->Screens->ShowScreen<GachaScreen>(std::make_shared<GachaScreenData>());
             player->Test.RunSeconds(0.1f);
             // OnNSFCancel() returns the function to run, hence the second pair of parentheses.
             asked.OnNSFCancel()();
         },
         "GachaScreen", "", false, false},
        {"an empty answer", [](auto& asked) { asked.OnComplete(nullptr); }, "GachaSummonsScreen",
         "ModalConfirmation", true, false},
        {"no longer offered", [](auto& asked) { asked.OnSummonNotAvailableError()(); },
         "GachaScreen", "", false, false},
        {"heroes are summoned",
         [](auto& asked) {
             asked.OnComplete(
                 Exchange("ledger {type: 'chr' i_d: 'nobody' q: 1 op: OP_GIVE}"
                          "ledger {type: 'chr' i_d: 'torv' q: 1 op: OP_GIVE}"
                          "ledger {type: 'chr' i_d: 'tock' q: 1 op: OP_GIVE}"));
         },
         "GachaOpenScreen", "", false, true},
        {"an exchange without heroes", [](auto& asked) { asked.OnComplete(Exchange("")); },
         "GachaOpenScreen", "ModalConfirmation", false, true},
    };
    for (const auto& [name, answer, screen, overlay, isCubeBack, areToastsHeld] : cases) {
        SCOPED_TRACE(name);
        Begin();
        auto* const cubes = ShowCubes();
        ASSERT_TRUE(cubes);
        toolkit::Element& cube = MustQ(*cubes, "summon-one-draggable");
        // Measured before the first drag, as the place to which a refused cube must return.
        const toolkit::Vector2 rest = cube.WorldBound().Center();
        // Sixty units upwards stop short of the drop zone, so letting go there must not ask for a
        // summon.
        Drag(cube, rest + toolkit::Vector2{0, -60});
        EXPECT_FALSE(Asked);
        Drag(cube, MustQ(*cubes, "drop-zone").WorldBound().Center());
        ASSERT_TRUE(Asked);
        // The toasts are held from the moment of the request, before any answer. The cases differ
        // in whether the answer releases them.
        EXPECT_TRUE(AreToastsHeld);
        // Takes the request and leaves Asked empty. Otherwise the check after the short drag would
        // fail in the next case, since Begin does not clear it.
        const TrovSummonMessage asked = *std::exchange(Asked, {});
        EXPECT_EQ(asked.Pricing.NumPicks, 1);
        answer(asked);
        player->Run(8);
        EXPECT_EQ(player->Screens->ActiveScreen(), screen);
        EXPECT_EQ(player->Screens->TopOfOverlayStackID(), overlay);
        EXPECT_EQ(AreToastsHeld, areToastsHeld);
        // The reference to the cube is used only while its screen is current, because an element
        // of a closed screen may no longer exist.
        if (player->Screens->CurrentScreen().get() == cubes) {
            EXPECT_EQ(cube.EnabledSelf(), isCubeBack);
            // A cube that is back lies within one unit of its resting place. While the summon is
            // unanswered, the cube must be both disabled and away from it.
            EXPECT_EQ((cube.WorldBound().Center() - rest).Length() < 1, isCubeBack);
        }
    }
    // The last case ends with the toasts still held, so the check below can pass only if taking
    // down the player releases them. The reset is explicit because the subscription must still be
    // alive to hear of it.
    player.reset();
    EXPECT_FALSE(AreToastsHeld);  // whichever way the player leaves
}

TEST_F(SummonScreens, TheScreenMayCloseWhileACubeIsDragged) {
    using enum toolkit::PointerInput::Kind;
    Begin();
    auto* const cubes = ShowCubes();
    ASSERT_TRUE(cubes);
    toolkit::Element& cube = MustQ(*cubes, "summon-one-draggable");
    // Fetched while the cube is still attached, because the release is sent to the panel after the
    // screen has been replaced.
    toolkit::Panel& panel = *cube.GetPanel();
    const toolkit::Vector2 at = cube.WorldBound().Center();
    player->Test.Touch(panel, Down, at);
    player->Test.Touch(panel, Move, at + toolkit::Vector2{20, -20});
    player->Screens->ShowScreen<GachaScreen>(std::make_shared<GachaScreenData>());
    player->Test.RunSeconds(0.1f);
    // The release ends a drag whose screen has been told to go. It must neither crash nor lead
    // away from the screen that replaced it.
    player->Test.Touch(panel, Up, at);
    player->Run(3);
    EXPECT_EQ(player->Screens->ActiveScreen(), "GachaScreen");
}

TEST_F(SummonScreens, ATapDuringTheTransitionDoesNotPreventClosing) {
    using enum toolkit::PointerInput::Kind;
    // The flag tells whether the summon button is tapped before the screen hides, and the name is
    // the button tapped while it hides. The second case covers a summon that begins only during
    // the transition.
    for (const auto& [summons, late] :
         {std::pair(true, "summon-preview-button__Legend"), {false, "button-summon"}}) {
        Begin();
        GachaScreen& screen = ShowSummons();
        player->Run(1);
        if (summons) player->Tap(MustQ(screen, "button-summon"));
        bool hasLeft = false;
        // No time is run between this and the touches below, so they fall at the very start of the
        // transition. The callback must still come within the following second.
        screen.Hide([&] { hasLeft = true; });
        toolkit::Element& tapped = MustQ(screen, late);
        for (const auto kind : {Down, Up}) {
            player->Test.Touch(*tapped.GetPanel(), kind, tapped.WorldBound().Center());
        }
        player->Run(1);
        EXPECT_TRUE(hasLeft) << late;
    }
}

TEST_F(SummonScreens, DoNotCoverTheButtonsOfALaterFight) {
    Begin();
    // The panel is taken from the screen before the stack is cleared, while the screen is still
    // attached to it.
    toolkit::Panel& panel = *ShowSummons().GetPanel();
    const toolkit::Element* const layer = player->Screens->GetLayer("ScreenContainer");
    player->Screens->ClearStackandQueue();
    // An empty container that still caught the pointer would swallow touches meant for whatever
    // lies beneath, so picking at its centre must find something else or nothing.
    EXPECT_NE(panel.Pick(layer->WorldBound().Center()), layer);
}

TEST_F(SummonScreens, ATapWhileTheScreenAppearsDoesNotBlockIt) {
    Begin();
    player->Screens->ShowScreen<GachaScreen>(std::make_shared<GachaScreenData>());
    // Stops while the screen is still appearing, which is why the test does not use ShowSummons.
    player->Test.RunSeconds(0.2f);
    toolkit::Element& summon = MustQ(*player->Screens->CurrentScreen(), "button-summon");
    // The first tap comes too early and changes nothing, the second opens the cubes. The state is
    // checked both times, as a screen manager stuck in a transition would ignore later requests.
    for (const char* const leadsTo : {"GachaScreen", "GachaSummonsScreen"}) {
        player->Tap(summon);
        player->Run(6);
        EXPECT_EQ(player->Screens->ActiveScreen(), leadsTo);
        EXPECT_EQ(player->Screens->CurrentState(), ScreenStates::ShowingScreen);
    }
}

TEST_F(SummonScreens, TheBackButtonOpensTheSummonsEvenIfTheyWereNotOpenBefore) {
    Begin();
    // Shown without ShowSummons, so there is no earlier screen to return to and the back button
    // has to open the summons itself.
    player->Show<GachaWishlistScreen>(
        std::make_shared<GachaWishlistScreenData>(std::make_shared<GachaSummonInfo>(
            client.Get<heroes::SummoningManager>().Summons().back(), std::vector<std::string>())));
    player->Press("wishlist__back-button");
    player->Run(1);
    // Leaving the wishlist asks for confirmation first.
    player->Press("confirmation-modal__confirm-button");
    player->Run(3);
    EXPECT_EQ(player->Screens->ActiveScreen(), "GachaScreen");
}

TEST_F(SummonScreens, AMissingStageReturnsToTheSummonsWithAnError) {
    Begin();
    HasStage = false;
    // ShowCubes returns null here, because the player is back at the summons.
    EXPECT_FALSE(ShowCubes());
    EXPECT_EQ(player->Screens->ActiveScreen(), "GachaScreen");
    EXPECT_EQ(player->Screens->TopOfOverlayStackID(), "ModalConfirmation");
}

TEST_F(SummonScreens, RevealAllHeroesOrOnlyRareAndNewOnesWhenSkipping) {
    // Builds new pages for each case, since Revealing takes them over. The second argument marks a
    // duplicate: Hedda, Tock and Aska of the Deep are new.
    const auto pages = [&] {
        return std::vector{Page("torv", true),  Page("hedda", false),     Page("aska", true),
                           Page("tock", false), Page("aska-deep", false), Page("borin", true)};
    };
    // The number in the hint counts the heroes still to come and is absent for the last. After a
    // skip at Torv, two of the five remaining heroes are shown. Being new is not enough: Tock is
    // new but passed over, like the duplicates Aska and Borin.
    const struct {
        bool Skips;
        const char* Seen;
    } cases[] = {{false,
                  "Torv Tap to continue (5)|Hedda Tap to continue (4)|Aska Tap to continue (3)|"
                  "Tock Tap to continue (2)|Aska of the Deep Tap to continue (1)|"
                  "Borin Tap to continue|"},
                 {true,
                  "Torv Tap to continue (5)|Hedda Tap to continue|Aska of the Deep Tap to "
                  "continue|"}};
    for (const auto& [skips, expected] : cases) {
        Begin();
        player->Show<GachaOpenScreen>(Revealing<GachaOpenScreenData>(pages()));
        std::string seen;
        // Continues until the reveal gives way to another screen, so the number of entries in the
        // text is also the number of heroes shown.
        for (int taps = 0; player->Screens->ActiveScreen() == "GachaOpenScreen"; ++taps) {
            // Gives the reveal time to show the name and the hint before they are read.
            player->Run(2);
            toolkit::Element& screen = *player->Screens->CurrentScreen();
            seen += MustQ<toolkit::Label>(screen, "summon-title").Text() + " " +
                    MustQ<toolkit::Label>(screen, "tap-to-continue").Text() + "|";
            // Skips once, at the first hero. The later taps continue normally, which shows that
            // the remaining heroes still wait for the player.
            player->Tap(
                MustQ(screen, skips && taps == 0 ? "skip-button" : "tap-to-continue-button"));
            player->Run(0.5f);
        }
        EXPECT_EQ(seen, expected);
        EXPECT_EQ(player->Screens->ActiveScreen(), "GachaSummaryScreen");
    }
}

TEST_F(SummonScreens, TheBackButtonSkipsToTheSummaryOfSeveralHeroes) {
    Begin();
    auto& screen = player->Show<GachaOpenScreen>(
        Revealing<GachaOpenScreenData>({Page("torv", true), Page("aska", true)}));
    player->Run(2);
    // Calls the handler that the screen has placed in its data for the back button, instead of
    // pressing a button.
    screen.Data()->OnBackOverride();
    player->Run(1);
    EXPECT_EQ(player->Screens->ActiveScreen(), "GachaSummaryScreen");
}

TEST_F(SummonScreens, SummoningAgainFadesToTheDarkStage) {
    Begin();
    // Opens the cubes beforehand, as in a real summon, so that the results lie on top of them.
    ASSERT_TRUE(ShowCubes());
    auto& results =
        player->Show<GachaOpenScreen>(Revealing<GachaOpenScreenData>({Page("torv", true)}));
    // Keeps the element alive after the screen has been removed, because the loop below asks it
    // for its panel until there is none.
    const toolkit::ElementPtr hold = results.shared_from_this();
    player->Run(3);
    const auto again =
        MustQFromInstance<StandardButton>(results, "action-button-again").GetOrCreateData();
    again->OnClick(*again);
    float darkness = 0;
    // Samples the opacity of the last child every hundredth of a second. The value left after the
    // loop is the last one before the screen was detached, so the fade must be almost complete by
    // then.
    while (results.GetPanel()) {
        darkness = results.Children().back()->ResolvedStyle().Opacity;
        player->Run(0.01f);
    }
    EXPECT_GT(darkness, 0.95f);
    EXPECT_EQ(player->Screens->ActiveScreen(), "GachaSummonsScreen");
}

TEST_F(SummonScreens, ATapAnywhereRevealsTheNextHero) {
    // A lone hero lets the special move button open its details and keeps the title at Torv. With
    // another hero waiting, a tap on the same button, its label or the rarity moves on to Hedda
    // and opens nothing.
    const struct {
        const char* Part;
        size_t Heroes;
        const char *Overlay, *Next;
    } cases[] = {{"special-move-btn", 1, "SpecialMoveTokenDetailsModal", "Torv"},
                 {"special-move-btn", 2, "", "Hedda"},
                 {"special-move-label", 2, "", "Hedda"},
                 {"rarity", 2, "", "Hedda"}};
    for (const auto& [part, heroes, overlay, next] : cases) {
        SCOPED_TRACE(part);
        Begin();
        std::vector pages{Page("torv", true), Page("hedda", true)};
        // Gives the first hero a token, so that the special move parts have something to show and
        // can be tapped.
        pages[0].HeroData.SpecialMoveOrToken =
            std::make_shared<economy::SimpleBrokerageList>(std::vector<economy::BrokerageEntryPtr>{
                std::make_shared<economy::SimpleBrokerageEntry>("itm", "token/rising-tide", 1)});
        // Cuts the list to the number of heroes in the case: 1 removes Hedda, 2 removes nothing.
        pages.erase(pages.begin() + heroes, pages.end());
        auto& screen =
            player->Show<GachaOpenScreen>(Revealing<GachaOpenScreenData>(std::move(pages)));
        player->Run(2);
        player->Tap(MustQ(screen, part));
        player->Run(0.5f);
        EXPECT_EQ(player->Screens->TopOfOverlayStackID(), overlay);
        EXPECT_EQ(MustQ<toolkit::Label>(screen, "summon-title").Text(), next);
    }
}

TEST_F(SummonScreens, ASkippedSilhouetteDoesNotRevealTheNextHero) {
    Begin();
    // Engages the option with an empty function, which makes Answer store the callback of the next
    // timeline instead of calling it.
    Silhouette.emplace();
    player->Show<GachaOpenScreen>(
        Revealing<GachaOpenScreenData>({Page("aska", false), Page("hedda", false)}));
    // Copied before the skip, because the timeline of the second hero overwrites the stored
    // callback.
    const auto first = *Silhouette;
    ASSERT_TRUE(first);
    player->Tap(MustQ(*player->Screens->CurrentScreen(), "skip-button"));
    player->Run(0.5f);
    // The callback of the skipped hero arrives late. It must not reveal Hedda, whose own
    // silhouette is still playing; only the next call may do that.
    first();
    EXPECT_EQ(Revealed, "");
    (*Silhouette)();
    EXPECT_EQ(Revealed, "hedda ");
}

TEST_F(SummonScreens, ATapOnASilhouetteDoesNotLeadToTheHerosDetails) {
    Begin();
    Silhouette.emplace();
    auto& screen =
        player->Show<GachaOpenScreen>(Revealing<GachaOpenScreenData>({Page("aska", false)}));
    player->Run(1);
    // The same element is tapped before and after the reveal, so the difference in outcome comes
    // from the state of the screen and not from the place.
    toolkit::Element& middle = MustQ(screen, "flash-scrim");
    player->Tap(middle);
    player->Run(0.5f);
    EXPECT_EQ(player->Screens->ActiveScreen(), "GachaOpenScreen");
    (*Silhouette)();
    player->Run(3);
    player->Tap(middle);
    player->Run(0.5f);
    EXPECT_EQ(player->Screens->ActiveScreen(), "HeroInfoScreen");

    // Empties the stored callback. If returning from the details played the silhouette again,
    // Answer would fill it, and the last check would notice.
    Silhouette.emplace();
    player->Screens->GoBack();
    player->Run(0.5f);
    EXPECT_EQ(player->Screens->ActiveScreen(), "GachaOpenScreen");
    EXPECT_FALSE(*Silhouette) << "reveals the hero again";
}

TEST_F(SummonScreens, ALongPressOnAWishOpensTheHerosDetails) {
    using enum toolkit::PointerInput::Kind;
    // The two durations lie on either side of the long-press threshold. Releasing after 0.3 s is a
    // click and chooses the hero, giving "1/4"; holding for 0.6 s opens the hero's page and must
    // not choose as well, so "0/4" remains.
    for (const bool stays : {false, true}) {
        Begin();
        auto& screen = player->Show<GachaWishlistScreen>(
            std::make_shared<GachaWishlistScreenData>(std::make_shared<GachaSummonInfo>(
                client.Get<heroes::SummoningManager>().Summons().back(),
                std::vector<std::string>())));
        // Taken before the press, because the progress is read after the hero's page may have
        // replaced the screen.
        const auto data = screen.Data();
        toolkit::Element& card = *MustQ<ItemGridView>(screen).All<GridHeroCard>().front();
        toolkit::Panel& panel = *card.GetPanel();
        const toolkit::Vector2 at = card.WorldBound().Center();
        player->Test.Touch(panel, Down, at);
        player->Test.RunSeconds(stays ? 0.6f : 0.3f);
        player->Test.Touch(panel, Up, at);
        player->Run(1);
        EXPECT_EQ(player->Screens->ActiveScreen(),
                  stays ? "HeroInfoScreen" : "GachaWishlistScreen");
        EXPECT_EQ(data->ProgressText(), stays ? "0/4" : "1/4");
    }
}

TEST_F(SummonScreens, TheWishlistStillShowsTheNextClassAfterALookAtAHero) {
    Begin();
    ShowSummons();
    player->Show<GachaWishlistScreen>(
        std::make_shared<GachaWishlistScreenData>(std::make_shared<GachaSummonInfo>(
            client.Get<heroes::SummoningManager>().Summons().back(), std::vector<std::string>())));
    // Searches the current screen anew on each call, since a choice refills the grid and a return
    // from the hero's page may bring other elements.
    const auto firstCard = [&] {
        return MustQ<ItemGridView>(*player->Screens->CurrentScreen()).All<GridHeroCard>().front();
    };
    const auto firstHero = [&] {
        const auto* const data =
            dynamic_cast<const HeroCardData*>(firstCard()->OwnDataSource().get());
        return data->Character()->TemplateID();
    };
    // Choosing a hero moves on to the next class, whose first hero is borin. The test then checks
    // that this step survives the visit to the hero's page.
    player->Tap(*firstCard());
    player->Run(0.5f);
    EXPECT_EQ(firstHero(), "borin");
    GachaUtil::ShowHeroInfo("borin", {}, {});
    player->Run(1);
    player->Screens->GoBack();
    player->Run(1);
    ASSERT_EQ(player->Screens->ActiveScreen(), "GachaWishlistScreen");
    EXPECT_EQ(firstHero(), "borin");
}

TEST_F(SummonScreens, TheWishlistCanBeSavedOnceEachClassHasAHero) {
    Begin();
    const auto summon = client.Get<heroes::SummoningManager>().Summons().back();
    std::vector<std::string> saved;
    // The subscription must stay in scope until the wishlist is saved. The slots are copied, as
    // the message is only passed by reference.
    const auto listening = GameUIManager::OnUIMessage<TrovSetWishlistMessage>().Subscribe(
        [&](const TrovSetWishlistMessage& message) { saved = message.Slots; });
    ShowSummons();
    auto& screen = player->Show<GachaWishlistScreen>(std::make_shared<GachaWishlistScreenData>(
        std::make_shared<GachaSummonInfo>(summon, std::vector<std::string>())));
    const auto activate =
        MustQFromInstance<StandardButton>(screen, "wishlist__activate-button").GetOrCreateData();
    // The button is checked before each tap, at 0/4 to 3/4, so it must stay disabled until the
    // fourth choice. Each tap can take the first card, because a choice brings up the next class.
    for (const char* const progress : {"1/4", "2/4", "3/4", "4/4"}) {
        EXPECT_FALSE(activate->IsEnabled());
        player->Tap(*MustQ<ItemGridView>(screen).All<GridHeroCard>().front());
        player->Run(0.5f);
        EXPECT_EQ(screen.Data()->ProgressText(), progress);
    }
    EXPECT_TRUE(activate->IsEnabled());
    player->Press("wishlist__activate-button");
    player->Run(2);
    // The templates arrive in the order of the classes, which is also the order of the taps here.
    EXPECT_EQ(saved, (std::vector<std::string>{"torv", "borin", "aska", "hedda"}));
    EXPECT_EQ(player->Screens->ActiveScreen(), "GachaScreen");
}

// Gives these tests a suite name of their own on top of HeroScreens, whose Own adds a hero to the
// player's collection. They use its Begin and not the one of SummonScreens.
class FeaturedHeroes : public HeroScreens {};

TEST_F(FeaturedHeroes, AreMarkedAsOwned) {
    Own("borin");
    Begin();
    GachaUtil::ShowHeroInfo("borin", {}, {});
    player->Run(1);
    EXPECT_TRUE(player->Screens->CurrentScreen()->Q({}, "hero-preview__is-owned"));
}

TEST_F(FeaturedHeroes, ShowASpecialMoveOrAToken) {
    const heroes::ICharacterPtr borin = Own("borin");
    Begin();
    // Places the badge directly on the root, so it is tested without a reveal around it.
    const auto document = player->Test.Interface.Documents().Instantiate("GachaHeroDetailBadge");
    player->Screens->Root()->Add(document);
    auto& badge = MustQ<GachaHeroDetailBadge>(*document);
    GachaHeroData move(GachaUtil::CreateProxy("borin"));
    move.SpecialMoveId = "keystone";
    move.SpecialMoveCharacterId = borin->ID();
    move.SpecialMoveLevel = 3;
    // Differs from the first hero only in the owner of the move, an ID that belongs to no hero.
    // The move then cannot be found and its button must be hidden.
    GachaHeroData ofNobody = move;
    ofNobody.SpecialMoveCharacterId = "nobody";
    GachaHeroData token(move.Character);
    token.SpecialMoveTokenPresentation =
        std::make_shared<economy::StandardPresentationEntry>(nullptr, "icon-chest", 1);
    // A known move is shown and opens its drawer, while a token is shown without one. The entries
    // refer to the heroes above, which must outlive the loop.
    const struct {
        const GachaHeroData& Hero;
        bool IsSeen, OpensDrawer;
    } cases[] = {{move, true, true}, {ofNobody, false, false}, {token, true, false}};
    for (const auto& [hero, isSeen, opensDrawer] : cases) {
        // The same badge takes all the heroes in turn, so it must also undo what the previous one
        // showed: the button goes from visible to hidden and back.
        badge.SetVisualData(hero);
        player->Run(1);
        auto& button = MustQ<SpecialMovePreviewButton>(badge);
        EXPECT_EQ(MustQ(badge, "special-move-button-holder").ResolvedStyle().Display ==
                      toolkit::Display::Flex,
                  isSeen);
        // Called directly, as a hidden button could not be tapped. Even then it must not open a
        // drawer for a move without an owner.
        button.SelectedCallback();
        player->Run(0.5f);
        EXPECT_EQ(!player->Screens->OverlayScreens().empty(), opensDrawer);
        // Closes the drawer so that the next case starts with an empty overlay stack.
        if (opensDrawer) player->Screens->OverlayScreens().back()->Close();
        player->Run(1);
    }
}

TEST_F(SummonScreens, MatchTheirPictures) {
    const auto summons = client.Get<heroes::SummoningManager>().Summons();
    const auto infoOf = [](const auto& summon) {
        return std::make_shared<GachaSummonInfo>(summon, std::vector<std::string>());
    };
    // The names are also the names of the pictures. Each function only opens its screen, since the
    // player it needs is created later, once per shape.
    const std::pair<const char*, std::function<void()>> screens[] = {
        {"Summons", [&] { ShowSummons(); }},
        {"Cubes", [&] { ShowCubes(); }},
        {"Reveal",
         [&] {
             player->Show<GachaOpenScreen>(
                 Revealing<GachaOpenScreenData>({Page("hedda", true), Page("torv", true)}));
         }},
        {"Summary",
         [&] {
             std::vector<GachaOpenHeroPage> pages;
             for (const char* const id : {"torv", "borin", "aska", "hedda", "tock", "nyala", "torv",
                                          "aska-deep", "borin", "tock"}) {
                 // Only the fourth hero, hedda, is added while the list holds three pages, so she
                 // alone is new and the other nine are duplicates.
                 pages.push_back(Page(id, pages.size() != 3));
             }
             player->Show<GachaSummaryScreen>(Revealing<GachaSummaryScreenData>(pages));
         }},
        {"Odds",
         [&] {
             player->ShowOverlay<GachaOddsModal>(
                 std::make_shared<GachaOddsModalScreenData>(infoOf(summons.front())));
         }},
        {"Wishlist", [&] {
             player->Show<GachaWishlistScreen>(
                 std::make_shared<GachaWishlistScreenData>(infoOf(summons.back())));
         }}};
    for (const auto& [name, show] : screens) {
        EXPECT_TRUE(LooksInEachShape(
            std::string("screens/summon/testing/") + name, [&, show = show](float width) {
                // The width is fixed when the player is created, so each shape needs its own
                // Begin. The offscreen output provides the image that is read at the end.
                Begin(TestScreens::Outputs::Offscreen, width);
                show();
                player->Run(5);
                // Hide the dots, whose animation never ends.
                for (auto* const dot : player->Screens->Root()->All<NotificationBadge>()) {
                    Hide(dot);
                }
                // Lets the hidden dots disappear from the image before it is read.
                player->Run(0.1f);
                return player->Test.Application.ReadScreen();
            }));
    }
}

}  // namespace
}  // namespace ui
