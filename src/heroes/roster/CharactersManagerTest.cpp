/*
 * Exercises the hero manager of a real client against an in-process server, from config and login
 * through pushes to stats, proxies, prices and fights. A test usually puts config into the
 * client's assets, loads it, logs in, and then either lets the real services act or replaces the
 * login response with a fixed one and pushes messages by hand. Pushes arrive asynchronously and
 * stats are recalculated in later frames, so a test has to wait for both before it checks a hero.
 * The first fixture works with one small invented hero whose numbers can be checked by hand. The
 * second one derives from it and loads the program's own config, so its expected numbers change
 * with that config.
 */
#include "heroes/roster/CharactersManager.h"

#include "base/Files.h"
#include "base/MainThread.h"
#include "base/TestFolder.h"
#include "base/Text.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/testing/EconomyTest.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/gears/GearsUtils.h"
#include "heroes/roster/CharacterAbilities.h"
#include "heroes/roster/CharacterBuffProviders.h"
#include "heroes/roster/CharacterSourceProviders.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersErrors.h"
#include "heroes/roster/DebugCharactersManager.h"
#include "localserver/BuffsService.h"
#include "localserver/CharactersService.h"
#include "localserver/DiagnosticsService.h"
#include "localserver/FightSetups.h"
#include "localserver/GamestoreService.h"
#include "localserver/GearsService.h"
#include "localserver/PackConfig.h"
#include "localserver/heroes.pb.h"
#include "localserver/objectives.pb.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/localization/LocalizationManager.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "trov/assets/characters/common/objectives/objectives.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/characters/game/v1/characters.methods.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/gears/game/v1/gears.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"
#include "zek/services/objectives/game/v1/objectives.client.h"
#include "zek/services/objectives/game/v1/objectives.pb.h"

namespace heroes {
namespace {

using namespace std::chrono_literals;
using namespace trov::assets::characters::common::objectives;
using platform::CreateManager;
using platform::Parse;
using trov::assets::characters::common::StatBuff;
using trov::services::characters::game::v1::GetCharactersRequest;
using trov::services::characters::game::v1::GetCharactersResponse;
using Buff = zek::assets::buffs::common::BuffTemplate;

/// Provides the player's id, without which no buff is active.
class LocalPlayer : public platform::Manager, public platform::ILocalEntityProvider {
public:
    explicit LocalPlayer(platform::Root& root) : Manager(root, "login") {}
    std::string LocalEntityID() const override { return Player; }
    std::string LocalParentID() const override { return ""; }

    // Public and mutable so that a test can turn the client into another player between two
    // logins.
    std::string Player = "me";
};

// Wraps a payload in the envelope that buff config uses: the type string selects the provider that
// will read it, and the payload itself is packed as an Any-like message. Type and payload must
// match, because nothing here checks that they belong together.
template <class Message>
zek::assets::providers::common::ProviderData Pack(const char* type, const Message& payload) {
    zek::assets::providers::common::ProviderData data;
    data.set_type(type);
    *data.mutable_type_data()->mutable_data() = zek::assets::proto2any::common::Pack(payload);
    return data;
}

/// Returns a buff template in text format that adds 1 health for each unit of the source.
std::string GrowingHealth(const char* source, const char* key) {
    // Numbers in these messages are 16.16 fixed point, so 65536 stands for 1. The coefficient `d`
    // is the linear one: with x = 3 from the source, the curve yields 1 * 3, which means 3
    // additional health.
    auto buff = Parse<StatBuff>(
        "health {type: STAT_BUFF_TYPE_ADDITIVE curve_value {curve {"
        "segments {polynomial {d {value: 65536}}}}}}");
    auto& from = *buff.mutable_health()->mutable_curve_value()->mutable_source_for_x();
    from.set_source(source);
    from.set_key(key);
    Buff config;
    *config.mutable_buff_data() = Pack(CharactersStatBuffProvider::PROVIDER_TYPE, buff);
    // The result is a complete `templates` field with a trailing space, so several results can be
    // joined with + inside one buff container.
    return "templates {" + config.ShortDebugString() + "} ";
}

// Each level needs 10 XP. The health is 100 at every level, and all ratings have the multiplier 1.
const std::string hero = R"(
    ownable: true name_key: 'ASKA' stat_profile_i_d: 'agile' tags: 'tide' hidden_tags: 'secret'
    default_cosmetic_item: 'cosmetic/aska'
    presentable {name {translated: 'Aska'} bio {translated: 'Swims'} icon: 'i'}
    level_profile {max_oversurge_level: 3 merge_oversurge_level_increment: 1
                   level_curve {segments {end: 9 polynomial {e: 10}}}
                   ranks {level_gate: 2} ranks {level_gate: 4} ranks {level_gate: 8}}
    special_moves {special_move_i_d: 'wave' ownable: true energy_cost: 2
                   buff_track {max_level: 3 presentable {name_localized {translated: 'Wave'}
                                                         icon: 'w'}
                               milestones {level: 2 buffs {)" +
                         GrowingHealth("char:smlvl", "wave") + R"(}}}}
    special_moves {special_move_i_d: 'splash' ownable: true buff_track {max_level: 1}}
    special_moves {special_move_i_d: 'secret' buff_track {max_level: 1}})";

// Adds the managers that heroes depend on to those of `EconomyTest`, and offers shorthand for the
// steps that the tests share: putting config, logging in, pushing messages and waiting for their
// effect.
class CharactersManagerTest : public economy::EconomyTest {
protected:
    CharactersManagerTest()
        : EconomyTest({CreateManager<LocalPlayer>, CreateManager<platform::BuffsManager>,
                       CreateManager<platform::StatTypesManager>,
                       CreateManager<platform::TagsManager>,
                       CreateManager<platform::LocalizationManager>,
                       CreateManager<economy::GamestoreManager>, CreateManager<GearsManager>,
                       CreateManager<CharactersManager>, CreateManager<DebugCharactersManager>}) {
        // The returned services are ignored: these calls matter for their effect on the server,
        // which has to offer the services before a test logs in.
        client.Server.Get<localserver::GamestoreService>();
        client.Server.Get<localserver::GearsService>();
        client.Server.Get<localserver::CharactersService>();
        client.Server.Get<localserver::DiagnosticsService>();
    }

    // Files the asset under the id inside the text, so the text must contain `i_d`. Putting an
    // asset doesn't show it to the client's managers yet; tests call `LoadAssets` when they have
    // put everything, which also lets them change several assets in one step.
    template <class T>
    void Put(const std::string& system, const std::string& text) {
        const T asset = Parse<T>(text);
        client.Assets.Put(system, asset.i_d(), asset);
    }
    // The text follows the id, so it mustn't contain an id of its own. Callers can extend the
    // standard hero by appending fields, as in `hero + " rarity: 2"`. Putting the same id again
    // replaces the earlier hero at the next load.
    void PutHero(const std::string& id, const std::string& text = hero) {
        Put<CharactersManager::Template>("characters", "i_d: '" + id + "' " + text);
    }
    // Creates the cosmetic item that `hero` names as its default. The portrait 'p' is what tests
    // later find as the look of a proxy and as the icon of a hero in a reward.
    void PutLook() {
        PutItem("cosmetic/aska", "",
                R"(presentable {} presentables {sources {data {)" +
                    Any("trov.assets.cosmetics.common.presentables."
                        "CosmeticPresentable",
                        "portrait: 'p'") +
                    "}}}");
    }
    // Puts what a hero needs before it is published: its template, the stat profile 'agile' that
    // the template names, and a power profile. The health curve has just the constant 6553600 /
    // 65536 = 100. This loads the assets too, so heroes put before the call become visible with
    // it, while a test that wants another "aska" has to put it afterwards and load again.
    void PutAll() {
        PutHero("aska");
        Put<CharactersManager::StatProfile>("characters", R"(
            i_d: 'agile' might_rating: 1 resilience_rating: 1 agility_rating: 1 tactics_rating: 1
            health {level_curve {segments {polynomial {e {value: 6553600}}}}})");
        Put<CharactersManager::PowerIndexProfile>("characters", R"(
            i_d: 'p' damage_health_ratio {value: 65536} ui_compression {value: 65536})");
        PutLook();
        client.LoadAssets();
    }
    /// Packs a message given in text format, and returns the result in text format.
    static std::string Any(const std::string& type, const std::string& text) {
        // The name must be the full name of a message type that is linked into the program, since
        // the lookup in the generated pool returns null for others. `New` hands over ownership of
        // the message, hence the `unique_ptr`.
        const std::unique_ptr<google::protobuf::Message> message(
            google::protobuf::MessageFactory::generated_factory()
                ->GetPrototype(
                    google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(type))
                ->New());
        // An `ASSERT_TRUE` isn't possible here, because it returns without a value and this
        // function has a result. After a failure, the test goes on with whatever has been parsed.
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, message.get()));
        return zek::assets::proto2any::common::Pack(*message).ShortDebugString();
    }

    // Logs in the hero manager explicitly after the base class, waits for the server's response,
    // and runs the frames that calculate the first stats. It can be called again for a repeated
    // login. Tests with gears must also call `OnLogin` of the `GearsManager`.
    void Login() {
        EconomyTest::Login();
        heroes.OnLogin().Get();
        Frame();
    }
    /// Sets the server's response to all further requests for heroes.
    void Answer(const std::string& text) {
        // The text is parsed in the capture, so a mistake in it shows up in the test's own call
        // and not later inside the server. Each request gets a copy of the same reply, until
        // another `Answer` replaces the handler. An empty text is a valid reply without heroes.
        client.Server.Handle<GetCharactersRequest, GetCharactersResponse>(
            service, "GetCharacters",
            [reply = Parse<GetCharactersResponse>(text)](const auto&, localserver::Call&) {
                return reply;
            });
    }
    // Sends a hero message straight to the client, without changing what the server has stored.
    // Returns after the client has handled it and the stats are up to date, so that tests can
    // check the hero on the next line.
    void Push(const std::string& text) {
        client.Pushes.Push(Parse<CharactersManager::CharacterMessage>(text));
        WaitForPushes();
    }
    void WaitForPushes() {
        // Pushes arrive in order: once the item is there, all earlier ones have been handled.
        Give("itm", "mark", 1);
        // Each call gives one more "mark", so the quantity must equal the number of calls so far:
        // the third call waits for 3. The capture increments the counter once, however often the
        // condition is evaluated. A test that gave itself a "mark" would break the count.
        WaitFor([this, marks = ++_marks] { return ItemQuantity("mark") == marks; });
        Frame();
    }
    // Adds an objective to the category 'c', under the name or, without one, the type. The server
    // saves its progress as category and name, for example "c/level_up". Two objectives of the
    // same type need different names, or the second replaces the first. The 50 steps are more than
    // any test here performs, so an objective isn't completed just by counting.
    void PutObjective(const std::string& type, const google::protobuf::Message& data,
                      const std::string& name = "") {
        using namespace zek::assets::objectives;
        // `this->client` is the fixture's member, whereas `client::Category` comes from the
        // namespace that the using directive opens. Each call puts the same category again, which
        // changes nothing.
        this->client.Assets.Put(
            "objectives", "c",
            Parse<client::Category>("name: 'c' activation {mode: ACTIVATION_MODE_IMMEDIATE}"));
        auto objective = Parse<common::Objective>("category: 'c' active: true num_steps: 50");
        objective.set_name(name.empty() ? type : name);
        objective.set_objective_type("characters:" + type);
        *objective.mutable_objective_data()->mutable_data() =
            zek::assets::proto2any::common::Pack(data);
        this->client.Assets.Put("objectives", objective.name(), objective);
    }
    /// Runs the frames in which the stats are recalculated after a change.
    void Frame() {
        base::MainThread::RunFrame();
        base::MainThread::RunFrame();
    }
    // Replaces the complete set of the player's active buffs on the server, so an empty text ends
    // them all. The state is changed inside `Players.Run`, and the client learns of it through a
    // push, hence the wait.
    void SetActiveBuffs(const std::string& text) {
        client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            client.Server.Get<localserver::BuffsService>().Set(
                player, Parse<localserver::BuffsService::ActiveBuffs>(text));
        });
        WaitForPushes();
    }

