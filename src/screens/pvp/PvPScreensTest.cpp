/*
 * Tests the hub, the match modal and the duel lobby by tapping their elements and checking the
 * messages they send. `Stage` sets up a client, a roster and a game mode, and records messages,
 * which a test takes out with `Take()` and may report as failed with `Refuse()`. Time passes for
 * the client only when a test advances its clock, and changes reach the screens in `Run()`, so
 * most steps end with a run. `FragileLobby` lets a test end a lobby or delay its opponent. The
 * last tests compare pictures of the screens.
 */
#include <gtest/gtest.h>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "engine/device/Preferences.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/services/matchmaking/game/matchmaking.methods.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "screens/ScreensTesting.h"
#include "screens/fightsetup/FighterLists.h"
#include "screens/pvp/BotSetup.h"
#include "screens/pvp/DuelFighterSelectScreen.h"
#include "screens/pvp/LobbyWidgets.h"
#include "screens/pvp/PvPHubScreen.h"
#include "screens/pvp/PvPMatchModal.h"
#include "screens/pvp/PvPSearchModal.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/GameModeSelectionButton.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {
namespace {

using namespace std::chrono_literals;
using Heroes = std::vector<heroes::ICharacterPtr>;

// The order matters to the tests: the first two heroes are the team that `Stage` saves, the next
// two play the opponents in the match picture, and the lobby test replaces the first one.
Heroes Cast() {
    return {MakeHero("aska", Rarity::T5, "agility", 30, 4820),
            MakeHero("nyala", Rarity::T4, "tactics", 27, 4310),
            MakeHero("torv", Rarity::T3, "might", 22, 3640),
            MakeHero("hedda", Rarity::T5, "tactics", 30, 4905),
            MakeHero("tock", Rarity::T2, "agility", 14, 1980),
            MakeHero("borin", Rarity::T1, "resilience", 8, 1120)};
}

/// The screens of a player who has six heroes, a saved team and one game mode.
class Stage : public TestScreens {
public:
    explicit Stage(Outputs output = Outputs::None, float width = 1280)
        : TestScreens({}, output, width) {
        // Preferences would otherwise carry over from the test before, so they are cleared before
        // the last mode and the team are written.
        engine::Preferences::DeleteAll();
        engine::Preferences::SetString("last_pvp_mode", "quick");
        // The team is saved under "duel", but a search in "quick" starts with it too.
        MissionStartHelper::SaveSelectedTeamMembers(
            "duel", {{"aska", RosterPosition::Main}, {"nyala", RosterPosition::Bench}});
        // Assets are only fetched while there is a subscriber.
        _modes = Client.Get<modes::MatchMakingManager>().GameModes().Subscribe([](const auto&) {});
        // Has to follow the subscription above, or the mode wouldn't be fetched.
        PutMode("");
        LocalizedLabel::SetGetLocalizedTextForKey([](const std::string& id, const auto& show) {
            // A key without an English text is shown as it is, so that a missing text can be
            // noticed.
            const std::string text = EnglishText(id);
            show(text.empty() ? id : text);
        });
        auto& store = GameUIManager::Instance().Store;
        store.Dispatch(SetZEKRoot(Client.Root));
        store.Dispatch(decltype(RootSelectors::CharactersConnector)::AddAll(Cast()));
        // Recording starts after the store has been filled, so messages sent before that aren't in
        // `_sent`.
        _messages = GameUIManager::OnUIMessage().Subscribe(
            [this](const UICommand& command) { _sent.push_back(command); });
        Test.RunSeconds(0.1f);  // until the store has the heroes
    }
    ~Stage() {
        GameUIManager::Destroy();  // the manager refers to the client
        LocalizedLabel::SetGetLocalizedTextForKey({});
    }

    /// Publishes the only game mode. `more` is appended to its fields, in protobuf text format.
    void PutMode(const std::string& more) {
        // The key stays the same, so a further call replaces the mode instead of adding one. A
        // `fixed_stats` in `more` is an additional entry next to the one given here.
        Client.Assets.Put(
            "matchmaking", "quick",
            platform::Parse<GameModeData::GameMode>(
                "id: 'quick' presentable {name_localized {translated: 'Quick Match'} "
                "description_localized {translated: 'Two against two, everyone at level 30.'} "
                "icon: 'icon_gamemode_quick'} fixed_level: 30 "
                "fixed_stats {stat_id: 'sl' value: 3}" +
                more));
        Client.LoadAssets();
    }

    void Run() {
        // One update is not enough for work that passes back and forth between client and screens,
        // so 20 rounds are run. In each, the client goes first, so that the screens can react to
        // its results in the same round.
        for (int i = 0; i < 20; ++i) {
            Client.Root->Update();
            TestScreens::Run(0.1f);
        }
    }

