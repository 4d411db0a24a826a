/*
 * Checks how buffs change brokerage quantities, from the single functions up to a running test
 * client. The first three tests run the pattern match, the filter check and the quantity
 * calculation directly on values built in place. The last two get a buff to the player through the
 * local server and read the quantity back from the presentation manager, with the client's clock
 * moved forward to start or end the buff. The final test also compares the shown quantity with
 * what the player really receives.
 */
#include "economy/brokerage/BrokerageBuffs.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/BuffsService.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/TestClient.h"

namespace economy {
namespace {

using namespace zek::assets::brokerage::common::buffs;
using zek::assets::fixedpoint::common::ToFixed;

TEST(BrokerageBuffs, MatchIdsByPattern) {
    const struct {
        const char *Pattern, *Value;
        bool Matches;
    } cases[] = {
        {"abc*", "abcdef", true},
        {"*def", "abcdef", true},
        {"a?c", "abc", true},
        {"a?c", "abbc", false},
        {"", "", true},
        {"", "a", false},
        {"*", "", true},
        {"*a*b", "xxaxaxb", true},
        {"*b", "*ab", false},
        {"a*c*e", "abcd", false},
        {"cur*/gold", "cur/gold", true},
    };
    for (const auto& [pattern, value, matches] : cases) {
        EXPECT_EQ(BrokerageBuffWithTarget::MatchesGlob(pattern, value), matches)
            << pattern << " " << value;
    }
}

// The entry has type "itm", id "gold" and no extras. A default buff applies even without an
// operation, but once the filter lists operations, a missing one counts as no match. The filter
// for type "rss" and the valid id "gem" both fail on this entry, whereas a list of valid ids that
// is present but empty restricts nothing.
TEST(BrokerageBuffs, ApplyOnlyToEntriesThatMatchTheirFilter) {
    const SimpleBrokerageEntry entry("itm", "gold", 1);
    // Each call starts from a fresh buff with the target "gold". `mutable_filter()` marks the
    // filter as present, and `change` then sets the one condition under test.
    const auto buff = [](auto change) {
        BrokerageBuffWithTarget buff{.Buff = {}, .Target = "gold"};
        change(*buff.Buff.mutable_filter());
        return buff;
    };
    const struct {
        BrokerageBuffWithTarget Buff;
        std::optional<BrokerageOp> Op;
        bool Applies;
    } cases[] = {
        {{}, std::nullopt, true},
        {buff([](auto& f) { f.add_ops(OP_GIVE); }), std::nullopt, false},
        {buff([](auto& f) { f.add_ops(OP_GIVE); }), OP_GIVE, true},
        {buff([](auto& f) { f.add_ops(OP_GIVE); }), OP_TAKE, false},
        {buff([](auto& f) { f.add_types("rss"); }), OP_GIVE, false},
        {buff([](auto& f) { f.set_broker_id_match_buff_target_i_d(true); }), OP_GIVE, true},
        {buff([](auto& f) { f.mutable_broker_extra_match_target_i_d()->set_extra_key("x"); }),
         OP_GIVE, false},
        {buff([](auto& f) { f.mutable_broker_context_match_target_i_d(); }), OP_GIVE, false},
        {buff([](auto& f) { f.mutable_valid_i_ds()->add_i_ds("gem"); }), OP_GIVE, false},
        {buff([](auto& f) { f.mutable_valid_i_ds(); }), OP_GIVE, true},
    };
    // The row number is the only hint in a failure message, as the rows have no names.
    int row = 0;
    for (const auto& [candidate, op, applies] : cases) {
        EXPECT_EQ(candidate.Applies(op, entry), applies) << row;
        ++row;
    }
}

// Both multiplicative buffs take their share of the original 100 rather than of each other's
// result: 100 + 50 + 50 + 10 = 210. Compounding them would give 100 * 1.5 * 1.5 + 10 = 235.
TEST(BrokerageBuffs, MultiplyTheOriginalQuantityOnly) {
    BrokerageBuffList buffs(3);
    *buffs[0].Buff.mutable_fixed_value() = ToFixed(0.5f);
    buffs[0].Buff.set_value_type(BROKERAGE_BUFF_VALUE_TYPE_MULTIPLICATIVE);
    // Copied only after value and type are set, so that both buffs are the same.
    buffs[1] = buffs[0];
    *buffs[2].Buff.mutable_fixed_value() = ToFixed(10.f);
    buffs[2].Buff.set_value_type(BROKERAGE_BUFF_VALUE_TYPE_ADDITIVE);
    const SimpleBrokerageEntry entry("itm", "gold", 100);
    EXPECT_EQ(BuffedQuantity(100, buffs, {}, entry), 210);
    EXPECT_EQ(BuffedQuantity(100, buffs, {.ApplyBrokerageBuffs = false}, entry), 100);
}

// The buff starts one hour from now and ends after two, so the three readings fall before, during
// and after its active time.
TEST(BrokerageBuffs, ChangeTheDisplayedQuantityWhileActive) {
    using std::chrono::hours;
    platform::TestClient client({platform::CreateManager<platform::NotificationsManager>,
                                 platform::CreateManager<platform::BuffsManager>,
                                 platform::CreateManager<BrokeragePresentationManager>});
    BrokerageBuff data;
    *data.mutable_fixed_value() = ToFixed(10.f);
    data.set_value_type(BROKERAGE_BUFF_VALUE_TYPE_ADDITIVE);
    localserver::BuffsService::ActiveBuffs set;
    auto& buff = *set.add_activated_buff_instances();
    // The type names the provider and the packed message is its payload; the two have to belong
    // together.
    buff.mutable_buff_instance()->mutable_buff_data()->set_type(
        BrokerageBrokerBuffProvider::ProviderType);
    *buff.mutable_buff_instance()->mutable_buff_data()->mutable_type_data()->mutable_data() =
        zek::assets::proto2any::common::Pack(data);
    *buff.mutable_activation_time() = base::ToTimestamp(base::Clock::Now() + hours(1));
    *buff.mutable_duration()->mutable_time()->mutable_end_time() =
        base::ToTimestamp(base::Clock::Now() + hours(2));
    // The set is stored for this player before the buffs manager logs in, as nothing later in the
    // test hands it to the client.
    auto& service = client.Server.Get<localserver::BuffsService>();
    client.Server.Players.Run(client.Id, [&](auto& me) { service.Set(me, set); });
    client.Get<platform::BuffsManager>().OnLogin().Get();

    const auto entry = std::make_shared<const SimpleBrokerageEntry>("itm", "gold", 5);
    auto& manager = client.Get<BrokeragePresentationManager>();
    // The additive 10 turns 5 into 15 in the middle reading only. The clock advances after each
    // check, so the first one sees the starting time.
    for (const int expected : {5, 15, 5}) {
        EXPECT_EQ(manager.ConvertToPresentation(entry).Get()->at(0)->Quantity, expected);
        client.Clock.Advance(hours(1));
    }
}

struct ActivatedBuffsTest : EconomyTest {
    ActivatedBuffsTest() : EconomyTest({platform::CreateManager<platform::BuffsManager>}) {}
};

// Covers the path from giving an activatable buff to its expiry. The buff adds the original
// quantity once more, so 5 becomes 10, and its filter limits it to entries of type "rss".
TEST_F(ActivatedBuffsTest, IncreaseRewardsAsShown) {
    using namespace zek::assets::buffs::common;
    using std::chrono::hours;
    client.Server.Get<localserver::BuffsService>();
    PutResource("coin");
    client.Assets.Put("buffs", "double",
                      platform::Parse<ActivatableBuffTemplatesContainer>(
                          "i_d: 'double' template_i_ds: 'double' stack_group_i_d: 'single' "
                          "duration {type: 'h' value: 2}"));
    client.Assets.Put("buffs", "single", platform::Parse<StackGroup>("i_d: 'single'"));
    BuffTemplate buff;
    buff.mutable_buff_data()->set_type(BrokerageBrokerBuffProvider::ProviderType);
    *buff.mutable_buff_data()->mutable_type_data()->mutable_data() =
        zek::assets::proto2any::common::Pack(platform::Parse<BrokerageBuff>(
            "fixed_value {value: 65536} value_type: BROKERAGE_BUFF_VALUE_TYPE_MULTIPLICATIVE "
            "filter {types: 'rss'}"));
    // Shares the id "double" with the container above, which refers to this template through
    // `template_i_ds`. The two are messages of different types.
    client.Assets.Put("buffs", "double", buff);
    client.LoadAssets();
    Login();
    client.Get<platform::BuffsManager>().OnLogin().Get();

    // Converts a new entry on each call, so `WaitFor` sees the current state of the buffs each
    // time it asks.
    const auto shown = [&] {
        const auto entry = std::make_shared<const SimpleBrokerageEntry>("rss", "coin", 5);
        auto& presentation = client.Get<BrokeragePresentationManager>();
        return presentation.ConvertToPresentation(entry).Get()->at(0)->Quantity;
    };
    Give("ab", "double", 1);
    Give("ab", "double", 1);  // replaces the first one
    // With both buffs counted, this would be 5 + 5 + 5 = 15.
    WaitFor([&] { return shown() == 10; });
    Give("rss", "coin", 5);
    WaitFor([&] { return ResourceQuantity("coin") == 10; });
    // Two hours is the full duration of the buff. The next 5 coins then arrive unchanged and make
    // 10 + 5 = 15; with the buff still active they would make 20.
    client.Clock.Advance(hours(2));
    WaitFor([&] { return shown() == 5; });
    Give("rss", "coin", 5);
    WaitFor([&] { return ResourceQuantity("coin") == 15; });
}

}  // namespace
}  // namespace economy