    /// Lists all published heroes as "id:template level/xp".
    std::string Seen() const {
        // The order is that of `Characters()`, by id, which makes the text comparable as a whole.
        // Heroes without complete config are missing here, though `TryGetCharacter` finds them.
        // Without published heroes, the text is empty.
        std::vector<std::string> seen;
        for (const auto& one : heroes.Characters()) {
            const auto now = one->Now();
            seen.push_back(one->ID() + ":" + now->TemplateID + " " +
                           std::to_string(now->LevelXP.Level) + "/" +
                           std::to_string(now->LevelXP.XP));
        }
        return base::Join(seen, ", ");
    }

    static constexpr const char* service = "trov.services.characters.game.v1.CharactersService";
    // The base class has already created the client with its managers when this member is
    // initialized, so the reference can be taken here and stays usable for the whole test.
    CharactersManager& heroes = client.Get<CharactersManager>();

private:
    // The number of "mark" items given so far, which `WaitForPushes` compares with the inventory.
    int _marks = 0;
};

// Follows one hero through the upgrades with the server's real services. The steps build on each
// other: level, gate, equipped moves and the counts of the objectives all depend on what came
// before.
TEST_F(CharactersManagerTest, AHeroLevelsUpRanksUpAndLearnsMoves) {
    PutAll();
    PutItem("cxp/small");
    using Price = economy::GamestoreManager::Price;
    // One item gives 8 XP and costs 3 coins to use. With 10 XP per level, a single item isn't
    // enough for a level, which makes the number of items worth calculating.
    Put<Price>("gamestore", R"(i_d: 'cxp/small/xp' entry {type: 'cxp' quantity: '8'}
                               buy_price {entries {type: 'rss' i_d: 'currency/sc' quantity: '3'}})");
    Put<Price>("gamestore", R"(i_d: 'specialmove/wave/level'
                               entry {type: 'smal' i_d: 'wave' quantity: '1'} buy_price {})");
    // These objectives differ in what they count. The first accepts each new level, "others" needs
    // a tag that the hero lacks, and "from-3" ignores the step to level 2. The last two are tied
    // to this hero and to the move 'wave'.
    PutObjective("level_up", LevelUpObjective());
    PutObjective("level_up", Parse<LevelUpObjective>("has_tag: 'none'"), "others");
    PutObjective("level_up", Parse<LevelUpObjective>("min_level: 3"), "from-3");
    PutObjective("rank_up", Parse<RankUpObjective>("fighter_i_d: 'aska'"));
    PutObjective("special_move_level_up",
                 Parse<LevelUpSpecialMoveObjective>("special_i_d: 'wave'"));
    client.LoadAssets();
    Give("rss", "currency/sc", 100);
    Give("itm", "cxp/small", 9);
    Login();
    heroes.Debug_CreateCharacter("aska", 1).Get();
    WaitForPushes();
    ASSERT_EQ(heroes.Characters().size(), 1);
    // Kept for the rest of the test on purpose: pushes update this same object, so the checks
    // below also show that it isn't replaced.
    const CharacterWithStatePtr aska = heroes.Characters()[0];
    const std::string id = aska->ID();
    EXPECT_EQ(Seen(), id + ":aska 1/0");
    EXPECT_EQ(aska->Stats().HealthTotal(), 100);
    EXPECT_GT(aska->PowerLevel(), 0);
    EXPECT_EQ(aska->Rank(), 1);
    EXPECT_EQ(ItemQuantity("cosmetic/aska"), 1) << "a new hero includes the default skin";

    // The first gate is level 2, so 10 XP are missing. One item gives 8, two give 16, and
    // therefore two are proposed even though 6 XP are more than needed.
    const auto items = heroes.CalculateAutoLevelXPItems(id);
    ASSERT_EQ(items, (std::vector<CharactersManager::UseXPItem>{{"cxp/small", 2}}));
    const auto preview = heroes.PreviewXPGain(id, heroes.CalculateXPFromItems(*items));
    ASSERT_TRUE(preview);
    // The expected level and XP are those of the preview, so the server and the client have to
    // agree on the calculation. The entry with quantity 0 shows that an unused item in the list
    // does no harm, even if its id is unknown.
    heroes.UseXPItems(id, {{"cxp/small", 2}, {"nothing", 0}}, preview->NewLevel, preview->NewXP)
        .Get();
    WaitForPushes();
    EXPECT_EQ(aska->Level(), preview->NewLevel);
    EXPECT_EQ(aska->Level(), 2);
    EXPECT_FALSE(heroes.CalculateAutoLevelXPItems(id));
    // The hero stands at its gate, so the request has to fail. The handler for the locked hero
    // comes first because handlers are tried in order, and a more general one before it could hide
    // the wrong kind of error.
    try {
        heroes.UseXPItems(id, {{"cxp/small", 1}}, 3, 0).Get();
        ADD_FAILURE() << "leveling up must fail until the hero ranks up";
    } catch (const CharacterLockedException&) {
        ADD_FAILURE() << "the exception doesn't say that the hero is on a mission";
    } catch (const base::Exception&) {
    }

    heroes.RankUpCharacter(id).Get();
    WaitForPushes();
    EXPECT_EQ(aska->Rank(), 2);
    EXPECT_EQ(aska->LevelGate(), 4);
    // The rank-up moved the gate from 2 to 4. From level 2 with 0 XP, 15 XP make one level and
    // leave 5. The 6 surplus XP of the two items were dropped at the gate; otherwise the hero
    // would have 21 XP to spend here.
    heroes.Debug_AddXP(id, 15).Get();
    WaitForPushes();
    EXPECT_EQ(Seen(), id + ":aska 3/5");

    heroes.BuySpecialMoveLevel(id, "wave").Get();
    WaitForPushes();
    // The milestone of 'wave' starts at level 2 and adds 1 health per level of the move, which
    // makes 100 + 2. At level 1 it added nothing, as the first check of the health shows.
    EXPECT_EQ(aska->SpecialMove1(), (SpecialMoveProgression{"wave", 2}));
    EXPECT_EQ(aska->Stats().HealthTotal(), 102);
    const auto objectives = client.Server.Players.Run(client.Id, [](localserver::Player& player) {
        const auto& states = player.State<localserver::SavedObjectives>().states();
        std::map<std::string, int> steps;
        for (const auto& [objective, state] : states) {
            steps[objective] = state.num_completed_steps();
        }
        return steps;
    });
    // The hero gained two levels, from 1 to 2 and from 2 to 3, and just the second counts for
    // "from-3". The objective "others" is absent, not 0, because the server has saved no progress
    // for it.
    EXPECT_EQ(
        objectives,
        (std::map<std::string, int>{
            {"c/from-3", 1}, {"c/level_up", 2}, {"c/rank_up", 1}, {"c/special_move_level_up", 1}}));

    // Equipping replaces both slots: 'splash' takes the first, and the second is emptied. The
    // health falls back to 100 because the buffs of 'wave' apply only while it is equipped.
    heroes.EquipSpecialMoves(id, "splash", std::nullopt).Get();
    WaitForPushes();
    EXPECT_EQ(aska->SpecialMove1(), (SpecialMoveProgression{"splash", 1}));
    EXPECT_FALSE(aska->SpecialMove2());
    EXPECT_EQ(aska->Stats().HealthTotal(), 100);

    // A duplicate is merged into the hero that the player already has. The list keeps its size,
    // and the template's increment of 1 raises the Oversurge level from 1 to 2.
    heroes.Debug_CreateCharacter("aska", 1).Get();
    WaitForPushes();
    EXPECT_EQ(heroes.Characters().size(), 1);
    EXPECT_EQ(aska->OversurgeLevel(), 2);
}

