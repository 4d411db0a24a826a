/*
 * Runs the whole game against a local server and checks where a start leads and what data ends up
 * in the interface's store. The settings passed to `TestGame` choose the first state: from
 * `GameStateLaunch` a script of taps plays the new player, while `GameStateHome` gets there
 * without input. Much of the work is asynchronous, so the tests run frames with `RunWhile`, whose
 * condition returns true for "not yet", before they check a result. The expected names and counts
 * come from the content and the local server, and must change along with them.
 */
#include "game/startup/GameInitialization.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "base/Files.h"
#include "economy/drops/DropboxManager.h"
#include "economy/inventory/InventoryState.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/offers/OffersManager.h"
#include "economy/purchases/IAPManager.h"
#include "economy/testing/ScriptedAppStore.h"
#include "engine/audio/AudioGlobal.h"
#include "engine/audio/AudioManager.h"
#include "engine/core/GameServices.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/services/Marketing.h"
#include "events/services/leaderboards/game/v1/leaderboards.pb.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SetupConfig.h"
#include "game/login/TrovLoginListener.h"
#include "game/services/LocalStoreLanguageSelection.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateSwitchAccount.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharacterAbilities.h"
#include "heroes/summoning/SummonUtils.h"
#include "heroes/summoning/SummoningManager.h"
#include "localserver/BrokerageService.h"
#include "localserver/Interceptor.h"
#include "localserver/LevelRewardsService.h"
#include "missions/assets/backgrounds/common/backgrounds.pb.h"
#include "missions/state/MissionManager.h"
#include "platform/catalogs/EnvironmentsManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/core/Root.h"
#include "platform/localization/ClientStringsManager.h"
#include "platform/login/LoginManager.h"
#include "platform/testing/Parse.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "pursuits/services/tutorials/common/v1/tutorials.pb.h"
#include "pursuits/services/tutorials/game/v1/tutorials.methods.h"
#include "pursuits/username/UsernameManager.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/services/fighting/game/v1/fighting.methods.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/utils/BookUtils.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"

namespace game {
namespace {

// Takes a new player from the launch scene to the home screen. A held reply first stops the start
// at the loading screen; once it is released, the states are recorded until no transition is left.
TEST(GameInitialization, GoesFromLaunchThroughTheLoginToTheHomeScreen) {
    TestGame game({{"FirstGameState", "GameStateLaunch"}});
    ASSERT_EQ(GameInitialization::State(), GameInitialization::States::Initialized);

    // Stored as a percentage: 25 must arrive as a music volume of 0.25, and do so while the game
    // is still in `GameStateLaunch`.
    engine::Preferences::SetFloat(ui::SettingsPrefStoreKeys::VOLUME_MUSIC_FLOAT, 25);
    ui::InputScript player(base::ReadFile("content/resources/input/NewPlayer.taps"));
    const auto* const manager = GameStateManager::Instance();
    // The loading screen is visible while the server's list of languages is pending.
    const auto release = game.Server.HoldNext(
        "zek.services.localization.common.v1.LocalizationService", "GetLanguages");
    EXPECT_TRUE(
        game.RunWhile([&] { return game.Application->World().ActiveScene().Name() != "launch"; }));
    // Runs on for a while to show that the loading screen stays for as long as the reply is
    // missing.
    game.Application->Run(60);
    EXPECT_EQ(ui::ScreenManager::Instance()->TopOfScreenStackID(), "GameLoadingScreen");
    release();

    std::vector<std::string> states;
    EXPECT_TRUE(game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        const std::string& state = manager->CurrentStateName();
        // Adds a state only when it differs from the last one, so a state that lasts many frames
        // appears once, while a return to an earlier state would still show.
        if (states.empty() || states.back() != state) states.push_back(state);
        // Audio may not exist in the first frames, so the volume is checked from the moment it
        // does.
        if (state == "GameStateLaunch" && engine::AudioGlobal::Instance()) {
            EXPECT_EQ(engine::AudioGlobal::Instance()->MusicVolume(), 0.25f);
        }
        return manager->IsTransitioning();
    }));
    // `GameStateBoot` isn't in the list because recording begins only after the frames run above.
    EXPECT_EQ(states, (std::vector<std::string>{"GameStateLaunch", "GameStateHome"}));
    EXPECT_EQ(engine::Preferences::GetString("last_ask_for_download_confirmation_version"),
              engine::Device::Current().AppVersion)
        << "the first download is large enough to require the player's consent";
    EXPECT_TRUE(ZEKUtils::IsLoggedIn());
    EXPECT_EQ(game.Application->World().ActiveScene().Name(), "home");
    EXPECT_EQ(platform::ClientStringsManager::Get().GetStringForID("ID_COMMON_BOOT_BASE_LOADING"),
              "Loading");
    EXPECT_NE(ui::ScreenManager::Instance(), nullptr);