    /// Removes and returns the messages of class `T` that were sent since the last call.
    template <class T>
    std::vector<UICommand> Take() {
        std::vector<UICommand> found;
        // The command is copied before it is erased. Messages of other classes stay in `_sent` for
        // a later call.
        std::erase_if(_sent, [&](const UICommand& command) {
            const bool is = dynamic_cast<const T*>(command.Message.get());
            if (is) found.push_back(command);
            return is;
        });
        return found;
    }
    /// Reports a message as failed, as the game does if it can't handle one.
    static void Refuse(const UICommand& command) {
        // Calls the sender's error handler directly, so its effects can be checked without a run,
        // unless the handler defers them.
        command.OnError(*command.Message, std::make_exception_ptr(base::Exception("no")));
    }

    // Declared before the subscriptions, so it is destroyed after them.
    platform::TestClient Client{{platform::CreateManager<economy::BrokeragePresentationManager>,
                                 platform::CreateManager<platform::NotificationsManager>,
                                 platform::CreateManager<modes::FerroxManager>,
                                 platform::CreateManager<modes::MatchMakingManager>}};

private:
    std::vector<UICommand> _sent;
    base::Subscription _modes, _messages;
};

// Uses plain `TestScreens` without a client, so no modes can arrive, and the hub must keep waiting
// with its buttons hidden.
TEST(PvPHub, WaitsForTheGameModes) {
    TestScreens screens;
    auto& hub = screens.Show<PvPHubScreen>();
    EXPECT_EQ(MustQ<FetchedContent>(hub).State(), ContentState::Waiting);
    EXPECT_EQ(hub.Q("pvp-hub-screen__buttons-container")->ResolvedStyle().Display,
              toolkit::Display::None);
}

// Checks the order of preference: a mode asked for by ID comes first, even one that hasn't begun;
// then the mode played last; and if that is over, duels.
TEST(PvPHub, OpensWithTheLastGameModeThatCanBePlayed) {
    Stage stage;
    const auto open = [&](const std::string& linkedMode) {
        // Removes the previous hub, so that the new one has to choose its mode from scratch.
        stage.Screens->ClearStackandQueue();
        const auto data = std::make_shared<PvPHubScreenData>();
        data->SetSelectedGameModeId(linkedMode);
        stage.Screens->ShowScreen<PvPHubScreen>(data);
        stage.Run();
        // The hub writes its choice back into the data, where it can be read.
        return data->SelectedGameModeId();
    };
    GameModeData::GameMode cup;
    cup.set_id("cup");
    cup.mutable_start_time()->set_seconds(1704067230);  // in half a minute
    stage.Client.Assets.Put("matchmaking", "cup", cup);
    stage.Client.LoadAssets();
    EXPECT_EQ(open("cup"), "cup");
    EXPECT_EQ(open(""), "quick");
    // The clock stands at 1704067200, since 1704067230 is half a minute away. A mode that ends at
    // this very second already counts as over.
    stage.PutMode("end_time {seconds: 1704067200}");
    EXPECT_EQ(open(""), GameModeData::DuelsId);
}

// On a slow connection, the player may open the list before the game modes have arrived.
TEST(PvPHub, AddsNewGameModesToTheOpenList) {
    Stage stage;
    stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    stage.Run();
    stage.Press("pvp-hub-screen__game-mode-button");
    stage.Run();
    GameModeData::GameMode cup;
    cup.set_id("cup");
    stage.Client.Assets.Put("matchmaking", "cup", cup);
    stage.Client.LoadAssets();
    stage.Run();
    // The list hasn't been opened again since the mode was published, so the drawer that was
    // already open must have been updated.
    const auto drawer = stage.Screens->OverlayScreens().back();
    const auto modes = drawer->All<GameModeSelectionButton>();
    // "quick", "cup" and duels.
    ASSERT_EQ(modes.size(), 3u);
    EXPECT_TRUE(std::ranges::any_of(modes, [](const auto* mode) {
        return dynamic_cast<const GameModeData&>(*mode->DataSourceOfType()).Id() == "cup";
    }));
}

// Follows one search after another through the ways in which it can end: refused, abandoned with
// the hub, cancelled by the dialog's button, cancelled by going back. A refused search must give
// the button back, and an abandoned one must be cancelled.
TEST(PvPHub, EnablesThePlayButtonAfterAFailedSearchAndCancelsAbandonedOnes) {
    using namespace multiplayer::services::matchmaking::game;
    Stage stage;
    // Answers the search that is started at the manager further down. The searches started by the
    // play button are only looked at as messages.
    stage.Client.Server.Handle(MatchMakingServiceMethods::Start,
                               [](const auto&, localserver::Call&) {
                                   StartMatchMakingResponse response;
                                   response.set_ticket_id("ticket");
                                   return response;
                               });
    stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    stage.Run();
    const char* const play = "pvp-hub-screen__play-button";
    const auto isHidden = [&] { return stage.Screens->Root()->Q(play)->HasClass("hidden"); };

    // The second tap comes before any answer and must not send a second search.
    for (int tap = 0; tap < 2; ++tap) stage.Press(play);
    EXPECT_TRUE(isHidden());
    const auto searches = stage.Take<StartMatchMakingMessage>();
    ASSERT_EQ(searches.size(), 1);
    // The cast is valid because `Take()` returns only messages of this class.
    const auto& search = static_cast<const StartMatchMakingMessage&>(*searches.front().Message);
    EXPECT_EQ(search.Mode, "quick");
    EXPECT_EQ(search.MainCharacter->ID(), "aska");
    EXPECT_EQ(search.MainCharacter->Now()->LevelXP.Level, 30);
    EXPECT_EQ(search.BenchCharacter->ID(), "nyala");
    // The failure must end the processing state and show the button again.
    Stage::Refuse(searches.front());
    EXPECT_FALSE(isHidden());

    stage.Press(play);
    // This search is still unanswered when the hub goes away, which is why the hub has to send the
    // cancellation.
    stage.Screens->ClearStackandQueue();
    EXPECT_EQ(stage.Take<CancelMatchMakingMessage>().size(), 1) << "a match may still arrive";
    stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    stage.Run();
    // The managers are logged in by hand, as the search needs both.
    stage.Client.Get<platform::NotificationsManager>().OnLogin().Get();
    stage.Client.Get<modes::MatchMakingManager>().OnLogin().Get();
    // Starts a search behind the hub's back. The hub follows the manager and opens the dialog for
    // it.
    stage.Client.Get<modes::MatchMakingManager>().Start("quick", nullptr, nullptr, nullptr).Get();
    stage.Run();
    stage.Screens->OverlayScreens().back()->Q<StandardButton>()->Send(toolkit::ClickEvent());
    stage.Run();
    EXPECT_EQ(stage.Take<CancelMatchMakingMessage>().size(), 1);
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "")
        << "the dialog closes without waiting for the server";
    // Opened directly this time, to check that going back cancels just as the button does.
    stage.Screens->ShowOverlay<PvPSearchModal>(std::make_shared<PvPSearchModalData>());
    stage.Run();
    BackButtonManager::Get().TryGoBack();
    stage.Run();
    EXPECT_EQ(stage.Take<CancelMatchMakingMessage>().size(), 1);
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "");
    // Leaving the hub sends one more cancellation, though the dialogs are closed by then.
    stage.Screens->ClearStackandQueue();
    stage.Run();
    EXPECT_EQ(stage.Take<CancelMatchMakingMessage>().size(), 1);
}

