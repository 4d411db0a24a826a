/*
 * Plays one mission on a local server and checks the map's screen and overlays against it. The
 * fixture unlocks the mission, hands out four heroes and starts it with them; tests then reach
 * later stages with Win, or by applying an edited copy of the last state. They read the results
 * from the overlay stack, the sent messages and the elements, after running some frames so that
 * the screen catches up.
 */
#include "base/Files.h"
#include "base/TestFolder.h"
#include "engine/audio/AudioManager.h"
#include "engine/device/Log.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/PackConfig.h"
#include "localserver/missions.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "modes/fighting/FightingManager.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "screens/heroes/HeroCardHolders.h"
#include "screens/missions/StoriesTesting.h"
#include "screens/missions/map/MissionCompleteScreen.h"
#include "screens/missions/map/MissionGridScreen.h"
#include "screens/missions/map/MissionHud.h"
#include "screens/missions/map/NofMList.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/assets/data/common/chunker.pb.h"

namespace ui {
namespace {

class MissionMap : public StoriesTest {
protected:
    static constexpr const char* Id = "night-market";

    MissionMap() {
        client.Server.Players.Run(client.Id, [](localserver::Player& player) {
            auto& saved = player.State<localserver::SavedMissions>();
            (*saved.mutable_completions())["harbor-lights"] = 1;  // otherwise the mission is locked
        });
        LoadHeroes();
        // The heroes' configuration has to be loaded before this, and the heroes given before the
        // login that fetches them.
        for (const char* const hero : {"aska", "nyala", "torv", "borin"}) Give("chr", hero, 1);
        auto& heroes = client.Get<heroes::CharactersManager>();
        Await(heroes.OnLogin());
        // The login may finish before the whole roster is there, and a team taken too early would
        // be incomplete.
        RunUntil([&] { return heroes.Characters().size() >= 4; });
        auto team = heroes.Characters();
        // Sorted so that the team's order doesn't depend on the order of the roster.
        std::ranges::sort(team, {}, [](const auto& hero) { return hero->TemplateID(); });
        Await(client.Get<modes::FightingManager>().StartFightMission(
            Id, modes::FightingManager::CharacterList{team.begin(), team.end()}));
    }

    void Win(const std::string& node) {
        using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
        Await(missions.MoveToAndStartEncounter(Id, node));
        // Some encounters are completed just by starting them, and have nothing left to resolve.
        if (Mission->Map()->GetNode(node)->Complete() == MapElementComplete::Completed) return;
        Await(missions.ResolveEncounter(Id, node, RESOLVE_STATE_SUCCESS));
    }

