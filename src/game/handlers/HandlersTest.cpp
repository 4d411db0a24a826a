/*
 * Sends UI messages and errors through the handlers of a whole game that talks to a local server,
 * then checks which calls are made and what the player sees: dialogs, reward screens, heroes or
 * stages. The fixture starts each of its tests on the home screen, while the purchase test builds
 * its own game because its app store must exist first. Messages go in through `SendUIMessage` or
 * through `Process`, whose task can be awaited. The game advances while `Run` or `RunWhile` is
 * called, and the condition given to `RunWhile` describes the state to get out of, not the one to
 * reach.
 */
#include <gtest/gtest.h>

#include "base/Unhandled.h"
#include "base/WorkerPool.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/offers/OffersManager.h"
#include "economy/promocodes/PromoCodesManager.h"
#include "economy/services/promocodes/game/v1/promocodes.methods.h"
#include "economy/testing/ScriptedAppStore.h"
#include "engagement/bulletins/BulletinManager.h"
#include "engine/device/Log.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "fight/timelines/TimelineController.h"
#include "game/client/ZEK.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/flow/GameStateManager.h"
#include "game/frontstage/FrontEndCharacterController.h"
#include "game/frontstage/FrontEndDirector.h"
#include "game/frontstage/FrontEndStageManager.h"
#include "game/operators/ErrorOperator.h"
#include "game/operators/UIMessageOperator.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "game/wiring/UnansweredCalls.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersErrors.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/summoning/SummoningManager.h"
#include "localserver/BrokerageService.h"
#include "localserver/Interceptor.h"
#include "localserver/NotificationsService.h"
#include "modes/invites/InvitesManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/services/invites/game/v1/invites.methods.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginManager.h"
#include "platform/testing/Parse.h"
#include "player/services/username/game/v1/username.methods.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "screens/pvp/GameInfo.h"
#include "screens/store/ModalNotEnoughResources.h"
#include "social/discord/DiscordExceptions.h"
#include "trov/assets/summoning/client/summoning.pb.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/messages/SummonMessages.h"
#include "ui/core/messages/TrialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/assets/brokerage/common/errors.pb.h"
#include "zek/assets/login/common/login_errors.pb.h"

namespace game {
namespace {

// GoogleTest creates a new fixture for each test, so no dialogs, claimed mails or redeemed codes
// carry over from one test to the next. Within a test they do, which the tables of cases below
// rely on.
class Handlers : public testing::Test {
protected:
    // `Game` is already constructed when this body runs. Three things have to be over before a
    // test may start: the change of state, the absence of the home screen, and the animation that
    // shows it. Otherwise a test could take a startup screen for the result of its message.
    Handlers() {
        EXPECT_TRUE(Game.RunWhile([] {
            return GameStateManager::Instance()->IsTransitioning() ||
                   ui::ScreenManager::Instance()->ActiveScreen() != "HomeMenuScreen" ||
                   ui::ScreenManager::Instance()->CurrentState() != ui::ScreenStates::ShowingScreen;
        }));
    }

    /// Closes all overlays and returns the data of the top dialog, or null if there is none.
    std::shared_ptr<ui::ModalConfirmationScreenData> TakeModal() {
        auto& screens = *ui::ScreenManager::Instance();
        // The entry is kept in a local variable because its data is still needed after the
        // overlays are closed.
        const auto top = screens.TopOfOverlayStack();
        if (!top) return nullptr;
        // The cast gives null for an overlay with another kind of data, such as a reward screen.
        // The overlays are closed all the same, so null doesn't mean that nothing was open.
        const auto data = std::dynamic_pointer_cast<ui::ModalConfirmationScreenData>(top->Data);
        screens.CloseAllOverlays();
        // Closing takes some time. Without this wait the next check could still find the old
        // dialog on top.
        EXPECT_TRUE(Game.RunWhile([&] { return screens.TopOfOverlayStack().has_value(); }));
        return data;
    }

    /// Closes all overlays and returns the title of the top dialog, or the id of any other overlay.
    std::string TakeTop() {
        // The id must be read first, since `TakeModal` closes the overlays. It is empty if there
        // is no overlay, so "" as the expected top means that nothing was shown.
        const std::string id = ui::ScreenManager::Instance()->TopOfOverlayStackID();
        const auto modal = TakeModal();
        return modal ? modal->Title : id;
    }

    // Waits only for the end of the task and doesn't look at its error. A test that cares about
    // the error has to read it from the task, as the one about refused purchases does.
    template <class T>
    void Await(const base::Task<T>& task) {
        EXPECT_TRUE(Game.RunWhile([&] { return !task.IsDone(); }));
    }