// Checks that publishing the same mode again neither closes the open roster nor resets the team,
// and that the play button follows both the team and the end of the mode.
TEST(PvPHub, KeepsTheTeamWhileModesReloadAndClosesWithItsMode) {
    Stage stage;
    stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    stage.Run();
    stage.Screens->Root()->Q<FighterSlot>()->Send(toolkit::ClickEvent());
    stage.Run();
    // Publishes the same mode again while the roster is open. The taps below need that roster.
    stage.PutMode("");
    // The data is shared with the button, so the loop can read its current state without looking
    // it up again.
    const auto play = stage.Screens->Root()
                          ->Q("pvp-hub-screen__play-button")
                          ->Q<StandardButton>()
                          ->GetOrCreateData();
    // "aska" is in the team, so tapping her takes her out, and the one hero left isn't enough.
    // "torv" then fills the gap, and there is no problem any more.
    const std::pair<const char*, const char*> taps[] = {{"aska", "Choose two Legends first"},
                                                        {"torv", ""}};
    for (const auto& [hero, problem] : taps) {
        auto* const card = stage.Screens->OverlayScreens().back()->Q(
            "hero-roster-selection-content__" + std::string(hero));
        ASSERT_TRUE(card) << hero;
        VisualElementFromTemplate(card)->Send(toolkit::ClickEvent());
        stage.Run();
        // An enabled button counts as having no problem, whatever text its popup still holds.
        EXPECT_EQ(play->IsEnabled() ? "" : play->PopperText(), problem) << hero;
    }
    stage.Screens->CloseAllOverlays();
    stage.Run();
    stage.Press("pvp-hub-screen__play-button");
    const auto searches = stage.Take<StartMatchMakingMessage>();
    ASSERT_EQ(searches.size(), 1);
    const auto& search = static_cast<const StartMatchMakingMessage&>(*searches.front().Message);
    // "torv" has taken the main position that "aska" left.
    EXPECT_EQ(search.MainCharacter->ID(), "torv");
    // Without an answer the search would go on, and the button couldn't be checked below.
    Stage::Refuse(searches.front());

    const auto canPlay = [&] {
        stage.Run();
        auto* const play = stage.Screens->Root()->Q("pvp-hub-screen__play-button");
        return play->Q<StandardButton>()->GetOrCreateData()->IsEnabled();
    };
    stage.PutMode("end_time {seconds: 1704067230}");  // in half a minute
    EXPECT_TRUE(canPlay());
    // The mode ends 30 seconds from now, so after 31 it is over. The hub must notice this by
    // itself, as no new mode is published.
    stage.Client.Clock.Advance(31s);
    EXPECT_FALSE(canPlay());
}

