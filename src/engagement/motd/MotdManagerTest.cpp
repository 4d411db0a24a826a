/*
 * Tests the path from config data to the prioritized list. The assets are loaded through a test
 * client, the manager's emitted messages are captured, and `Prioritized` is applied to them with
 * several limits.
 */
#include "engagement/motd/MotdManager.h"

#include <gtest/gtest.h>

#include "landing/assets/motd/client/motd.pb.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"

namespace engagement {
namespace {

using namespace std::chrono_literals;

TEST(MotdManager, MessagesAreSortedByPriority) {
    platform::TestClient client({platform::CreateManager<MotdManager>});
    const auto put = [&](const std::string& id, const std::string& text) {
        client.Assets.Put("motd", id,
                          platform::Parse<MotdMessage::Message>("i_d: '" + id + "' " + text));
    };
    put("a", "priority: 5");
    put("b", "priority: 1 duration {seconds: 3}");
    put("c", "priority: 3 call_to_action {url: 'game://store'}");
    client.LoadAssets();

    std::vector<MotdMessagePtr> all;
    const auto sub = client.Get<MotdManager>().MessagesAsObservable().Subscribe(
        [&all](const auto& messages) { all = messages; });
    // Priorities 1, 3 and 5 give the order b, c, a. The limit 0 keeps all three, 2 drops a, and 9
    // exceeds the count and changes nothing.
    for (const auto& [most, expected] : {std::pair(0, "bca"), {2, "bc"}, {9, "bca"}}) {
        const auto shown = Prioritized(all, most);
        std::string ids;
        for (const auto& message : shown) ids += message->ID();
        EXPECT_EQ(ids, expected);
        EXPECT_EQ(shown.at(0)->Duration(), 3s);
        // The second message is c in every case. It sets no duration and so gets the default.
        EXPECT_EQ(shown.at(1)->Duration(), 10s);
        EXPECT_EQ(shown.at(1)->Link(), "game://store");
    }
}

}  // namespace
}  // namespace engagement