// A player whose heroes are fully upgraded couldn't make progress on such objectives any more, so
// they count as completed. The test edits the saved heroes on the server directly, which is
// quicker than playing the upgrades and also allows lowering a level.
TEST_F(CharactersManagerTest, ObjectivesThatNoUpgradeCanReachAreCompleted) {
    PutAll();
    PutObjective("level_up", LevelUpObjective());
    PutObjective("special_move_level_up", LevelUpSpecialMoveObjective());
    client.LoadAssets();
    Login();
    // No wait for pushes is needed after this, since the rest of the test reads and changes the
    // server's state, not the client's.
    heroes.Debug_CreateCharacter("aska", 1).Get();
    const zek::services::objectives::game::v1::ObjectivesServiceClient objectives{
        client.Root->CallInvoker()};
    // Changes the first saved hero, asks the server to issue objectives, which is when it looks
    // for unreachable ones, and returns the ids of the completed ones. The changes add up from
    // call to call, so the order of the checks matters.
    const auto completedAfter = [&](const auto& upgrade) {
        client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            upgrade(*player.State<localserver::Heroes>().mutable_heroes(0));
        });
        objectives.IssueObjectives({}).Response().Get();
        return client.Server.Players.Run(client.Id, [](localserver::Player& player) {
            std::set<std::string> completed;
            for (const auto& [id, state] : player.State<localserver::SavedObjectives>().states()) {
                if (state.is_complete()) completed.insert(id);
            }
            return completed;
        });
    };
    using Completed = std::set<std::string>;
    // Level 8 is the last gate in the template, so no level can be gained. Without a battle pass,
    // that still completes nothing.
    EXPECT_EQ(completedAfter([](auto& aska) { aska.mutable_level()->set_level(8); }), Completed{})
        << "the next season would reward them again";
    client.Assets.Put("battlepasses", "spring",
                      pursuits::assets::battlepasses::client::Battlepass());
    // At level 7 one more level is possible, so even with a battle pass the objective stays open.
    // Going back from 8 to 7 also shows that the earlier call left nothing behind.
    EXPECT_EQ(completedAfter([](auto& aska) { aska.mutable_level()->set_level(7); }), Completed{});
    EXPECT_EQ(completedAfter([](auto& aska) { aska.mutable_level()->set_level(8); }),
              Completed{"c/level_up"});
    // Level 3 is the maximum of 'wave', which leaves no move to upgrade. The level objective
    // remains in the set because the hero is still at level 8 and completed states are saved.
    EXPECT_EQ(completedAfter([](auto& aska) {
                  (*aska.mutable_special_moves()->mutable_progression())["wave"] = 3;
              }),
              (Completed{"c/level_up", "c/special_move_level_up"}));
}

// The two additional heroes are put before `PutAll`, whose load makes them known together with
// "aska".
TEST_F(CharactersManagerTest, DevelopersCanCreateAndUpgradeHeroes) {
    PutHero("borin");
    PutHero("torv");
    PutAll();
    Login();
    auto& debug = client.Get<DebugCharactersManager>();
    const size_t before = heroes.Characters().size();
    // An empty list is a valid request that creates nothing.
    debug.Debug_CreateCharactersAsync({}).Get();
    EXPECT_EQ(heroes.Characters().size(), before);
    debug.Debug_CreateCharactersAsync({"borin", "torv"}).Get();
    // There is no `WaitForPushes` here: the new heroes have to be in the list once the call has
    // ended and two frames have run.
    Frame();
    ASSERT_EQ(heroes.Characters().size(), before + 2);
    const std::string hero = heroes.Characters()[0]->ID();
    // Returns the new level and not the number of levels added: a new hero starts at 1, and 3 more
    // make 4.
    EXPECT_EQ(debug.Debug_AddSigAbilityLevels(hero, 3).Get(), 4);
    EXPECT_ANY_THROW(debug.Debug_GetPowerLevel(hero).Get());
    EXPECT_ANY_THROW(debug.Debug_GrantAllCharactersAsync("none").Get());
}

// Each request names the level and XP that the player expects afterwards. That makes a repeated
// request recognizable, because its expectation no longer fits the hero.
TEST_F(CharactersManagerTest, ADoubleTapPaysOnlyOnce) {
    PutAll();
    PutItem("cxp/small");
    Put<economy::GamestoreManager::Price>("gamestore",
                                          "i_d: 'cxp/small/xp' entry {type: 'cxp' quantity: '8'}");
    client.LoadAssets();
    Give("itm", "cxp/small", 9);
    Login();
    heroes.Debug_CreateCharacter("aska", 1).Get();
    WaitForPushes();
    const std::string id = heroes.Characters()[0]->ID();
    heroes.UseXPItems(id, {{"cxp/small", 1}}, 1, 8).Get();
    // The same request again, without waiting for the push of the first one. The hero now has 8
    // XP, so another 8 would lead to 16 and thus level 2, not to the expected 1/8. The server
    // refuses, and the second item isn't spent: 8 of 9 remain.
    EXPECT_THROW(heroes.UseXPItems(id, {{"cxp/small", 1}}, 1, 8).Get(), base::Exception);
    WaitForPushes();
    EXPECT_EQ(Seen(), id + ":aska 1/8");
    EXPECT_EQ(ItemQuantity("cxp/small"), 8);
}

