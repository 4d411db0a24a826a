/*
 * Checks the player's gears from config and login through pushes, upgrades, equipping and sale,
 * mostly by running the client's managers against a local server. Config put into the asset store
 * reaches the client with the next `LoadAssets`; gears come from the local gears service or from a
 * fixed answer, and later changes arrive as pushes. Tests therefore wait for a change after an
 * operation instead of reading it at once. Two tests at the end need neither client nor server:
 * they cover the lookup of a set's templates in a store and the choice of a set's active tiers.
 */
#include "heroes/gears/GearsManager.h"

#include "base/MainThread.h"
#include "base/Text.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/testing/EconomyTest.h"
#include "heroes/gears/GearTemplates.h"
#include "heroes/gears/GearsTemplateSourceProvider.h"
#include "heroes/gears/GearsUtils.h"
#include "localserver/GamestoreService.h"
#include "localserver/GearsService.h"
#include "localserver/heroes.pb.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/services/bulletin/game/v1/bulletin.client.h"
#include "messaging/services/bulletin/game/v1/bulletin.pb.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/buffs/BuffsTestUtils.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/services/gears/common/v1/gears.pb.h"
#include "trov/services/gears/game/v1/gears.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/curves/common/curves.pb.h"

namespace heroes {
namespace {

using economy::GamestoreManager;
using platform::CreateManager;
using platform::Parse;
using trov::services::gears::game::v1::GetGearsRequest;
using trov::services::gears::game::v1::GetGearsResponse;
using Wearer = GearsManager::Wearer;

// A rune for the socket "might". Each level needs 10 XP; the third and last one adds a second stat.
constexpr const char* rune = R"(
    ownable: true socket_tag: 'm' level_profile_i_d: 'rune' u_i_tags: 'strike' u_i_tags: 'secret'
    presentable {name {translated: 'Bear'} description {translated: 'Growls'} icon: 'i'
                 hud_icon: 'h'})";
// The curve is a constant 9.5, so 9 XP don't complete a level and 10 do. A gear's `NextLevelXP`
// drops the fraction and is 9, while previews report 10. Level 2 has no entry here and so adds no
// stat.
constexpr const char* profile = R"(
    i_d: 'rune' max_level: 3 level_curve {segments {end: 3 polynomial {e: 9.5}}}
    levels {level: 1 brokerage {entries {type: 'gst' i_d: 'power'}}}
    levels {level: 3 brokerage {entries {type: 'gst' i_d: 'life'}}})";

// Sets up a client with the managers that gears depend on and a server with the local gears and
// gamestore services. No config exists at first: each test puts what it needs, so it can also
// leave some out to see what happens without it.
class GearsManagerTest : public economy::EconomyTest {
protected:
    GearsManagerTest()
        : EconomyTest({CreateManager<platform::BuffsManager>,
                       CreateManager<platform::StatTypesManager>,
                       CreateManager<platform::TagsManager>, CreateManager<GamestoreManager>,
                       CreateManager<GearsManager>}) {
        // The results are dropped because the calls matter only for their effect on the server.
        // Tests can still replace a single method of a service with `Handle`.
        client.Server.Get<localserver::GamestoreService>();
        client.Server.Get<localserver::GearsService>();
    }

    // Parses an asset from protobuf text and stores it under the id in that text, which must
    // therefore set `i_d`. Putting the same id again replaces the asset. The client notices
    // neither before `LoadAssets`.
    template <class T>
    void Put(const std::string& system, const std::string& text) {
        const T asset = Parse<T>(text);
        client.Assets.Put(system, asset.i_d(), asset);
    }
    // Adds the id in front of the text, which must not set it again. A text other than the default
    // replaces the whole rune: with "category: 'move'", the template has no socket tag and names
    // no level profile.
    void PutTemplate(const std::string& id, const std::string& text = rune) {
        Put<GearsManager::Template>("gears", "i_d: '" + id + "' " + text);
    }
    /// Adds the stats "power", which is twice the level, and "life", which is always 100.
    void PutStats() {
        const auto put = [this](const std::string& id, const char* curve) {
            Put<GearsManager::Stat>("gears", "i_d: '" + id + "' stat_type: '" + id +
                                                 "' level_curve {segments {polynomial {" + curve +
                                                 "}}}");
            Put<platform::StatTypesManager::StatType>("stat_types", "i_d: '" + id + "'");
        };
        // These curves use fixed-point numbers in which 65536 is 1: 131072 is 2 for each level,
        // and 6553600 is a constant 100. At level 3 this gives 6 and 100.
        put("power", "d {value: 131072}");
        put("life", "e {value: 6553600}");
    }
    // Three sockets share the tag "s", one of them locked. This lets a test put a second special
    // move on a hero who already wears one. Ids and tags differ, so mixing them up makes tests
    // fail.
    void PutSockets() {
        for (const char* text :
             {"i_d: 'might' tag: 'm'", "i_d: 'agility' tag: 'a'", "i_d: 'move1' tag: 's'",
              "i_d: 'move2' tag: 's'", "i_d: 'signature' tag: 's' locked: true"}) {
            Put<GearsManager::Socket>("gears", text);
        }
    }
    // Loads the usual config in one go. A test that puts more config afterwards has to call
    // `LoadAssets` again for the client to see it.
    void PutAll() {
        PutTemplate("bear");
        Put<GearsManager::LevelProfile>("gears", profile);
        PutStats();
        PutSockets();
        client.LoadAssets();
    }