TEST(PvPHub, ShowsTheBestRegionOnceMeasured) {
    Stage stage;
    stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    stage.Run();
    // There are no measurements yet, so the hub asks for them once.
    EXPECT_EQ(stage.Take<MultiplayerMeasurePingMessage>().size(), 1);
    // "usw" and "asia" tie at 45, and the one listed first wins. In the second case "eu" has no
    // measured ping, so the label must disappear again.
    const std::pair<std::vector<modes::Region>, const char*> cases[] = {
        {{{"eu", 60}, {"usw", 45}, {"asia", 45}}, "BEST REGION: USW - 45MS"}, {{{"eu", 0}}, ""}};
    for (const auto& [regions, expected] : cases) {
        stage.Client.Get<modes::FerroxManager>().SetRegions(regions);
        stage.Run();
        auto& label = *stage.Screens->Root()->Q<toolkit::Label>("pvp-hub-screen__region-label");
        const bool isSeen = label.ResolvedStyle().Display == toolkit::Display::Flex;
        // A hidden label may still hold its old text, so only a visible one is read.
        EXPECT_EQ(isSeen ? label.Text() : "", expected);
    }
    // A list whose pings are 0 is not an empty list, and must not cause another request.
    EXPECT_EQ(stage.Take<MultiplayerMeasurePingMessage>().size(), 0);
}

// Tells apart two kinds of change while the roster is open: a new end time leaves it open, but
// different fixed stats close it.
TEST(PvPHub, ClosesTheRosterWhenItsModeIsReplaced) {
    Stage stage;
    stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    stage.Run();
    stage.Screens->Root()->Q<FighterSlot>()->Send(toolkit::ClickEvent());
    stage.Run();
    stage.PutMode("end_time {seconds: 1704067230}");
    stage.Run();
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "SideDrawerHeroRosterSelectionOverlay");
    // The fixed stats now have a second entry, so the open roster belongs to rules that no longer
    // apply.
    stage.PutMode("fixed_stats {stat_id: 'max_rarity' value: 3}");
    stage.Run();
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "");
}

/// A lobby that can be destroyed, and whose opponent may arrive late.
class FragileLobby : public BotSetup {
public:
    using BotSetup::BotSetup;
    base::Observable<std::optional<modes::DestroyReason>> DestroyReasonAsObservable()
        const override {
        return Reason;
    }
    base::Observable<std::shared_ptr<const modes::IDuoLobby>> Changed() const override {
        // A late opponent is announced only when the test publishes to `Changes`. Otherwise the
        // bot's lobby reports its own changes.
        if (IsOpponentLate) return Changes;
        return BotSetup::Changed();
    }
    // The ID "me" lets a destroy reason name this player as the one who left.
    modes::DuoLobbyPlayerPtr Self() const override { return Me; }
    base::Task<> LeaveLobby() const override {
        // Noted here because the method is const and its effect can't be seen from outside; the
        // call is then passed on.
        IsLeft = true;
        return BotSetup::LeaveLobby();
    }

    const modes::DuoLobbyPlayerPtr Me = std::make_shared<BotLobbyPlayer>("me");
    // Repeats its latest value to a new subscriber, so a screen opened after the lobby has ended
    // still learns of it.
    const base::BehaviorSubject<std::optional<modes::DestroyReason>> Reason;
    // Unlike `Reason`, it repeats nothing: a change published before the modal has subscribed is
    // lost.
    const base::Subject<std::shared_ptr<const modes::IDuoLobby>> Changes;
    // Must be set before the modal opens, since `Changed()` decides at the call which source it
    // returns.
    bool IsOpponentLate = false;
    mutable bool IsLeft = false;
};

/// Shows the screen of a duel's lobby, where the player chooses a team.
std::shared_ptr<FragileLobby> EnterLobby(Stage& stage) {
    // The empty message holds no duel setup, so neither a region nor a bot's heroes are given.
    const auto lobby = std::make_shared<FragileLobby>(std::make_shared<const BotSetup::Message>());
    stage.Screens->ShowScreen<DuelFighterSelectScreen>(
        std::make_shared<DuelFighterSelectScreenData>(lobby));
    // Needed before the caller takes messages, as the screen sends its first ones while it runs.
    stage.Run();
    return lobby;
}