    // The sounds of the first scene have outlived it.
    const auto* const audio = engine::AudioManager::Instance();
    ASSERT_TRUE(audio);
    // A sound can't be expected to play before its bank has been loaded.
    EXPECT_TRUE(game.RunWhile([&] { return audio->IsLoadingBanks(); }));
    ui::PlayAudioEvent(ui::AudioEvents::Click);
    EXPECT_TRUE(std::ranges::count(audio->PlayingEvents(), ui::AudioEvents::Click));
}

// Starts the game while the server can't be reached, then restores the connection and asks for the
// languages.
TEST(GameInitialization, OffersAllLanguagesAfterAStartWithoutAConnection) {
    TestGame game({{"FirstGameState", "GameStateLaunch"}});
    const auto languages = engine::ServiceLocator::Resolve<LocalStoreLanguageSelection>();
    {
        // Answers calls with an error for as long as it exists. The end of the block destroys it,
        // so the request for the languages below gets through again.
        const localserver::Interceptor offline(
            [](const std::string&, localserver::Call&) -> std::optional<std::string> {
                throw localserver::Error(grpc::UNAVAILABLE, "away");
            });
        // The root is created even though the calls fail, so its existence marks the point up to
        // which the start has to come offline.
        ASSERT_TRUE(game.RunWhile([] { return !ZEK::CurrentRoot(); }));
    }
    // Nobody has chosen a language yet, and the failed start must not have chosen one either.
    EXPECT_EQ(languages->GetCurrentLanguageCode(), std::nullopt);
    const auto codes = languages->GetAvailableLanguageCodes();
    ASSERT_TRUE(game.RunWhile([&] { return !codes.IsDone(); }));
    EXPECT_GT(codes.Get().size(), 1u);
}

// Taps through the language selection and a notice up to the terms of service, which the player
// can open before logging in.
TEST(GameInitialization, ShowsNoticesAndTheTermsBeforeTheFirstLogin) {
    TestGame game({{"FirstGameState", "GameStateLaunch"}});
    std::string opened;
    // Catches the address instead of opening a browser. The loop below ends as soon as one has
    // been caught.
    engine::Device::Current().OpenUrl = [&](const std::string& url) { opened = url; };
    ui::InputScript player(
        "LanguageSelectScreen confirm-button\n"
        "ServerNotice StandardButton\n"
        "AgeVerificationScreen terms-of-service-label");
    bool hadNotice = false;
    EXPECT_TRUE(game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        const auto* const screens = ui::ScreenManager::Instance();
        // Collected over the frames, because the notice is no longer the active screen when the
        // loop ends. The screen manager may not exist in the first frames.
        hadNotice |= screens && screens->ActiveScreen() == "ServerNotice";
        return opened.empty();
    }));
    EXPECT_TRUE(hadNotice);
    // Confirming the notice is remembered in the preferences.
    EXPECT_TRUE(engine::Preferences::HasKey("ACKNOWLEDGED_photosensitivity"));
    EXPECT_EQ(opened, "https://example.com/terms");
}