TEST_F(CharactersManagerTest, InvalidRequestsFailWithoutAServerCall) {
    PutAll();
    // The hero comes just from this reply and isn't stored on the server. It has 'wave' at level
    // 1, while 'splash' is listed with level 0, which counts as locked.
    Answer(
        "characters {i_d: 'a' template_i_d: 'aska' special_moves {"
        "progression {key: 'wave' value: 1} progression {key: 'splash' value: 0}}}");
    Login();
    using Id = std::optional<std::string>;
    // An empty string isn't the same as nullopt: nullopt leaves a slot empty, but "" is looked up
    // as a special move and refused. The exact messages show which check stopped the request.
    const std::tuple<const char*, Id, Id, const char*> cases[] = {
        {"b", "wave", {}, "Character not found: b"},
        {"a", "splash", {}, "Special move is locked for the character: splash"},
        {"a", {}, "", "Special move is locked for the character: "},
        {"a", "wave", "wave", "Cannot equip the same special move in both slots"},
    };
    for (const auto& [id, first, second, refusal] : cases) {
        // Stays empty if nothing is thrown, so a request that is accepted by mistake fails the
        // comparison below.
        std::string message;
        try {
            heroes.EquipSpecialMoves(id, first, second).Get();
        } catch (const platform::CustomException& error) {
            message = error.what();
        }
        EXPECT_EQ(message, refusal);
    }
    // The exception's type is the proof here, because the client alone throws it; a refusal by the
    // server would arrive as another type.
    EXPECT_THROW(heroes.EquipGear("b", "g", "s", false).Get(), CharacterNotFoundException);
    EXPECT_THROW(heroes.EquipCosmetic("b", "c").Get(), CharacterNotFoundException);
}

// The server's data can arrive before the config. The hero is then known by id but isn't
// published, because a template without its stat profile isn't enough to calculate stats.
TEST_F(CharactersManagerTest, AHeroAppearsOnceAllItsConfigIsLoaded) {
    Answer("characters {i_d: 'a' template_i_d: 'aska' level {level: 1 x_p: 5}}");
    Login();
    const auto aska = heroes.TryGetCharacter("a");
    ASSERT_TRUE(aska);
    EXPECT_EQ(Seen(), "");
    PutHero("aska");
    client.LoadAssets();
    EXPECT_EQ(Seen(), "");
    PutAll();
    EXPECT_EQ(Seen(), "a:aska 1/5");
    Frame();
    EXPECT_EQ(aska->Stats().HealthTotal(), 100);
    // 5 of the 10 XP for the next level. This getter counts in percent, while the observable below
    // emits the same progress as a fraction, 0.5.
    EXPECT_EQ(aska->LevelProgress(), 50);
    float progress = 0;
    const auto sub =
        aska->LevelProgressAsObservable().Subscribe([&](float now) { progress = now; });
    EXPECT_EQ(progress, 0.5f);
}

TEST_F(CharactersManagerTest, PushesUpdateSingleHeroesAndALoginReplacesAll) {
    PutAll();
    Answer(
        "characters {i_d: 'a' template_i_d: 'aska' level {level: 1}}"
        "characters {i_d: 'b' template_i_d: 'aska' level {level: 2 x_p: 1}}");
    Login();
    const auto a = heroes.TryGetCharacter("a");
    // The pushes build on each other, and each contains only what changed: the second one leaves
    // the level 3/7 as it is and is checked after the loop. Deleting an unknown hero has no
    // effect. A push with a new id adds a hero, shown as 0/0 without level data, but a hero with
    // an unknown template stays hidden.
    const std::pair<const char*, const char*> cases[] = {
        {"i_d: 'a' level {level: 3 x_p: 7}", "a:aska 3/7, b:aska 2/1"},
        {"i_d: 'a' sig_ability_level: 2", "a:aska 3/7, b:aska 2/1"},
        {"i_d: 'b' event: CHARACTER_EVENT_DELETED", "a:aska 3/7"},
        {"i_d: 'x' event: CHARACTER_EVENT_DELETED", "a:aska 3/7"},
        {"i_d: 'c' template_i_d: 'aska'", "a:aska 3/7, c:aska 0/0"},
        {"i_d: 'd' template_i_d: 'unknown'", "a:aska 3/7, c:aska 0/0"},
    };
    for (const auto& [push, expected] : cases) {
        Push(push);
        EXPECT_EQ(Seen(), expected) << push;
    }
    EXPECT_EQ(a->OversurgeLevel(), 2);

    // A push takes precedence over the response of a login that was already under way.
    Answer("characters {i_d: 'a' template_i_d: 'aska' level {level: 4}}");
    // Holds back the response so that two pushes overtake it. When it arrives, its level 4 for 'a'
    // is older than the pushed 5 and must not win, and 'e' must stay although the response doesn't
    // list it. 'c' is in neither, so it disappears.
    const auto answer = client.Server.HoldNext(
        trov::services::characters::game::v1::CharactersServiceMethods::GetCharacters);
    const auto login = heroes.OnLogin();
    Push("i_d: 'a' level {level: 5}");
    Push("i_d: 'e' template_i_d: 'aska'");
    answer();
    login.Get();
    EXPECT_EQ(Seen(), "a:aska 5/0, e:aska 0/0");
    // A repeated login updates the existing object, so screens that hold a hero keep a valid one.
    EXPECT_EQ(heroes.TryGetCharacter("a"), a);

    const auto late = client.Server.HoldNext(
        trov::services::characters::game::v1::CharactersServiceMethods::GetCharacters);
    const auto abandoned = heroes.OnLogin();
    // Logs out while the response is still pending. When it finally arrives, it belongs to a
    // session that is over, so the task has to end normally without bringing any hero back.
    heroes.OnLogout().Get();
    EXPECT_EQ(Seen(), "");
    late();
    abandoned.Get();
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(heroes.TryGetCharacter("a"));
}

TEST_F(CharactersManagerTest, TheOrderByPowerIsUpdated) {
    PutAll();
    // Left open after the value, so that each use adds its own level and closes the braces. The
    // login reply also equips the move in between.
    const std::string moves = " special_moves {progression {key: 'wave' value: ";
    Answer(
        "characters {i_d: 'a' template_i_d: 'aska' level {level: 1}}"
        "characters {i_d: 'b' template_i_d: 'aska' level {level: 1}" +
        moves + "1} equipped_special_move_1: 'wave'}}");
    Login();
    std::string order;
    const auto sub = heroes.ObserveCharactersByPowerLevel().Subscribe([&](const auto& sorted) {
        order.clear();
        for (const auto& hero : sorted) order += hero->ID();
    });
    // Both heroes have the same power at first, because 'wave' has no buff at level 1. With equal
    // power, 'a' comes before 'b'.
    EXPECT_EQ(order, "ab");
    // Raises just the level of the move. It stays equipped, since the push doesn't mention the
    // slot, so its buff now adds 3 health and moves 'b' to the front.
    Push("i_d: 'b'" + moves + "3}}");
    Frame();
    EXPECT_EQ(order, "ba");
}

// Logging out in a callback clears the heroes while the manager is still applying new config to
// them. The second hero is there so that work remains after 'a' when that happens.
TEST_F(CharactersManagerTest, ASubscriberToAHeroMayLogOut) {
    PutAll();
    Answer("characters {i_d: 'a' template_i_d: 'aska'} characters {i_d: 'b' template_i_d: 'aska'}");
    Login();
    const auto sub = heroes.TryGetCharacter("a")->NowAsObservable().Subscribe([&](const auto& now) {
        // Subscribing emits the current state at once, with the old config. The rarity tells the
        // new config apart, so the logout happens in the middle of the load below.
        if (now->Template->rarity() == 2) heroes.OnLogout().Get();
    });
    PutHero("aska", hero + " rarity: 2");
    client.LoadAssets();
    EXPECT_EQ(Seen(), "");
}

TEST_F(CharactersManagerTest, SubscribersSeeAllHeroesDuringALoginAndMayLogOut) {
    PutAll();
    Answer("characters {i_d: 'a' template_i_d: 'aska'} characters {i_d: 'b' template_i_d: 'aska'}");
    Login();
    bool seesOther = false;
    const auto sub = heroes.TryGetCharacter("a")->NowAsObservable().Subscribe([&](const auto& now) {
        // Skips the state at the time of subscribing, in which the hero has level 0. The second
        // login raises it to 2, which triggers the checks.
        if (now->LevelXP.Level != 2) return;
        seesOther = heroes.TryGetCharacter("b") != nullptr;
        heroes.OnLogout().Get();
    });
    Answer(
        "characters {i_d: 'a' template_i_d: 'aska' level {level: 2}}"
        "characters {i_d: 'b' template_i_d: 'aska'}");
    heroes.OnLogin().Get();
    // When the change of 'a' is announced, 'b' must already be findable, so subscribers don't see
    // half a login. After the logout in the callback, the running login mustn't publish or keep
    // anything.
    EXPECT_TRUE(seesOther);
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(heroes.TryGetCharacter("b"));
}