    TestGame Game{{{"FirstGameState", GameStateHome::StateName}}};
};

// The answer to a call is held back while the server ends the session. The sender of the message
// must be told at once, not when the answer finally comes.
TEST_F(Handlers, ReportALostSessionImmediately) {
    const auto release = Game.Server.HoldNext(
        economy::services::promocodes::game::v1::PromoCodeServiceMethods::RedeemCode);
    bool isTold = false;
    ui::GameUIManager::SendUIMessage(ui::TrovPromoCodeMessage("welcome"), nullptr,
                                     [&](const auto&, const auto&) { isTold = true; });
    // Lets the call get under way before the session ends, so that there is a pending call to give
    // up.
    Game.Application->Run(30);
    Game.Server.Get<localserver::NotificationsService>().Push(
        zek::assets::login::common::LoggedOutNotification());
    auto& screens = *ui::ScreenManager::Instance();
    ASSERT_TRUE(Game.RunWhile([&] { return !screens.IsShowing("ModalConfirmation"); }));
    EXPECT_TRUE(Game.RunWhile([&] { return !isTold; })) << "before the answer comes";
    // Now the late answer arrives. It would normally open the reward screen, but the message has
    // already been reported as failed, so nothing more may appear.
    release();
    Game.Application->Run(30);
    EXPECT_FALSE(screens.IsShowing("BrokerageScreen"));
}

// Runs a list of messages through one game and compares, for each, the server method called and
// the overlay left on top. The method names are picked from the log of outgoing calls.
TEST_F(Handlers, CallTheServerAndShowTheResult) {
    std::string asked;
    // Guards `asked`, which the log listener writes and the test reads, so the listener may run on
    // another thread.
    std::mutex lock;
    const auto calls = engine::Log::Listen([&](const engine::Log::Message& message) {
        const std::string& text = message.Text;
        if (text.find("grpc: -> ") == std::string::npos) return;
        // The method name stands between the last slash and the next space: "grpc: -> /a.B/Buy 12"
        // adds "Buy ". If no space follows, `find` returns `npos`, the length becomes huge, and
        // `substr` cuts it down to the rest of the text.
        const size_t name = text.rfind('/') + 1;
        const std::lock_guard guard(lock);
        asked += text.substr(name, text.find(' ', name) - name) + " ";
    });
    using Bought = ui::TrovZEKPurchaseGameStoreItems;
    using Claim = ui::TrovClaimObjectiveMessage;
    using Pass = ui::TrovBattlepassMessage;
    using Friends = ui::TrovFriendsListMessage;
    using Setting = ui::TrovSettingMessage;
    using namespace multiplayer::services::invites::game::v1;
    // The server accepts the invite but names a lobby that this test never creates. The response
    // itself is a success, and still the player must read "Challenge Expired".
    Game.Server.Handle(InvitesServiceMethods::RespondToInvite,
                       [](const RespondToInviteRequest&, localserver::Call&) {
                           trov::services::duels::game::v1::DuelInviteAcceptedData lobby;
                           lobby.set_lobby_i_d("gone");
                           RespondToInviteResponse accepted;
                           accepted.set_result(RESPOND_TO_INVITE_RESULT_SUCCESS);
                           *accepted.mutable_data() = zek::assets::proto2any::common::Pack(lobby);
                           return accepted;
                       });
    using namespace player::services::username::game::v1;
    // One handler serves both search cases: "May" gets an empty result and shows no dialog, while
    // "fail" is refused and leads to "UH OH!".
    Game.Server.Handle(UsernameServiceMethods::Search,
                       [](const SearchRequest& request, localserver::Call&) {
                           if (request.query() == "fail") throw localserver::BadRequest("no");
                           return SearchResponse();
                       });
    const auto invite = std::make_shared<modes::Invite>(ManagerOf<platform::PlayerProfileManager>(),
                                                        modes::Invite::Details{.From = "maya"});
    const auto noSummon = std::make_shared<trov::assets::summoning::client::Summon>();
    noSummon->set_i_d("none");
    // `Call` only has to occur somewhere in the recorded names, so an empty one matches anything
    // and says nothing about the calls made. `Top` is compared exactly with the result of
    // `TakeTop`. The order of the cases matters: the code "welcome" works the first time and fails
    // the second time because the same player has already redeemed it.
    const struct {
        ui::UIMessagePtr Message;
        const char *Call, *Top;
    } cases[] = {
        {std::make_shared<ui::TrovPromoCodeMessage>("welcome"), "RedeemCode", "BrokerageScreen"},
        {std::make_shared<ui::TrovPromoCodeMessage>("welcome"), "RedeemCode", "CODE REDEEM FAILED"},
        {std::make_shared<ui::TrovUseInventoryItemMessage>("cxp/small", 1), "UseItem", "UH OH!"},
        {std::make_shared<Bought>("none", 1), "Buy", "UH OH!"},
        {std::make_shared<Claim>(Claim::ClaimType::ClaimAll), "ClaimObjectives", ""},
        {std::make_shared<Pass>(Pass::BattlepassType::ClaimAll), "ClaimAll", "BrokerageScreen"},
        {std::make_shared<ui::TrovCompleteMissionMessage>("harbor-lights", true), "CompleteMission",
         "UH OH!"},
        {std::make_shared<ui::TrovGearUnequipMessage>("none", "none"), "", "UH OH!"},
        {std::make_shared<ui::TrialsFetchActiveMessage>(), "GetActiveTrials", ""},
        {std::make_shared<ui::JoinLobbyMessage>("none"), "", "CONNECTION LOST"},
        {std::make_shared<ui::TrovRespondToInvite>(invite, true), "RespondToInvite",
         "Challenge Expired"},
        {std::make_shared<ui::CancelMatchMakingMessage>(), "", ""},
        {std::make_shared<Friends>(ui::FriendsListOp::Invite, "maya"), "Invite", ""},
        {std::make_shared<Friends>(ui::FriendsListOp::RejectAll), "", ""},
        {std::make_shared<ui::TrovFriendsListSearch>("May", nullptr), "Search", ""},
        {std::make_shared<ui::TrovFriendsListSearch>("fail", nullptr), "Search", "UH OH!"},
        {std::make_shared<Setting>(Setting::SettingsType::ToggleLockInvites), "Lock", ""},
        {std::make_shared<Setting>(Setting::SettingsType::FirstPartyUnlink), "GetLinkedAccounts",
         ""},
        {std::make_shared<ui::TrovSupportTicketMessage>(
             "ann@example.com", ui::TrovSupportTicketMessage::SupportTicketCategory(), "It's dark"),
         "Ticket", ""},
        {std::make_shared<ui::SetUsernameMessage>("a", nullptr, nullptr, true), "Validate", ""},
        {std::make_shared<ui::TrovHeroRankUpMessage>("none"), "", "UH OH!"},
        {std::make_shared<ui::TrovSetWishlistMessage>("legends", std::vector<std::string>{"aska"}),
         "SetWishlist", ""},
        {std::make_shared<ui::TrovSummonMessage>(noSummon, ui::SummoningPricingData(), nullptr,
                                                 nullptr, nullptr, nullptr),
         "Summon", "SUMMON NOT AVAILABLE"},
        {std::make_shared<ui::TrovResolveChoiceMessage>("none", std::vector{0}, nullptr),
         "ResolveChoice", "UH OH!"},
        {std::make_shared<ui::TrovMarkAsReadBulletinMessage>(std::vector<std::string>{"none"}), "",
         ""},
        {std::make_shared<ui::TrovClaimBulletinMessage>(std::vector<std::string>{"none"}), "",
         "UH OH!"},
        {std::make_shared<ui::TrovCheckBrokerageCanTake>(std::make_shared<economy::BrokerageList>(),
                                                         nullptr),
         "", ""},
    };
    for (const auto& [message, call, top] : cases) {
        SCOPED_TRACE(call);
        {
            // The lock is held for this block only. The listener takes it for each call that the
            // message causes, so holding it during `Await` would block the very calls being waited
            // for.
            const std::lock_guard guard(lock);
            asked.clear();
        }
        Await(UIMessageOperator::Instance().Process({message}));
        {
            const std::lock_guard guard(lock);
            EXPECT_NE(asked.find(call), std::string::npos) << asked;
        }
        // Besides comparing, this closes the overlays, so that the next case starts with a clear
        // screen.
        EXPECT_EQ(TakeTop(), top);
    }
}

// Claims three mails with one message, one of which can't be claimed. The others must still be
// paid out, on one reward screen, with the error on top of it.
TEST_F(Handlers, ClaimAllMailsThatFitAndShowTheirRewardsTogether) {
    // The stock is handed out before the claim, since whether rewards fit depends on what the
    // player already owns.
    Game.Server.Players.Run(
        ManagerOf<platform::LoginManager>().LocalEntityID(), [&](localserver::Player& me) {
            Game.Server.Get<localserver::BrokerageService>().Give(
                me, platform::Parse<localserver::BrokerageService::Entries>(
                        "entries {type: 'itm' i_d: 'cxp/small' quantity: '9999'}"));
        });
    auto& inbox = ManagerOf<engagement::BulletinManager>();
    for (int i = 0; i < 2; ++i) Await(inbox.Debug_SendBulletin("gift"));
    std::vector<std::string> ids;
    // Appends to `ids` in the order of the calls, so "welcome" comes before the two gifts. The
    // mail that fails is thus first in the message, and the later ones must not suffer from it.
    const auto find = [&](const std::string& kind) {
        for (const auto& mail : inbox.Bulletins()) {
            if (mail->SubtemplateID() == kind) ids.push_back(mail->ID());
        }
    };
    // The mails reach the inbox with a delay, so the list is built anew on each pass. Without
    // `clear` the same mail would be added again and again, and the count of 3, one "welcome" and
    // two gifts, would be reached too early.
    EXPECT_TRUE(Game.RunWhile([&] {
        ids.clear();
        // Each new player has the mail "welcome", whose rewards don't fit into the inventory.
        find("welcome");
        find("gift");
        return ids.size() < 3;
    }));
    Await(UIMessageOperator::Process(ui::TrovClaimBulletinMessage(ids)));
    std::string shown;
    for (const auto& overlay : ui::ScreenManager::Instance()->OverlayScreens()) {
        shown += overlay->Id() + " ";
    }
    // A single "BrokerageScreen" shows that the rewards of both gifts were merged. Two separate
    // screens would make the text longer.
    EXPECT_EQ(shown, "BrokerageScreen ModalConfirmation ") << "the rewards, and then the error";
    // Mails of another kind count as done, or else the unclaimed "welcome" would keep the wait
    // below from ending.
    const auto isClaimed = [](const auto& mail) {
        return mail->SubtemplateID() != "gift" || mail->Claimed();
    };
    EXPECT_TRUE(Game.RunWhile([&] { return !std::ranges::all_of(inbox.Bulletins(), isClaimed); }));
}

// Follows the stage through loading, switching and unloading. The same counter is passed to
// several messages, so its value tells how many of them have reported back so far.
TEST_F(Handlers, SwitchToTheSummonStageAndBack) {
    const auto stage = [] { return FrontEndStageManager::Instance()->CurrentStage().Name(); };
    const std::string home = stage(), summon = "Stage_Gacha_Summoning_FE";
    int done = 0;
    const auto count = [&] { ++done; };
    // Loading a stage also switches to it: no separate switch is sent before the stage is compared
    // below.
    ui::GameUIManager::SendUIMessage(ui::TrovSummonLoadStage(summon, count));
    EXPECT_TRUE(Game.RunWhile([&] { return done < 1; }));
    EXPECT_EQ(stage(), summon);
    // Even a timeline by the name "none" must call back. The counter stands at 1 here and reaches
    // 3 only if both this message and the switch report their end.
    ui::GameUIManager::SendUIMessage(ui::TrovSummonPlayTimeline("none", count));
    ui::GameUIManager::SendUIMessage(ui::TrovSummonSwitchStage("default", count));
    EXPECT_TRUE(Game.RunWhile([&] { return done < 3; }));
    EXPECT_EQ(stage(), home);

    // The default stage stays if the player returns to it before the other one is loaded.
    ui::GameUIManager::SendUIMessage(ui::TrovSummonUnloadStages({summon}));
    // The switch is sent without running the game in between, so it overtakes the loading. The
    // callback of the load must come anyway, which takes the counter to 4, but the home stage has
    // to stay.
    ui::GameUIManager::SendUIMessage(ui::TrovSummonLoadStage(summon, count));
    ui::GameUIManager::SendUIMessage(ui::TrovSummonSwitchStage());
    EXPECT_TRUE(Game.RunWhile([&] { return done < 4; }));
    EXPECT_EQ(stage(), home);
    // Does the same load once more, now without a switch after it. The earlier return home must
    // not be remembered, so this time the summon stage has to appear.
    ui::GameUIManager::SendUIMessage(ui::TrovSummonUnloadStages({summon}));
    ui::GameUIManager::SendUIMessage(ui::TrovSummonLoadStage(summon, count));
    EXPECT_TRUE(Game.RunWhile([&] { return done < 5; }));
    // Runs a little longer after the callback, so that a belated switch back to the home stage
    // would be noticed.
    Game.Application->Run(2);
    EXPECT_EQ(stage(), summon);
}

// Requests a hero and goes home before the hero is loaded, which must leave the stage empty
// without an error in the log. Later requests for the same hero must show him again, whatever has
// removed him in the meantime.
TEST_F(Handlers, RemoveAnotherScreensHeroOnTheHomeScreen) {
    using enum ui::TrovHeroDetailsMessage::HeroDetailsType;
    bool isReady = false;
    ui::TrovHeroDetailsMessage look(OnOverviewSet);
    look.OnHeroModelReady = [&] { isReady = true; };
    // Looks for the hero among the player's own characters, because the message needs the id of
    // the owned one and not that of the template. If several matched, the last would be used.
    for (const auto& hero :
         ZEK::CurrentRoot()->MustGetManagerOfType<heroes::CharactersManager>().Characters()) {
        if (hero->TemplateID().find("torv") != std::string::npos) look.HeroId = hero->ID();
    }
    // No status at all, or the status of another hero, counts as still loading. Otherwise the wait
    // could end before the request for this hero has even begun.
    const auto isLoading = [] {
        const auto hero = ui::GameUIManager::Instance().Store.State()->HeroModelStatus;
        return !hero || hero->CharacterAddressable != "Torv_FE" ||
               hero->Status == ui::HeroModelStatus::Loading;
    };
    std::string errors;
    auto listening = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type == engine::LogType::Error) errors += message.Text + "\n";
    });
    // Process the messages immediately, before the hero can be loaded.
    (void)UIMessageOperator::Process(look);
    (void)UIMessageOperator::Process(ui::TrovHeroDetailsMessage(OnHome));
    EXPECT_TRUE(Game.RunWhile(isLoading));
    // Ends the listening before the text is read, so only errors from the interrupted request are
    // counted.
    listening.End();
    EXPECT_EQ(errors, "") << "an empty stage is not an error";
    // The loading has finished, yet nobody may stand on the stage, since the message `OnHome` came
    // after the request.
    EXPECT_EQ(FrontEndDirector::TryGetFirstCharacter(), nullptr);
    ui::GameUIManager::SendUIMessage(look);
    EXPECT_TRUE(Game.RunWhile([&] { return !isReady; }));
    const auto staged = [] {
        const auto* const hero = FrontEndDirector::TryGetFirstCharacter();
        return hero ? hero->Name() : "";
    };
    EXPECT_EQ(staged(), "Torv_FE");

    // Another screen has removed the hero.
    using Preview = ui::TrovHeroPreviewMessage;
    ui::GameUIManager::SendUIMessage(Preview(Preview::HeroPreviewType::OnHeroPreviewHide));
    // Reset so that the next wait ends only with a new callback. The request is the same as
    // before, and it must not be skipped on the grounds that this hero was the last one shown.
    isReady = false;
    ui::GameUIManager::SendUIMessage(look);
    EXPECT_TRUE(Game.RunWhile([&] { return !isReady; }));
    EXPECT_EQ(staged(), "Torv_FE");
}