// Runs the start three times. In `Starts`, a debug setting names the tutorial; in `Continues`,
// that setting is empty and the server reports a tutorial in progress. Both must end in the fight.
// In `IsRefused`, the server declines to start the fight, and the player must end up on the home
// screen instead.
TEST(GameInitialization, StartsTheFightOfATutorialAfterTheLogin) {
    using namespace trov::services::fighting::game::v1;
    using namespace pursuits::services::tutorials::game::v1;
    enum class Case { Starts, Continues, IsRefused };
    for (const Case each : {Case::Starts, Case::Continues, Case::IsRefused}) {
        const bool isRefused = each == Case::IsRefused;
        const char* const id = "tutorials/first_fight/standard";
        TestGame game({{"FirstGameState", "GameStateLaunch"},
                       {"Debug", {{"JumpToTutorial", each == Case::Continues ? "" : id}}}});
        if (each == Case::Continues) {
            // The player has quit the game during the fight.
            game.Server.Handle(TutorialsServiceMethods::GetTutorialState,
                               [](const auto&, localserver::Call&) {
                                   return platform::Parse<GetTutorialStateResponse>(
                                       "active_tutorials {tutorial_i_d: 'first_fight' "
                                       "state: TUTORIAL_STATE_IN_PROGRESS tutorial_asset_i_d {"
                                       "full_asset_i_d: 'tutorials/first_fight/standard' "
                                       "tutorial_i_d: 'first_fight' variant: 'standard'}}");
                               });
        }
        if (isRefused) {
            // Replaces the handler before the first frames are run here, so the refusal is in
            // place when the tutorial asks for its fight.
            game.Server.Handle(FightingServiceMethods::StartStandaloneFight,
                               [](const auto&, localserver::Call&) -> StartStandaloneFightResponse {
                                   throw localserver::BadRequest("no");
                               });
        }
        SetupConfig::BackToUIState = "GameStateSelector";  // as the developers' launcher sets it
        ui::InputScript player(base::ReadFile("content/resources/input/NewPlayer.taps"));
        const auto* const manager = GameStateManager::Instance();
        std::string states;
        EXPECT_TRUE(game.RunWhile([&] {
            player.Play(game.Application->World().Input);
            const std::string& state = manager->CurrentStateName();
            // The names are joined into one string, so comparing its end is enough to record a
            // lasting state once.
            if (!states.ends_with(state)) states += " " + state;
            // The launch state isn't a place to stop, even if no transition is running there, so
            // the loop goes on until a later state has settled.
            return manager->IsTransitioning() || state == "GameStateLaunch";
        }));
        // The refused case, for example, gives " GameStateBoot GameStateLaunch GameStateHome",
        // with the leading space that each name gets.
        EXPECT_EQ(states, std::string(" GameStateBoot GameStateLaunch ") +
                              (isRefused ? "GameStateHome" : "GameStateGameplay"));
        // The value set above must be gone by now, or leaving the fight would lead to the
        // developers' selector.
        EXPECT_EQ(SetupConfig::BackToUIState, "") << "the home screen is the default";
    }
}