TEST_F(CharactersManagerTest, AnotherPlayersLoginClearsTheHeroesImmediately) {
    PutAll();
    Answer("characters {i_d: 'a' template_i_d: 'aska'}");
    Login();
    client.Get<LocalPlayer>().Player = "other";
    // With the response held back, an empty list can only come from the start of the login itself.
    // For the same player, the heroes would stay until the response arrives. The response is
    // released at the end so that the login can finish.
    const auto answer = client.Server.HoldNext(
        trov::services::characters::game::v1::CharactersServiceMethods::GetCharacters);
    const auto login = heroes.OnLogin();
    EXPECT_EQ(Seen(), "");
    answer();
    login.Get();
}

TEST_F(CharactersManagerTest, ASubscriberToAnEvaluationMayLogOut) {
    PutAll();
    Answer("characters {i_d: 'a' template_i_d: 'aska'}");
    Login();
    // Adds a buff to the config after the login, so that the next evaluation has a result that
    // differs from the current one.
    PutHero("aska",
            hero + " buffs {" + GrowingHealth("buffs:source:characters", "character_level") + "}");
    bool isOut = false;
    const auto sub =
        heroes.TryGetCharacter("a")->StaticCharacterBuffInstancesAsObservable().Subscribe(
            [&](const auto& buffs) {
                // The first emission has no buffs yet. The logout should happen during the
                // evaluation that finds the new buff, and `isOut` proves that this happened, as
                // the test would otherwise pass without testing anything.
                if (buffs->buffs().empty()) return;
                heroes.OnLogout().Get();
                isOut = true;
            });
    client.LoadAssets();
    Frame();
    EXPECT_TRUE(isOut);
}

TEST_F(CharactersManagerTest, ASubscriberToEquippedGearsMayLogOut) {
    PutAll();
    Put<GearsManager::Template>("gears", "i_d: 'iron'");
    client.LoadAssets();
    Answer("characters {i_d: 'a' template_i_d: 'aska'}");
    Login();
    auto& gears = client.Get<GearsManager>();
    gears.OnLogin().Get();
    client.Pushes.Push(Parse<GearsManager::GearMessage>("i_d: '1' template_i_d: 'iron'"));
    WaitForPushes();
    bool isOut = false;
    const auto sub = gears.TryGetGear("1")->NowAsObservable().Subscribe([&](const auto& now) {
        // Ignores the states before the gear is equipped. The wearer is set while the hero takes
        // over the gear, so the logout removes the hero during its own update.
        if (!now->Wearer || now->Wearer->i_d() != "aska") return;
        heroes.OnLogout().Get();
        isOut = true;
    });
    client.Pushes.Push(
        Parse<GearsManager::GearMessage>("i_d: '1' equip {equip_i_d: 'a' socket_i_d: 'x'}"));
    WaitForPushes();
    EXPECT_TRUE(isOut);
}

TEST_F(CharactersManagerTest, TheRankFollowsFromTheLevelGate) {
    PutAll();
    // Each level costs 1234.9 XP, and the expected 1234 shows that the fraction is cut off, not
    // rounded. This replaces the "aska" of `PutAll`, so it has to come after it.
    PutHero("aska", R"(stat_profile_i_d: 'agile' level_profile {
        level_curve {segments {end: 50 polynomial {e: 1234.9}}}
        ranks {rank: 1 level_gate: 20} ranks {rank: 2 level_gate: 30} ranks {rank: 3 level_gate: 40}
    })");
    client.LoadAssets();
    Answer("characters {i_d: 'a' template_i_d: 'aska'}");
    Login();
    const auto aska = heroes.TryGetCharacter("a");
    const struct {
        // `stored` is the gate in the push, and 0 means that the server sent none. Then the gate
        // follows from the level: 35 has passed 20 and 30, which gives gate 30 and rank 2, while
        // 10 is below all gates and gets the first. A stored gate has priority over the level, so
        // 35 with 20 stays at rank 1. In the column `next`, 0 means that there is no higher rank.
        int level, stored, gate, rank, next;
    } cases[] = {
        {35, 20, 20, 1, 2}, {35, 0, 30, 2, 3}, {10, 0, 20, 1, 2},
        {10, 40, 40, 3, 0}, {60, 7, 7, 3, 0},  // beyond the curve, nothing changes
    };
    for (const auto& [level, stored, gate, rank, next] : cases) {
        Push("i_d: 'a' level {level: " + std::to_string(level) +
             " level_gate: " + std::to_string(stored) + "}");
        EXPECT_EQ(aska->LevelGate(), gate);
        EXPECT_EQ(aska->Rank(), rank);
        EXPECT_EQ(aska->NextRank() ? aska->NextRank()->rank() : 0, next);
        EXPECT_EQ(aska->NextLevelXP(), 1234);
    }
}

TEST_F(CharactersManagerTest, BuffsChangeWithTheirSourceValues) {
    PutAll();
    // Combines buffs with different sources: the level, the attribute 'reach' with 3276800 / 65536
    // = 50, and the signature ability, whose buff is granted from its level 2 on. The move 'wave'
    // of the standard hero adds its level as a fourth part.
    const std::string buffs =
        "buffs {" + GrowingHealth("buffs:source:characters", "character_level") +
        GrowingHealth("characters:ui_attrib", "reach") +
        "} ui_attributes {attributes {key: 'reach' number {value: 3276800}}} "
        "sig_ability_profile {sig_ability_level_gates {level: 2 buffs_granted {" +
        GrowingHealth("buffs:source:characters", "sig_ability_level") + "}}}";
    PutHero("aska", hero + buffs);
    client.LoadAssets();
    Answer(
        "characters {i_d: 'a' template_i_d: 'aska' level {level: 1} special_moves {"
        "progression {key: 'wave' value: 3} equipped_special_move_1: 'wave'}}");
    Login();
    const auto aska = heroes.TryGetCharacter("a");
    // 10 XP are exactly one level, so the preview is for level 2, and just the part that depends
    // on the level changes, from 1 to 2. The other parts must be included in the preview as well.
    const auto preview = heroes.PreviewXPGain(*aska, 10);
    ASSERT_TRUE(preview && preview->NewStats);
    EXPECT_EQ(preview->NewLevel, 2);
    EXPECT_EQ(preview->NewStats->Stats[CharacterStatId::Health].Total, 100 + 2 + 50 + 3);
    // The pushes build on each other, and the sums are written in parts so that a failure shows
    // which source is wrong. Lowering 'wave' to 2 reduces its part from 3 to 2, and emptying the
    // slot removes it.
    const std::pair<const char*, int> cases[] = {
        {"", 100 + 1 + 50 + 3},
        {"level {level: 5}", 100 + 5 + 50 + 3},
        {"sig_ability_level: 2", 100 + 5 + 50 + 2 + 3},
        {"special_moves {progression {key: 'wave' value: 2}}", 100 + 5 + 50 + 2 + 2},
        {"special_moves {equipped_special_move_1: ''}", 100 + 5 + 50 + 2},
    };
    for (const auto& [push, health] : cases) {
        Push("i_d: 'a' " + std::string(push));
        EXPECT_EQ(aska->Stats().HealthTotal(), health) << push;
    }
}

