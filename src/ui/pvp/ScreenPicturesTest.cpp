/*
 * Renders whole PvP and fight setup screens with fixed data and compares them with stored
 * pictures. Each test passes Looks a function that opens one screen. Looks runs it three times,
 * once per picture width, each time in a newly built interface, client and store. Cast supplies
 * the same heroes to the store and to the screens' data.
 */
#include <gtest/gtest.h>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "engine/core/World.h"
#include "engine/device/Preferences.h"
#include "engine/graphics/PictureTesting.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/fightsetup/FighterSelectFromTeamScreen.h"
#include "ui/fightsetup/TeamSelectFromRosterScreen.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/pvp/BotSetup.h"
#include "ui/pvp/GameModeDetailsModal.h"
#include "ui/pvp/PvPHubScreen.h"
#include "ui/pvp/PvPMatchModal.h"
#include "ui/widgets/heroes/HeroTesting.h"

namespace ui {
namespace {

using Heroes = std::vector<heroes::ICharacterPtr>;

// The order matters, since the tests pick heroes by index: aska and nyala are the home side, torv
// and hedda the away side. The last two appear only through the store.
Heroes Cast() {
    return {MakeHero("aska", Rarity::T5, "agility", 30, 4820),
            MakeHero("nyala", Rarity::T4, "tactics", 27, 4310),
            MakeHero("torv", Rarity::T3, "might", 22, 3640),
            MakeHero("hedda", Rarity::T5, "tactics", 30, 4905),
            MakeHero("tock", Rarity::T2, "agility", 14, 1980),
            MakeHero("borin", Rarity::T1, "resilience", 8, 1120)};
}

/// As the player sees it; pictures at 4:3 and 20:9 are left in build/pictures, to be looked at.
testing::AssertionResult Looks(const std::string& name,
                               const std::function<void(ScreenManager& screens)>& show) {
    // Builds everything anew for one picture, so that nothing carries over from the picture
    // before. The height is fixed at 720 and only the width varies.
    const auto picture = [&](float width) {
        // Preferences outlast a single picture, so they are wiped before the selected team is
        // saved for this one.
        engine::Preferences::DeleteAll();
        MissionStartHelper::SaveSelectedTeamMembers(
            "duel", {{"aska", RosterPosition::Main}, {"nyala", RosterPosition::Bench}});
        TestInterface test({}, TestInterface::Outputs::Offscreen, {}, {width, 720});
        platform::TestClient client({platform::CreateManager<economy::BrokeragePresentationManager>,
                                     platform::CreateManager<platform::NotificationsManager>,
                                     platform::CreateManager<modes::MatchMakingManager>});
        // The mode has to be in the assets before LoadAssets runs below.
        client.Assets.Put(
            "matchmaking", "quick",
            platform::Parse<GameModeData::GameMode>(
                "id: 'quick' presentable {name_localized {translated: 'Quick Match'} "
                "description_localized {translated: 'Two against two, everyone at level 30.'} "
                "icon: 'icon_gamemode_quick'} fixed_level: 30 "
                "fixed_stats {stat_id: 'sl' value: 3}"));
        client.LoadAssets();
        auto& store = GameUIManager::Instance().Store;
        store.Dispatch(SetZEKRoot(client.Root));
        store.Dispatch(decltype(RootSelectors::CharactersConnector)::AddAll(Cast()));
        engine::Node& node = engine::Node::Create("Interface");
        // The node stays inactive until the layout and the scrim are set, so that both are in
        // place when its components become active.
        node.SetActive(false);
        node.AddComponent<UIDocument>().Layout = "Main";
        ScreenManager& screens = node.AddComponent<ScreenManager>();
        screens.Scrim = "OverlayScrim";
        node.SetActive(true);
        show(screens);
        const auto isLoading = [](AsyncImage* image) { return image->IsLoading(); };
        // The body runs once before the first check, which gives the screen time to create its
        // images and start loading them. It repeats in steps of half a second until no image is
        // loading.
        do {
            test.RunSeconds(0.5f);
        } while (std::ranges::any_of(screens.Root()->All<AsyncImage>(), isLoading));
        test.RunSeconds(1);
        const engine::Image shown = test.Application.ReadScreen();
        // The manager is reached through a global instance, so it is destroyed to give the next
        // picture a new store. This has to come after the screen has been read.
        GameUIManager::Destroy();
        return shown;
    };
    // At a height of 720, 960 is 4:3 and 1600 is 20:9. The test named Hub writes Hub-4x3.png and
    // Hub-20x9.png; neither affects the result.
    for (const auto& [shape, width] : {std::pair("4x3", 960.f), std::pair("20x9", 1600.f)}) {
        base::WriteFile("build/pictures/" + name + "-" + shape + ".png",
                        engine::EncodePng(picture(width)));
    }
    // Only this 16:9 picture, 1280 by 720, decides whether the test passes.
    return engine::LooksLike(picture(1280), "ui/pvp/testing/" + name + ".png");
}

TEST(ScreenPictures, Hub) {
    EXPECT_TRUE(Looks("Hub", [](ScreenManager& screens) {
        screens.ShowScreen<PvPHubScreen>(std::make_shared<PvPHubScreenData>());
    }));
}

TEST(ScreenPictures, Match) {
    EXPECT_TRUE(Looks("Match", [](ScreenManager& screens) {
        const auto data = std::make_shared<PvPMatchModalData>();
        const Heroes cast = Cast();
        for (int i = 0; i < 2; ++i) {
            data->HomeFighters->Fighters()[i]->SetCharacter(cast[i]);
            // The offset of 2 gives the away side the next two heroes: i = 0 places torv and i = 1
            // places hedda.
            data->AwayFighters->Fighters()[i]->SetCharacter(cast[i + 2]);
        }
        // The power is taken from the fighter lists, so they have to be filled first.
        data->HomePower->SetPower(data->HomeFighters->Power());
        data->AwayPower->SetPower(data->AwayFighters->Power());
        screens.ShowOverlay<PvPMatchModal>(data);
    }));
}

TEST(ScreenPictures, TeamOfAMission) {
    EXPECT_TRUE(Looks("TeamSelect", [](ScreenManager& screens) {
        const auto data = std::make_shared<TeamSelectFromRosterScreenData>();
        data->SetMissionTitle("Harbour at Dawn");
        data->SetMissionSubtitle("Storm the pier before the tide turns.");
        data->SetFormattedRecommendedPower("4,000");
        const Heroes cast = Cast();
        for (int i = 0; i < 2; ++i) data->FighterListData->Fighters()[i]->SetCharacter(cast[i]);
        // The slots were filled by hand above, so the roster is marked as loaded.
        data->IsSavedRosterLoaded = true;
        screens.ShowScreen<TeamSelectFromRosterScreen>(data);
    }));
}

TEST(ScreenPictures, FightersOfAMission) {
    EXPECT_TRUE(Looks("FighterSelect", [](ScreenManager& screens) {
        const auto data = std::make_shared<FighterSelectFromTeamScreenData>();
        const Heroes cast = Cast();
        const float health[] = {1, 0.4f, 1, 0.7f};
        // The first two heroes go home and the next two away, with i % 2 as the slot. For i = 3
        // that is hedda in the second away slot with a health of 0.7.
        for (int i = 0; i < 4; ++i) {
            (i < 2 ? data->HomeFighters : data->AwayFighters)
                ->Fighters()[i % 2]
                ->SetCharacter(std::make_shared<modes::CharacterWithHealth>(cast[i], health[i]));
        }
        screens.ShowScreen<FighterSelectFromTeamScreen>(data);
    }));
}

}  // namespace
}  // namespace ui