    /// Gives the player a hero whose only tag is its name. Returns the hero's id.
    std::string MakeHero(const std::string& name) {
        client.Assets.Put(
            "characters", name,
            Parse<Wearer>("i_d: '" + name + "' name_key: '" + name + "' tags: '" + name + "'"));
        Give("chr", name, 1);
        // The server chooses the hero's id, so it has to be read from the player's state. The hero
        // just given is the last one in the list.
        return client.Server.Players.Run(client.Id, [](localserver::Player& player) {
            return player.State<localserver::Heroes>().heroes().rbegin()->i_d();
        });
    }

    // The order matters: the base class's login comes first, because pushes don't arrive before
    // the notifications are logged in. The gears' login is awaited, so a test can read the gears
    // right after this call.
    void Login() {
        EconomyTest::Login();
        gears.OnLogin().Get();
    }
    /// Sets the server's response to all further requests for gears.
    void Answer(const std::string& text) {
        client.Server.Handle(trov::services::gears::game::v1::GearsServiceMethods::GetGears,
                             [reply = Parse<GetGearsResponse>(text)](
                                 const auto&, localserver::Call&) { return reply; });
    }
    void Push(const std::string& text) {
        client.Pushes.Push(Parse<GearsManager::GearMessage>(text));
        // Pushes arrive in order: once the item is there, the push has been handled.
        Give("itm", "mark", 1);
        // The capture raises the counter once, when the lambda is created, not each time the
        // condition is checked. The total must match exactly, so no test may give "mark" items
        // itself.
        WaitFor([this, marks = ++_marks] { return ItemQuantity("mark") == marks; });
    }

    /// Lists all published gears as "id:template level/xp".
    std::string Seen() const {
        std::vector<std::string> seen;
        for (const GearPtr& gear : gears.PlayerGears()) {
            const auto now = gear->Now();
            seen.push_back(gear->ID() + ":" + now->TemplateID + " " +
                           std::to_string(now->LevelXP.Level) + "/" +
                           std::to_string(now->LevelXP.XP));
        }
        return base::Join(seen, ", ");
    }

    GearsManager& gears = client.Get<GearsManager>();

private:
    int _marks = 0;
};

// Each stat is followed by a space, the last one too, hence the trailing spaces in the expected
// texts.
std::string StatsOf(const GearWithState& gear) {
    std::string text;
    for (const GearStatValue& stat : gear.Now()->Stats) {
        text += stat.StatId() + stat.Total.ToString() + " ";
    }
    return text;
}

std::shared_ptr<const Wearer> Hero(const std::string& text) {
    return std::make_shared<const Wearer>(Parse<Wearer>(text));
}

