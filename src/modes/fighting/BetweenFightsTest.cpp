/*
 * Builds small missions, heroes and buffs from protobuf text and compares what the managers make
 * of them. Tests with missions of their own put them in place before logging in, because login
 * loads the assets, and then open the mission or apply a state to it. Results are often flattened
 * into one string, so a single comparison covers the contents, their order and what was left out.
 * One test uses the real content instead.
 */
#include "base/Operators.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "base/testing/Waiting.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/CharactersService.h"
#include "localserver/missions.pb.h"
#include "missions/testing/MissionsTest.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "modes/fighting/FightBuffsPreview.h"
#include "modes/fighting/FightingManager.h"
#include "modes/fighting/FightingMissionVars.h"
#include "modes/fighting/MissionFightElements.h"
#include "modes/fighting/MissionInterludeManager.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/Buffs.h"
#include "platform/buffs/BuffsTestUtils.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/services/characters/game/v1/characters.methods.h"
#include "trov/services/fighting/game/v1/pvp.pb.h"
#include "trov/services/trials/game/v1/trials.pb.h"

/// Tests of what the player sees and prepares between the fights of a mission.
namespace modes {
namespace {

using namespace trov::assets::fighting::common::encounters;
using heroes::CharactersManager;
using missions::MissionPtr;
using missions::MissionState;
using platform::CreateManager;
using platform::Parse;

// Gives the managers a local player without a real login. The ID appears again in the request for
// the player's own defenders.
class LocalPlayer : public platform::Manager, public platform::ILocalEntityProvider {
public:
    explicit LocalPlayer(platform::Root& root) : Manager(root, "login") {}
    std::string LocalEntityID() const override { return "me"; }
    std::string LocalParentID() const override { return ""; }
};

// Turns the text into a T, packs it as typed data and returns that as text in braces. The result
// can be pasted after a field name in a larger text, which is then parsed as a whole.
template <class T>
std::string Packed(const std::string& text) {
    return "{" + zek::assets::proto2any::common::Pack(Parse<T>(text)).ShortDebugString() + "}";
}

// Fights refer to these nodes by ID. A node may stay without a fight, which one test uses to
// provoke an error. The space at the end allows further fields to be appended.
const std::string map = "mission_map {nodes {i_d: 'a'} nodes {i_d: 'b'} nodes {i_d: 'c'}} ";

// The node is pasted between single quotes without escaping, so it must not contain any. The fight
// itself is parsed and packed first, so quotes in it do no harm.
std::string Fight(const std::string& node, const std::string& fight) {
    return " encounters {node_i_d: '" + node + "' encounter_data {data " +
           Packed<FightEncounter>(fight) + "}}";
}

// The second text goes next to the loadout, not into it. It is meant for fields such as
// starting_health or buff_templates.
std::string Opponent(const std::string& hero, const std::string& more = "") {
    return "{character_loadout {template: '" + hero + "' level: 3} " + more + "}";
}

// Offers two heroes, aska and torv. They share the stat profile p, and each has a default cosmetic
// and a buff that bears the hero's name.
class BetweenFightsTest : public missions::MissionsTest {
protected:
    BetweenFightsTest()
        : MissionsTest({CreateManager<LocalPlayer>, CreateManager<platform::StatTypesManager>,
                        CreateManager<platform::TagsManager>,
                        CreateManager<economy::GamestoreManager>,
                        CreateManager<heroes::GearsManager>, CreateManager<CharactersManager>,
                        CreateManager<FightingManager>, CreateManager<MissionInterludeManager>}) {
        // The buffs made by Buff have a test type and a test source, which these providers supply.
        platform::BuffsTestUtils::RegisterTestProviders(client.Get<platform::BuffsManager>());
        for (const std::string id : {"aska", "torv"}) {
            client.Assets.Put("characters", id,
                              Parse<CharactersManager::Template>(
                                  "i_d: '" + id + "' stat_profile_i_d: 'p' buffs {templates " +
                                  Buff(id) + "} default_cosmetic_item: 'cosmetic/" + id + "'"));
            // Heroes whose cosmetic can't be found are omitted from the lists of opponents, so
            // each hero gets an item for its default cosmetic.
            PutItem("cosmetic/" + id, "",
                    "presentable {} presentables {sources {data " +
                        Packed<trov::assets::cosmetics::common::presentables::CosmeticPresentable>(
                            "i_d: 'cosmetic/" + id + "'") +
                        "}}");
        }
        client.Assets.Put("characters", "p", Parse<CharactersManager::StatProfile>("i_d: 'p'"));
    }

