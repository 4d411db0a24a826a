/*
 * Checks what becomes of an objective's rewards and progress when it expires or when a newer one
 * joins it. Each test builds its own Server, puts the definitions into AssetsService and acts as
 * the player "me" within Players.Run. The results are read from the player's saved state, not only
 * from what the service returns.
 */
#include "localserver/ObjectivesService.h"

#include <gtest/gtest.h>

#include "base/UtcTime.h"
#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "localserver/bulletins.pb.h"
#include "localserver/objectives.pb.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"

namespace localserver {
namespace {

TEST(ObjectivesService, SendsTheRewardsOfExpiredObjectivesByMail) {
    Server server;
    auto& objectives = server.Get<ObjectivesService>();
    const auto sent = server.Players.Run("me", [&](Player& me) {
        // Both objectives expire at once and differ only in whether they were claimable, so the
        // outcome shows which of them earns a mail.
        for (const std::string name : {"missed", "reached"}) {
            zek::assets::objectives::common::Objective objective;
            objective.set_category("daily");
            objective.set_name(name);
            objective.mutable_rewards()->add_entries()->set_i_d("for " + name);
            server.Get<AssetsService>().Put("objectives", name, objective);
            // States are keyed by category and name, joined by a slash.
            auto& state = (*me.State<SavedObjectives>().mutable_states())["daily/" + name];
            state.set_is_claimable(name == "reached");
            *state.mutable_expires_at() = base::ToTimestamp(server.Now());
        }
        // Expired states no longer count as claimable, hence 0. The same call has to send the mail
        // that is read below.
        EXPECT_EQ(objectives.ClaimCategory(me, "daily").num_claimed(), 0);
        std::string rewards;
        for (const auto& mail : me.State<SavedBulletins>().bulletins()) {
            for (const auto& reward : mail.definition().rewards().entries()) {
                rewards += reward.i_d() + " ";
            }
        }
        return rewards;
    });
    // The exact match also fails if "missed" is rewarded or "reached" is rewarded twice.
    EXPECT_EQ(sent, "for reached ");
}

TEST(ObjectivesService, StartsNewAchievementsWithTheProgressOfOlderOnes) {
    Server server;
    auto& assets = server.Get<AssetsService>();
    zek::assets::objectives::client::Category category;
    category.set_name("achievement");
    category.mutable_activation()->set_mode(
        zek::assets::objectives::common::ACTIVATION_MODE_IMMEDIATE);
    assets.Put("objective_categories", "achievement", category);
    const auto add = [&](const std::string& name, int steps) {
        zek::assets::objectives::common::Objective objective;
        objective.set_category("achievement");
        objective.set_name(name);
        objective.set_active(true);
        objective.set_objective_type("wins");
        objective.set_num_steps(steps);
        assets.Put("objectives", name, objective);
    };
    const auto win = [&](const std::string& achievement) {
        return server.Players.Run("me", [&](Player& me) {
            server.Get<ObjectivesService>().Count(me, "wins", [](const auto&) { return 1; });
            // Nothing in this test creates the state, so the service must have issued the
            // objective by now.
            return me.State<SavedObjectives>().states().at(achievement).num_completed_steps();
        });
    };
    add("3 wins", 3);
    win("achievement/3 wins");
    win("achievement/3 wins");
    add("9 wins", 9);
    // Two wins came before this achievement existed: it starts at 2, and this win makes 3.
    EXPECT_EQ(win("achievement/9 wins"), 3);
    // The older achievement is full at 3 steps, but the newer one goes on counting.
    EXPECT_EQ(win("achievement/9 wins"), 4);
}

}  // namespace
}  // namespace localserver