// Checks hero, skin and pose for each section of the hero screen. The cases build on each other:
// `OnFullBodyInspect` names no hero and must keep Aska from the case before, and `OnBio` after it
// must leave the full-body pose again.
TEST_F(Handlers, ShowTheRequestedHeroWithTheSelectedSkin) {
    using enum ui::TrovHeroDetailsMessage::HeroDetailsType;
    const struct {
        ui::TrovHeroDetailsMessage::HeroDetailsType Type;
        const char *Hero, *Skin, *Staged, *Event;
    } cases[] = {
        {OnOverview, "borin", "", "Borin_FE", "inspect"},
        {OnGear, "borin", "", "Borin_FE", "inspect_gear"},
        {OnGear, "aska", "", "Aska_FE", "inspect_gear"},
        {OnSkinSet, "aska", "cosmetic/aska-lifeguard", "AskaLifeguard_FE", "inspect_skins"},
        {OnBio, "aska", "", "Aska_FE", "inspect_bio"},
        {OnFullBodyInspect, "", "", "Aska_FE", "inspect_full_body"},
        {OnBio, "aska", "", "Aska_FE", "inspect_bio"}};
    const auto heroes = ManagerOf<heroes::CharactersManager>().Characters();
    for (const auto& [type, hero, skin, expected, event] : cases) {
        ui::TrovHeroDetailsMessage message(type);
        message.TemplateID = hero;
        message.CosmeticId = skin;
        // An owned hero without a chosen skin is also named by his own id. With a skin, as for
        // "cosmetic/aska-lifeguard", only the template and the skin are given, so the handler has
        // to manage without the id.
        const auto own = std::ranges::find(heroes, hero, &heroes::ICharacter::TemplateID);
        if (own != heroes.end() && !*skin) message.HeroId = (*own)->ID();
        ui::GameUIManager::SendUIMessage(message);
        // Declared outside the condition so that the last values seen can be printed if the wait
        // fails.
        std::string staged, played;
        // Model and pose must match in the same pass. A right model with the pose of the previous
        // case isn't enough.
        EXPECT_TRUE(Game.RunWhile([&, expected = expected, event = event] {
            const auto* const now = FrontEndDirector::TryGetFirstCharacter();
            staged = now ? now->Name() : "";
            played = now ? now->LastEventId() : "";
            return staged != expected || played != event;
        })) << staged
            << " " << played << " in place of " << expected << " " << event;
        const auto* const effects = FrontEndDirector::TryGetFirstCharacter()
                                        ->SceneNode()
                                        .GetComponent<fight::TimelineController>();
        // A controller that isn't idle means that an effect is playing on the hero. It is checked
        // for each case, since a change of hero or skin brings a new model that needs its effect
        // started as well.
        EXPECT_TRUE(effects && !effects->IsFullyIdle()) << staged << " shows no passive effect";
    }
}