// Looks up one known entry in one collection of the store after another, to show that the
// managers' data gets there.
TEST(GameInitialization, TheStoreContainsThePlayersInventory) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    const auto state = [] { return ui::GameUIManager::Instance().Store.State(); };
    // Waits until the collection, given as a pointer to a member of `RootState`, contains the ID,
    // and returns the entry. The state is read anew on each frame, as the entry may arrive later.
    const auto has = [&](const auto& collection, const char* id) {
        EXPECT_TRUE(game.RunWhile([&] { return !((*state()).*collection).Find(id); })) << id;
        return ((*state()).*collection).Find(id);
    };
    EXPECT_EQ(has(&ui::RootState::InventoryItems, "cxp/small")->Quantity(), 12);
    EXPECT_EQ(has(&ui::RootState::InventoryResources, "currency/sc")->Name(), "Coins");
    EXPECT_EQ(has(&ui::RootState::Tags, "strike")->Category->i_d(), "action");
    EXPECT_EQ(has(&ui::RootState::Environments, "harbour")->Asset->solo_scene(), "Harbour");
    // Waits for one of the profiles, so that the comparison below sees a filled collection.
    has(&ui::RootState::AIProfiles, "hard");
    // The order counts too: it is neither alphabetical nor left open.
    EXPECT_EQ(state()->AIProfiles.Ids(),
              (std::vector<std::string>{"easy", "medium", "proficient", "hard"}));

    EXPECT_TRUE(game.RunWhile([&] { return state()->Gear.Entities().empty(); }));
    EXPECT_TRUE(state()->Gear.Entities().front()->Now()->IsReady);

    has(&ui::RootState::Missions, "harbor-lights");
    EXPECT_EQ(has(&ui::RootState::Backgrounds, "harbor")->layers_size(), 2);
    EXPECT_EQ(has(&ui::RootState::Books, "harbor")->Missions().size(), 4);
    EXPECT_EQ(has(&ui::RootState::Campaigns, "tides")->Volumes().size(), 3);
    using missions::campaigns::CampaignType;
    // The second argument makes the difference of one book: 3 without it, 4 with it.
    EXPECT_EQ(ui::BookUtils::GetCampaignBooks(CampaignType::Story, false).size(), 3);
    EXPECT_EQ(ui::BookUtils::GetCampaignBooks(CampaignType::Story, true).size(), 4);

    // Dropboxes are updated by push messages too.
    ZEK::CurrentRoot()
        ->MustGetManagerOfType<economy::DropboxManager>()
        .Debug_InitDropbox("mine")
        .Get();
    EXPECT_EQ(has(&ui::RootState::Dropboxes, "mine")->Slots().size(), 3);
}

// Counts the objectives and checks the battle pass in the store, then logs out the two managers
// behind them and checks that their data is gone.
TEST(GameInitialization, TheStoreContainsObjectivesAndProgress) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    const auto& store = ui::GameUIManager::Instance().Store;
    // Reads a selector once, by taking the first value that it emits.
    const auto now = [&store](const auto& selector) {
        return base::FirstAsync(store.Select(selector)).Get();
    };
    const auto count = [&now](const auto& connector) { return now(connector.SelectCount); };
    // Three daily objectives, ten achievements, seven of the voyage, two of a mission, six of
    // trials and ten of the battle pass.
    EXPECT_TRUE(game.RunWhile([&] { return count(ui::RootSelectors::ObjectivesConnector) < 38; }));
    // 3 + 10 + 7 + 2 + 6 + 10 = 38. The wait above ends at 38 or more, so this exact check also
    // notices entries that are there twice.
    EXPECT_EQ(count(ui::RootSelectors::ObjectivesConnector), 38);
    EXPECT_EQ(count(ui::RootSelectors::ObjectiveGroupsConnector), 5);
    EXPECT_EQ(count(ui::RootSelectors::ObjectiveCategoriesConnector), 7);
    // Reads the battle pass anew on each call. It is null until it has been loaded, so the wait
    // below checks that first.
    const auto battlepass = [&now] { return now(ui::RootSelectors::SelectActiveBattlepass); };
    ASSERT_TRUE(game.RunWhile(
        [&] { return !battlepass() || !battlepass()->UnclaimedLevels().HasUnclaimedLevels(); }));
    EXPECT_EQ(battlepass()->Name(), "Rising Tide");

    platform::Root& root = *ZEK::CurrentRoot();
    // Calls `OnLogout` on the two managers directly, which shows that each clears its own part
    // without a complete logout.
    root.MustGetManagerOfType<economy::objectives::ObjectivesManager>().OnLogout().Get();
    root.MustGetManagerOfType<pursuits::BattlepassesManager>().OnLogout().Get();
    EXPECT_EQ(count(ui::RootSelectors::ObjectivesConnector), 0);
    // The battle pass itself is still in the store here; its unclaimed levels are not.
    EXPECT_FALSE(battlepass()->UnclaimedLevels().HasUnclaimedLevels());
}