    // Member initialisers run before the constructor's body, so the mission is already open when
    // the body starts it.
    const missions::MissionPtr Mission = Open(Id);

private:
    void LoadHeroes() {
        const base::TestFolder folder;
        for (const std::string name : {"characters", "inventory", "stat_types", "tags"}) {
            const auto config = base::ReadFile("content/config/" + name + ".json");
            // The content is kept as JSON, but the client loads serialized chunks, so each file is
            // converted into a temporary folder first.
            base::WriteFile(folder / (name + ".chunk"),
                            localserver::ReadConfig(config).SerializeAsString());
        }
        client.Assets.Load(folder / "");
        client.LoadAssets();
    }
};

TEST_F(MissionMap, TapsMoveThePlayerAndStartEncounters) {
    Stage->Show<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
    Run();
    // Returns the overlay on top, or the active screen if no overlay is open. Sent is cleared
    // first, so that later checks see only what this tap has sent.
    const auto tap = [this](const std::string& node) {
        Sent.clear();
        // An open drawer would cover the node.
        Stage->Screens->CloseAllOverlays();
        Run(0.5f);
        Stage->Screens->CurrentScreen()->Q("grid-node__" + node)->Send(toolkit::ClickEvent());
        Run(0.5f);
        const auto selected = GameUIManager::Instance().Store.State()->SelectedMapNode;
        // The starting node has no selection to store, so an empty selection is read as "start".
        EXPECT_EQ(selected ? selected->Node->ID() : "start", node);
        const std::string overlay = Stage->Screens->TopOfOverlayStackID();
        return overlay.empty() ? Stage->Screens->ActiveScreen() : overlay;
    };
    const auto movesTo = [this](const std::string& node) {
        const auto sent = LastSent<TrovMoveToEncounter>();
        return sent && sent->MissionID == Id && sent->EncounterID == node;
    };
    EXPECT_EQ(tap("start"), "MissionGridScreen");
    EXPECT_EQ(tap("guards"), "GridMapSideDrawerOverlay") << "the node isn't reachable yet";
    EXPECT_EQ(tap("crate"), "GridMapSideDrawerOverlay");
    EXPECT_EQ(tap("cards"), "PickNofMEncounterScreen");
    EXPECT_TRUE(Sent.empty()) << "there is nothing to pick yet";
    EXPECT_EQ(tap("night-market-fight"), "FighterSelectFromTeamScreen");
    EXPECT_EQ(Stage->Screens->CurrentScreen()->Q<toolkit::Label>("encounter-name")->Text(),
              "The Lookout");
    EXPECT_TRUE(Stage->Screens->HasSnapshot("ReturnAfterFight"));
    Stage->Screens->GoBack();
    // Longer than the pause after a tap, to let the way back from the fight's screen finish.
    Run(1.5f);

    Win("night-market-fight");
    EXPECT_EQ(tap("night-market-fight"), "GridMapSideDrawerOverlay")
        << "the encounter has been won";
    EXPECT_EQ(tap("crate"), "MissionGridScreen");
    EXPECT_TRUE(movesTo("crate"));
    // Nothing has answered the move to the crate, so the screen's step is still pending and
    // SelectNode must drop the next tap. The click is sent directly because `tap` would clear the
    // messages being counted.
    const size_t before = Sent.size();
    Stage->Screens->CurrentScreen()->Q("grid-node__crate")->Send(toolkit::ClickEvent());
    Run(0.5f);
    EXPECT_EQ(Sent.size(), before) << "the first tap is still being processed";
}

TEST_F(MissionMap, TapsOnATeamMemberOnlyOpenTheTeam) {
    Stage->Show<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
    Run();
    // The card lies inside the team button and can be selected in other places. Here the tap has
    // to reach the button and leave the card unselected.
    auto& member = *Stage->Screens->CurrentScreen()->Q<MissionHud>()->Q<MissionHeroCard>();
    Tap(member);
    EXPECT_EQ(Stage->Screens->TopOfOverlayStackID(), "MissionMapTeamDetails");
    EXPECT_FALSE(member.HasClass("item--selected"));
}

TEST_F(MissionMap, AsksBeforeTheWayToARewardIsChosen) {
    // These two wins open the way to the clock.
    for (const char* const node : {"night-market-fight", "crate"}) Win(node);
    Stage->Show<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
    Run();
    Stage->Screens->CurrentScreen()->Q("grid-node__clock")->Send(toolkit::ClickEvent());
    Run();
    ASSERT_EQ(Stage->Screens->TopOfOverlayStackID(), "GridMapSideDrawerOverlay");
    Tap(*Stage->Screens->OverlayScreens().back()->Q("grid-map-side-drawer-reward__move-button"));
    const auto sent = LastSent<TrovMoveToAndStartEncounter>();
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->EncounterID, "clock");
    // The test answers the message itself, which ends the step and should close the drawer.
    Sent.back().OnComplete(*sent);
    Run();
    EXPECT_EQ(Stage->Screens->TopOfOverlayStackID(), "");
}

TEST_F(MissionMap, TheButtonOfACompletedMissionStaysHiddenUntilItPopsUp) {
    Stage->Screens->ShowScreen<MissionCompleteScreen>(
        std::make_shared<MissionCompleteScreenData>(Mission));
    std::vector<float> sizes;
    // Samples 90 frames at 60 per second, so 1.5 seconds, and keeps those in which the screen can
    // be seen at all. The button must have no size in the first of them and its full size in the
    // last.
    for (int frame = 0; frame < 90; ++frame) {
        Stage->Test.RunSeconds(1 / 60.f);
        const auto screen = Stage->Screens->CurrentScreen();
        const auto* const button = screen->Q("mission-complete-screen__claim-button");
        if (button && screen->ResolvedStyle().Opacity > 0) {
            sizes.push_back(button->TransformScale().x);
        }
    }
    ASSERT_FALSE(sizes.empty());
    EXPECT_EQ(sizes.front(), 0);
    EXPECT_EQ(sizes.back(), 1);
}

TEST_F(MissionMap, DescribesEachNode) {
    // Each text is put together below from what the node offers. For the fence, "The Fence" and
    // "GO" give "The Fence: GO, ", each opponent adds an ID and a space, and the buffs add "1
    // buffs". "asks" stands for a button with an action of its own.
    const std::pair<const char*, const char*> cases[] = {
        {"start", "nothing"},
        {"night-market-fight", "The Lookout: GO, tock "},
        {"fence", "The Fence: GO, hedda tock 1 buffs"},
        {"crate", "A Crate Nobody Watches: COLLECT, asks"},
        {"stall", "A Stall Without a Keeper: CLAIM, asks"},
        {"cards", "The Smuggler's Bet: CLAIM, asks"}};
    for (const auto& [node, expected] : cases) {
        const auto info = MissionMapUtils::BuildSelectedNode(Mission->Map()->GetNode(node));
        std::string shown =
            info ? info->SubTitle + ": " + info->PrimaryButtonText + ", " : "nothing";
        if (info) {
            for (const auto& hero : info->Opponents.Characters) shown += hero->TemplateID() + " ";
            if (!info->Buffs.empty()) shown += std::to_string(info->Buffs.size()) + " buffs";
            if (info->PrimaryButtonAction) shown += "asks";
        }
        EXPECT_EQ(shown, expected);
    }
}

TEST_F(MissionMap, MarksOpponentsKnockedOutInAnEarlierAttempt) {
    using trov::assets::fighting::common::encounters::FightMissionData;
    auto fights = *Mission->MissionData()->TryUnpack<FightMissionData>();
    // The recorded opponents belong to the fence alone, so the other fight must not show anyone as
    // knocked out.
    fights.set_opponent_encounter_i_d("fence");
    auto& hedda = *fights.add_opponent_characters();
    hedda.set_character("hedda");
    // Creates the health message without filling it in. Its numbers default to zero, which is what
    // marks the opponent as knocked out.
    hedda.mutable_health();
    missions::MissionState state = *Mission->LastState();
    *state.mutable_mission_data() = zek::assets::proto2any::common::Pack(fights);
    missions.ApplyStateToMission(state);

    Stage->Show<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
    Run();
    // Hedda is on the fence's main card. No card is called "nobody", so in the other fight every
    // card is expected to be alive.
    for (const auto& [node, dead] :
         {std::pair("fence", "main"), {"night-market-fight", "nobody"}}) {
        auto* const shown = Stage->Screens->CurrentScreen()->Q("grid-node__" + std::string(node));
        for (const auto* const card : shown->All<OpponentFightNodeHeroCard>()) {
            EXPECT_EQ(card->HasClass("hero-card--dead"),
                      card->Name() == "encounter-node__" + std::string(dead) + "-hero")
                << node << " " << card->Name();
        }
    }
}

TEST_F(MissionMap, TellsPlayersWhoReturnToAMissionThatHasEnded) {
    missions::MissionState state = *Mission->LastState();
    // Applied before the screen opens, so no event will tell it. The screen has to notice from the
    // mission's state when it is bound.
    state.set_progress_state(missions::services::missions::game::v1::PROGRESS_STATE_ABANDONED);
    missions.ApplyStateToMission(state);
    Stage->Screens->ShowScreen<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
    RunUntil([&] { return Stage->Screens->TopOfOverlayStackID() == "ModalConfirmation"; });
    RunUntil([&] { return Stage->Screens->ActiveScreen() == "MissionSelectScreen"; });
}

TEST_F(MissionMap, LimitsTheNumberOfPickedCards) {
    for (const char* const node : {"night-market-fight", "crate", "clock", "alley"}) Win(node);
    Stage->Show<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
    Run();
    Stage->Screens->CurrentScreen()->Q("grid-node__cards")->Send(toolkit::ClickEvent());
    Run(1);
    auto& screen = *Stage->Screens->OverlayScreens().back();
    const auto cards = screen.All<NofMCard>();
    ASSERT_EQ(cards.size(), 4);
    auto& confirm = *screen.Q("pick-n-of-m-encounter-screen__confirm")->Q<StandardButton>();
    engine::AudioManager sounds(nullptr);  // logs each unknown sound once
    std::string heard;
    const auto log =
        engine::Log::Listen([&](const engine::Log::Message& message) { heard += message.Text; });
    // Two cards are needed. After card 3 there is one, after card 1 there are two, and the tap on
    // card 0 exceeds the limit and is ignored, so the confirm button stays enabled and 1 and 3 are
    // sent.
    const std::pair<int, bool> taps[] = {{3, false}, {1, true}, {0, true}};
    for (const auto& [card, isEnough] : taps) {
        Tap(*cards[card]);
        EXPECT_EQ(confirm.DataSourceOfType()->CanBePressed(), isEnough);
    }
    EXPECT_NE(heard.find("UI_Generic_Click"), heard.npos);
    // A click beside the cards must not close the screen and lose the picks.
    screen.BlockingScrim->Send(toolkit::ClickEvent());
    Run(0.5f);
    ASSERT_EQ(Stage->Screens->TopOfOverlayStackID(), "PickNofMEncounterScreen");
    Tap(confirm);
    const auto sent = LastSent<TrovMoveToAndStartPickNofMEncounter>();
    ASSERT_TRUE(sent);
    // Compared as sets, since the order of the indices doesn't matter.
    EXPECT_EQ(std::set(sent->SelectedIndices.begin(), sent->SelectedIndices.end()),
              std::set({1, 3}));
}

TEST_F(MissionMap, CannotBeDraggedOutOfView) {
    auto& screen = Stage->Show<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
    Run();
    auto& map = *screen.Q<GridMap>();
    using toolkit::Vector2;
    // The later pushes are twice as long because they start from the opposite limit and still have
    // to go past the other one.
    for (const Vector2 way : {Vector2{-5000, 0}, {0, 5000}, {10000, 0}, {0, -10000}}) {
        map.SetOffset(map.Offset() + way);
        Run();
        // One visible node is enough: it gives the player something to drag the map back by.
        EXPECT_TRUE(std::ranges::any_of(
            map.All<GridNode>(),
            [&](const GridNode* node) { return screen.WorldBound().Overlaps(node->WorldBound()); }))
            << way.x << ", " << way.y;
    }
}

TEST_F(MissionMap, MatchesItsPicture) {
    Win("night-market-fight");
    Win("crate");
    const auto map = [this](float width) {
        // Called for each shape. The wins above are made once, and the mission keeps them when the
        // stage is reopened.
        Reopen(Outputs::Offscreen, width);
        auto& screen =
            Stage->Show<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
        Run(2);
        auto& view = *screen.Q<GridMap>();
        view.SetOffset(view.Offset() - toolkit::Vector2{130, 0});
        // Everything has loaded. Attach the map again, so that its animations start over.
        toolkit::Element& window = *view.Parent();
        // Keeps the view alive while it has no parent, as removing it may drop the last other
        // reference.
        const toolkit::ElementPtr hold = view.shared_from_this();
        view.RemoveFromHierarchy();
        window.Add(hold);
        // A fixed time after attaching, so that each picture catches the animations at the same
        // moment.
        Run(0.5f);
        return Stage->Test.Application.ReadScreen();
    };
    EXPECT_TRUE(LooksInEachShape("screens/missions/map/testing/Map", map));
}

}  // namespace
}  // namespace ui