// Sends a second request as soon as the hero appears on the stage, before the first one has been
// reported ready. The pose and the camera of the later request must win.
TEST_F(Handlers, ShowTheLatestPoseOfAHeroWhoIsStillBeingCreated) {
    using enum ui::TrovHeroDetailsMessage::HeroDetailsType;
    int ready = 0;
    const auto ask = [&](ui::TrovHeroDetailsMessage::HeroDetailsType type) {
        ui::TrovHeroDetailsMessage message(type);
        message.TemplateID = "nyala";
        // Model and pose report to the same counter, so the test waits for two reports without
        // telling which of them came.
        message.OnHeroModelReady = message.OnHeroPoseReady = [&] { ++ready; };
        (void)UIMessageOperator::Process(message);
    };
    const auto nyala = []() -> const FrontEndCharacterController* {
        const auto* const hero = FrontEndDirector::TryGetFirstCharacter();
        return hero && hero->Name() == "Nyala_FE" ? hero : nullptr;
    };
    ask(OnOverviewSet);
    // Stops the test on failure, because the pointer from `nyala` is used below without another
    // check.
    ASSERT_TRUE(Game.RunWhile([&] { return !nyala(); }));
    ask(OnBio);
    ASSERT_TRUE(Game.RunWhile([&] { return ready < 2; }));
    EXPECT_EQ(nyala()->LastEventId(), "inspect_bio");
    EXPECT_EQ(FrontEndDirector::GetActiveCameraShotName(), "portrait");
}

