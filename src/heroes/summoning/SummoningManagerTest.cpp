/*
 * Runs the manager against a local server whose config the tests write themselves, mostly as
 * protobuf text. A test puts its assets, loads them, logs in and then summons or pushes; what
 * arrives by push is awaited with WaitFor. Besides the manager, the tests cover the server's
 * drawing rules and how SummonUtils turns a ledger into pulls. The last two tests need no login,
 * since they depend only on config or on a ledger made by hand.
 */
#include "heroes/summoning/SummoningManager.h"

#include "base/Text.h"
#include "drop/assets/weightedpick/client/weightedpick.pb.h"
#include "economy/drops/WeightedPickManager.h"
#include "economy/drops/WishlistsManager.h"
#include "economy/testing/EconomyTest.h"
#include "heroes/summoning/SummonUtils.h"
#include "localserver/Interceptor.h"
#include "localserver/SummoningService.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/presentables/standard.pb.h"
#include "trov/assets/summoning/common/presentables/summoningpresentables.pb.h"
#include "trov/services/summoning/common/v1/summoning.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace heroes {
namespace {

using economy::WeightedPickManager;
using economy::WishlistsManager;
using platform::CreateManager;
using platform::Parse;
using zek::assets::proto2any::common::Pack;

class SummoningManagerTest : public economy::EconomyTest {
protected:
    SummoningManagerTest()
        : EconomyTest({CreateManager<WeightedPickManager>, CreateManager<WishlistsManager>,
                       CreateManager<SummoningManager>}) {
        // The result isn't used; the call is made for its effect on the server, before a test logs
        // in.
        client.Server.Get<localserver::SummoningService>();
    }

    // The id is both the key of the asset and a field of its message, because the manager reads
    // the field. Putting an id again replaces the summon.
    void PutSummon(const std::string& id, const std::string& text) {
        client.Assets.Put("summoning", id,
                          Parse<SummonWithState::Summon>("i_d: '" + id + "' " + text));
    }
    void PutPick(const std::string& id, const std::string& text) {
        client.Assets.Put("weightedpick", id,
                          Parse<WeightedPickManager::Pick>("i_d: '" + id + "' " + text));
    }
    // The presentable is what makes the resource a currency for duplicates; without it
    // TryGetDupeCurrency returns nothing.
    void PutDupeCurrency(const std::string& id) {
        auto shards = Parse<ResourceAsset>("resource {info {i_d: '" + id + "'}}");
        *shards.mutable_presentables()->add_sources()->mutable_data() = Pack(
            trov::assets::summoning::common::presentables::SummoningDupeCurrenencyPresentable());
        client.Assets.Put("inventory", id, shards);
    }
    void Login() {
        EconomyTest::Login();
        // Waits for the channels, so the counts from the server are in place when a test goes on.
        summoning.OnLogin().Get();
    }

    /// Lists the summons as "id:pulls".
    std::string Seen() const {
        std::vector<std::string> seen;
        for (const auto& summon : summoning.Summons()) {
            seen.push_back(summon->ID() + ":" + std::to_string(summon->Count));
        }
        return base::Join(seen, " ");
    }