TEST_F(GearsManagerTest, ARuneCanBeUpgradedEquippedRemovedAndSalvaged) {
    PutAll();
    // This replaces the rune from `PutAll`: from now on it fits only heroes with the tag "aska",
    // which is what makes one of the two heroes below unsuitable.
    PutTemplate("bear", std::string(rune) + "tag_requirement: 'aska'");
    Put<GearsManager::LevelProfile>("gears", std::string(profile) + "bind_price {}");
    PutItem("gxp/rune/dust");
    // One item gives 8 XP, and using it costs 3 of the currency.
    Put<GamestoreManager::Price>("gamestore", R"(
        i_d: 'gxp/rune/dust/xp' entry {type: 'gxp' quantity: '8'}
        buy_price {entries {type: 'rss' i_d: 'currency/sc' quantity: '3'}})");
    Put<GamestoreManager::Price>("gamestore", R"(
        i_d: 'bear/base' entry {type: 'ger' i_d: 'bear' quantity: '1'}
        sell_price {entries {type: 'rss' i_d: 'currency/sc' quantity: '50'}})");
    client.LoadAssets();
    Give("rss", "currency/sc", 100);
    Give("itm", "gxp/rune/dust", 9);
    // The gear created after this login exists on the server, but no push tells the client about
    // it. It appears only when the second login fetches all gears again.
    gears.OnLogin().Get();  // pushes start only with the notifications' login
    gears.Debug_CreateGear("bear").Get();
    EXPECT_EQ(Seen(), "");
    Login();
    ASSERT_EQ(gears.PlayerGears().size(), 1);
    const GearPtr gear = gears.PlayerGears()[0];
    const std::string id = gear->ID();
    EXPECT_EQ(Seen(), id + ":bear 1/0");
    EXPECT_EQ(StatsOf(*gear), "power2 ");

    // The last level needs 20 XP. That takes three items of 8 XP, because there are no smaller
    // ones.
    const auto items = gears.CalculateAutoLevelXPItems(id);
    // Two items would give 16 XP and fall short of 20. Three give 24, and the surplus is accepted.
    ASSERT_EQ(items, (std::vector<GearsManager::UseXPItem>{{"gxp/rune/dust", 3}}));
    const auto preview = gears.PreviewNewLevel(*gear, gears.CalculateXPFromItems(items));
    ASSERT_TRUE(preview);
    EXPECT_EQ(preview->NewLevel, 3);
    // The server compares its own result with the expected level and XP and refuses the request if
    // they differ. The three items really lead to level 3, not 2.
    EXPECT_THROW(gears.UseXPItems(id, {{"gxp/rune/dust", 3}}, 2, 0).Get(), base::Exception)
        << "the expected result differs from the actual one";
    // An unknown item with a quantity of zero does no harm.
    gears.UseXPItems(id, {{"gxp/rune/dust", 3}, {"nothing", 0}}, preview->NewLevel, preview->NewXP)
        .Get();
    // The pointer obtained before the upgrade stays valid: a push changes the gear in place
    // instead of replacing the object.
    WaitFor([&] { return gear->Now()->LevelXP.Level == 3; });
    EXPECT_EQ(StatsOf(*gear), "power6 life100 ");
    // Three items at 3 each take 9 from the initial 100.
    WaitFor([&] { return ResourceQuantity("currency/sc") == 91; });
    EXPECT_TRUE(gears.CalculateAutoLevelXPItems(id).empty());
    EXPECT_THROW(
        gears.UseXPItems(id, {{"gxp/rune/dust", 1}}, preview->NewLevel, preview->NewXP).Get(),
        base::Exception)
        << "the gear has reached the maximum level";
    // Of the 9 items, only the successful request used up 3. Both refused ones left the items
    // alone.
    EXPECT_EQ(ItemQuantity("gxp/rune/dust"), 6);

    // A hero's only tag is its name, so the rune's requirement accepts the first hero and rejects
    // the second.
    const std::string friendly = MakeHero("aska"), other = MakeHero("borin");
    size_t worn = 0;
    const auto sub = gears.ObserveByEquipId(friendly).Subscribe(
        [&](const GearsManager::Gears& list) { worn = list.size(); });
    EXPECT_THROW(gears.EquipGear(id, "nobody", "might", false).Get(), std::exception);
    EXPECT_THROW(gears.EquipGear(id, other, "might", false).Get(), GearsEquipException);
    gears.EquipGear(id, friendly, "might", false).Get();
    WaitFor([&] { return worn == 1; });
    EXPECT_EQ(gear->Now()->Equip, (EquipInfo{friendly, "might"}));
    EXPECT_EQ(gear->Now()->Binding, (BindingInfo{"aska", 1}));
    gears.UnequipGear(id).Get();
    WaitFor([&] { return worn == 0; });
    EXPECT_EQ(gear->Now()->Equip, EquipInfo());

    for (int i = 0; i < 2; ++i) gears.Debug_CreateGear("bear").Get();
    const auto sell = [&](int count) {
        client.Get<GamestoreManager>()
            .Sell(GearsUtils::GetGearPriceId(*gear), count, GearsUtils::NewGearContext(id))
            .Get();
    };
    // The player owns three such gears by now, so the refusal isn't due to a lack of them.
    EXPECT_THROW(sell(3), base::Exception) << "the entry names only one gear";
    sell(1);
    WaitFor([&] { return gears.PlayerGears().size() == 2; });
    // The sale adds 50 to the 91 that were left.
    WaitFor([&] { return ResourceQuantity("currency/sc") == 141; });
    // The gear that is gone must be the one named in the context, not just any of the three with
    // the same template.
    EXPECT_FALSE(gears.TryGetGear(id));
}