// Reports twice that items are missing, as if the player had tapped twice, and then buys them
// through the dialog. The first question must be cancelled in favour of the second, and the
// message must be repeated after the purchase.
TEST_F(Handlers, OfferMissingItemsAndRepeatTheMessageAfterThePurchase) {
    // The player needs 3 items and has 1 according to these details, so 2 are missing.
    zek::assets::brokerage::common::NsfErrorDetails details;
    *details.mutable_broker() =
        zek::assets::brokerage::common::NewBrokerageEntry("itm", "consumable/healing", 3);
    details.set_balance(1);
    // A message of the test's own, so that no real feature reacts to it. It implements the
    // interfaces that let the error handler repeat a message and tell its sender that the player
    // declined.
    struct Wanted : ui::IUIMessage, ui::INsfReplayable, ui::INsfErrorMessage {
        const std::function<void()>& OnNSFCancel() const override { return Cancel; }
        std::function<void()> Cancel;
    };
    const auto wanted = std::make_shared<Wanted>();
    int repeated = 0, cancelled = 0;
    wanted->Cancel = [&] { ++cancelled; };
    // Counts the times the message is processed again. The error is passed to the error operator
    // directly, so this handler hasn't run before the purchase.
    UIMessageOperator::Instance().On<Wanted>([&](const Wanted&) { ++repeated; });
    for (int tap = 0; tap < 2; ++tap) {
        Await(ErrorOperator::Instance().Process(
            std::make_exception_ptr(economy::NonSufficientFundsException(details, "short")),
            wanted));
    }
    EXPECT_TRUE(Game.RunWhile([&] { return cancelled < 1; })) << "by the second question";
    auto& screens = *ui::ScreenManager::Instance();
    // The cancelled question may take a while to close. Only then is the overlay on top surely the
    // one that remains.
    EXPECT_TRUE(Game.RunWhile([&] { return screens.OverlayScreens().size() != 1; }));
    const auto question = std::dynamic_pointer_cast<ui::ModalNotEnoughResourcesScreenData>(
        screens.TopOfOverlayStack()->Data);
    ASSERT_TRUE(question && question->ConfirmCosts);
    // The price covers the missing items together. `OwnedAmount` below is 5 and so isn't the
    // balance of 1 from the error details.
    EXPECT_EQ(question->ConfirmCosts->Q(), 400);
    EXPECT_EQ(question->OwnedAmount, 5);
    auto* const modal = screens.OverlayOf(question);
    // The button is created later than the overlay itself, so it has to be waited for before it
    // can be clicked.
    EXPECT_TRUE(Game.RunWhile([&] { return !modal->Q<ui::StandardButtonWithCost>(); }));
    Game.Application->Run(30);
    toolkit::ClickEvent click;
    modal->Q<ui::StandardButtonWithCost>()->Send(click);
    EXPECT_TRUE(Game.RunWhile([&] { return repeated == 0; }));
    // Still 1, from the first question: confirming the second one must not count as cancelling it.
    EXPECT_EQ(cancelled, 1);
}