TEST_F(CharactersManagerTest, GearsAffectStatsWhileEquipped) {
    PutAll();
    // The buffs sit in an override that applies to 'aska' as the wearer. Both gears belong to the
    // same set, so wearing the two counts as two pieces.
    const auto putGear = [this](const char* id, const std::string& buffs) {
        Put<GearsManager::Template>(
            "gears", "i_d: '" + std::string(id) +
                         "' level_profile_i_d: 'l' gear_set {i_d: 'set'} "
                         "equip_override_profile {overrides {character_match: 'aska' buffs {" +
                         buffs + "}}}");
    };
    putGear("iron", GrowingHealth("buffs:source:gears", "gear_level"));
    putGear("gold", GrowingHealth("buffs:source:gears", "gear_level") +
                        GrowingHealth("buffs:source:gears", "gear_level"));
    Put<GearsManager::LevelProfile>("gears", "i_d: 'l'");
    // 65536000 / 65536 = 1000 health for the stat 's'. Only the first gear has this stat, which
    // makes its part easy to recognize in the totals.
    Put<GearsManager::Stat>("gears",
                            "i_d: 's' stat_type: 'health' "
                            "level_curve {segments {polynomial {e {value: 65536000}}}}");
    Put<platform::StatTypesManager::StatType>("stat_types", "i_d: 'health'");
    client.LoadAssets();
    Answer("characters {i_d: 'a' template_i_d: 'aska' level {level: 1}}");
    Login();
    client.Get<GearsManager>().OnLogin().Get();
    const auto aska = heroes.TryGetCharacter("a");
    // Each push changes one gear and leaves the other as it is. The first gives 1000 by its stat
    // and 7 by its level. The gold one has two buffs, so its level 2 counts twice and adds 4.
    // Taking off the first gear removes 1009 at once, and changing the other from gold to iron
    // leaves a single buff with 2.
    const std::tuple<const char*, int, size_t> cases[] = {
        {"i_d: '1' template_i_d: 'iron' level {level: 7} stats {stats {stat_i_d: 's'}} "
         "equip {equip_i_d: 'a' socket_i_d: 'x'}",
         100 + 1000 + 7, 1},
        {"i_d: '1' level {level: 9}", 100 + 1000 + 9, 1},
        {"i_d: '2' template_i_d: 'gold' level {level: 2} "
         "equip {equip_i_d: 'a' socket_i_d: 'y'}",
         100 + 1000 + 9 + 4, 2},
        // The number of buffs stays the same, but they come from another gear.
        {"i_d: '1' equip {}", 100 + 4, 1},
        {"i_d: '2' template_i_d: 'iron'", 100 + 2, 1},
    };
    for (const auto& [push, health, worn] : cases) {
        client.Pushes.Push(Parse<GearsManager::GearMessage>(push));
        WaitForPushes();
        EXPECT_EQ(aska->Stats().HealthTotal(), health) << push;
        ASSERT_EQ(aska->EquippedGears().size(), worn);
        // Checks the other direction too: each worn gear must know its wearer and how many pieces
        // of its set are worn, even if the push was about another gear.
        for (const auto& [socket, gear] : aska->EquippedGears()) {
            EXPECT_EQ(gear->Now()->Wearer, aska->Template());
            EXPECT_EQ(gear->Now()->GearSetPieceCount, worn);
        }
        ASSERT_EQ(aska->EquippedGearSets().size(), 1);
        EXPECT_EQ(aska->EquippedGearSets()[0].EquippedPieces, worn);
    }
}

TEST_F(CharactersManagerTest, ActiveBuffsAffectTheirTargetsUntilTheyEnd) {
    PutAll();
    for (const char* tag : {"tide", "brave", "lost"}) {
        Put<platform::TagWithState::Tag>("tags", "i_d: '" + std::string(tag) + "'");
    }
    client.LoadAssets();
    Answer("");
    Login();
    // The target and the duration belong to the activated buff and not to the instance inside it,
    // so callers pass them as one text that goes after the instance.
    const auto buff = [](const char* id, const std::string& target, const auto& data) {
        return "activated_buff_instances {buff_instance {instance_i_d: '" + std::string(id) +
               "' buff_data {" + data.ShortDebugString() + "}} " + target + "} ";
    };
    // Shifting by 16 bits turns a whole number into 16.16 fixed point, for example 20 into
    // 1310720.
    const auto health = [](int value) {
        return Pack("characters:stat",
                    Parse<StatBuff>("health {type: STAT_BUFF_TYPE_ADDITIVE fixed_value {value: " +
                                    std::to_string(value << 16) + "}}"));
    };
    const auto tags = [](const std::string& tag) {
        return Pack("characters:grant_tags",
                    Parse<trov::assets::characters::common::GrantTagsBuff>("tags: '" + tag + "'"));
    };
    const std::string endless = " duration {endless {}}";
    // Each health value has its own decimal place, so the sum tells which buffs apply. The hero
    // gets 1 by its id, 20 by its tag 'tide' and 300 from the buff without a target, but not the
    // 4000 for another hero, which makes 321. The last two buffs grant tags, one to the hero and
    // one for the mission 'm'.
    SetActiveBuffs(buff("1", "target_i_d: 'a'" + endless, health(1)) +
                   buff("2",
                        "target_i_d: 'tide' duration {time {end_time {" +
                            base::ToTimestamp(client.Server.Now() + 60s).ShortDebugString() + "}}}",
                        health(20)) +
                   buff("3", endless, health(300)) +
                   buff("4", "target_i_d: 'other'" + endless, health(4000)) +
                   buff("5", "target_i_d: 'a'" + endless, tags("brave")) +
                   buff("6", "target_i_d: 'm' target_type: 'mission'" + endless, tags("lost")));

    // The hero is won after that, and its template arrives even later.
    PutHero("new", hero);
    // The buffs were active before the hero existed, and the tag 'tide' is known only once the
    // template is loaded. The targets must therefore be matched again at each of these steps.
    Push("i_d: 'a' template_i_d: 'new' level {level: 1}");
    client.LoadAssets();
    Frame();
    const auto aska = heroes.TryGetCharacter("a");
    EXPECT_EQ(aska->Stats().HealthTotal(), 100 + 321);
    const auto tagsOf = [&aska](const char* mission) {
        std::string text;
        for (const auto& tag : aska->GetDisplayTagsForMission(mission)) text += tag->ID() + " ";
        return text;
    };
    // The tag granted by the mission's buff appears for that mission alone. The hidden tag of the
    // template isn't displayed for either.
    EXPECT_EQ(tagsOf("m"), "tide brave lost ");
    EXPECT_EQ(tagsOf("n"), "tide brave ");

    // Passes the end of the buff with 60 seconds. The server sends nothing at this point, so the
    // client has to end it by its own clock: 321 - 20 = 301.
    client.Clock.Advance(61s);
    Frame();
    EXPECT_EQ(aska->Stats().HealthTotal(), 100 + 301);
    SetActiveBuffs("");
    EXPECT_EQ(aska->Stats().HealthTotal(), 100);
}

TEST_F(CharactersManagerTest, ProxiesShowHeroesThatThePlayerDoesNotOwn) {
    PutAll();
    Answer("characters {i_d: 'a' template_i_d: 'aska' level {level: 1}}");
    Login();
    EXPECT_FALSE(heroes.CosmeticItems().at(0).Owned());
    // The data is deliberately out of range. Level 0 becomes 1, the move 'other', which the
    // template doesn't have, is dropped, and the missing 'splash' is added with level 0. A move at
    // level 0 can't be equipped, so the second slot is empty. The power 7 is taken as given.
    const auto proxy = heroes.CreateCharacterProxy(
        "aska", "", CharacterProxyData(0, -3, 7, {{"wave", 3}, {"other", 2}}, "wave", "splash"));
    ASSERT_TRUE(proxy);
    EXPECT_EQ(proxy->ID(), "aska");
    EXPECT_EQ(proxy->Level(), 1);
    EXPECT_EQ(proxy->PowerLevel(), 7);
    EXPECT_EQ(proxy->Cosmetic()->portrait(), "p");
    EXPECT_EQ(proxy->CosmeticItemId(), "cosmetic/aska");
    EXPECT_EQ(proxy->SpecialMoves(), (SpecialMoveLevels{{"splash", 0}, {"wave", 3}}));
    EXPECT_EQ(proxy->SpecialMove1(), (SpecialMoveProgression{"wave", 3}));
    EXPECT_FALSE(proxy->SpecialMove2());
    // An unknown template yields null, but an unknown cosmetic throws, so callers have to handle
    // the two cases differently.
    EXPECT_FALSE(heroes.CreateCharacterProxy("unknown", "", CharacterProxyData(1, 1, 1)));
    EXPECT_THROW(heroes.CreateCharacterProxy("aska", "unknown", CharacterProxyData(1, 1, 1)),
                 base::Exception);

    const auto higher =
        heroes.CreateProxyForFixedProgression(*heroes.TryGetCharacter("a"), 5, 1, {});
    EXPECT_EQ(higher->Level(), 5);
    // The test hero has the same base stats at every level, so its power at level 5 must equal its
    // present one.
    EXPECT_EQ(higher->PowerLevel(), heroes.TryGetCharacter("a")->PowerIndex().Total.ToInt());

    const auto snapshot = heroes.CreateDisposableCharacterSnapshot(
        Parse<CharactersManager::CharacterMessage>(
            "i_d: 'enemy' template_i_d: 'aska' level {level: 3}"),
        std::make_shared<const CharactersManager::BuffTemplatesContainer>(
            Parse<CharactersManager::BuffTemplatesContainer>(
                GrowingHealth("buffs:source:characters", "character_level"))),
        {});
    // 100 from the profile and 3 from the additional buff, which adds 1 per level. Building an
    // opponent must not add it to the player's own heroes, as the next line checks.
    EXPECT_EQ(snapshot->Stats().HealthTotal(), 103);
    EXPECT_FALSE(heroes.TryGetCharacter("enemy"));

    CharactersManager::FixedProperties numbers;
    CharactersManager::StringProperties texts;
    EXPECT_TRUE(heroes.GetCharacterProperties("a", numbers, texts));
    EXPECT_EQ(numbers["healthBase"], 100);
    EXPECT_EQ(numbers["healthTotal"], 100);
    // Uses `contains` because reading with [] would insert the key. A property without a value is
    // left out and not reported as 0.
    EXPECT_FALSE(numbers.contains("healthBonus"));
}

