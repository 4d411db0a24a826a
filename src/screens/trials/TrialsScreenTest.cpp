/*
 * Drives the trial screens as a player would, against a local server that holds the player's save.
 * A test usually changes that save through the fixture, fetches the trial so that the client
 * learns of it, opens a screen and taps its elements. Then it checks what is on top, which UI
 * messages were sent or what the data objects show. Responses and frames don't advance by
 * themselves: Settle() lets pending work finish and Run() lets the interface play for some
 * seconds, so most checks come after both. The last test compares whole screens with stored
 * pictures.
 */
#include "screens/trials/TrialsScreen.h"

#include "economy/objectives/ObjectivesManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/Interceptor.h"
#include "localserver/MissionsService.h"
#include "localserver/TrialsService.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "modes/trials/DebugTrialsManager.h"
#include "platform/core/ClockManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "screens/ScreensTesting.h"
#include "screens/heroes/GridHeroCard.h"
#include "screens/trials/TrialCard.h"
#include "screens/trials/TrialsSelectScreen.h"
#include "screens/trials/TrialsTeamSelectScreen.h"
#include "toolkit/controls/ScrollView.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/trials/game/v1/trials.pb.h"
#include "ui/core/messages/TrialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {
namespace {

using localserver::SavedTrials;
using modes::TrialsManager;
using platform::CreateManager;
using trov::services::trials::game::v1::PreviewPointsResponse;

/// Uses the game's own trials. The player has heroes for them.
class TrialsScreenTest : public HeroCatalogTest {
protected:
    TrialsScreenTest()
        : HeroCatalogTest(
              {CreateManager<economy::objectives::ObjectivesManager>,
               CreateManager<missions::campaigns::CampaignManager>,
               CreateManager<modes::FightingManager>, CreateManager<missions::MissionManager>,
               CreateManager<platform::PlayerProfileManager>,
               CreateManager<pursuits::LeaderboardsManager>, CreateManager<TrialsManager>,
               CreateManager<modes::DebugTrialsManager>},
              {"ai_profiles", "leaderboards", "missions", "objectives", "server-economy",
               "server-trials", "trials"}) {
        client.Server.Get<localserver::TrialsService>();
        client.LoadAssets();  // with the trials' windows
        // The login comes before the managers' own login steps, and each of these is awaited. The
        // search below needs the characters to be there already, and both heroes have to be among
        // them.
        Login();
        client.Get<economy::objectives::ObjectivesManager>().OnLogin().Get();
        client.Get<heroes::CharactersManager>().OnLogin().Get();
        trials.OnLogin().Get();
        for (const char* const hero : {"nyala", "torv"}) {
            const auto& all = client.Get<heroes::CharactersManager>().Characters();
            team.push_back((*std::ranges::find(all, hero, &heroes::ICharacter::TemplateID))->ID());
        }
        // Shows the English text of a key, or the key itself if there is none. Tests can therefore
        // compare labels and titles with plain English.
        LocalizedLabel::SetGetLocalizedTextForKey([](const std::string& id, const auto& show) {
            const std::string text = EnglishText(id);
            show(text.empty() ? id : text);
        });
    }
    // The callback is static and would otherwise stay set for the tests that follow.
    ~TrialsScreenTest() override { LocalizedLabel::SetGetLocalizedTextForKey({}); }

    void SetTime(base::UtcTime now) {
        // Sets the clock first and then waits for the manager to sync with it, so that the new
        // time is in effect when this returns.
        client.Clock.SetNow(now);
        client.Get<platform::ClockManager>().Sync().Get();
    }

    /// Replaces the run by a new one with the given state, in protobuf text format.
    void Put(const std::string& trial, const char* state) {
        // Edits the save on the server and then fetches the trial, because the client doesn't see
        // an edit of the save until it asks.
        const auto change = [&](const std::function<void(SavedTrials&)>& f) {
            client.Server.Players.Run(
                "me", [&f](localserver::Player& me) { f(me.State<SavedTrials>()); });
            trials.GetTrialState(trial).Get();
        };
        // The client gets to see two states: one after the old run has been erased, and one with
        // the new run. Without the first step, fields of the old run that the text doesn't name
        // would survive the merge.
        change([&](SavedTrials& all) { all.mutable_runs()->erase(trial); });
        change([&](SavedTrials& all) {
            auto& run = *(*all.mutable_runs())[trial].mutable_state();
            run.MergeFrom(platform::Parse<TrialsManager::TrialState>(state));
        });
    }