// A new player can't pay for this summon, so the handler asks first. While the question is open
// the summon is neither failed nor cancelled, and closing the question cancels it.
TEST_F(Handlers, PauseASummonWhileAskingWhetherToBuyMissingCurrency) {
    const auto summons = ManagerOf<heroes::SummoningManager>().Summons();
    const auto heroic = std::ranges::find(summons, "summon/high-tide",
                                          [](const auto& summon) { return summon->ID(); });
    // Stops here if the summon doesn't exist, since the iterator is dereferenced next.
    ASSERT_NE(heroic, summons.end());
    int failed = 0, cancelled = 0;
    ui::GameUIManager::SendUIMessage(ui::TrovSummonMessage(
        (*heroic)->Data, {.Id = "ten"}, nullptr, [&] { ++failed; }, [&] { ++cancelled; }, nullptr));
    auto& screens = *ui::ScreenManager::Instance();
    EXPECT_TRUE(Game.RunWhile([&] { return !screens.IsShowing("ModalNotEnoughResources"); }));
    // The sender must hear nothing yet, as the player may still decide to buy the currency.
    EXPECT_EQ(cancelled, 0);
    screens.CloseOverlay("ModalNotEnoughResources");
    EXPECT_TRUE(Game.RunWhile([&] { return cancelled == 0; }));
    // Declining is reported through the cancel callback alone. A sender that got both would react
    // twice to one decision.
    EXPECT_EQ(failed, 0);
}

// Sends an empty offer, which can't be saved or removed from the saved ones. Both messages must be
// answered, so that their sender doesn't wait forever, and no dialog may come from the handler.
TEST_F(Handlers, IgnoreRequestsToSaveAnOfferTwice) {
    using Offer = ui::TrovOfferMessage;
    const auto none = std::make_shared<const economy::OfferInstance>(
        std::make_shared<const economy::OfferInstance::Message>(),
        std::vector<economy::PricingPtr>(), std::nullopt);
    int answered = 0;
    for (const auto type : {Offer::OfferType::SaveForLater, Offer::OfferType::UnsaveForLater}) {
        Offer message(type, {}, none, "");
        // The result is ignored on purpose: the test only counts that an answer came for each of
        // the two types.
        message.Callback = [&](bool) { ++answered; };
        ui::GameUIManager::SendUIMessage(message);
    }
    EXPECT_TRUE(Game.RunWhile([&] { return answered < 2; }));
    EXPECT_FALSE(ui::ScreenManager::Instance()->IsShowing("ModalConfirmation"))
        << "the sender of the message shows the error";
}

// The counterpart to the test above: an ordinary failure to save is left to the sender, but
// maintenance concerns the whole game and must be announced.
TEST_F(Handlers, AnnounceMaintenanceIfAnOfferCannotBeSaved) {
    // Only the call that saves an offer is refused; for other paths the empty result leaves the
    // call alone. The object is kept in a variable so that it lasts until the end of the test.
    const localserver::Interceptor closed(
        [](const std::string& path, localserver::Call&) -> std::optional<std::string> {
            if (!path.ends_with("/SaveOffer")) return std::nullopt;
            throw localserver::Error(grpc::UNAVAILABLE, "closed")
                .With(zek::assets::login::common::LoginErrorMaintenance());
        });
    const auto offer = std::make_shared<const economy::OfferInstance>(
        std::make_shared<const economy::OfferInstance::Message>(),
        std::vector<economy::PricingPtr>(), std::nullopt);
    ui::GameUIManager::SendUIMessage(
        ui::TrovOfferMessage(ui::TrovOfferMessage::OfferType::SaveForLater, {}, offer, ""));
    EXPECT_TRUE(Game.ReadNotice().starts_with("Server Maintenance In Progress"));
}

// Holds the answer back to look at the game while it waits: an overlay must cover the screen and
// must not give way to the back button.
TEST_F(Handlers, BlockInputUntilTheServerResponds) {
    const auto answer = Game.Server.HoldNext(
        economy::services::promocodes::game::v1::PromoCodeServiceMethods::RedeemCode);
    const auto top = [] { return ui::ScreenManager::Instance()->TopOfOverlayStackID(); };
    ui::GameUIManager::SendUIMessage(ui::TrovPromoCodeMessage("welcome"));
    EXPECT_TRUE(Game.RunWhile([&] { return top().empty(); }));
    // Going back would close an ordinary overlay. The steps after it give a wrongly accepted
    // request time to take effect.
    ui::BackButtonManager::Get().TryGoBack();
    Game.Application->Run(5);
    EXPECT_EQ(top(), "ProcessingModal");
    answer();
    // Counting the overlays as well makes sure that the processing overlay is gone and not just
    // hidden below the rewards.
    EXPECT_TRUE(Game.RunWhile([&] {
        return top() != "BrokerageScreen" ||
               ui::ScreenManager::Instance()->OverlayScreens().size() != 1;
    }));
}