TEST(PvPMatch, StartsOnceAndClosesAfterAFailureOrIfTheOpponentLeaves) {
    using namespace multiplayer::assets::duo_lobbies::common;
    // The first value tells whether the countdown may finish, the second whether the lobby is
    // destroyed. So the cases are a start that fails, an opponent who never comes, and one who
    // leaves while the players are connecting.
    const std::pair<bool, bool> cases[] = {{true, false}, {false, true}, {true, true}};
    for (const auto& [hasStarted, isLost] : cases) {
        SCOPED_TRACE(testing::Message() << hasStarted << isLost);
        Stage stage;
        const auto lobby = std::make_shared<FragileLobby>(std::make_shared<const BotSetup::Message>(
            platform::Parse<BotSetup::Message>("duel_setup {room_setup {region: 'eu'}}")));
        stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
        stage.Run();
        // The lobby is also passed as the configuration, so reporting the player as ready makes it
        // send the setup.
        stage.Screens->ShowOverlay<PvPMatchModal>(
            std::make_shared<PvPMatchModalData>(lobby, lobby));
        stage.Run();
        EXPECT_TRUE(stage.Take<TrovStartDuelMessage>().empty());
        // One second more than the countdown of 5.
        if (hasStarted) stage.Client.Clock.Advance(6s);
        stage.Run();
        const auto starts = stage.Take<TrovStartDuelMessage>();
        // The flag is compared as a number: one start message if the countdown has finished, none
        // otherwise. This also shows that it isn't sent twice.
        ASSERT_EQ(starts.size(), hasStarted);
        if (isLost) {
            // Before the start, the lobby runs out of time. The modal presents this as an opponent
            // who left, so both reasons lead to the same title below.
            lobby->Reason.OnNext(
                modes::DestroyReason{hasStarted ? LOBBY_DESTROY_REASON_PLAYER_LEFT
                                                : LOBBY_DESTROY_REASON_DESTROYED_TIMEOUT});
            stage.Run();
            const auto notice = std::dynamic_pointer_cast<ModalConfirmationScreenData>(
                stage.Screens->OverlayScreens().back()->GetData());
            ASSERT_TRUE(notice);
            EXPECT_EQ(notice->Title, std::string(DuelsStrings::LeftMatchTitle));
            // Closing the notice must close the modal below it as well, which is checked after the
            // run.
            BackButtonManager::Get().TryGoBack();
        } else {
            // Refusing the start runs the callback from `Leaving()`, so the lobby is left at once,
            // without a notice.
            Stage::Refuse(starts.front());
            EXPECT_TRUE(lobby->IsLeft);
            const auto told = stage.Take<TrovSetPresenceMessage>();
            // Opening the modal has sent a presence too, so the last one counts.
            EXPECT_EQ(static_cast<const TrovSetPresenceMessage&>(*told.back().Message).Details,
                      std::string(PresenceStrings::HomePresenceText));
        }
        stage.Run();
        EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "");
        // The hub below must have survived the modal.
        EXPECT_EQ(stage.Screens->ActiveScreen(), "PvPHubScreen");
    }
}

TEST(PvPMatch, WaitsForALateOpponent) {
    Stage stage;
    const auto lobby = std::make_shared<FragileLobby>(std::make_shared<const BotSetup::Message>());
    lobby->IsOpponentLate = true;
    stage.Screens->ShowOverlay<PvPMatchModal>(std::make_shared<PvPMatchModalData>(lobby));
    stage.Run();
    // 2 seconds before the timeout of 60.
    stage.Client.Clock.Advance(58s);
    lobby->Changes.OnNext(lobby);
    // By now 62 seconds have passed since the modal opened, so it is still there only because the
    // opponent's arrival restarted the timeout.
    stage.Client.Clock.Advance(4s);
    stage.Run();
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "PvPMatchModal");
    // 64 seconds after the restart with no setup, the modal gives up.
    stage.Client.Clock.Advance(60s);
    stage.Run();
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "ModalConfirmation");
    // The modal waits below the notice and must close with it.
    stage.Screens->OverlayScreens().back()->Q<ModalCloseButton>()->ButtonCallback();
    stage.Run();
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "");
}

TEST(PvPMatch, DoesNotStartAfterTheErrorMessage) {
    Stage stage;
    const auto lobby = std::make_shared<FragileLobby>(std::make_shared<const BotSetup::Message>());
    lobby->IsOpponentLate = true;
    stage.Screens->ShowOverlay<PvPMatchModal>(std::make_shared<PvPMatchModalData>(lobby, lobby));
    stage.Run();
    // The opponent never comes, so the timeout of 60 seconds runs out.
    stage.Client.Clock.Advance(61s);
    stage.Run();
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "ModalConfirmation");
    // The lobby is the configuration too, and now sends its setup. The modal is still subscribed
    // below the notice, so its `_isOver` flag has to stop the start.
    lobby->SetLobbyPlayerReady(true).Get();
    stage.Run();
    EXPECT_TRUE(stage.Take<TrovStartDuelMessage>().empty());
}

using Opponents = HeroCatalogTest;

