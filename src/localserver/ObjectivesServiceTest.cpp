#include "localserver/ObjectivesService.h"

#include <gtest/gtest.h>

#include "base/UtcTime.h"
#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "localserver/bulletins.pb.h"
#include "localserver/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"

namespace localserver {
namespace {

TEST(ObjectivesService, SendsTheRewardsOfExpiredObjectivesByMail) {
    Server server;
    auto& objectives = server.Get<ObjectivesService>();
    const auto sent = server.Players.Run("me", [&](Player& me) {
        for (const std::string name : {"missed", "reached"}) {
            zek::assets::objectives::common::Objective objective;
            objective.set_category("daily");
            objective.set_name(name);
            objective.mutable_rewards()->add_entries()->set_i_d("for " + name);
            server.Get<AssetsService>().Put("objectives", name, objective);
            auto& state = (*me.State<SavedObjectives>().mutable_states())["daily/" + name];
            state.set_is_claimable(name == "reached");
            *state.mutable_expires_at() = base::ToTimestamp(server.Now());
        }
        EXPECT_EQ(objectives.ClaimCategory(me, "daily").num_claimed(), 0);
        std::string rewards;
        for (const auto& mail : me.State<SavedBulletins>().bulletins()) {
            for (const auto& reward : mail.definition().rewards().entries()) {
                rewards += reward.i_d() + " ";
            }
        }
        return rewards;
    });
    EXPECT_EQ(sent, "for reached ");
}

}  // namespace
}  // namespace localserver