TEST_F(CharactersManagerTest, RewardsAndQuantitiesSupportHeroes) {
    PutAll();
    Answer(
        "characters {i_d: 'a' template_i_d: 'aska' level {level: 7} "
        "special_moves {progression {key: 'wave' value: 3}}}");
    Login();
    auto& presentation = client.Get<economy::BrokeragePresentationManager>();
    // Each line gives title, icon and quantity of what the player sees. A hero is followed by the
    // moves that come with it, and an unknown move is skipped without losing the rest. For a
    // move's level, 'cid' may be the id of a template or of one of the player's heroes.
    const std::pair<const char*, const char*> shown[] = {
        {"type: 'cxp'", "Character XP icon-player-xp 2;"},
        {"type: 'chr' i_d: 'aska' extras {key: 'osm1' value {string_value: 'wave'}} "
         "extras {key: 'osm2' value {string_value: 'unknown'}}",
         "Aska p 2;Wave w 2;"},
        {"type: 'smal' i_d: 'wave' extras {key: 'cid' value {string_value: 'aska'}}", "Wave w 2;"},
        {"type: 'smal' i_d: 'wave' extras {key: 'cid' value {string_value: 'a'}}", "Wave w 2;"},
    };
    for (const auto& [entry, expected] : shown) {
        const auto entries =
            presentation
                .ConvertToPresentation(std::make_shared<const economy::BrokerageEntryAsset>(
                    std::make_shared<const economy::BrokerageEntryAsset::Message>(
                        Parse<economy::BrokerageEntryAsset::Message>(std::string(entry) +
                                                                     " quantity: '2'"))))
                .Get();
        ASSERT_TRUE(entries) << entry;
        std::string text;
        for (const auto& one : *entries) {
            text += one->Title + " " + one->Icon + " " + std::to_string(one->Quantity) + ";";
        }
        EXPECT_EQ(text, expected);
    }

    // The entry's curve doubles the parameter: level 7 gives 14, and level 3 of the move named by
    // 'smid' gives 6. If the hero is unknown, the context names none or the parameter belongs to
    // someone else, there is no quantity, shown here as -1.
    const std::tuple<const char*, economy::BrokerageContext, int> cases[] = {
        {"clvl", {{"cid", "a"}}, 14},    {"csmlvl", {{"cid", "a"}}, 6},
        {"clvl", {{"cid", "gone"}}, -1}, {"clvl", {}, -1},
        {"other", {{"cid", "a"}}, -1},
    };
    const economy::BrokerageEntryAsset entry(
        std::make_shared<const economy::BrokerageEntryAsset::Message>(
            Parse<economy::BrokerageEntryAsset::Message>(
                "type: 'rss' quantity_curve {segments {polynomial {d: 2}}} "
                "extras {key: 'smid' value {string_value: 'wave'}}")));
    for (const auto& [parameter, context, expected] : cases) {
        EXPECT_EQ(heroes.TryGetQuantity(entry, context, parameter).value_or(-1), expected);
    }
}

TEST_F(CharactersManagerTest, AnUpdateCanGiveAHeroAnotherLook) {
    PutAll();
    Login();
    heroes.Debug_CreateCharacter("aska", 1).Get();
    WaitForPushes();
    std::string updated = hero;
    // 13 is the length of "cosmetic/aska", so exactly the id of the default item is exchanged.
    updated.replace(updated.find("cosmetic/aska"), 13, "cosmetic/deep");
    PutHero("aska", updated);
    PutItem("cosmetic/deep");
    client.LoadAssets();
    // The second login is what gives the player the new default item and changes the look of the
    // existing hero. The item arrives by push, hence the wait before its quantity is checked.
    Login();
    WaitForPushes();
    EXPECT_EQ(heroes.Characters().at(0)->Now()->CosmeticItemId, "cosmetic/deep");
    EXPECT_EQ(ItemQuantity("cosmetic/deep"), 1);
}

/// Uses the heroes of the program's own config.
class OwnHeroes : public CharactersManagerTest {
protected:
    // Converts each config file to the binary form that the client loads, in a folder local to
    // this constructor. The paths are relative, so the tests must run in the directory that
    // contains `content`.
    OwnHeroes() {
        const base::TestFolder folder;
        for (const char* name : {"characters", "gamestore", "gears", "localize", "stat_types"}) {
            const auto config = base::ReadFile("content/config/" + std::string(name) + ".json");
            base::WriteFile(folder / (std::string(name) + ".chunk"),
                            localserver::ReadConfig(config).SerializeAsString());
        }
        client.Assets.Load(folder / "");
        PutResource("currency/sc");
        client.LoadAssets();
    }

    /// Returns how many coins the player is told that the list contains.
    int Coins(std::shared_ptr<const economy::BrokerageListAsset::Message> list,
              const economy::BrokerageContext& context) {
        // Looks just at the first entry of the list, and returns 0 if there is nothing to show.
        // The context matters for prices that depend on the level of a hero or a gear.
        const auto shown =
            client.Get<economy::BrokeragePresentationManager>()
                .ConvertToPresentation(
                    std::make_shared<const economy::BrokerageListAsset>(std::move(list)), context)
                .Get();
        return shown && !shown->empty() ? static_cast<int>(shown->front()->Quantity) : 0;
    }

    GearsManager& gears = client.Get<GearsManager>();
};

// Compares what the hero's page shows with what the server uses in fights, for each hero in the
// config. The two sides calculate the stats separately, so a change to one of them alone fails
// here.
TEST_F(OwnHeroes, HaveTheDisplayedStatsInFights) {
    Login();
    gears.OnLogin().Get();
    for (const auto& config : heroes.TemplateMap().Entities()) {
        // Duplicates raise the Oversurge.
        for (int i = 0; i < 3; ++i) heroes.Debug_CreateCharacter(config->i_d(), 12).Get();
    }
    WaitForPushes();
    ASSERT_GT(heroes.Characters().size(), 5);
    // Iterates over a copy of the list, so the pushes that the loop itself causes can't invalidate
    // it.
    for (const CharacterWithStatePtr& hero : heroes.Characters()) {
        SCOPED_TRACE(hero->TemplateID());
        for (const char* const socket : {"might", "agility"}) {
            gears.Debug_CreateGear("rune/harbour/" + std::string(socket)).Get();
            WaitForPushes();
            const auto all = gears.PlayerGears();
            // Finds the rune that was just created: the earlier ones are already worn, so it is
            // the one with an empty wearer id.
            const auto rune = std::ranges::find(
                all, "", [](const auto& gear) { return gear->Now()->Equip.EquipId; });
            gears.Debug_AddXP(*rune, 500).Get();
            gears.EquipGear((*rune)->ID(), hero->ID(), socket, true).Get();
        }
        WaitForPushes();
        const auto team = client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            // A named variable because the call takes a pointer to the id with the count 1, and
            // the id must outlive the call.
            const std::string id = hero->ID();
            return client.Server.Get<localserver::FightSetups>().TeamOf(player, {&id, 1});
        });
        CharactersManager::FixedProperties shown;
        CharactersManager::StringProperties texts;
        heroes.GetCharacterProperties(*hero, shown, texts);
        CharacterUtils::WalkStats(
            team.main().stats(), [&](const std::string& stat, base::FP inFights) {
                if (!stat.ends_with("Total")) return;
                // The pages of heroes leave out the bonus for two runes of a set, and show
                // percentages separately.
                const auto own = [&](const std::string& name) {
                    return shown[name].ToFloat() + (name == "percentHealthTotal" ? 10 : 0);
                };
                // The server has already applied percentages to its totals. If a page shows 200
                // for `healthTotal` and 5 for `percentHealthTotal`, the set bonus raises the
                // latter to 15, and the expected value is 200 * 1.15 = 230.
                float expected = own(stat);
                const std::string percentage =
                    "percent" + base::ToUpperAscii(stat.substr(0, 1)) + stat.substr(1);
                if (shown.contains(percentage)) expected *= 1 + own(percentage) / 100;
                EXPECT_NEAR(inFights.ToFloat(), expected, 0.01) << stat;
            });
    }
}