// A hero with an unknown skin must be reported as null, instead of not being reported at all.
TEST_F(Opponents, AreMissingIfTheirSkinIsUnknown) {
    Login();
    for (const char* const skin : {"cosmetic/aska", "cosmetic/new"}) {
        const BotSetup match(std::make_shared<const BotSetup::Message>(
            platform::Parse<BotSetup::Message>("bot_setup {main_character {character_template_i_d: "
                                               "'aska' character_cosmetic_i_d: '" +
                                               std::string(skin) + "'}}")));
        // The optional tells "nothing was reported" from "null was reported"; a bare pointer would
        // be null in both cases.
        std::optional<heroes::ICharacterPtr> shown;
        const auto following = match.OpponentMainCharacterAsObservable().Subscribe(
            [&](const heroes::ICharacterPtr& hero) { shown = hero; });
        // There is no run in between, so the hero has to be reported during the subscription.
        ASSERT_TRUE(shown);
        EXPECT_EQ(*shown != nullptr, std::string(skin) == "cosmetic/aska");
    }
}

// The team is sent on entering, and again if one of its heroes changes or the latest attempt has
// failed. Changes to the rest of the roster trigger the check, but no message.
TEST(DuelLobby, SendsTheTeamOnlyIfItChanged) {
    Stage stage;
    const auto lobby = EnterLobby(stage);
    const auto first = stage.Take<SetDuelTeamMessage>();
    // Kept for later, when its failure is reported after a newer team has been sent.
    ASSERT_EQ(first.size(), 1);
    auto cast = Cast();
    const auto changeRoster = [&] {
        GameUIManager::Instance().Store.Dispatch(
            decltype(RootSelectors::CharactersConnector)::AddAll(cast));
        stage.Run();
        return stage.Take<SetDuelTeamMessage>();
    };
    cast.push_back(MakeHero("sela"));
    EXPECT_EQ(changeRoster().size(), 0) << "the new hero isn't in the team";
    // Drops the messages sent so far, so that the count below covers just the change of the team.
    stage.Take<SetDuelReadyMessage>();
    // The same hero with level 31 instead of 30 and power 5000 instead of 4820.
    cast[0] = MakeHero("aska", Rarity::T5, "agility", 31, 5000);
    const auto last = changeRoster();
    ASSERT_EQ(last.size(), 1) << "a hero of the team has changed";
    EXPECT_EQ(stage.Take<SetDuelReadyMessage>().size(), 1)
        << "the player may have been ready before";
    // This failure concerns an outdated team. It must not make the lobby send the current one
    // again.
    Stage::Refuse(first.front());
    cast.push_back(MakeHero("tova"));
    EXPECT_EQ(changeRoster().size(), 0) << "the lobby already has the latest team";
    // Now the latest team has failed, so the next change of the roster has to send it, even though
    // "runa" isn't part of it.
    Stage::Refuse(last.front());
    cast.push_back(MakeHero("runa"));
    EXPECT_EQ(changeRoster().size(), 1) << "the lobby hasn't received the latest team";
}

TEST(DuelLobby, ReadyCanBePressedAgainOnlyAfterAFailure) {
    Stage stage;
    EnterLobby(stage);
    // Entering the lobby may already have sent some, which would spoil the count below.
    stage.Take<SetDuelReadyMessage>();
    auto& button = *stage.Screens->CurrentScreen()
                        ->Q("duel-fighter-select-screen__ready-button")
                        ->Q<StandardButton>();
    button.Send(toolkit::ClickEvent());
    // Disabled at once, before there is an answer, so that the message can't be sent twice.
    EXPECT_FALSE(button.GetOrCreateData()->IsEnabled());
    const auto sent = stage.Take<SetDuelReadyMessage>();
    ASSERT_EQ(sent.size(), 1);
    Stage::Refuse(sent.front());
    EXPECT_TRUE(button.GetOrCreateData()->IsEnabled());
}

TEST(DuelLobby, TellsOnlyPlayersWithoutATeamWhyTheyCannotBeReady) {
    for (const bool hasTeam : {false, true}) {
        Stage stage;
        // Replaces the team that `Stage` has saved with an empty one.
        if (!hasTeam) MissionStartHelper::SaveSelectedTeamMembers("duel", {});
        EnterLobby(stage);
        auto& button = *stage.Screens->CurrentScreen()
                            ->Q("duel-fighter-select-screen__ready-button")
                            ->Q<StandardButton>();
        button.Send(toolkit::ClickEvent());
        // The button is disabled in both cases, but for different reasons: the player is ready, or
        // there is no team.
        EXPECT_FALSE(button.GetOrCreateData()->IsEnabled());
        // A tap on the disabled button pins the explanation only if the team is missing. A player
        // who is ready needs none.
        button.Send(toolkit::ClickEvent());
        EXPECT_EQ(button.GetOrCreateData()->IsPopLocked(), !hasTeam);
    }
}