TEST_F(GearsManagerTest, RunesThatDoNotFitAreSentByMail) {
    PutAll();
    client.Assets.Put("bulletin", "full-inventory",
                      messaging::assets::bulletin::client::BulletinSubtemplate());
    // The capacity isn't part of a template but of a separate config asset. That message has no id
    // of its own, so `Put` from the fixture can't store it.
    client.Assets.Put("gears", "config",
                      Parse<trov::assets::gears::client::Config>("rune_capacity: 1"));
    // These templates name no level profile, so their gears can appear without one.
    PutTemplate("bear", "category: 'rune'");
    PutTemplate("dive", "category: 'move'");
    client.LoadAssets();
    EXPECT_EQ(gears.RuneCapacity(), 1);
    Login();
    gears.Debug_CreateGear("bear").Get();
    gears.Debug_CreateGear("dive").Get();  // only runes count towards the capacity
    // The first rune fills the capacity of 1. For the second one, the result keeps the rune's
    // entry with a quantity of 0 and adds an entry for the mail, which carries the reward in its
    // extra data.
    const auto given = gears.Debug_CreateGear("bear").Get()->TransactionEntries();
    ASSERT_EQ(given.size(), 2u);
    EXPECT_EQ(given[0]->Q(), 0);
    EXPECT_EQ(given[1]->Type(), "bul");
    EXPECT_TRUE(given[1]->Line().extra().fields().contains("rew"));
    WaitFor([this] { return gears.PlayerGears().size() == 2; });

    // The mail can't be claimed until there is room.
    using namespace messaging::services::bulletin::game::v1;
    // The request goes through the bulletin service, not through `GearsManager`. The error for
    // full runes must still arrive as its own exception type.
    const BulletinServiceClient inbox{client.Root->CallInvoker()};
    const auto mails = inbox.GetBulletins({}).Response().Get();
    ASSERT_EQ(mails.bulletins_size(), 1);
    EXPECT_FALSE(mails.bulletins(0).definition().has_expires_at());
    ClaimBulletinsRequest claim;
    claim.add_bulletin_i_ds(mails.bulletins(0).bulletin_i_d());
    EXPECT_THROW(inbox.ClaimBulletins(claim).Response().Get(), GearsRunesFullException);
    // There is no `LoadAssets` here, because the server enforces the capacity and already sees the
    // new value.
    client.Assets.Put("gears", "config",
                      Parse<trov::assets::gears::client::Config>("rune_capacity: 2"));
    inbox.ClaimBulletins(claim).Response().Get();
    // The claimed rune joins the first rune and the move.
    WaitFor([this] { return gears.PlayerGears().size() == 3; });
}

TEST_F(GearsManagerTest, AGearAppearsOnceAllItsConfigIsLoadedAndFollowsIt) {
    Answer(R"(gears {i_d: 'g' template_i_d: 'bear' level {level: 2 x_p: 4}
                     stats {stats {stat_i_d: 'power'} stats {stat_i_d: 'unknown'}}})");
    Login();
    const GearPtr gear = gears.TryGetGear("g");
    ASSERT_TRUE(gear);
    EXPECT_EQ(Seen(), "");
    // The template alone isn't enough: it names the level profile "rune", which is still missing.
    PutTemplate("bear");
    client.LoadAssets();
    EXPECT_EQ(Seen(), "");
    Put<GearsManager::LevelProfile>("gears", profile);
    client.LoadAssets();
    EXPECT_EQ(Seen(), "g:bear 2/4");
    // Missing stats don't hide a gear, they are merely left out. After the next load "power"
    // appears, twice the level of 2, whereas "unknown" stays out because no config describes it.
    EXPECT_EQ(StatsOf(*gear), "");
    PutStats();
    client.LoadAssets();
    EXPECT_EQ(StatsOf(*gear), "power4 ");
    // The fraction only matters for reaching the next level.
    EXPECT_EQ(gear->Now()->NextLevelXP, 9);
    EXPECT_FLOAT_EQ(gear->Now()->LevelProgress(), 4 / 9.f);

    std::string names;
    // The subscription emits the current name at once and then the new one, so the text ends up
    // with exactly two names although the gear itself was fetched only once.
    const auto sub = gear->Observe(&GearWithState::Values::Presentable)
                         .Subscribe([&](const GearPresentable& shown) { names += shown.Name; });
    PutTemplate("bear", "level_profile_i_d: 'rune' presentable {name {translated: 'Wolf'}}");
    client.LoadAssets();
    EXPECT_EQ(names, "BearWolf");
}