// Queues two milestones before any reward is shown. The rewards of the code must come first, then
// the milestones one at a time, each after the previous screen is closed.
TEST_F(Handlers, ShowTheMilestonesAfterTheRewardsThatReachedThem) {
    using events::assets::leaderboards::common::RewardTableMilestone;
    const auto milestone =
        std::make_shared<const RewardTableMilestone>(platform::Parse<RewardTableMilestone>(
            "rewards {entries {type: 'rss' i_d: 'currency/sc' quantity: '500'}}"));
    auto& store = ui::GameUIManager::Instance().Store;
    // Both entries share the same rewards and differ only in the threshold, yet they must not be
    // merged into one screen.
    for (const int64_t threshold : {100, 500}) {
        store.Dispatch(
            ui::EnqueueMilestoneReward(std::make_shared<const pursuits::MilestoneReached>(
                pursuits::MilestoneReached{"harbour-cup", threshold, milestone})));
    }
    ui::GameUIManager::SendUIMessage(ui::TrovPromoCodeMessage("welcome"));
    auto& screens = *ui::ScreenManager::Instance();
    // Tells three situations apart: "none" if the top overlay shows no rewards, "" for the plain
    // rewards of the code, and a title for a milestone.
    const auto titleOnTop = [&] {
        const auto top = screens.TopOfOverlayStack();
        const auto data = top ? std::dynamic_pointer_cast<ui::BrokerageData>(top->Data) : nullptr;
        return data ? data->Title : "none";
    };
    EXPECT_TRUE(Game.RunWhile([&] { return titleOnTop() != ""; }));
    screens.CloseAllOverlays();
    // A milestone stays in the queue while its screen is open. So 2 are pending when the first one
    // is shown and 1 when the second one is.
    for (const size_t left : {2, 1}) {
        EXPECT_TRUE(Game.RunWhile([&] {
            return titleOnTop() != "MILESTONE COMPLETE" ||
                   store.State()->PendingMilestoneRewards.size() != left;
        }));
        screens.CloseAllOverlays();
    }
    // With the queue empty no further reward screen may open.
    EXPECT_TRUE(Game.RunWhile([&] { return titleOnTop() != "none"; }));
}

// Three errors that nobody has handled arrive in a row. The player should see one dialog and not
// have to close three.
TEST_F(Handlers, ShowUnhandledErrorsOnlyOnce) {
    for (int i = 0; i < 3; ++i) {
        base::ReportUnhandled(std::make_exception_ptr(std::runtime_error("what?")), "a test");
    }
    EXPECT_TRUE(
        Game.RunWhile([] { return ui::ScreenManager::Instance()->TopOfOverlayStackID().empty(); }));
    // Gives further dialogs the chance to open before they are counted.
    Game.Application->Run(5);
    EXPECT_EQ(ui::ScreenManager::Instance()->OverlayScreens().size(), 1u);
}

// During an outage many calls fail at nearly the same time. Each kind of error is processed three
// times, and the one dialog must be enough for them.
TEST_F(Handlers, ShowOneDialogForAllCallsThatFailDuringAnOutage) {
    for (const auto& error :
         {std::make_exception_ptr(platform::RpcException(grpc::UNAVAILABLE, "")),
          std::make_exception_ptr(platform::LoginException_Maintenance("", "Back at noon")),
          std::make_exception_ptr(platform::LoginException_MinVersion("", {}))}) {
        for (int i = 0; i < 3; ++i) Await(ErrorOperator::Instance().Process(error));
        // A failed measurement of the connection is a mere consequence of the outage, so it must
        // not add its own dialog to the one already open.
        Await(
            ErrorOperator::Instance().Process(std::make_exception_ptr(MultiplayerPingException())));
        EXPECT_EQ(ui::ScreenManager::Instance()->OverlayScreens().size(), 1u);
        // Clears the dialog, so that the next kind of error has to open a new one.
        TakeModal();
    }
}

// The same error is processed twice, first alone and then with a message. Only a message shows
// that the player asked for something, so only then is the lost connection worth a dialog.
TEST_F(Handlers, ReportALostConnectionToDiscordIfThePlayerIsWaiting) {
    const auto lost = std::make_exception_ptr(
        social::DiscordOperationFailedException({.Type = social::DiscordErrorType::NetworkError}));
    Await(ErrorOperator::Instance().Process(lost));
    EXPECT_EQ(TakeTop(), "");
    const auto block =
        std::make_shared<ui::TrovFriendsListMessage>(ui::FriendsListOp::Block, std::string("bob"));
    Await(ErrorOperator::Instance().Process(lost, block));
    EXPECT_EQ(TakeTop(), "UH OH!");
}

// Here the error belongs to a call and not to a message. The player is asked, and confirming must
// end the decision without an error, which lets the purchase be tried again.
TEST_F(Handlers, OfferToRepeatARefusedPurchase) {
    const auto old = std::make_exception_ptr(platform::LoginException_MinVersion("", {}));
    // The second error wraps another one. The dialog must be chosen by the inner error, as the
    // wrapper would tell the player nothing useful.
    const std::tuple<std::exception_ptr, const char*, const char*> cases[] = {
        {std::make_exception_ptr(platform::LoginException_Maintenance("", "Back at noon")),
         "Server Maintenance In Progress", "Back at noon"},
        {std::make_exception_ptr(platform::RenewalException(old)), "VERSION IS OUT OF DATE",
         "Your version"},
    };
    for (const auto& [error, title, description] : cases) {
        const auto decision = UnansweredCalls::Decide(
            {"economy.services.gamestore.game.v1.GamestoreService", "Buy"}, error);
        // The game isn't run between the decision and this line, so the question has to be open as
        // soon as `Decide` returns.
        const auto question = TakeModal();
        ASSERT_TRUE(question);
        EXPECT_EQ(question->Title, title);
        EXPECT_TRUE(question->Description.starts_with(description));
        // The dialog is already closed at this point, but its data is still held here, so the
        // callback can be invoked directly. Closing alone must not have settled the decision.
        question->OnConfirmClicked();
        Await(decision);
        EXPECT_FALSE(decision.Error());
    }
}