TEST(DuelLobby, WaitsForAPlayerWhoOpensAnotherScreenOrTheRoster) {
    // The lambdas capture nothing, so they convert to function pointers. The first covers the
    // lobby with another screen, the second opens the roster above it.
    void (*const ways[])(Stage&) = {
        [](Stage& stage) {
            stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
        },
        [](Stage& stage) {
            stage.Screens->CurrentScreen()->Q<FighterSlot>()->Send(toolkit::ClickEvent());
        }};
    for (const auto& open : ways) {
        Stage stage;
        EnterLobby(stage);
        stage.Take<SetDuelReadyMessage>();
        open(stage);
        stage.Run();
        const auto sent = stage.Take<SetDuelReadyMessage>();
        ASSERT_EQ(sent.size(), 1);
        // In both cases the lobby must be told that the player is not ready.
        EXPECT_FALSE(static_cast<const SetDuelReadyMessage&>(*sent.front().Message).Ready);
    }
}

// Stacks the roster, an unrelated dialog and the question whether to leave, then ends the lobby.
// The question must go at once, the unrelated dialog must stay, and the roster must go with the
// lobby's screen and not come back with a snapshot.
TEST(DuelLobby, ClosesItsOverlaysWhenItEnds) {
    using multiplayer::assets::duo_lobbies::common::LOBBY_DESTROY_REASON_PLAYER_LEFT;
    Stage stage;
    const auto lobby = std::make_shared<FragileLobby>(std::make_shared<const BotSetup::Message>());
    stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    stage.Run();
    stage.Screens->ShowScreen<DuelFighterSelectScreen>(
        std::make_shared<DuelFighterSelectScreenData>(lobby));
    stage.Run();
    stage.Screens->CurrentScreen()->Q<FighterSlot>()->Send(toolkit::ClickEvent());
    stage.Run();
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "SideDrawerHeroRosterSelectionOverlay");
    const auto other = std::make_shared<ModalConfirmationScreenData>();
    // Keeps this dialog out of the snapshot, so that applying it later can only bring back
    // overlays of the lobby.
    other->IsInSnapshots = false;
    stage.Screens->ShowOverlay("ModalConfirmation", other);
    // Does what the back button would do, which is to open the confirmation for leaving.
    stage.Screens->CurrentScreen()->GetData()->OnBackOverride();
    stage.Run();
    // Taken while the overlays are open, so that the end of the test can check that they aren't
    // restored.
    stage.Screens->TakeSnapshot("after the duel");
    lobby->Reason.OnNext(modes::DestroyReason{LOBBY_DESTROY_REASON_PLAYER_LEFT});
    stage.Run();
    ASSERT_EQ(stage.Screens->OverlayScreens().size(), 3u) << "only the confirmation must close";
    // Three overlays are left: the roster, this dialog and the notice about the end. The dialog
    // being second shows that the roster is still below it.
    EXPECT_EQ(stage.Screens->OverlayScreens()[1]->GetData(), other);
    // The test has to close this dialog itself, since the lobby must not touch it.
    stage.Screens->CloseScreen(other);
    stage.Run();
    auto& notice = *stage.Screens->OverlayScreens().back();
    // Confirming the notice closes the lobby's screen along with its roster, which leads back to
    // the hub.
    notice.Q("confirmation-modal__confirm-button")->Send(toolkit::ClickEvent());
    stage.Run();
    EXPECT_EQ(stage.Screens->ActiveScreen(), "PvPHubScreen");
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "");
    // The lobby is gone, so its overlays in the snapshot must not appear again.
    stage.Screens->ApplySnapshot("after the duel", false, true);
    stage.Run();
    EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "");
}

TEST(DuelLobby, TellsWhyItHasEnded) {
    using namespace multiplayer::assets::duo_lobbies::common;
    // The ID in the reason decides the first two cases: "me" is this player, who has lost the
    // connection, while "rival" has left. Here a timeout does count as an expired invitation,
    // unlike in the match modal.
    const std::pair<modes::DestroyReason, Text> cases[] = {
        {{LOBBY_DESTROY_REASON_PLAYER_LEFT, "me"}, DuelsStrings::ConnectionLostTitle},
        {{LOBBY_DESTROY_REASON_PLAYER_LEFT, "rival"}, DuelsStrings::LeftMatchTitle},
        {{LOBBY_DESTROY_REASON_DESTROYED_TIMEOUT}, MultiplayerStrings::DuelInviteExpiredTitle},
    };
    for (const auto& [reason, title] : cases) {
        SCOPED_TRACE(reason.Reason);
        Stage stage;
        const auto lobby = EnterLobby(stage);
        lobby->Reason.OnNext(reason);
        stage.Run();
        const auto notice = std::dynamic_pointer_cast<ModalConfirmationScreenData>(
            stage.Screens->OverlayScreens().back()->GetData());
        ASSERT_TRUE(notice);
        EXPECT_EQ(notice->Title, std::string(title));
        // Disposes of the lobby's screen while the notice is still open, which must take the
        // notice down too.
        stage.Screens->CurrentScreen()->GetData()->Dispose();
        stage.Run();
        EXPECT_EQ(stage.Screens->TopOfOverlayStackID(), "") << "it would cover the next lobby";
    }
}