TEST_F(OwnHeroes, ShowTheHealthThatTheirOversurgeAdds) {
    Login();
    const auto healthAt = [&](int oversurge) {
        // Creates duplicates until the Oversurge is high enough. The level can't go down, so lower
        // levels have to be asked for first, and a level above the template's maximum would never
        // be reached.
        while (heroes.Characters().empty() ||
               heroes.Characters()[0]->Now()->OversurgeLevel < oversurge) {
            heroes.Debug_CreateCharacter("borin", 1).Get();
            WaitForPushes();
        }
        return heroes.Characters()[0]->Stats().HealthTotal();
    };
    const float before = healthAt(4);
    EXPECT_NEAR(healthAt(5), before * 1.1f, 1) << "Mountain: Health +10%";
}

TEST_F(OwnHeroes, CanFightEvenIfARuneHasAnUnknownStat) {
    // Replaces the stat 'damage' of the loaded config with one whose stat type isn't defined
    // there. Building the team must still work.
    Put<GearsManager::Stat>("gears", "i_d: 'damage' stat_type: 'luck'");
    client.LoadAssets();
    Login();
    gears.OnLogin().Get();
    heroes.Debug_CreateCharacter("aska", 1).Get();
    gears.Debug_CreateGear("rune/single/might").Get();
    WaitForPushes();
    const std::string id = heroes.Characters().at(0)->ID();
    gears.EquipGear(gears.PlayerGears().at(0)->ID(), id, "might", true).Get();
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        EXPECT_NO_THROW(client.Server.Get<localserver::FightSetups>().TeamOf(player, {&id, 1}));
    });
}

TEST_F(OwnHeroes, DescribeTheirProgress) {
    // `CreateCharacterProxy` throws if the default cosmetic is unknown, so the item has to exist
    // for the last case.
    PutLook();
    client.LoadAssets();
    Login();
    heroes.Debug_CreateCharacter("aska", 12).Get();
    WaitForPushes();
    // Joins the descriptions of the abilities, the Oversurge levels and the levels of one move.
    // Each ends with a line break, so counting the breaks counts the descriptions.
    const auto texts = [](const ICharacter& hero) {
        std::string all;
        for (const auto& category : hero.GetAbilitiesByOrder()) {
            for (const auto& ability : category.Abilities) all += ability.Description() + "\n";
        }
        const auto oversurge = hero.GetOversurgeAbilities();
        for (const auto& level : oversurge->Levels) all += level.Description() + "\n";
        const auto move = hero.GetSpecialMove("rising-tide");
        for (const auto& level : move->Levels) all += level.Description() + "\n";
        return all;
    };
    const CharacterWithStatePtr aska = heroes.Characters().at(0);
    // Previews keep the current level and show the new one after an arrow, just for the value that
    // changes: a preview of the move leaves the text about the hero's level alone. The plain proxy
    // has no levels of special moves, hence the 0.
    const std::tuple<ICharacterPtr, const char*, const char*, const char*> cases[] = {
        {aska, "each level (now 12)", "Oversurge level (now [1]", "each level (now [1]"},
        {heroes.PreviewNewLevel(*aska, 13, 2), "each level (now 12 → 13)",
         "Oversurge level (now [1 → 2]", "each level (now [1]"},
        {heroes.PreviewNewSpecialMoveLevel(*aska, "rising-tide", 3), "each level (now 12)",
         "Oversurge level (now [1]", "each level (now [1 → 3]"},
        {heroes.CreateCharacterProxy("aska", "", CharacterProxyData(1, 1, 1)), "each level (now 1)",
         "Oversurge level (now [1]", "each level (now [0]"},
    };
    for (const auto& [hero, level, oversurge, move] : cases) {
        const std::string all = texts(*hero);
        for (const char* text : {level, oversurge, move}) {
            EXPECT_NE(all.find(text), std::string::npos) << text << " in\n" << all;
        }
        // The number of descriptions mustn't depend on the progress: levels that haven't been
        // reached are described too.
        EXPECT_EQ(std::ranges::count(all, '\n'), 11) << all;
    }
}

TEST_F(OwnHeroes, PayMoreForEachLevelOfASpecialMove) {
    Login();
    Give("rss", "currency/sc", 10'000);
    heroes.Debug_CreateCharacter("aska", 1).Get();
    WaitForPushes();
    const std::string id = heroes.Characters().at(0)->ID();
    // Each level costs 400 more than the one before, 8000 in all, which the 10,000 coins cover.
    // The price asset stays the same; the amount follows from the move's level, so the context
    // must name the hero. The displayed price and the coins actually taken have to agree.
    for (const int expected : {800, 1200, 1600, 2000, 2400}) {
        const auto price = heroes.GetSpecialMoveLevelPrice("high-dive").Get();
        // The braces create a pointer to the price's inner list that shares ownership of the whole
        // price, which keeps it alive while it is converted.
        EXPECT_EQ(Coins({price, &price->buy_price()}, CharacterUtils::NewCharacterContext(id)),
                  expected);
        const double before = ResourceQuantity("currency/sc");
        heroes.BuySpecialMoveLevel(id, "high-dive").Get();
        WaitForPushes();
        EXPECT_EQ(before - ResourceQuantity("currency/sc"), expected);
    }
}

TEST_F(OwnHeroes, SellUpgradedRunesForMore) {
    Login();
    gears.OnLogin().Get();
    auto& store = client.Get<economy::GamestoreManager>();
    for (const auto& [xp, expected] : {std::pair(0, 180), {500, 324}}) {
        gears.Debug_CreateGear("rune/harbour/might").Get();
        WaitForPushes();
        // Each pass sells its rune at the end, so the inventory holds just the new one when the
        // next pass takes the first.
        const GearPtr rune = gears.PlayerGears().at(0);
        if (xp > 0) gears.Debug_AddXP(rune, xp).Get();
        WaitForPushes();
        const std::string id = GearsUtils::GetGearPriceId(*rune);
        const auto context = GearsUtils::NewGearContext(rune->ID());
        // The amount comes from the price in the store and from the context that names this rune,
        // so 500 XP raise it from 180 to 324.
        const auto price = base::FirstAsync(store.ObservePricingById(id)).Get();
        EXPECT_EQ(Coins({price, &price->sell_price()}, context), expected);
        const double before = ResourceQuantity("currency/sc");
        store.Sell(id, 1, context).Get();
        WaitForPushes();
        EXPECT_EQ(ResourceQuantity("currency/sc") - before, expected);
    }
}

// The default skin isn't put into the assets here, unlike in the test of the descriptions.
// Previews based on one of the player's heroes must not depend on it.
TEST_F(OwnHeroes, CanBePreviewedWithoutASkin) {
    Login();
    heroes.Debug_CreateCharacter("aska", 12).Get();
    WaitForPushes();
    const CharacterWithStatePtr aska = heroes.Characters().at(0);
    EXPECT_EQ(heroes.PreviewNewLevel(*aska, 13, 2)->Level(), 12);
    EXPECT_EQ(heroes.CreateProxyForFixedProgression(*aska, 5, 1, {})->Level(), 5);
    EXPECT_TRUE(
        heroes.PreviewNewSpecialMoveLevel(*aska, "rising-tide", 3)->GetSpecialMove("rising-tide"));
}

TEST_F(OwnHeroes, CanWearOnlyTheirOwnSkins) {
    Login();
    heroes.Debug_CreateCharacter("aska", 1).Get();
    for (const std::string name : {"aska", "borin"}) {
        PutItem("cosmetic/" + name, "",
                "presentable {} presentables {sources {data {" +
                    Any("trov.assets.trovpresentables.client.CharacterConstraintPresentable",
                        "name: '" + name + "'") +
                    "}}}");
        // The player owns both skins, so the refusal below can't be due to a missing item.
        Give("itm", "cosmetic/" + name, 1);
    }
    WaitForPushes();
    const std::string id = heroes.Characters().at(0)->ID();
    EXPECT_THROW(heroes.EquipCosmetic(id, "cosmetic/borin").Get(), base::Exception);
    EXPECT_NO_THROW(heroes.EquipCosmetic(id, "cosmetic/aska").Get());
}

TEST_F(OwnHeroes, HaveARankAtTheHighestLevelGate) {
    Login();
    heroes.Debug_CreateCharacter("aska", 40).Get();
    WaitForPushes();
    // The first pass checks the hero as it was pushed after its creation, the second as it comes
    // with a login. Level 40 has reached the last gate, where the highest rank must be kept
    // although there is no next one.
    for (int login = 0; login < 2; ++login) {
        EXPECT_EQ(heroes.Characters().at(0)->Rank(), 3);
        heroes.OnLogout().Get();
        Login();
    }
}

}  // namespace
}  // namespace heroes