TEST_F(GearsManagerTest, PushesUpdateSingleGearsAndALoginReplacesAll) {
    PutAll();
    Answer(R"(gears {i_d: 'a' template_i_d: 'bear' level {level: 1}
                     equip {equip_i_d: 'hero' socket_i_d: 'might' bind_tag: 'b' bind_count: 2}}
              gears {i_d: 'b' template_i_d: 'bear' level {level: 2 x_p: 1}})");
    Login();
    const GearPtr gear = gears.TryGetGear("a");
    gears.SetEquippedCharacter(*gear, Hero("i_d: 'hero'"), 2);
    // The cases build on each other, so their order matters. A push changes only the parts it
    // contains: the first one keeps the template, the second one the level. Deleting an unknown
    // gear has no effect, and a new gear without a level starts at 0/0. A gear with an unknown
    // template stays out of the list.
    const std::pair<const char*, const char*> cases[] = {
        {"i_d: 'a' level {level: 3 x_p: 7}", "a:bear 3/7, b:bear 2/1"},
        {"i_d: 'a' stats {stats {stat_i_d: 'life'}}", "a:bear 3/7, b:bear 2/1"},
        {"i_d: 'b' event: GEAR_EVENT_DELETED", "a:bear 3/7"},
        {"i_d: 'x' event: GEAR_EVENT_DELETED", "a:bear 3/7"},
        {"i_d: 'c' template_i_d: 'bear'", "a:bear 3/7, c:bear 0/0"},
        {"i_d: 'd' template_i_d: 'unknown'", "a:bear 3/7, c:bear 0/0"},
    };
    for (const auto& [push, expected] : cases) {
        Push(push);
        EXPECT_EQ(Seen(), expected) << push;
    }
    EXPECT_EQ(StatsOf(*gear), "life100 ");
    // None of the pushes for this gear contained `equip`, so the wearer, the binding and the
    // number of set pieces are still those from before.
    EXPECT_EQ(gear->Now()->Equip.EquipId, "hero");
    EXPECT_EQ(gear->Now()->Binding, (BindingInfo{"b", 2}));
    EXPECT_EQ(gear->Now()->GearSetPieceCount, 2);

    // If `equip` is present, it replaces the old one as a whole. Without an equip id, nobody wears
    // the gear any more, so the roster's information is reset as well. The wearer then is an empty
    // message, not null.
    Push("i_d: 'a' equip {bind_count: 3}");
    EXPECT_EQ(gear->Now()->GearSetPieceCount, 0);
    EXPECT_EQ(gear->Now()->Wearer->i_d(), "");

    Answer("gears {i_d: 'a' template_i_d: 'bear' level {level: 2}}");
    gears.OnLogin().Get();
    EXPECT_EQ(Seen(), "a:bear 2/0");
    // A second login without a logout reuses the object of a gear that still exists, so holders of
    // the pointer keep seeing its changes. Gear "c" disappears because the answer lacks it.
    EXPECT_EQ(gears.TryGetGear("a"), gear);
    EXPECT_EQ(StatsOf(*gear), "");

    // After a logout, lookups by id fail immediately. The next login must then not bring back
    // anything of the previous player's.
    gears.OnLogout().Get();
    EXPECT_FALSE(gears.TryGetGear("a"));
    Answer("gears {i_d: 'z' template_i_d: 'bear'}");
    gears.OnLogin().Get();
    EXPECT_EQ(Seen(), "z:bear 0/0");
}