    /// Returns a buff that the tests recognize by its name.
    static std::string Buff(const std::string& name) {
        auto buff = Parse<zek::assets::buffs::common::BuffTemplate>(
            "presentable {name_localized {translated: '" + name + "'}}");
        // The type, the curve and its source only make the buff complete. No test here checks the
        // value that results from them.
        buff.mutable_buff_data()->set_type("buffs:test");
        *buff.mutable_buff_data()->mutable_type_data()->mutable_data() =
            zek::assets::proto2any::common::Pack(
                Parse<zek::assets::buffs::common::BuffTemplateCurveWithSource>(
                    "curve {segments {polynomial {d {value: 65536}}}} "
                    "source_for_x {source: 'buffs:source:test' key: 'k'}"));
        return "{" + buff.ShortDebugString() + "}";
    }

    // The asset's key has the prefix mission/, but the mission itself and the tests use the bare
    // ID. Call this before Login, which loads the assets.
    void PutMission(const std::string& id, const std::string& text) {
        client.Assets.Put("missions", "mission/" + id,
                          Parse<missions::Mission>("i_d: '" + id + "' " + text));
    }
    // Hides the login of the base class and adds a roster to it. The test with the real content
    // calls the base version directly, so it doesn't get this roster.
    void Login() {
        client.LoadAssets();
        using namespace trov::services::characters::game::v1;
        // The handler must be in place before the CharactersManager logs in below and asks for its
        // heroes.
        client.Server.Handle(CharactersServiceMethods::GetCharacters,
                             [](const auto&, localserver::Call&) {
                                 // The IDs differ from the templates, so a result shows where a
                                 // hero came from: a and t are the player's own heroes, while aska
                                 // and torv are opponents without an ID of their own.
                                 return Parse<GetCharactersResponse>(
                                     "characters {i_d: 'a' template_i_d: 'aska'} "
                                     "characters {i_d: 't' template_i_d: 'torv'}");
                             });
        MissionsTest::Login();
        client.Get<CharactersManager>().OnLogin().Get();
    }
    // Applies a new state directly on the client, without the server. The last text follows the
    // mission data and may hold further fields of the state, such as mission_vars.
    void SetData(const std::string& mission, const std::string& data,
                 const std::string& more = "") {
        missions.ApplyStateToMission(Parse<MissionState>("mission_i_d: '" + mission +
                                                         "' mission_data " +
                                                         Packed<FightMissionData>(data) + more));
    }

    FightingManager& fighting = client.Get<FightingManager>();
};

/// Returns "hero:health" for each hero.
std::string Dump(const CharactersWithHealth& heroes) {
    // Keeps the order of the heroes, so comparisons also check it. Full health is printed as 1 and
    // a quarter as 0.25.
    std::vector<std::string> texts;
    for (const auto& hero : heroes) {
        texts.push_back(base::CompositeFormat("{0}:{1}", hero->ID(), hero->NormalizedHealth()));
    }
    return base::Join(texts, " ");
}

TEST_F(BetweenFightsTest, TheTeamHasTheHealthStoredInItsMission) {
    Login();
    // No asset was put in place for this mission. The team comes from the state alone.
    const MissionPtr mission = missions.GetMission("m");
    // Without a mission, or without data in it, the team is empty. Neither is an error.
    EXPECT_EQ(fighting.GetFightEncounterTeam(nullptr), CharactersWithHealth());
    EXPECT_EQ(fighting.GetFightEncounterTeam(mission), CharactersWithHealth());
    SetData("m", R"(team_characters {character: 't' health {value: 16384}
                        mission_scoped_activity_vars {key: 'pips' value {value: 163840}}}
                    team_characters {character: 'sold'} team_characters {character: 'a'})");
    const auto team = fighting.GetFightEncounterTeam(mission);
    // Health is a fixed-point number with 65536 as 1, so 16384 becomes 0.25. The hero named sold
    // isn't in the roster and is left out. Hero a has no stored health, which counts as full.
    ASSERT_EQ(Dump(team), "t:0.25 a:1");
    EXPECT_TRUE(team[0]->TracksPips());
    // 163840 / 65536 is 2.5, and only whole pips count, so this is 2. Hero a has no such variable
    // and doesn't track pips at all.
    EXPECT_EQ(team[0]->Pips(), 2);
    EXPECT_FALSE(team[1]->TracksPips());