    /// Knocks out the player's heroes in the trial "embers".
    void KnockOutAllExcept(const std::set<std::string>& fit) {
        client.Server.Players.Run("me", [&](localserver::Player& me) {
            auto& missions = client.Server.Get<localserver::MissionsService>();
            auto fights = missions.FightsOn(me, "trial-embers");
            for (const auto& hero : client.Get<heroes::CharactersManager>().Characters()) {
                if (fit.contains(hero->TemplateID())) continue;
                auto& fallen = *fights.add_team_characters();
                fallen.set_character(hero->ID());
                // Access through mutable_health() is enough to make the field present, with the
                // default value inside. A character without this call would have no health
                // recorded at all, which is a different thing from having none left.
                fallen.mutable_health();
            }
            missions.SetFightsOn(me, "trial-embers", fights);
        });
        // Brings the fallen heroes to the client along with the trial's state.
        trials.GetTrialState("embers").Get();
    }

    TrialsScreen& Open(TestScreens& player, const std::string& trial) {
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        // Drops whatever an earlier call left open, so that a test can call this repeatedly with
        // the same player.
        player.Screens->ClearToRoot();
        player.Run(0.5f);
        player.Show<TrialsScreen>(std::make_shared<TrialsScreenData>(trial));
        Settle();
        player.Run(0.5f);
        // The cast to a reference throws if some other screen is current, so a test can't go on
        // with the wrong one.
        return dynamic_cast<TrialsScreen&>(*player.Screens->CurrentScreen());
    }