TEST_F(GearsManagerTest, AGearsPresentationAndBuffsDependOnItsWearer) {
    PutAll();
    // The first override that matches the wearer wins, so "Never" must not show up even though
    // "ASKA" matches too. Upper and lower case don't matter. The last override has a name that is
    // present but empty, which replaces "Bear" with nothing, while the missing description falls
    // back to the template's.
    PutTemplate("move", std::string(rune) + R"(q_asset {guid: '1'} equip_override_profile {
        overrides {character_match: 'aska'
                   buffs {templates {template_i_d: 'x'} templates {template_i_d: 'y'}}}
        overrides {character_match: 'ASKA' name {translated: 'Never'} }
        overrides {character_match: 'BORIN' name {} icon: 'own' q_asset {guid: '2'}}})");
    // The rune also lists the tag "secret", which has no config and is therefore not displayed.
    Put<platform::TagWithState::Tag>("tags", "i_d: 'strike'");
    client.LoadAssets();
    Answer("gears {i_d: 'g' template_i_d: 'move' equip {equip_i_d: 'e'}}");
    Login();
    const GearPtr gear = gears.TryGetGear("g");
    // The hero "borin2" matches by its name key, not its id. For "aska", the expected asset is
    // empty: an override without an asset doesn't fall back to the template's asset "1".
    const struct {
        const char *hero, *shown;
        int buffs;
        const char* asset;
    } cases[] = {
        {"", "Bear Growls i h", 0, "1"},
        {"i_d: 'tock' name_key: 'TOCK'", "Bear Growls i h", 0, "1"},
        {"i_d: 'aska' name_key: 'ASKA'", "Bear Growls i h", 2, ""},
        {"i_d: 'borin2' name_key: 'BORIN'", " Growls own h", 0, "2"},
    };
    for (const auto& [hero, shown, buffs, asset] : cases) {
        SCOPED_TRACE(hero);
        gears.SetEquippedCharacter(*gear, Hero(hero), 1);
        const auto now = gear->Now();
        const GearPresentable& seen = now->Presentable;
        EXPECT_EQ(seen.Name + " " + seen.Description + " " + seen.Icon + " " + seen.HudIcon, shown);
        EXPECT_EQ(now->BuffTemplates->templates_size(), buffs);
        const auto* const brought = GetQAssetForCharacter(*now->Template, *now->Wearer);
        EXPECT_EQ(brought ? brought->guid() : "", asset);
        ASSERT_EQ(now->DisplayTags.size(), 1);
        EXPECT_EQ(now->DisplayTags[0]->ID(), "strike");
    }
}

TEST_F(GearsManagerTest, ProxiesHaveTheStatsOfTheirLevel) {
    PutAll();
    // A proxy collects the stats of all levels up to its own: none at level 0, one at level 2, and
    // the second one from level 3 on.
    const std::pair<int, const char*> cases[] = {{0, ""}, {2, "power4 "}, {3, "power6 life100 "}};
    for (const auto& [level, stats] : cases) {
        const GearPtr gear = gears.CreateGearProxy("bear", nullptr, level);
        EXPECT_EQ(StatsOf(*gear), stats);
        EXPECT_EQ(gear->Now()->NextLevelXP, 0);
        // Previews exist only for gears that the player owns, so even a proxy below the last level
        // has none.
        EXPECT_FALSE(gears.PreviewNewLevel(*gear, 1));
    }
    EXPECT_FALSE(gears.CreateGearProxy("unknown", nullptr, 1));

    const GearPtr snapshot = gears.CreateDisposableGearSnapshot(Parse<GearsManager::GearMessage>(R"(
            i_d: 'bear' template_i_d: 'bear' level {level: 2} stats {stats {stat_i_d: 'power'}})"));
    EXPECT_EQ(StatsOf(*snapshot), "power4 ");
    // Neither proxies nor snapshots enter the player's list.
    EXPECT_EQ(Seen(), "");
}

TEST_F(GearsManagerTest, InvalidRequestsFailWithoutAServerCall) {
    PutAll();
    PutTemplate("kick", "socket_tag: 's'");
    client.LoadAssets();
    Answer(R"(gears {i_d: 'rune' template_i_d: 'bear'} gears {i_d: 'kick1' template_i_d: 'kick'
                     equip {equip_i_d: 'hero' socket_i_d: 'move1'}}
              gears {i_d: 'kick2' template_i_d: 'kick'})");
    Login();
    int asked = 0;
    // This handler counts the requests and sends no push. The gears thus stay as they were at
    // login, and no case influences the next one.
    client.Server.Handle(trov::services::gears::game::v1::GearsServiceMethods::EquipGear,
                         [&asked](const auto&, localserver::Call&) {
                             ++asked;
                             return zek::services::brokerage::common::ExchangeResult();
                         });
    // Each case has a gear, a hero, a socket and the expected message, which is empty if the
    // request may go out. "kick1" may move to another socket of its own hero, because a gear isn't
    // its own duplicate. "kick2" may go to another hero, or into "signature" despite the shared
    // tag.
    const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
        {"none", "hero", "might", "Gear not found: none"},
        {"rune", "hero", "foot", "Trying to equip gear into an invalid socket id: foot"},
        {"rune", "hero", "agility", "Trying to equip gear into an invalid socket tag: a"},
        {"kick2", "hero", "move2",
         "Trying to equip duplicate special moves into equipper hero with socket tag s"},
        {"kick1", "hero", "move2", ""},
        {"kick2", "other", "move2", ""},
        {"kick2", "hero", "signature", ""},
    };
    int allowed = 0;
    for (const auto& [gear, hero, socket, refusal] : cases) {
        std::string message;
        try {
            gears.EquipGear(gear, hero, socket, false).Get();
        } catch (const std::exception& error) {
            message = error.what();
        }
        EXPECT_EQ(message, refusal);
        allowed += message.empty();
        // Comparing after each case shows both that a refused request never reached the server and
        // that an allowed one did so exactly once.
        EXPECT_EQ(asked, allowed);
    }
}