TEST(DuelLobby, FriendsSeeThePlayerWaitingOnlyWhileItExists) {
    using multiplayer::assets::duo_lobbies::common::LOBBY_DESTROY_REASON_PLAYER_LEFT;
    for (const bool hasEnded : {false, true}) {
        Stage stage;
        const auto lobby =
            std::make_shared<FragileLobby>(std::make_shared<const BotSetup::Message>());
        // Ends the lobby before the screen opens. The screen still finds out, as `Reason` repeats
        // its latest value.
        if (hasEnded) lobby->Reason.OnNext(modes::DestroyReason{LOBBY_DESTROY_REASON_PLAYER_LEFT});
        stage.Screens->ShowScreen<DuelFighterSelectScreen>(
            std::make_shared<DuelFighterSelectScreenData>(lobby));
        stage.Run();
        // A presence is expected exactly if the lobby still exists.
        EXPECT_EQ(stage.Take<TrovSetPresenceMessage>().empty(), hasEnded);
    }
}

// Draws what `show` sets up and compares it with the pictures stored under `name`.
// `LooksInEachShape()` calls `picture` with the width for a shape, and each call builds its own
// stage, so nothing carries over between shapes.
testing::AssertionResult Looks(const std::string& name, const std::function<void(Stage&)>& show) {
    const auto picture = [&](float width) {
        Stage stage(Stage::Outputs::Offscreen, width);
        show(stage);
        // `show` only opens the screens. This run lets them settle before the picture is read.
        stage.Run();
        return stage.Test.Application.ReadScreen();
    };
    return LooksInEachShape("screens/pvp/testing/" + name, picture);
}

void NamePlayers(toolkit::Element& screen) {
    // Takes the first and the last widget, so the screen needs at least one. The short and the
    // long name show how the layout copes with both.
    const auto players = screen.All<LobbyPlayerWidget>();
    players.front()->SetName("Ann");
    players.back()->SetName("Captain Barnacle");
}

TEST(PvPPictures, Hub) {
    EXPECT_TRUE(Looks("Hub", [](Stage& stage) {
        stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    }));
}

TEST(PvPPictures, Roster) {
    EXPECT_TRUE(Looks("Roster", [](Stage& stage) {
        stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
        // The slot to tap is there only after the hub has loaded its game mode.
        stage.Run();
        stage.Screens->Root()->Q<FighterSlot>()->Send(toolkit::ClickEvent());
    }));
}

TEST(PvPPictures, Search) {
    EXPECT_TRUE(Looks("Search", [](Stage& stage) {
        stage.Screens->ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
        stage.Run();
        // The hub has been run before this, so the dialog is drawn above finished content.
        stage.Screens->ShowOverlay<PvPSearchModal>(std::make_shared<PvPSearchModalData>());
    }));
}

TEST(PvPPictures, Match) {
    EXPECT_TRUE(Looks("Match", [](Stage& stage) {
        const auto lobby = std::make_shared<BotSetup>(std::make_shared<const BotSetup::Message>());
        // No configuration is passed, so the heroes are put into the lists by hand.
        const auto data = std::make_shared<PvPMatchModalData>(lobby);
        const Heroes cast = Cast();
        for (int i = 0; i < 2; ++i) {
            data->HomeFighters->Fighters()[i]->SetCharacter(cast[i]);
            // The offset of 2 picks the opponents: "torv" faces "aska", and "hedda" faces "nyala".
            data->AwayFighters->Fighters()[i]->SetCharacter(cast[i + 2]);
        }
        // The modal updates the powers only when a configuration reports a hero, so they have to
        // be set here as well.
        data->HomePower->SetPower(data->HomeFighters->Power());
        data->AwayPower->SetPower(data->AwayFighters->Power());
        stage.Screens->ShowOverlay<PvPMatchModal>(data);
        // The widgets exist as soon as the overlay is shown, so they can be named before the run
        // that draws them.
        NamePlayers(*stage.Screens->OverlayScreens().back());
    }));
}

TEST(PvPPictures, Lobby) {
    EXPECT_TRUE(Looks("Lobby", [](Stage& stage) {
        const auto lobby = std::make_shared<BotSetup>(std::make_shared<const BotSetup::Message>());
        stage.Screens->ShowScreen<DuelFighterSelectScreen>(
            std::make_shared<DuelFighterSelectScreenData>(lobby));
        // The same two names as in the match picture, here on the screen itself instead of an
        // overlay.
        NamePlayers(*stage.Screens->CurrentScreen());
    }));
}

}  // namespace
}  // namespace ui