// Follows the local player's data through a change of name, picture and level, and checks that a
// logout clears it again.
TEST(GameInitialization, TheStoreContainsThePlayersProfile) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    const auto state = [] { return ui::GameUIManager::Instance().Store.State(); };
    // Waits for the text to match and then compares it once more, so that a failure shows the last
    // text instead of just a wait that ran out.
    const auto shows = [&](const char* expected) {
        std::string text;
        game.RunWhile([&] {
            const ui::PlayerData player = state()->LocalPlayerData;
            text =
                base::CompositeFormat("{0} {1} {2} {3}/{4}", player.Name, player.AvatarOrDefault(),
                                      player.Level, player.XP, player.MaxXP);
            return text != expected;
        });
        EXPECT_EQ(text, expected);
    };
    shows("Rookie default_base_portrait 1 0/102");
    // An entitlement that is missing from the store counts as inactive.
    const auto isActive = [&](const char* id) {
        const auto flag = state()->Entitlements.Find(id);
        return flag && flag->IsActive();
    };
    EXPECT_TRUE(game.RunWhile([&] { return !isActive("feature_pvp"); }));
    EXPECT_FALSE(isActive("missions-requirements-override"));

    platform::Root& root = *ZEK::CurrentRoot();
    auto& login = root.MustGetManagerOfType<platform::LoginManager>();
    auto& names = root.MustGetManagerOfType<pursuits::UsernameManager>();
    names.SetUsernameWithItem("Ann").Get();
    names.SetProfileImage("aska_base_portrait").Get();
    // Earns 110 points on the server. Level 1 takes 102 of them, so the player reaches level 2
    // with 110 - 102 = 8 of the 128 points needed there.
    game.Server.Players.Run(login.LocalEntityID(), [&](localserver::Player& player) {
        game.Server.Get<localserver::BrokerageService>().Give(
            player, game.Server.Get<localserver::LevelRewardsService>().Earn(player, 110));
    });
    shows("Ann aska_base_portrait 2 8/128");

    auto& missions = root.MustGetManagerOfType<missions::MissionManager>();
    bool isOpen = false;
    // Kept until the end of the test, because the logout must set `isOpen` back to false through
    // this same subscription.
    const auto sub =
        missions.RequirementsOverrideAsObservable().Subscribe([&](bool isOn) { isOpen = isOn; });
    missions.Debug_SetRequirementOverrideAsync(true).Get();
    EXPECT_TRUE(game.RunWhile([&] { return !isOpen; }));

    // The local server has eight other players to find, and each leaderboard below lists as many
    // scores.
    const auto others = names.SearchWithTypedProfiles<pursuits::TrovPlayerProfile>("#").Get();
    EXPECT_EQ(others.size(), 8);
    for (const auto& other : others) EXPECT_GT(other.Level, 1) << other.Username;
    auto& boards = root.MustGetManagerOfType<pursuits::LeaderboardsManager>();
    using events::services::leaderboards::game::v1::SCORES_TYPE_TOP_N;
    for (const char* const board :
         {"harbour-cup", "trial-clockwork", "trial-deep-water", "trial-embers"}) {
        EXPECT_EQ(boards.GetScores(board, SCORES_TYPE_TOP_N, 0, 20, 0).Get().size(), 8) << board;
    }

    const auto logout = login.Logout();
    ASSERT_TRUE(game.RunWhile([&] { return !logout.IsDone(); }));
    EXPECT_EQ(state()->LocalPlayerData, ui::PlayerData());
    // Both must be off again: the entitlement in the store and the override seen by the
    // subscription.
    EXPECT_FALSE(isActive("feature_pvp") || isOpen);
}