    SummoningManager& summoning = client.Get<SummoningManager>();
};

// Follows one channel through a full round of four pulls, with the payment, the duplicates and the
// wish, and then checks that failed summons leave the count alone.
TEST_F(SummoningManagerTest, SummonsAWishedHeroAndThenADuplicate) {
    PutDupeCurrency("shards");
    using Hero = trov::assets::characters::common::Template;
    for (const char* const id : {"aska", "torv"}) client.Assets.Put("characters", id, Hero());
    // The odds contain aska alone, so torv can only come from the wishlist.
    PutPick("odds", "odds {possible_picks {type: 'chr' i_d: 'aska' quantity: '1'} probability: 1}");
    PutSummon("s", R"(channel: 'c' channel_max: 4 classify_i_d: 'odds' wishlist {wishlist_i_d: 'w'}
        pricings {id: 'one' num_picks: 1 price {type: 'rss' i_d: 'gems' quantity: '10'}}
        pricings {id: 'many' num_picks: 3 price {type: 'rss' i_d: 'gems' quantity: '25'}})");
    client.Assets.Put("wishlists", "w", Parse<economy::WishlistWithState::Asset>(R"(
        i_d: 'w' kind: 'summon' slot_capacity: 1 choices {i_d: 'aska'} choices {i_d: 'torv'})"));
    // Each duplicate hero is worth 5 shards.
    client.Assets.Put("server-economy", "duplicate-hero",
                      Parse<economy::BrokerageListAsset::Message>(
                          "entries {type: 'rss' i_d: 'shards' quantity: '5'}"));
    client.LoadAssets();
    Give("rss", "gems", 40);
    Login();
    client.Get<WishlistsManager>().SetWishlist("w", {"torv"}).Get();

    // Writes each pull as the hero, a plus sign for a duplicate and the number of its duplicate
    // currencies. A new aska is "aska0", a duplicate with shards "aska+1".
    const auto summon = [this](const char* pricing) {
        std::string seen;
        const auto result = summoning.Summon("s", pricing).Get();
        for (const SummonPull& pull : SummonUtils::ExtractCharacterPulls(*client.Root, result)) {
            seen += pull.CharacterTemplateID() + (pull.IsDupe ? "+" : "") +
                    std::to_string(pull.DupeCurrencies.size()) + " ";
        }
        return seen;
    };
    EXPECT_EQ(summon("one"), "aska0 ");
    // The count comes with a push and not with the response, so it may be a moment late.
    WaitFor([&] { return Seen() == "s:1"; });
    // The player has owned aska since the first summon, so both are duplicates here, while torv is
    // new.
    EXPECT_EQ(summon("many"), "aska+1 aska+1 torv0 ");  // the fourth pull fulfills the wish
    // 1 + 3 pulls reach the channel_max of 4, which starts the count again at 0.
    WaitFor([&] { return Seen() == "s:0"; });
    // Of 40 gems, 10 and 25 are spent, which leaves 5. Two duplicates at 5 shards each make 10.
    WaitFor([&] { return ResourceQuantity("gems") == 5 && ResourceQuantity("shards") == 10; });

    EXPECT_THROW(summoning.Summon("s", "one").Get(), std::exception);  // too expensive
    EXPECT_THROW(summoning.Summon("gone", "one").Get(), SummonNotFoundException);
    EXPECT_EQ(Seen(), "s:0");
}

// Three calls are made, but the lost one and its repeat count as a single summon, because they
// share a nonce.
TEST_F(SummoningManagerTest, AnEqualSummonReturnsTheResultThatWasLost) {
    client.Assets.Put("characters", "aska", trov::assets::characters::common::Template());
    PutPick("odds", "odds {possible_picks {type: 'chr' i_d: 'aska' quantity: '1'} probability: 1}");
    PutSummon("s", R"(channel: 'c' classify_i_d: 'odds'
        pricings {id: 'one' num_picks: 1 price {type: 'rss' i_d: 'gems' quantity: '10'}})");
    client.LoadAssets();
    Give("rss", "gems", 30);
    Login();
    {
        const auto lose = [](const std::string& path, const auto&) {
            // Only the summon itself loses its response; other calls, such as those for assets or
            // login, pass unharmed.
            if (path.ends_with("/Summon")) throw localserver::BadRequest("lost");
            return false;
        };
        // The interceptor lives until the end of this block, so the summons below get their
        // responses. The first function returns nothing and thereby lets requests through.
        const localserver::Interceptor network([](auto&, auto&) { return std::nullopt; }, lose);
        EXPECT_ANY_THROW(summoning.Summon("s", "one").Get());
    }
    // The first round sends the nonce kept from the lost call and sees one pull. Its response
    // removes the nonce, so the second round sends a new one and is a further pull.
    for (const char* const expected : {"s:1", "s:2"}) {
        const auto result = summoning.Summon("s", "one").Get();
        EXPECT_EQ(SummonUtils::ExtractCharacterPulls(*client.Root, result).size(), 1);
        WaitFor([&] { return Seen() == expected; });
    }
    // Two payments of 10 out of 30 gems leave 10, although Summon was called three times.
    WaitFor([&] { return ResourceQuantity("gems") == 10; });
}

TEST_F(SummoningManagerTest, WithoutAWishlistTheGuaranteedHeroIsOfTheHighestRarity) {
    using Hero = trov::assets::characters::common::Template;
    for (const char* const id : {"aska", "torv"}) client.Assets.Put("characters", id, Hero());
    // Neither pick has a RarityPresentable. What sets aska apart is its probability of 1 against
    // 99, so five of them in a row could hardly be luck.
    PutPick("odds",
            "odds {possible_picks {type: 'chr' i_d: 'torv' quantity: '1'} probability: 99}"
            "odds {possible_picks {type: 'chr' i_d: 'aska' quantity: '1'} probability: 1}");
    // With a channel_max of 1 each of the five pulls is a guaranteed one. There is no price, so
    // the player needs no gems.
    PutSummon("s", "channel: 'c' channel_max: 1 classify_i_d: 'odds' pricings {num_picks: 5}");
    client.LoadAssets();
    Login();
    const auto result = summoning.Summon("s", "").Get();
    for (const SummonPull& pull : SummonUtils::ExtractCharacterPulls(*client.Root, result)) {
        EXPECT_EQ(pull.CharacterTemplateID(), "aska");
    }
}

TEST_F(SummoningManagerTest, AMultiSummonGuaranteesARareHero) {
    using Hero = trov::assets::characters::common::Template;
    WeightedPickManager::Pick pick;
    // The rarity of aska is higher, 3 against 2, but it is drawn only once in 10000 pulls. Without
    // a guarantee the last pull would nearly always be torv.
    for (const auto& [id, rarity, probability] : {std::tuple{"torv", 2, 9999}, {"aska", 3, 1}}) {
        client.Assets.Put("characters", id, Hero());
        auto& odds = *pick.add_odds();
        auto& hero = *odds.add_possible_picks();
        hero.set_type("chr");
        hero.set_i_d(id);
        hero.set_quantity("1");
        odds.set_probability(probability);
        zek::assets::presentables::common::presentables::RarityPresentable presentable;
        presentable.set_rarity(rarity);
        *odds.mutable_presentables()->add_sources()->mutable_data() = Pack(presentable);
    }
    client.Assets.Put("weightedpick", "odds", pick);
    // No channel_max is set, so the guarantee tested here has to come from the ten picks of a
    // single summon.
    PutSummon("s", "channel: 'c' classify_i_d: 'odds' pricings {num_picks: 10}");
    client.LoadAssets();
    Login();
    const auto result = summoning.Summon("s", "").Get();
    const auto pulls = SummonUtils::ExtractCharacterPulls(*client.Root, result);
    ASSERT_EQ(pulls.size(), 10);
    // Only the last pull is checked, as the nine before it are left to chance.
    EXPECT_EQ(pulls.back().CharacterTemplateID(), "aska");
}

TEST_F(SummoningManagerTest, HeroesPracticeTheSpecialMovesOfTheSummon) {
    // The hero knows wave and dive, and the summon below offers wave and quake. Only wave is in
    // both, so it is the only move that may be raised.
    client.Assets.Put("characters", "aska", Parse<trov::assets::characters::common::Template>(R"(
        special_moves {special_move_i_d: 'wave' ownable: true buff_track {max_level: 3}}
        special_moves {special_move_i_d: 'dive' ownable: true buff_track {max_level: 3}})"));
    PutPick("odds", R"(odds {possible_picks {type: 'chr' i_d: 'aska' quantity: '1'} probability: 1}
        secondaries {type: 'ger' i_d: 'move/wave'} secondaries {type: 'ger' i_d: 'move/quake'})");
    PutSummon("s", "channel: 'c' classify_i_d: 'odds' pricings {num_picks: 4}");
    client.LoadAssets();
    Login();
    std::string raised;
    const auto result = summoning.Summon("s", "").Get();
    for (const SummonPull& pull : SummonUtils::ExtractCharacterPulls(*client.Root, result)) {
        for (const auto& move : pull.AssignedSpecialMoves) raised += move->ID();
        raised += "|";
    }
    // The first two pulls raise wave from level 1 to 2 and from 2 to 3, its max_level. The third
    // and fourth find nothing left to raise and stay empty.
    EXPECT_EQ(raised, "wave|wave|||") << "from level 1 to the highest";
}

TEST_F(SummoningManagerTest, SummonsFollowTheConfigAndThePlayersPulls) {
    PutSummon("b", "sort_order: 2 channel: 'x'");
    // The same sort_order as b, but put later. The expected order b, a shows that ties aren't
    // broken by id.
    PutSummon("a", "sort_order: 2 channel: 'y'");
    PutSummon("c", "sort_order: 1 channel: 'x'");
    client.LoadAssets();
    Login();
    EXPECT_EQ(Seen(), "c:0 b:0 a:0");
    // The push goes straight to the client, so the server itself has no pulls recorded for x.
    client.Pushes.Push(
        Parse<trov::services::summoning::common::v1::Channel>("channel_i_d: 'x' count: 3"));
    // Both summons of channel x change with the one push, and a keeps the count of y.
    WaitFor([&] { return Seen() == "c:3 b:3 a:0"; });
    // With its new channel c loses the 3 pulls of x and takes over the 0 of y; its new sort_order
    // moves it to the end.
    PutSummon("c", "sort_order: 3 channel: 'y'");
    client.LoadAssets();
    EXPECT_EQ(Seen(), "b:3 a:0 c:0");

    summoning.OnLogout().Get();
    // The summons stay after logout, but the 3 pulls of x are gone.
    EXPECT_EQ(Seen(), "b:0 a:0 c:0");
    summoning.OnLogin().Get();
    // The fetch finds no pulls of x either, as the 3 were only pushed.
    EXPECT_EQ(Seen(), "b:0 a:0 c:0");
}

TEST_F(SummoningManagerTest, ExclusiveItemsAreOfferedByOnlyOneSummon) {
    // Takes one letter for each item, so "bab" offers b twice and a once. The pick and the summon
    // share the id, which links them through classify_i_d.
    const auto offer = [this](const std::string& id, const std::string& secondaries) {
        std::string text;
        for (const char one : secondaries) {
            text += "secondaries {i_d: '" + std::string(1, one) + "'} ";
        }
        PutPick(id, text);
        PutSummon(id, "classify_i_d: '" + id + "'");
        client.LoadAssets();
    };
    const auto exclusive = [this](const std::string& id) {
        return base::Join(summoning.GetExclusiveSecondaries(id), "");
    };
    offer("one", "bab");
    // No other summon exists yet, so nothing is removed and both b remain, merely sorted.
    EXPECT_EQ(exclusive("one"), "abb");
    offer("two", "bc");
    // Now b is also offered by two. It leaves both lists, which keeps a here and c there.
    EXPECT_EQ(exclusive("one"), "a");
    EXPECT_EQ(exclusive("two"), "c");
    // Its pick doesn't exist, which counts as offering nothing.
    PutSummon("without", "classify_i_d: 'unknown'");
    client.LoadAssets();
    EXPECT_EQ(exclusive("without"), "");
    // Here there isn't even a summon of that id, unlike above where only the pick is absent.
    EXPECT_EQ(exclusive("unknown"), "");
}

TEST_F(SummoningManagerTest, APullGroupsAHeroWithItsDuplicateRewards) {
    PutDupeCurrency("shards");
    PutResource("gold");
    // Unlike token below, stone has no presentable, so it must not appear among a hero's tokens.
    PutItem("stone");
    auto token = Parse<ItemAsset>("item {info {i_d: 'token'}}");
    *token.mutable_presentables()->add_sources()->mutable_data() =
        Pack(trov::assets::characters::common::presentables::SpecialMoveTokenPresentable());
    client.Assets.Put("inventory", "token", token);
    client.LoadAssets();
    // Writes one ledger line. The key is its exchange_entry_i_d, which other lines name as their
    // parent to show what they were given for.
    const auto entry = [](const char* op, const char* type, const char* id, const char* key,
                          const std::string& more) {
        return "ledger {op: OP_" + std::string(op) + " type: '" + type + "' i_d: '" + id +
               "' exchange_entry_i_d: '" + key + "' " + more + "} ";
    };
    // Ties a line to the hero with the key 1.
    const std::string under = "parents: '1'";
    // A hero that is taken or merely checked is no pull, and given heroes keep the ledger's order.
    // Oversurge loses its fraction, so 3.9 becomes 3. In the last case m, token and one shards
    // line count, while stone and gold don't. Of the three shards lines one is a TAKE, one hangs
    // under gold, which itself hangs under the hero, and one has no parent.
    const struct {
        std::string ledger, expected;  ///< for each hero: moves, tokens, currencies, Oversurge
    } cases[] = {
        {"", ""},
        {entry("TAKE", "chr", "a", "1", "") + entry("CHECK", "chr", "a", "2", ""), ""},
        {entry("GIVE", "chr", "b", "1", "") + entry("GIVE", "chr", "a", "2", ""),
         "b 000 0>0|a 000 0>0|"},
        {entry("GIVE", "chr", "a", "1", R"(extra {
             fields {key: 'prevOsg' value {number_value: 3.9}}
             fields {key: 'newOsg' value {number_value: 4}}
             fields {key: 'dupe' value {number_value: 1}}})"),
         "a 000 3>4|"},
        {entry("GIVE", "chr", "a", "1", "") + entry("GIVE", "smal", "m", "2", under) +
             entry("GIVE", "itm", "token", "3", under) + entry("GIVE", "itm", "stone", "4", under) +
             entry("GIVE", "rss", "gold", "5", under) + entry("TAKE", "rss", "shards", "6", under) +
             entry("GIVE", "rss", "shards", "7", "parents: '5'") +
             entry("GIVE", "rss", "shards", "8", ""),
         "a 111 0>0|"},
    };
    for (const auto& [ledger, expected] : cases) {
        std::string seen;
        const auto result = std::make_shared<const economy::ExchangeResult>(
            Parse<economy::ExchangeResult::Message>(ledger));
        for (const SummonPull& pull : SummonUtils::ExtractCharacterPulls(*client.Root, result)) {
            // This holds even for the case with a dupe field, because its value there is the
            // number 1 and not a boolean.
            EXPECT_FALSE(pull.IsDupe);
            seen += pull.CharacterTemplateID() + " " +
                    std::to_string(pull.AssignedSpecialMoves.size()) +
                    std::to_string(pull.SpecialMoveTokens.size()) +
                    std::to_string(pull.DupeCurrencies.size()) + " " +
                    std::to_string(pull.OldOverSurge) + ">" + std::to_string(pull.NewOverSurge) +
                    "|";
        }
        EXPECT_EQ(seen, expected);
    }
    // Summon returns null when the response has no exchange result, so null has to mean no pulls.
    EXPECT_TRUE(SummonUtils::ExtractCharacterPulls(*client.Root, nullptr).empty());
}

}  // namespace
}  // namespace heroes