TEST_F(GearsManagerTest, PreviewsShowTheEffectOfAddedXP) {
    PutAll();
    platform::BuffsTestUtils::RegisterTestProviders(client.Get<platform::BuffsManager>());
    Put<GearsManager::LevelProfile>("gears", std::string(profile) + "special_move_cost: 1");
    zek::assets::buffs::common::BuffTemplateCurveWithSource curve;
    curve.mutable_source_for_x()->set_source(GearsTemplateSourceProvider::PROVIDER_TYPE);
    curve.mutable_source_for_x()->set_key(GearsTemplateSourceProvider::GEAR_LEVEL_KEY);
    // The buff's value is 10 times the gear's level, again in fixed point.
    curve.mutable_curve()->add_segments()->mutable_polynomial()->mutable_d()->set_value(65536 * 10);
    // The override names no character, so it applies although nobody wears the gear. The curve is
    // added in code because it has to be packed into the buff's data.
    auto bear = Parse<GearsManager::Template>("i_d: 'bear' " + std::string(rune) + R"(
        equip_override_profile {overrides {buffs {templates {is_visible: true
            presentable {name_localized {translated: '+{0}'}} buff_data {type: 'buffs:test'}}}}})");
    *bear.mutable_equip_override_profile()
         ->mutable_overrides(0)
         ->mutable_buffs()
         ->mutable_templates(0)
         ->mutable_buff_data()
         ->mutable_type_data()
         ->mutable_data() = zek::assets::proto2any::common::Pack(curve);
    client.Assets.Put("gears", "bear", bear);
    PutTemplate("wolf");
    client.LoadAssets();
    const std::string gear = "template_i_d: 'bear' stats {stats {stat_i_d: 'power'}} ";
    Answer("gears {i_d: 'g' level {level: 1 x_p: 5} " + gear + "} gears {i_d: 'food' level " +
           "{level: 3} " + gear + "} gears {i_d: 'wolf' template_i_d: 'wolf'}");
    Login();
    const auto find = [this](const char* id) { return gears.TryGetGear(id); };
    // The gear starts with 5 XP at level 1. Adding 4 makes 9, which isn't enough; adding 5 makes
    // 10 and reaches level 2 with nothing left. With 15, it reaches the last level, where the
    // surplus of 99 is lost. A negative amount gives no preview.
    const std::pair<int, const char*> cases[] = {
        {0, "1 5/10 power2"},  {4, "1 9/10 power2"},  {5, "2 0/10 power4"},
        {15, "3 0/10 power6"}, {99, "3 0/10 power6"}, {-1, ""},
    };
    const auto tell = [](const std::optional<PreviewGearResult>& next) {
        if (!next) return std::string();
        return std::to_string(next->NewLevel) + " " + std::to_string(next->NewXP) + "/" +
               std::to_string(next->NewNextLevelXP) + " power" +
               std::to_string(static_cast<int>(next->NewStats.at(0)));
    };
    for (const auto& [xp, expected] : cases) {
        EXPECT_EQ(tell(gears.PreviewNewLevel(*find("g"), xp)), expected) << xp;
    }
    EXPECT_FALSE(gears.PreviewNewLevel(*find("food"), 1));  // at the last level

    const auto buffs = gears.PreviewNewLevel(*find("g"), 5)->NewBuffPresentables;
    // The gear goes from level 1 to 2, so the name must contain both the current value 10 and the
    // new value 20.
    ASSERT_EQ(buffs.size(), 1);
    EXPECT_NE(buffs[0]->Name().find("10"), std::string::npos) << buffs[0]->Name();
    EXPECT_NE(buffs[0]->Name().find("20"), std::string::npos) << buffs[0]->Name();

    // The result means 11 XP in total: the gear's own 5 plus 3 for each of the two foods. The same
    // gear passed twice counts twice.
    EXPECT_EQ(tell(gears.PreviewFeedGear(*find("g"), {find("food"), find("food")})),
              "2 1/10 power4");
    // Food must have the same template as the gear. In the next line the templates match, but the
    // gear is already at the last level.
    EXPECT_THROW(gears.PreviewFeedGear(*find("g"), {find("wolf")}), base::InvalidOperationError);
    EXPECT_THROW(gears.PreviewFeedGear(*find("food"), {find("g")}), base::InvalidOperationError);
}