// Checks the heroes a new player owns: fresh values, a second special move with its first level
// unlocked, and four different classes.
TEST(GameInitialization, TheStoreContainsThePlayersHeroes) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    const auto& store = ui::GameUIManager::Instance().Store;
    const auto heroes = [&] { return store.State()->Characters.Entities(); };
    // Waits for the power levels as well as for the number of heroes, since a hero may be in the
    // store before its power is known.
    EXPECT_TRUE(game.RunWhile([&] {
        return heroes().size() < 4 || std::ranges::any_of(heroes(), [](const auto& hero) {
                   return hero->PowerLevel() == 0;
               });
    }));
    std::set<std::string> classes;
    for (const auto& hero : heroes()) {
        SCOPED_TRACE(hero->TemplateID());
        classes.insert(hero->Template()->class_());
        EXPECT_EQ(hero->Level(), 1);
        EXPECT_EQ(hero->Rank(), 1);
        EXPECT_EQ(hero->OversurgeLevel(), 1);
        EXPECT_EQ(hero->GetAllStats().size(), heroes::CharacterStatCount);
        EXPECT_FALSE(hero->GetAbilitiesByOrder().empty());
        // The first tag displayed for a hero is its class.
        EXPECT_EQ(hero->DisplayTags().front()->ID(), hero->Template()->class_());
        ASSERT_TRUE(hero->SpecialMove2());
        const auto move = hero->GetSpecialMove(hero->SpecialMove2()->SpecialMoveId);
        ASSERT_TRUE(move);
        // A new hero has the first level of the move but not yet the last.
        EXPECT_TRUE(move->Levels.front().Unlocked);
        EXPECT_FALSE(move->Levels.back().Unlocked);
        EXPECT_FALSE(hero->Cosmetic()->portrait().empty());
    }
    // A set keeps each class once, so this counts classes, not heroes.
    EXPECT_EQ(classes.size(), 4);
}

// Uses two summons and then checks that the player has items with which to level up runes.
TEST(GameInitialization, ANewPlayerCanSummonAHeroAndFeedARune) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    // The managers used below are filled on the way to the home screen, so the transition has to
    // end first.
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    platform::Root& root = *ZEK::CurrentRoot();
    auto& summoning = root.MustGetManagerOfType<heroes::SummoningManager>();
    for (const char* const summon : {"summon/high-tide", "summon/legends"}) {
        const auto result = summoning.Summon(summon, "one").Get();
        // A summon of "one" must yield one hero, not merely some reward.
        EXPECT_EQ(heroes::SummonUtils::ExtractCharacterPulls(root, result).size(), 1);
    }
    auto& gears = root.MustGetManagerOfType<heroes::GearsManager>();
    ASSERT_TRUE(game.RunWhile([&] { return gears.PlayerGears().empty(); }));
    for (const auto& gear : gears.PlayerGears()) {
        // Only gear of the category "rune" is of interest; the rest is passed over.
        if (gear->Now()->Template->category() != "rune") continue;
        EXPECT_FALSE(gear->Now()->Stats.empty());
        EXPECT_FALSE(gears.CalculateAutoLevelXPItems(gear->ID()).empty())
            << gear->Now()->TemplateID;
    }
}

/// Records the reported purchases and tutorials.
class MarketingReports : public engine::Marketing {
public:
    void Initialize(std::function<void(std::string)>) override {}
    void SetUser(const std::string&) override {}
    void SetAge(int) override {}
    void SetTracking(bool) override {}
    void RestrictToChild() override {}
    // Adds the product ID, the price and the currency, separated by spaces: a price of 1 in euros
    // ends in " 1 EUR".
    void ReportPurchase(const std::string& productId, const std::string&, double price,
                        const std::string& currency) override {
        Text += productId + base::CompositeFormat(" {0} ", price) + currency;
    }
    // The space at the end separates a report from the next one.
    void ReportTutorial(const std::string& id) override { Text += id + " "; }
    // Reports are appended in the order in which they come, so a repeated one would be visible.
    std::string Text;
};