    // Declared before the subscriptions, whose callbacks write to it, so it is destroyed after
    // them.
    std::string seen;
    base::DisposableCollection subs;
    for (const auto& hero : team) {
        subs.Add(
            hero->NormalizedHealthAsObservable().Subscribe([&seen, id = hero->ID()](float now) {
                seen += base::CompositeFormat("{0}{1} ", id, now);
            }));
        subs.Add(hero->PipsAsObservable().Subscribe([](int) {}));
    }
    SetData("m",
            "team_characters {character: 't' health {}} "
            "team_characters {character: 'a' health {value: 32768}}");
    // The first two entries come from subscribing, which emits the current values, and the other
    // two from the new state. An empty health message means 0, unlike a missing one, which means
    // full health. 32768 / 65536 is 0.5.
    EXPECT_EQ(seen, "t0.25 a1 t0 a0.5 ");
    // The hero was fetched before the state changed, so this also shows that existing objects
    // follow their mission. The variable is gone from the new state, which leaves no pips.
    EXPECT_EQ(team[0]->Pips(), 0);
    EXPECT_TRUE(CharacterWithHealth::IsDead(team[0]->NormalizedHealth()));
}

TEST_F(BetweenFightsTest, OmitsOpponentsMissingInTheConfig) {
    // Node a has two valid opponents. Node b has none, since one template doesn't exist and the
    // other opponent has no loadout. On node c, the cosmetic of torv is unknown, which leaves
    // aska. The chest isn't a fight and must be skipped without an error.
    PutMission("m", map +
                        Fight("a", "main_character " + Opponent("aska") + "bench_character " +
                                       Opponent("torv", "starting_health {value: 16384}")) +
                        Fight("b", "main_character " + Opponent("nobody") + "bench_character {}") +
                        Fight("c", "main_character " + Opponent("aska") +
                                       "bench_character {character_loadout {template: 'torv' "
                                       "cosmetic: 'unknown'}}") +
                        " encounters {i_d: 'chest'}");
    Login();
    const MissionPtr mission = Open("m");
    EXPECT_EQ(Dump(fighting.GetAllOpponents(mission, false)), "aska:1 torv:0.25 aska:1");
    // With true, a repeated opponent is listed once, so the aska of node c disappears.
    EXPECT_EQ(Dump(fighting.GetAllOpponents(mission, true)), "aska:1 torv:0.25");

    // This loadout has an ID of its own, so the hero is called x and not torv.
    const auto character = Parse<FightEncounterCharacter>(R"(
        starting_health {value: 16384}
        character_loadout {i_d: 'x' template: 'torv' level: 7 sig_ability_level: 2
                           equipped_special_move_2 {i_d: 'wave' level: 4}})");
    const auto left = Parse<FightMissionData>(R"(
        opponent_characters {character: 'aska' health {}}
        opponent_characters {character: 'torv' health {value: 32768}})");
    EXPECT_EQ(Dump({fighting.GetFightEncounterOpponentWithFullDetails(character)}), "x:0.25");
    // The remaining health is looked up by template, so x gets the entry of torv. Its 32768
    // replaces the starting health, and 0.25 becomes 0.5. The entry of aska belongs to another
    // opponent and has no effect.
    const auto opponent =
        fighting.GetFightEncounterOpponentWithFullDetails(character, &left.opponent_characters());
    EXPECT_EQ(Dump({opponent}), "x:0.5");
    EXPECT_EQ(opponent->Level(), 7);
    // Only the second slot is filled. The move must stay in that slot and not move up to the
    // first.
    EXPECT_EQ(opponent->SpecialMoves(), (heroes::SpecialMoveLevels{{"wave", 4}}));
    EXPECT_FALSE(opponent->SpecialMove1());
    EXPECT_TRUE(opponent->SpecialMove2());
}

TEST_F(BetweenFightsTest, OpponentsWithoutASkinAreOmittedFromTheLadder) {
    // No item exists for this default cosmetic, so the hero has no skin. It has to be added before
    // Login loads the assets.
    client.Assets.Put("characters", "bare",
                      Parse<CharactersManager::Template>("i_d: 'bare' stat_profile_i_d: 'p' "
                                                         "default_cosmetic_item: 'cosmetic/none'"));
    Login();
    const auto fights =
        fighting.GetTrialTierOpponents(Parse<trov::services::trials::game::v1::TrialState>(R"(
            fights {opponents {template: 'bare'} opponents {template: 'torv' bench: true}}
            fights {won: true opponents {template: 'aska' health {value: 32768}}})"));
    ASSERT_EQ(fights.size(), 2);
    // The fight stays in the list with an empty place, so the fights keep their positions although
    // an opponent is missing.
    EXPECT_FALSE(fights[0].Main);
    // The bench flag decides the place of an opponent. Without a stored health, torv is at 1,
    // while aska has 32768 / 65536 = 0.5.
    EXPECT_EQ(Dump({fights[0].Bench, fights[1].Main}), "torv:1 aska:0.5");
    EXPECT_TRUE(fights[1].Won);
}

/// Returns the names of the buffs in a container.
std::string Names(const zek::assets::buffs::common::BuffInstancesContainer& buffs) {
    // A space follows each name, including the last one, so the expected texts contain it too.
    std::string names;
    for (const auto& buff : buffs.buffs()) names += Name(buff) + " ";
    return names;
}

TEST_F(BetweenFightsTest, BuffsAreGroupedByTheirTarget) {
    std::string buffs;
    // The owner decides whom a buff affects: the whole fight, the left or right team, or the main
    // or bench hero of a team. The buff of player belongs to none of these groups and must not
    // appear in any preview.
    for (const std::string owner : {"fight", "fight_l", "fight_l_m", "fight_l_b", "fight_r",
                                    "fight_r_m", "fight_r_b", "player"}) {
        buffs += " mission_buffs {owner: '" + owner + "' buff_templates {templates " +
                 Buff("for-" + owner) + "}}";
    }
    PutMission("m",
               map + buffs +
                   Fight("a", "main_character " + Opponent("torv", "buff_templates {templates " +
                                                                       Buff("extra") + "}")));
    Login();
    base::MainThread::RunFrame();
    base::MainThread::RunFrame();
    const MissionPtr mission = Open("m");
    // Writes the buffs of the fight first, then for the left and the right team those of the team,
    // the main hero and the bench hero. If the preview carries an error, its message is returned
    // instead.
    const auto dump = [](const FightingManager::BuffsPreview& preview) {
        if (preview.second) return base::MessageOf(preview.second);
        std::string text = Names(preview.first.FightBuffs);
        for (const auto* const team :
             {&preview.first.LeftTeamBuffs, &preview.first.RightTeamBuffs}) {
            text += "| " + Names(team->TeamBuffs) + "/ " +
                    Names(team->MainCharacterBuffs.CharacterBuffs()) + "/ " +
                    Names(team->BenchCharacterBuffs.CharacterBuffs());
        }
        return text;
    };
    // No fight has been picked here, so neither the heroes' own buffs nor the extra buff of the
    // opponent are included.
    EXPECT_EQ(dump(fighting.GetBuffPreviewForFightMission(*mission)),
              "for-fight | for-fight_l / for-fight_l_m / for-fight_l_b "
              "| for-fight_r / for-fight_r_m / for-fight_r_b ");
    const auto aska = client.Get<CharactersManager>().TryGetCharacter("a");
    // With a fight and a team, the heroes' own buffs come first, then the extra ones of the
    // opponent, then those of the mission. The right main hero thus has torv, extra and
    // for-fight_r_m in this order.
    EXPECT_EQ(dump(fighting.GetBuffPreviewForFightEncounter(*mission, mission->Map()->GetNode("a"),
                                                            {aska})),
              "for-fight | for-fight_l / aska for-fight_l_m / for-fight_l_b "
              "| for-fight_r / torv extra for-fight_r_m / for-fight_r_b ");
    // Node b is on the map but has no fight. The error is returned within the preview and isn't
    // thrown.
    EXPECT_EQ(dump(fighting.GetBuffPreviewForFightEncounter(*mission, mission->Map()->GetNode("b"),
                                                            {aska})),
              "Encounter data is not a FightEncounter or is null.");
}

TEST_F(BetweenFightsTest, DefendersAreStoredOnTheServer) {
    using namespace trov::services::fighting::game::v1;
    std::vector<std::string> calls;
    // Registers a handler that records the request and answers with a fixed reply. Request can't
    // be deduced from the arguments, so the calls below name it through operator(), while Reply
    // follows from the argument.
    const auto handle = [&]<class Request, class Reply>(const char* method, Reply reply) {
        // The handler runs after this lambda has returned, so it needs its own copy of the reply.
        // The list of calls is shared by reference and outlives the requests of this test.
        client.Server.Handle<Request, Reply>(
            "trov.services.fighting.game.v1.FightingPvPService", method,
            [&calls, reply](const Request& request, localserver::Call&) {
                calls.push_back(request.ShortDebugString());
                return reply;
            });
    };
    handle.operator()<SaveDefendersForPvpMissionRequest>("SaveDefendersForPvpMission",
                                                         SaveDefendersForPvpMissionResponse());
    handle.operator()<GetPvpMissionDefendersRequest>(
        "GetPvpMissionDefenders",
        Parse<GetPvpMissionDefendersResponse>("defenders {fight_encounter_i_d: 'e'}"));
    handle.operator()<ActivatePvpMissionRequest>("ActivatePvpMission",
                                                 ActivatePvpMissionResponse());
    handle.operator()<DeactivatePvpMissionRequest>("DeactivatePvpMission",
                                                   DeactivatePvpMissionResponse());
    // An empty list is refused before anything is sent, so this call leaves no trace in the
    // recorded requests. Removing the defenders has a method of its own, which sends the same
    // request without any.
    EXPECT_THROW(fighting.SaveDefendersForPvpMission("m", {}).Get(), base::InvalidOperationError);
    // An empty hero ID means that the place is free, and the request then omits the field.
    fighting.SaveDefendersForPvpMission("m", {{"e", "a", ""}, {"f", "", "t"}}).Get();
    fighting.ClearAllDefendersForPvpMission("m").Get();
    EXPECT_EQ(fighting.GetMyConfiguredDefendersForPvpMission("m").Get().defenders_size(), 1);
    fighting.GetOpponentConfiguredDefendersForPvpMission("m", "other").Get();
    fighting.ActivatePvpMission("m").Get();
    fighting.DeactivatePvpMission("m").Get();
    // Checks the contents and the order of the requests. Asking for the player's own defenders
    // sends the local ID, me, and asking for an opponent's sends the ID that was passed in.
    EXPECT_EQ(calls, (std::vector<std::string>{
                         "mission_i_d: \"m\" defenders { defenders { fight_encounter_i_d: \"e\" "
                         "main_character_i_d: \"a\" } defenders { fight_encounter_i_d: \"f\" "
                         "bench_character_i_d: \"t\" } }",
                         "mission_i_d: \"m\"", "entity_i_d: \"me\" mission_i_d: \"m\"",
                         "entity_i_d: \"other\" mission_i_d: \"m\"", "mission_i_d: \"m\"",
                         "mission_i_d: \"m\""}));
}

TEST_F(BetweenFightsTest, MissionsSupportFightsComicStripsAndTags) {
    using trov::assets::fighting::common::attachments::ComicStripAttachment;
    using trov::assets::fighting::common::gateconditions::CharacterTagsGateCondition;
    const auto team = [](const char* size) {
        return " lifecycles {lifecycle_data {type: 'fighting' type_data {data " +
               Packed<FightingLifecycleData>(size) + "}}}";
    };
    const auto strip = [](const std::string& panels) {
        return " attachments {anchor_i_d: 'x' attachment_type: 'fighting:comicstrip' "
               "attachment_data {data " +
               Packed<ComicStripAttachment>(panels) + "}}";
    };
    // Combines two team sizes, a reference to an interlude and a gate condition in one mission.
    // Each is checked separately below.
    PutMission("m", team("max_team_size: 2") + team("max_team_size: 3") +
                        " presentable {start_interlude_mission_id: 'story'} "
                        "gates {conditions {condition_type: 'fighting:charactertags' "
                        "condition_data {data " +
                        Packed<CharacterTagsGateCondition>("tag_rule_sets {}") + "}}}");
    // The attachment in the middle has no type and must be skipped. The panels of the two strips
    // around it are joined in their order.
    PutMission("story", "mission_map {anchors {i_d: 'x'}}" +
                            strip("panels {offset {x: 1}} panels {offset {x: 2}}") +
                            " attachments {anchor_i_d: 'x'}" + strip("panels {offset {x: 3}}"));
    PutMission("plain", "");
    Login();
    // Lifecycles with 2 and 3 give 3. A mission without a lifecycle, such as the story, gives 0.
    EXPECT_EQ(GetMaxTeamSize(*Open("m")), 3);
    EXPECT_EQ(GetMaxTeamSize(*Open("story")), 0);
    // The using declaration above refers to the message of this name, so the class needs its
    // namespace here.
    const auto condition = std::dynamic_pointer_cast<modes::CharacterTagsGateCondition>(
        Open("m")->Map()->Gates().at(0)->Conditions().at(0));
    ASSERT_TRUE(condition);
    EXPECT_EQ(condition->TagRuleSets().size(), 1);

    auto& interludes = client.Get<MissionInterludeManager>();
    // Returns the x offsets of the panels, or the message of the error. Both callbacks set isDone,
    // as the loop would otherwise never end for a mission that fails.
    const auto read = [&](const char* id) {
        std::string text;
        bool isDone = false;
        // The subscription must stay alive while the frames run, and its callbacks write to the
        // locals above.
        const auto sub = interludes.GetMissionInterludeData(id).Subscribe(
            [&](const MissionInterludeData& data) {
                isDone = true;
                for (const auto& panel : data.Panels) {
                    // The offsets are single digits that serve as marks of the panels, so the text
                    // shows which panels arrived and in which order.
                    text += std::to_string(int(panel->offset().x()));
                }
            },
            [&](const std::exception_ptr& error) {
                isDone = true;
                text = base::MessageOf(error);
            });
        base::RunFramesUntil([&] {
            client.Root->Update();
            return isDone;
        });
        return text;
    };
    EXPECT_EQ(read("story"), "123");
    // Failures arrive through the observable's error callback and aren't thrown by the call.
    EXPECT_EQ(read("plain"), "Mission plain has no map");
    EXPECT_EQ(read("unknown"), "Mission unknown has no asset");

    const auto due = [&](const char* mission, InterludeType type) {
        return interludes.CheckInterludeForMission({mission, type}).Get().InterludeMissionID;
    };
    // The mission only names an interlude for its start. The other types are asked first, which
    // shows that asking for them doesn't use up the one for the start.
    EXPECT_EQ(due("m", InterludeType::End), "");
    EXPECT_EQ(due("m", InterludeType::Encounter), "");
    EXPECT_EQ(due("m", InterludeType::Start), "story");
    EXPECT_EQ(due("m", InterludeType::Start), "");  // an interlude is only told once
}

TEST_F(BetweenFightsTest, TheInterludesOfTheContentHavePanels) {
    // Uses the real content in place of the small assets of the other tests, and the login of the
    // base class, which doesn't replace the roster.
    LoadContent();
    MissionsTest::Login();
    // Writes the completed mission directly into the player's saved state on the server. This has
    // to happen before the interlude is requested below.
    client.Server.Players.Run(client.Id, [](localserver::Player& player) {
        auto& saved = player.State<localserver::SavedMissions>();
        (*saved.mutable_completions())["harbor-lights"] = 1;  // otherwise the story is locked
    });
    auto& interludes = client.Get<MissionInterludeManager>();
    const auto check = interludes.CheckInterludeForMission({"night-market", InterludeType::Start});
    // The client is updated on every frame until the task is done, so Get below returns at once.
    base::RunFramesUntil([&] {
        client.Root->Update();
        return check.IsDone();
    });
    EXPECT_EQ(check.Get().InterludeMissionID, "before-the-market");
    const auto story =
        base::FirstAsync(interludes.GetMissionInterludeData(check.Get().InterludeMissionID));
    base::RunFramesUntil([&] {
        client.Root->Update();
        return story.IsDone();
    });
    EXPECT_EQ(story.Get().Panels.size(), 4);
}

TEST_F(BetweenFightsTest, InvalidVariablesDoNotReplaceValidOnes) {
    PutMission("m", "");
    Login();
    // Writes the ID of each mission that has variables, followed by the names of the variables. A
    // mission without an entry adds nothing.
    const auto seen = [&] {
        std::string text;
        for (const auto& [id, vars] : fighting.FightingMissionIDsToVars()) {
            text += id + ":";
            for (const auto& one : vars->Variables()) text += one.VariableID;
        }
        return text;
    };
    // The key names the scope, optionally a side, and then the variable. For example, e:left:fear
    // is the variable fear for the left side of e.
    const auto set = [&](const std::string& key) {
        SetData("m", "", " mission_vars {key: 'fighting:fight:" + key + "' value {}}");
    };
    set("global:rage");
    EXPECT_EQ(seen(), "m:rage");
    set("global:middle:fear");
    // The word middle isn't a side, so the key is invalid. The mission keeps the variables it had
    // before.
    EXPECT_EQ(seen(), "m:rage");
    set("e:left:fear");
    // A valid key replaces the earlier variables and isn't added to them, so rage is gone.
    EXPECT_EQ(seen(), "m:fear");
    missions.ApplyStateToMission(Parse<MissionState>("mission_i_d: 'm'"));
    // A state without any variables does remove the entry, unlike a state whose variables are
    // invalid.
    EXPECT_EQ(seen(), "");
}

TEST_F(BetweenFightsTest, DamageIsPresentedAsABrokerageEntry) {
    // Fractions are shown as whole percentages, and a half is rounded to the even number: 12.5
    // becomes 12 and 13.5 becomes 14. Absolute damage keeps its quantity and has no text in place
    // of it, which explains the two spaces in a row.
    const std::tuple<const char*, double, const char*> cases[] = {
        {"fmdp", 0.125, "12 12% ID_COMMON_MISSIONS_ITEMS_DAMAGE_PERCENTAGE_TITLE"},
        {"fmdp", 0.135, "14 14% ID_COMMON_MISSIONS_ITEMS_DAMAGE_PERCENTAGE_TITLE"},
        {"fmda", 250, "250  ID_COMMON_MISSIONS_ITEMS_DAMAGE_ABSOLUTE_TITLE"},
    };
    for (const auto& [type, quantity, expected] : cases) {
        const auto shown =
            client.Get<economy::BrokeragePresentationManager>()
                .ConvertToPresentation(std::make_shared<economy::BrokerageEntryAsset>(
                    std::make_shared<economy::BrokerageEntryAsset::Message>(
                        zek::assets::brokerage::common::NewBrokerageEntry(type, "", quantity))))
                .Get();
        // Ends the test if there is no presentation, because the next line dereferences it.
        ASSERT_TRUE(shown);
        const auto& entry = *shown->at(0);
        EXPECT_EQ(base::CompositeFormat("{0} {1} {2}", entry.Quantity, entry.QuantityStringOverride,
                                        entry.Title),
                  expected);
    }
}

}  // namespace
}  // namespace modes