TEST_F(GearsManagerTest, RewardsAndQuantitiesSupportGears) {
    PutAll();
    Answer(R"(gears {i_d: 'g' template_i_d: 'bear' level {level: 7} equip {bind_count: 3}})");
    Login();
    auto& presentation = client.Get<economy::BrokeragePresentationManager>();
    const auto shown =
        presentation
            .ConvertToPresentation(
                std::make_shared<const economy::SimpleBrokerageEntry>("ger", "bear", 2))
            .Get();
    ASSERT_TRUE(shown && shown->size() == 1);
    EXPECT_EQ(shown->front()->Title + shown->front()->Icon, "Beari");

    // The curve doubles its input, so level 7 gives 14 and a binding count of 3 gives 6. The value
    // -1 stands for no result: the gear is unknown, the context names none, or the parameter isn't
    // one of the manager's. The names are spelled out so that changing a constant makes the test
    // fail.
    const std::tuple<const char*, economy::BrokerageContext, int> cases[] = {
        {"glvl", {{"gid", "g"}}, 14},    {"gbnd", {{"gid", "g"}}, 6},
        {"glvl", {{"gid", "gone"}}, -1}, {"glvl", {}, -1},
        {"other", {{"gid", "g"}}, -1},
    };
    const economy::BrokerageEntryAsset entry(
        std::make_shared<const economy::BrokerageEntryAsset::Message>(
            Parse<economy::BrokerageEntryAsset::Message>(
                "type: 'rss' quantity_curve {segments {polynomial {d: 2}}}")));
    for (const auto& [parameter, context, expected] : cases) {
        EXPECT_EQ(gears.TryGetQuantity(entry, context, parameter).value_or(-1), expected);
    }
}

TEST(GearTemplates, FindsTheExistingGearsOfASetInOrder) {
    struct State {
        platform::EntityState<std::string, GearsManager::Template> Templates;
    };
    // The connector gets a pointer to the member that holds the templates, so it works with any
    // state type that has such a member.
    const GearTemplates<State> connector(&State::Templates);
    platform::ReduxStore<State> store(connector.CreateReducers());
    const auto add = [&](const std::string& id) {
        store.Dispatch(GearTemplates<State>::UpsertOne(std::make_shared<GearsManager::Template>(
            Parse<GearsManager::Template>("i_d: '" + id + "'"))));
    };
    add("a");
    add("b");
    std::string seen;
    const auto follow = [&](const std::string& set) {
        return connector
            .GetTemplatesForGearSet(store, Parse<trov::assets::gears::common::GearSet>(set))
            .Subscribe([&seen](const auto& gears) {
                for (const auto& gear : gears) seen += gear->i_d();
                seen += ";";
            });
    };
    // The set lists "c" first, but it doesn't exist yet and is skipped. The result follows the
    // order of the set, not that in which the templates were added: first "ba", then "cba".
    const auto sub = follow("templates_in_set: 'c' templates_in_set: 'b' templates_in_set: 'a'");
    // Emissions are delivered through the main thread's queue, so nothing is seen before it is
    // pumped.
    base::MainThread::Pump();
    add("c");
    base::MainThread::Pump();
    EXPECT_EQ(seen, "ba;cba;");
    // A set without templates still emits one empty list, which adds just a semicolon. The first
    // subscription stays silent because its templates haven't changed.
    const auto empty = follow("");
    base::MainThread::Pump();
    EXPECT_EQ(seen, "ba;cba;;");
}

TEST(GearConfig, ASetsActiveTiersEndAtTheFirstUnmetOne) {
    // Each digit is the number of pieces that a tier needs. With "42" and 3 pieces, the first tier
    // fails, and the second isn't considered although 2 would be enough. A tier that needs 0
    // pieces isn't active with none.
    const std::tuple<const char*, int, size_t> cases[] = {
        {"24", 0, 0}, {"24", 1, 0}, {"24", 2, 1}, {"24", 3, 1},
        {"24", 4, 2}, {"42", 3, 0}, {"0", 0, 0},
    };
    for (const auto& [tiers, pieces, active] : cases) {
        trov::assets::gears::common::GearSet set;
        for (const char tier : std::string(tiers)) {
            set.add_tiers()->set_pieces(tier - '0');
            // Calling the mutable accessor marks the buffs as present even though they stay empty.
            set.mutable_tiers()->rbegin()->mutable_buffs();
        }
        EXPECT_EQ(GetBuffsForPieces(set, pieces).size(), active) << tiers << " " << pieces;
    }
}

}  // namespace
}  // namespace heroes