// Goes through the offers in the store's tabs and then buys three of them: one free, one for gems
// and one for money. The scripted app store and the marketing recorder are installed before the
// game, so they are in place when it starts.
TEST(GameInitialization, DisplayedOffersCanBePurchased) {
    const auto phone = economy::ScriptedAppStore::Install();
    for (const char* const id : {"handful", "pouch", "chest"}) {
        phone->ForSale.push_back({std::string("com.marbolen.qtrov.gems.") + id, true, "1 €"});
    }
    const auto reports = std::make_shared<MarketingReports>();
    engine::Marketing::SetCurrent(reports);
    TestGame game({{"FirstGameState", "GameStateHome"}});
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    platform::Root& root = *ZEK::CurrentRoot();
    auto& offers = root.MustGetManagerOfType<economy::OffersManager>();

    // Gathers the offers of the tabs by ID, so the purchases below can name them. `at` throws for
    // an ID that wasn't found, which fails the test.
    std::map<std::string, economy::OfferInstancePtr> byId;
    const auto tabs = base::FirstAsync(offers.StoreTabs()).Get();
    ASSERT_EQ(tabs.Entities().size(), 3);
    for (const auto& tab : tabs.Entities()) {
        const auto instance = base::FirstAsync(offers.ObserveOffers({}, tab->id())).Get();
        EXPECT_FALSE(instance->OfferGroups.empty()) << tab->id();
        for (const auto& group : instance->OfferGroups) {
            for (const auto& offer : group.Offers) {
                SCOPED_TRACE(offer->Asset().offer_instance_id());
                EXPECT_EQ(offer->Pricings.size(), offer->Asset().pricings_size());
                ASSERT_TRUE(offer->ItemsPresentationEntryList);
                EXPECT_FALSE(offer->ItemsPresentationEntryList->empty());
                for (const auto& item : *offer->ItemsPresentationEntryList) {
                    EXPECT_FALSE(item->Icon.empty());
                }
                byId[offer->Asset().offer_instance_id()] = offer;
            }
        }
    }
    EXPECT_FALSE(offers.PurchaseOffer(byId.at("gift"), "free", 1)
                     .Get()
                     ->Gives()
                     ->BrokerageEntries()
                     .empty());
    EXPECT_FALSE(offers.PurchaseOffer(byId.at("rookie-chests"), "gems", 1)
                     .Get()
                     ->Gives()
                     ->BrokerageEntries()
                     .empty());

    // Decides how the next payment ends: it is paid, at a price of 1 EUR.
    phone->Next = {engine::AppStore::Payment::Paid, {"t", "", "receipt", 1, "EUR"}, "", ""};
    EXPECT_TRUE(root.MustGetManagerOfType<economy::IAPManager>()
                    .Purchase(byId.at("gems/pouch"), "money")
                    .Get());
    EXPECT_TRUE(game.RunWhile([&] { return reports->Text.empty(); }));
    // Only the purchase with money is reported. The gift and the chests bought before it must
    // leave no trace in the text.
    EXPECT_EQ(reports->Text, "com.marbolen.qtrov.gems.pouch 1 EUR");
    // The current marketing is global, so without this the tests that follow would go on reporting
    // to this recorder.
    engine::Marketing::SetCurrent(nullptr);
}