// Maps each kind of error to the title and a part of the text that the player reads. An empty
// title stands for an error that must stay silent, such as a cancelled task.
TEST_F(Handlers, ShowATextForEveryError) {
    using namespace std::chrono_literals;
    using namespace multiplayer::assets::duo_lobbies::common;
    using GearError = heroes::GearsEquipException::GearsEquipError;
    // Takes the error by value with its exact type, so that the exception pointer holds that type
    // and not a base class, which the handlers couldn't tell apart.
    const auto error = [](auto each) { return std::make_exception_ptr(each); };
    // `Text` needs to be only a part of the description, and an empty one fits any. The wait of
    // 2100 ms must read "in 3 seconds": it is rounded up, since after 2 seconds it would still be
    // too early. Errors that wrap a single other one are expected to show the dialog of the inner
    // one.
    const struct {
        std::exception_ptr Error;
        const char *Title, *Text;
    } cases[] = {
        {error(heroes::CharacterLockedException("")), "Legend on Mission",
         "currently on a Mission"},
        {error(heroes::GearsEquipException("", GearError::REASON_CANNOT_EQUIP_DUPLICATE)),
         "GEAR EQUIP FAILED", "same Super Move multiple times"},
        {error(heroes::GearsEquipException("", GearError::REASON_UNSPECIFIED)), "GEAR EQUIP FAILED",
         "Cannot equip gear."},
        {error(modes::DuoLobbyException("", LOBBY_ERROR_TYPE_LOBBY_FULL)), "Multiplayer Error",
         "The lobby is full"},
        {error(modes::InviteExpiredException("")), "Challenge Expired", "no longer available"},
        {error(MultiplayerPingException()), "Multiplayer Error", "measure the connection"},
        {error(pursuits::NoActiveBattlepassException()), "THE SEASON HAS ENDED!",
         "new Battle Pass is coming"},
        {error(social::DiscordRateLimitedException("op", 2100ms)), "PLEASE WAIT", "in 3 seconds"},
        {error(platform::RpcException(grpc::UNAVAILABLE, "")), "UH OH!", "stable connection"},
        {error(platform::LocalizedErrorException("ID_COMMON_BOOT_BASE_PLAY")), "UH OH!", "PLAY"},
        {error(std::runtime_error("what?")), "UH OH!", "submit a ticket"},
        {error(platform::LoginException_Maintenance("", "Back at noon")),
         "Server Maintenance In Progress", "Back at noon"},
        {error(platform::RenewalException(
             error(platform::LoginException_Maintenance("", "Back at noon")))),
         "Server Maintenance In Progress", "Back at noon"},
        {error(platform::LoginException_MinVersion("", {})), "VERSION IS OUT OF DATE",
         "Please update"},
        {error(platform::LoginException_AuthFailed("guest")), "", ""},
        {error(platform::LoginException_LoggedOut("")), "", ""},
        {error(base::CancelledError()), "", ""},
        {error(ZEK::NotInitialized()), "", ""},
        {error(platform::MultiErrorException({error(heroes::CharacterLockedException(""))})),
         "Legend on Mission", ""},
    };
    for (const auto& [each, title, text] : cases) {
        SCOPED_TRACE(text);
        Await(ErrorOperator::Instance().Process(each));
        const auto modal = TakeModal();
        // No dialog is treated like an empty title, which lets the silent errors share this check
        // with the others.
        EXPECT_EQ(modal ? modal->Title : "", title);
        if (modal)
            EXPECT_NE(modal->Description.find(text), std::string::npos) << modal->Description;
    }
}

// Buys the same offer three times with different outcomes of the payment. The message may report
// success only for a paid one; a deferred payment has an id but isn't an order yet.
TEST(Purchases, SucceedOnlyIfThereIsAnOrder) {
    using Payment = engine::AppStore::Payment;
    // The store is installed before the game is created, so that the game finds it on starting.
    // This is why the test doesn't use the fixture, whose game is there before the body runs.
    const auto phone = economy::ScriptedAppStore::Install();
    phone->ForSale = {{"com.marbolen.qtrov.gems.handful", true, "1,99 €"}};
    TestGame game({{"FirstGameState", GameStateHome::StateName}});
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    economy::OfferInstancePtr gems;
    // The offers come from the server some time after the start, so the test subscribes and skips
    // the empty values until the tab arrives.
    const auto offers = ManagerOf<economy::OffersManager>()
                            .ObserveOffers({}, "currencies")
                            .WhereNotNull()
                            .Subscribe([&](const economy::StoreTabInstancePtr& tab) {
                                for (const auto& group : tab->OfferGroups) {
                                    for (const auto& offer : group.Offers) {
                                        // Only an offer that has a price in real money goes
                                        // through the app store. If there are several, the last
                                        // one found is used.
                                        if (offer->FindPricing("money")) gems = offer;
                                    }
                                }
                            });
    ASSERT_TRUE(game.RunWhile([&] { return !gems; }));

    const std::pair<Payment, bool> cases[] = {
        {{Payment::Failed, {}, "UserCancelled", "no"}, false},
        {{Payment::Deferred, {"t1"}, "", ""}, false},
        {{Payment::Paid, {"t2", "", "receipt", 1.99, "EUR"}, "", ""}, true},
    };
    for (const auto& [payment, succeeds] : cases) {
        phone->Next = payment;
        // Empty until the callback comes, so that a missing answer differs from the answer
        // `false`.
        std::optional<bool> told;
        int answers = 0;
        ui::TrovOfferMessage message(ui::TrovOfferMessage::OfferType::Purchase, {}, gems, "money");
        message.Callback = [&](bool succeeded) {
            told = succeeded;
            ++answers;
        };
        // Two taps before the first payment ends. The second one must neither start another
        // payment nor get an answer of its own.
        for (int tap = 0; tap < 2; ++tap) ui::GameUIManager::SendUIMessage(message);
        // Waiting for the first answer isn't enough: a second one could still be on its way. So
        // the game must be idle as well before the answers are counted.
        EXPECT_TRUE(game.RunWhile([&] { return !told || !ZEK::CurrentRoot()->IsIdle(); }));
        base::WorkerPool::WaitIdle();  // wait until the next payment can start
        EXPECT_EQ(told, succeeds) << payment.Reason;
        EXPECT_EQ(answers, 1) << "the player must pay only once";
    }
}

}  // namespace
}  // namespace game