    TrialsManager& trials = client.Get<TrialsManager>();
    // The IDs of nyala and torv, in this order, which differ from their template IDs.
    TrialsManager::Ids team;
};

/// Identifies what is on top: a question or notice by its title, any other overlay or screen by its
/// ID.
std::string Top(ScreenManager& screens) {
    // Overlays take precedence over the screen below them. With no overlay the active screen's
    // name is returned, which is how the tests notice that a press has led nowhere.
    const auto top = screens.TopOfOverlayStack();
    if (!top) return screens.ActiveScreen();
    const auto notice = std::dynamic_pointer_cast<ModalConfirmationScreenData>(top->Data);
    return notice ? notice->Title : screens.TopOfOverlayStackID();
}

// Each case arranges a state, opens the trial and tries its buttons, then joins the ones that led
// somewhere into a string. An empty string means that nothing on the screen led on. The cases
// share one save and one clock, so their order matters: the unfinished fight is the one started by
// the case before it, and deep-water is tried before, during and after its window.
TEST_F(TrialsScreenTest, TheButtonsDependOnTheRunAndTheTrialsWindow) {
    const auto on = [this](int day) {
        return [this, day] { SetTime(base::UtcTime::FromDate(2024, 1, day)); };
    };
    const auto put = [this](const char* state) { return [this, state] { Put("embers", state); }; };
    const struct {
        const char* Trial;
        std::function<void()> Arrange;
        const char* Expected;
    } cases[] = {
        {"embers", [] {}, "fight: TrialsTeamSelectScreen"},
        {"embers", put("at_risk: 117"), "offer: CONFIRM OFFER, fight: TrialsTeamSelectScreen"},
        {"embers", put("loss_pending: true loss_penalty: 58 recover_cost: 1"),
         "offer: CONFIRM OFFER, recover: TrialsRecoveryModal"},
        {"embers", put("at_risk: 117 out_of_runs: true"), ""},
        {"embers",
         [&] {
             // Starts the fight without finishing it. At this point it counts as in progress, and
             // once the next case has fetched the state again it counts as unfinished.
             Put("embers", "at_risk: 117");
             trials.StartFight("embers", team).Get();
         },
         "offer: FIGHT IN PROGRESS, fight: TrialsTeamSelectScreen"},
        {"embers", [&] { trials.GetTrialState("embers").Get(); },
         "offer: UNFINISHED FIGHT, fight: the same one"},
        {"deep-water", [] {}, ""},
        {"deep-water", on(5), "fight: TrialsTeamSelectScreen"},
        {"deep-water", on(20), ""},
    };
    TestScreens player;
    const auto begun = GameUIManager::OnUIMessage<TrialsStartFightMessage>();
    for (const auto& [trial, arrange, expected] : cases) {
        arrange();
        auto& screen = Open(player, trial);
        std::string can;
        const auto leadsOn = [&](const char* what, const std::string& there) {
            // A press that leaves the trial's screen on top had no effect and isn't listed.
            if (there == "TrialsScreen") return;
            can += std::string(can.empty() ? "" : ", ") + what + ": " + there;
            // Closes the question or notice, which would otherwise cover the button that is tried
            // next.
            player.Screens->CloseAllOverlays();
            player.Run(0.5f);
        };
        for (const auto& [what, button] : {std::pair("offer", "trials-screen__cash-out"),
                                           {"recover", "trials-screen__recover"}}) {
            auto& pressed = MustQFromInstance<StandardButton>(screen, button);
            // A hidden button isn't tapped, so the screen stays on top and the button is left out
            // of the result.
            if (pressed.GetOrCreateData()->IsVisible()) player.Tap(pressed);
            leadsOn(what, Top(*player.Screens));
        }
        bool isBegun = false;
        const auto sub = begun.Subscribe([&](const TrialsStartFightMessage& message) {
            // An unfinished fight starts again with its own team instead of opening the team
            // selection. The two heroes in the message are the ones with which the earlier case
            // started it.
            isBegun = message.TeamHeroes.size() == 2;
        });
        if (auto* const fight = screen.Q({}, "encounter-node--choosable")) player.Tap(*fight);
        leadsOn("fight", isBegun ? "the same one" : Top(*player.Screens));
        EXPECT_EQ(can, expected);
    }
}

TEST_F(TrialsScreenTest, ShowsThePointsForTheLatestSelectionOfHeroes) {
    TestScreens player;
    // Keeps the messages together with their callbacks, so that the test can answer them later and
    // in an order of its choice.
    std::vector<TrialsPreviewPointsMessage> asked;
    const auto sub = GameUIManager::OnUIMessage<TrialsPreviewPointsMessage>().Subscribe(
        [&](const TrialsPreviewPointsMessage& message) {
            if (!message.HeroIds.empty()) asked.push_back(message);
        });
    player.Tap(*Open(player, "embers").Q({}, "encounter-node--choosable"));
    player.Run(1.5f);
    const auto data = std::dynamic_pointer_cast<TrialsTeamSelectScreenData>(
        player.Screens->CurrentScreen()->GetData());
    ASSERT_TRUE(data);
    const auto& cards = data->HomeFighters->Fighters();
    const auto first = cards[0]->Character(), second = cards[1]->Character();

    // While the player is choosing, no preview is requested. A single request follows at the end.
    player.Tap(
        *MustQ(*player.Screens->CurrentScreen(), "fighter-select-from-team-screen__home-fighters")
             .Q<GridHeroCard>());
    ASSERT_EQ(player.Screens->TopOfOverlayStackID(), "SideDrawerHeroRosterSelectionOverlay");
    // Empties the second card before its hero moves to the first, so the hero is never in both.
    // These are two changes to the team, yet they must lead to one request.
    cards[1]->SetCharacter(nullptr);
    cards[0]->SetCharacter(second);
    player.Screens->CloseAllOverlays();
    player.Run(1);
    ASSERT_EQ(asked.size(), 2);
    // The first request comes from opening the screen with both heroes selected, the second from
    // closing the drawer with one left.
    EXPECT_EQ(asked[0].HeroIds, (std::vector{first->ID(), second->ID()}));
    EXPECT_EQ(asked[1].HeroIds, std::vector{second->ID()});

    const auto answer = [](const char* text) {
        return platform::Parse<PreviewPointsResponse>(text);
    };
    // The newer request is answered first. The older answer, with 20 points, arrives last and must
    // not replace the 45.
    asked[1].OnPreview(answer("points: 45 win_points: 30 energy_mult: 1.5 hero_pips: 2"));
    asked[0].OnPreview(answer("points: 20 win_points: 20 energy_mult: 1 hero_pips: 1"));
    // An energy multiplier of 1.5 is shown as the gain over 1, hence +50%. The outdated answer has
    // a multiplier of 1 and would show no such gain.
    EXPECT_EQ(data->PointsText() + " " + data->EnergyMultText(), "45 +50%");
    EXPECT_EQ(cards[0]->Pips(), 2);
}

TEST_F(TrialsScreenTest, InitiallySelectsOneVersionOfAHero) {
    Give("chr", "aska-deep", 1);
    const auto& heroes = client.Get<heroes::CharactersManager>();
    // The hero is given on the server, so the roster of the client has it a little later. Knocking
    // out the others before that would rest on an incomplete roster.
    WaitFor([&] {
        return std::ranges::count(heroes.Characters(), "aska-deep",
                                  &heroes::ICharacter::TemplateID);
    });
    // Leaves the two versions as the only fit heroes. A selection that took both would have a team
    // of two, so the expected size of one shows that the second version was passed over.
    KnockOutAllExcept({"aska", "aska-deep"});
    TestScreens player;
    player.Tap(*Open(player, "embers").Q({}, "encounter-node--choosable"));
    player.Run(1.5f);
    const auto data = std::dynamic_pointer_cast<TrialsTeamSelectScreenData>(
        player.Screens->CurrentScreen()->GetData());
    ASSERT_TRUE(data);
    EXPECT_EQ(data->HomeFighters->Team().size(), 1);
}

TEST_F(TrialsScreenTest, RefreshesThePreviewOfPointsAfterHeals) {
    client.Server.Players.Run("me", [this](localserver::Player& me) {
        auto& missions = client.Server.Get<localserver::MissionsService>();
        auto fights = missions.FightsOn(me, "trial-embers");
        // Gives the first hero of the team a health record of its own, so that the fight doesn't
        // begin with a team at its usual health.
        auto& hurt = *fights.add_team_characters();
        hurt.set_character(team[0]);
        hurt.mutable_health()->set_value(1 << 15);
        missions.SetFightsOn(me, "trial-embers", fights);
    });
    trials.GetTrialState("embers").Get();
    TestScreens player;
    int previews = 0;
    const auto sub = GameUIManager::OnUIMessage<TrialsPreviewPointsMessage>().Subscribe(
        [&previews](const TrialsPreviewPointsMessage& message) {
            if (!message.HeroIds.empty()) ++previews;
        });
    player.Tap(*Open(player, "embers").Q({}, "encounter-node--choosable"));
    player.Run(1.5f);
    player.Press("team-select-from-roster-screen__heal");
    ASSERT_EQ(player.Screens->TopOfOverlayStackID(), "FighterSelectConsumablesScreen");
    EXPECT_EQ(previews, 1);
    player.Screens->CloseAllOverlays();
    player.Run(1);
    // Nothing is healed here. Closing the overlay is enough to request the preview again, since
    // the heroes' health may have changed while it was open.
    EXPECT_EQ(previews, 2);
}

TEST_F(TrialsScreenTest, TrialsOpenAndCloseWhileTheScreenIsVisible) {
    TestScreens player;
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    // Answers the screen's request for the active trials. Without this subscription the message
    // would have no effect in the test, and the cards would keep their old windows.
    const auto asked = GameUIManager::OnUIMessage<TrialsFetchActiveMessage>().Subscribe(
        [this](const auto&) { (void)trials.GetActiveTrials(); });
    auto& screen = player.Show<TrialsSelectScreen>();
    const base::UtcTime start = base::Clock::Now();
    const auto after = [&](int hours) {
        // Hours count from the start of the test, not from the previous call. The time stops a
        // second short of the hour, and the later step of two seconds crosses it with the screen
        // open: after(3) goes from 2:59:59 to 3:00:01.
        SetTime(start + std::chrono::hours(hours) - std::chrono::seconds(1));
        Settle();
        client.Clock.Advance(std::chrono::seconds(2));
        Settle();
        player.Run(1);
        std::string open;
        for (auto* const card : screen.All<TrialCard>()) {
            const auto& id =
                std::dynamic_pointer_cast<TrialCardData>(card->OwnDataSource())->TrialId;
            const auto& enter = MustQFromInstance<StandardButton>(*card, "trial-card__button");
            // Lists the trials in the order of their cards, with parentheses around those that
            // can't be entered.
            open += enter.HasClass("button--disabled") ? "(" + id + ") " : id + " ";
        }
        return open;
    };
    // Clockwork is open after one hour, closed after three, open again after four and closed after
    // 57. Deep-water opens somewhere between hours 4 and 57. Trials that can be entered come
    // before the others.
    EXPECT_EQ(after(1), "clockwork embers (deep-water) ");
    EXPECT_EQ(after(3), "embers (deep-water) (clockwork) ");
    client.LoadAssets();  // including the window in which the trial opens again
    EXPECT_EQ(after(4), "clockwork embers (deep-water) ");
    EXPECT_EQ(after(57), "embers deep-water (clockwork) ");
}

TEST_F(TrialsScreenTest, AReopenedTrialShowsNewRuns) {
    const auto asked = GameUIManager::OnUIMessage<TrialsFetchActiveMessage>().Subscribe(
        [this](const auto&) { (void)trials.GetActiveTrials(); });
    constexpr const char* outOfRuns = "runs_used: 3 out_of_runs: true";
    const auto expectNewRuns = [this](TestScreens& player, const TrialCardData& trial) {
        EXPECT_EQ(trial.Status(), TrialCardStatus::OutOfRuns);
        // Moves on from the current time, so the second use of this helper starts where the first
        // one ended. The assets are loaded again to include the window in which the trial reopens.
        SetTime(base::Clock::Now() + std::chrono::hours(3));
        client.LoadAssets();
        player.Run(0.5f);
        Settle();
        EXPECT_EQ(trial.RunsLeftText(), "RUNS LEFT: 3/3");
        EXPECT_EQ(trial.Availability(), AvailabilityState::Live);
    };
    Put("clockwork", outOfRuns);
    {
        TestScreens player;
        const auto& screen = Open(player, "clockwork");
        expectNewRuns(player, *screen.Data()->Trial);
    }
    // The first part has ended with new runs, so they have to be used up again before the
    // selection screen can show the same change. The first player is gone by now, which leaves
    // just one set of screens to react.
    Put("clockwork", outOfRuns);
    TestScreens player;
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    auto& screen = player.Show<TrialsSelectScreen>();
    Settle();
    player.Run(0.5f);
    expectNewRuns(player, dynamic_cast<TrialCardData&>(*screen.Q<TrialCard>()->OwnDataSource()));
}

TEST_F(TrialsScreenTest, OffersToReviveHeroesIfAllAreKnockedOut) {
    KnockOutAllExcept({});
    TestScreens player;
    player.Tap(*Open(player, "embers").Q({}, "encounter-node--choosable"));
    player.Run(1.5f);
    // With no fit hero left, tapping a card leads to the consumables instead of the drawer with
    // the roster.
    player.Tap(
        *MustQ(*player.Screens->CurrentScreen(), "fighter-select-from-team-screen__home-fighters")
             .Q<GridHeroCard>());
    EXPECT_EQ(player.Screens->TopOfOverlayStackID(), "FighterSelectConsumablesScreen");
}

TEST_F(TrialsScreenTest, HidesTheChallengeAfterTheLastRun) {
    TestScreens player;
    const auto& challenge = MustQ(Open(player, "embers"), "trials-screen__challenge");
    EXPECT_NE(challenge.ResolvedStyle().Display, toolkit::Display::None);
    Put("embers", "runs_used: 5 out_of_runs: true");
    // The screen updates in the frame after a new state arrives, so the element changes its
    // display only once some frames have run.
    player.Run(0.5f);
    EXPECT_EQ(challenge.ResolvedStyle().Display, toolkit::Display::None);
}

TEST_F(TrialsScreenTest, FetchesTheRankAgainAtTheEndOfARun) {
    TestScreens player;
    Open(player, "embers");
    int fetches = 0;
    // Subscribes after the screen has opened, so a fetch made while opening isn't counted.
    const auto sub = GameUIManager::OnUIMessage<TrialsFetchRankMessage>().Subscribe(
        [&fetches](const auto&) { ++fetches; });
    Put("embers", "runs_used: 1");  // the response to cashing out may have been lost
    // Put() delivers two states, one without the stored run and one with the run used up. Together
    // they must cause a single fetch.
    EXPECT_EQ(fetches, 1);
}

TEST_F(TrialsScreenTest, ShowsANewRankThatArrivesAfterTheEndOfTheRun) {
    // The fixture logs in to objectives, characters and trials, but not to the leaderboards, which
    // this test needs.
    client.Get<pursuits::LeaderboardsManager>().OnLogin().Get();
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    const auto trial = std::make_shared<TrialCardData>("embers");
    trial->Follow();
    Settle();
    // A rank of 0 stands for a player without a score. It has to be seen before the score is
    // given, or the later change to 1 would prove nothing.
    EXPECT_EQ(trial->LeaderboardRank(), 0);
    Give("score", "trial-embers", 1'000'000);
    WaitFor([&] { return trial->LeaderboardRank() == 1; });
}

TEST_F(TrialsScreenTest, RetriesLoadingATrial) {
    TestScreens player;
    // Kept in an optional so that the test can end the refusals halfway, by destroying the
    // interceptor while the screen stays open.
    std::optional<localserver::Interceptor> refusing(
        std::in_place, [](const std::string& path, localserver::Call&) {
            // Refuses just the request for the trial's state. Other requests get an empty result
            // here, which leaves them to the server.
            if (path.ends_with("/GetTrialState")) throw localserver::BadRequest("not now");
            return std::optional<std::string>();
        });
    auto& screen = Open(player, "embers");
    const auto& content = MustQ<FetchedContent>(screen);
    EXPECT_EQ(content.State(), ContentState::Failed);
    refusing.reset();
    player.Press("try-again");
    Settle();
    player.Run(0.5f);
    EXPECT_EQ(content.State(), ContentState::Ready);
    EXPECT_TRUE(screen.Q({}, "encounter-node--choosable"));
}

TEST_F(TrialsScreenTest, ARecoveryShowsThePlayersCurrentBalance) {
    Put("embers", "loss_pending: true loss_penalty: 58 recover_cost: 2");
    TestScreens player;
    auto& screen = Open(player, "embers");
    // Reads the button's data anew on each call, after the interface has had time to react. The
    // result is the balance followed by the cost, such as 2/2.
    const auto price = [&] {
        Settle();
        player.Run(0.2f);
        const auto card = std::dynamic_pointer_cast<StandardResourceCostButtonData>(
                              MustQFromInstance<StandardButton>(screen, "trials-screen__recover")
                                  .GetOrCreateData())
                              ->RequirementCardData();
        return card->QuantityLabel() + "/" + card->RequiredQuantityLabel();
    };
    EXPECT_EQ(price(), "2/2");
    // The balance rises from 2 to 7 while the cost stays at 2, without the screen being opened
    // again.
    Give("itm", "trials/recovery/base", 5);
    EXPECT_EQ(price(), "7/2");
}

TEST_F(TrialsScreenTest, TheScreenOfAMissingTrialCanBeLeft) {
    TestScreens player;
    for (const char* const trial : {"", "gone"}) {
        auto& screen = Open(player, trial);
        // With no trial to act on, the press must not bring up a question, so the screen itself is
        // still on top. The next round then clears it away through Open().
        player.Press("trials-screen__cash-out");
        EXPECT_EQ(Top(*player.Screens), "TrialsScreen");
        EXPECT_NE(MustQ<FetchedContent>(screen).State(), ContentState::Ready) << trial;
    }
}

TEST_F(TrialsScreenTest, ScrollsToTheNextFight) {
    for (int fight = 0; fight < 4; ++fight) {
        client.Get<modes::DebugTrialsManager>().Debug_WinNextFight("embers", team).Get();
    }
    TestScreens player;
    auto& screen = Open(player, "embers");
    // The reward takes up room in the ladder, so it has to be there before positions are measured.
    client.Root->Update();  // loads the reward behind the boss
    Settle();
    player.Run(0.5f);
    const auto& boss = MustQ(screen, "trial-ladder__node-2").Layout();
    auto& ladder = MustQ<toolkit::ScrollView>(screen, "trial-ladder__scroll");
    // The node's centre, less the scroll offset, has to lie in the middle of the viewport. For
    // example, a node at 900 with a width of 100 has its centre at 950. In a viewport 800 wide it
    // is centred when the offset is 550, as 950 - 550 = 400.
    EXPECT_NEAR(boss.x + boss.width / 2 - ladder.ScrollOffset().x,
                ladder.Viewport().Layout().width / 2, 1);
}

TEST_F(TrialsScreenTest, ShowsCardsAndFightsBesideANotch) {
    TestScreens player;
    const auto isSeenInNotch = [&player](toolkit::Element& screen, toolkit::Element& last) {
        constexpr float notch = 60;
        toolkit::Style& fitter = screen.Q<SafeAreaContentFitter>()->InlineStyle();
        fitter.SetPaddingLeft(notch);
        fitter.SetPaddingRight(notch);
        player.Run(0.5f);
        const toolkit::Rect bound = last.WorldBound();
        // Picks a point in the middle of the right notch, 30 from the screen's edge, at the height
        // of the last element. A hit on a child counts too, since the topmost element at that
        // point may be a part of the card or reward.
        const auto* const hit = screen.GetPanel()->Pick(
            {screen.WorldBound().Right() - notch / 2, bound.y + bound.height / 2});
        return hit && last.Contains(*hit);
    };
    auto& ladder = Open(player, "embers");
    client.Root->Update();  // loads the reward behind the boss
    Settle();
    EXPECT_TRUE(isSeenInNotch(ladder, MustQ(ladder, "trial-ladder__reward")));
    auto& cards = player.Show<TrialsSelectScreen>();
    Settle();
    player.Run(0.5f);
    EXPECT_TRUE(isSeenInNotch(cards, *cards.All<TrialCard>().back()));
}

TEST_F(TrialsScreenTest, MatchesItsPictures) {
    // Takes one picture per shape. A new player is made for each width, so `show` runs several
    // times and must not rely on a screen left by an earlier run.
    const auto look = [&](const char* name, const char* ground, const auto& show) {
        const std::string path = std::string("screens/trials/testing/") + name;
        EXPECT_TRUE(LooksInEachShape(path, [&](float width) {
            TestScreens player({}, TestScreens::Outputs::Offscreen, width);
            const auto background = std::make_shared<AsyncImage>();
            background->AddClass("layer");
            background->AddClass("background");
            background->SetImageKey(ground);
            // Goes in at index 0 so that it is drawn behind the screens.
            player.Screens->Root()->Insert(0, background);
            // Answers previews with the points from the server, so the pictures of the team
            // selection contain real values.
            const auto previews =
                GameUIManager::OnUIMessage<TrialsPreviewPointsMessage>().Subscribe(
                    [this](const TrialsPreviewPointsMessage& message) {
                        message.OnPreview(
                            trials.PreviewPoints(message.TrialId, message.HeroIds).Get());
                    });
            show(player);
            // Repeats the steps because content that has just loaded can request more, such as
            // images of elements that have only now appeared.
            for (int i = 0; i < 3; ++i) {
                client.Root->Update();
                Settle();
                player.Run(0.7f);
            }
            return player.Test.Application.ReadScreen();
        }));
    };
    const auto open = [this](TestScreens& player) { Open(player, "embers"); };
    const char* const inside = "screen_bg_trials_difficulty1";
    look("Trials", "screen_bg_trials_select", [this](TestScreens& player) {
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        player.Show<TrialsSelectScreen>();
        Settle();
    });
    auto& debug = client.Get<modes::DebugTrialsManager>();
    debug.Debug_WinNextFight("embers", team).Get();
    look("Team", inside, [&](TestScreens& player) {
        player.Tap(*Open(player, "embers").Q({}, "encounter-node--choosable"));
    });
    // The pictures build on one run: the team is shown after one win, the run after three and the
    // loss after a lost fourth fight. The recovery uses that same loss, so these calls can't be
    // reordered without changing the pictures.
    for (int fight = 0; fight < 2; ++fight) debug.Debug_WinNextFight("embers", team).Get();
    look("Run", inside, open);
    debug.Debug_LoseNextFight("embers", team).Get();
    look("Loss", inside, open);
    look("Recovery", inside, [&](TestScreens& player) {
        Open(player, "embers");
        player.Press("trials-screen__recover");
    });
    // Replaces the run with its pending loss, which would otherwise still be on the screen.
    Put("embers", "banked_points: 620 runs_used: 5 out_of_runs: true");
    look("NoRunsLeft", inside, open);
}

}  // namespace
}  // namespace ui