// Pushes completed tutorials from the server, one of them twice, and expects a single report for
// each.
TEST(GameInitialization, ReportsNewlyCompletedTutorialsToMarketing) {
    const auto reports = std::make_shared<MarketingReports>();
    engine::Marketing::SetCurrent(reports);
    TestGame game({{"FirstGameState", "GameStateHome"}});
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    // Sends the player a progress message like one from the server. The ID "one" gives the asset
    // "tutorials/one/a", which is the name that gets reported.
    const auto complete = [&](const std::string& id) {
        game.Server.Players.Run(
            ZEK::CurrentRoot()
                ->MustGetManagerOfType<platform::ILocalEntityProvider>()
                .LocalEntityID(),
            [&](localserver::Player& player) {
                player.Push(
                    platform::Parse<pursuits::services::tutorials::common::v1::TutorialProgress>(
                        "tutorial_asset_i_d {full_asset_i_d: 'tutorials/" + id +
                        "/a' tutorial_i_d: '" + id + "' variant: 'a'} tutorial_i_d: '" + id +
                        "' state: TUTORIAL_STATE_COMPLETED"));
            });
    };
    for (const char* const id : {"one", "one", "two"}) complete(id);
    // "two" is pushed last. Waiting for it gives a second report of "one" the time to appear
    // before the text is compared.
    EXPECT_TRUE(game.RunWhile([&] { return reports->Text.find("two") == std::string::npos; }));
    EXPECT_EQ(reports->Text, "tutorials/one/a tutorials/two/a ");
    engine::Marketing::SetCurrent(nullptr);
}

// Logs out and switches to another account. The player must land on the start screen and come home
// again from there with one tap.
TEST(GameInitialization, ASignedOutPlayerReturnsThroughTheStartScreen) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    auto& manager = *GameStateManager::Instance();
    const auto isSwitching = [&] { return manager.IsTransitioning(); };
    ASSERT_TRUE(game.RunWhile(isSwitching));
    ASSERT_TRUE(ZEKUtils::IsLoggedIn());

    const auto logout = ZEK::CurrentRoot()->MustGetManagerOfType<platform::LoginManager>().Logout();
    ASSERT_TRUE(game.RunWhile([&] { return !logout.IsDone(); }));
    EXPECT_FALSE(ZEKUtils::IsLoggedIn());
    TrovLoginListener::ClearNextAuthSelection();

    // The last config of the home state supplies the `ZekConfig` for the new login, so the home
    // state must have been entered before.
    const auto home = std::dynamic_pointer_cast<const LoginGameStateConfig>(
        manager.GetLastConfigForState<GameStateHome>());
    manager.SwitchState<GameStateSwitchAccount>(
        std::make_shared<GameStateSwitchAccount::GameStateSwitchAccountConfig>(
            home->ZekConfig, "guest", GameStateTutorialConfig{}));
    EXPECT_TRUE(game.RunWhile(
        [] { return ui::ScreenManager::Instance()->ActiveScreen() != "StartScreen"; }));
    ui::BackButtonManager::Get().TryGoBack();  // must have no effect
    ui::InputScript player("StartScreen play-button");
    // The tap needs the start screen, so it also shows that going back has not closed it.
    EXPECT_TRUE(game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        return manager.IsTransitioning();
    }));
    EXPECT_EQ(manager.CurrentStateName(), "GameStateHome");
    EXPECT_TRUE(ZEKUtils::IsLoggedIn());
}

// Reports a fatal error to the login manager while the player is at home, confirms the message
// about it, and logs in again like a new player.
TEST(GameInitialization, ShowsThatTheSessionHasEndedAndReturnsToTheLogin) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    auto& manager = *GameStateManager::Instance();
    ASSERT_TRUE(game.RunWhile([&] { return manager.IsTransitioning(); }));
    // Not awaited here: the message has to be confirmed first, and the taps for that are played in
    // the loop below.
    const auto ended =
        ZEK::CurrentRoot()->MustGetManagerOfType<platform::LoginManager>().OnFatalError(
            std::make_exception_ptr(base::Exception("refused")));
    // The first tap confirms the message; the rest of the script is the one for a new player's
    // login.
    ui::InputScript player("ModalConfirmation confirmation-modal__confirm-button\n" +
                           base::ReadFile("content/resources/input/NewPlayer.taps"));
    EXPECT_TRUE(game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        // All three must have come to an end. Right after the error the player may still count as
        // logged in with no transition running, so the last two alone could stop the loop too
        // early.
        return !ended.IsDone() || manager.IsTransitioning() || !ZEKUtils::IsLoggedIn();
    }));
    EXPECT_EQ(manager.CurrentStateName(), "GameStateHome");
}

}  // namespace
}  // namespace game
