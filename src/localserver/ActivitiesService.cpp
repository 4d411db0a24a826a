/*
 * Keeps the list of a player's running activities and lets the broker treat an activity as
 * something a player has or doesn't have. Exchanges start and end activities through the
 * registered functions, and other services can call Start and End directly. Each real change
 * alters the stored list first and is then pushed to the player. An activity is identified by its
 * category and id together.
 */
#include "localserver/ActivitiesService.h"

#include <algorithm>

#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "player/services/activities/common/activities.pb.h"
#include "player/services/activities/game/v1/activities.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace player::services::activities::common;
using namespace player::services::activities::game::v1;

namespace {

// An entry names only the id, so the category has to come with its extra data. A value that isn't
// a string reads as an empty category.
std::string CategoryOf(const Broker::Entry& entry) {
    const auto* const category = ExtraOf(entry, "cat");
    if (!category) throw BadRequest("the activity has no category");
    return category->string_value();
}

// The iterator points into the stored list and is valid only until that list changes.
auto Find(Player& player, const std::string& category, const std::string& id) {
    auto& running = *player.State<GetActivitiesResponse>().mutable_activities();
    return std::ranges::find_if(running, [&](const ActivityInfo& info) {
        return info.category() == category && info.activity_i_d() == id;
    });
}

bool IsRunning(Player& player, const std::string& category, const std::string& id) {
    return Find(player, category, id) != player.State<GetActivitiesResponse>().activities().end();
}

void Push(Player& player, const std::string& category, const std::string& id,
          ActivityStateChange change) {
    ActivityNotification push;
    push.set_category(category);
    push.set_activity_i_d(id);
    push.set_state_change(change);
    player.Push(push);
}

}  // namespace

ActivitiesService::ActivitiesService(Server& server) {
    // The balance is 1 for a running activity and 0 otherwise. A positive quantity in the ledger
    // starts the activity, whatever its size; zero or less ends it.
    server.Get<BrokerageService>().Register(
        {"pab"},
        {.Balance = [](Player& player, const Broker::Entry& entry) -> double {
             return IsRunning(player, CategoryOf(entry), entry.i_d());
         },
         .Apply =
             [this](Player& player, const Broker::Entry& entry, const Broker::LedgerResult& line) {
                 if (line.q() > 0) {
                     Start(player, CategoryOf(entry), entry.i_d());
                 } else {
                     End(player, CategoryOf(entry), entry.i_d());
                 }
             }});
    server.Handle(ActivitiesServiceMethods::GetActivities, [](const auto&, Player& player) {
        return player.State<GetActivitiesResponse>();
    });
}

void ActivitiesService::Start(Player& player, const std::string& category, const std::string& id) {
    // Starting twice adds no second entry and sends no second push.
    if (IsRunning(player, category, id)) return;
    auto& activity = *player.State<GetActivitiesResponse>().add_activities();
    activity.set_category(category);
    activity.set_activity_i_d(id);
    Push(player, category, id, ACTIVITY_STATE_CHANGE_STARTED);
}

void ActivitiesService::End(Player& player, const std::string& category, const std::string& id) {
    // Without this check, the erase below would get the end of the list.
    if (!IsRunning(player, category, id)) return;
    player.State<GetActivitiesResponse>().mutable_activities()->erase(Find(player, category, id));
    Push(player, category, id, ACTIVITY_STATE_CHANGE_ENDED);
}

void ActivitiesService::End(Player& player, const std::string& id) {
    // A copy, because End erases from the stored list during the loop. It also keeps the category
    // alive, which End still needs for its push after the erase.
    const auto running = player.State<GetActivitiesResponse>().activities();
    for (const ActivityInfo& info : running) {
        // The same id may run in several categories, and each of them is ended with its own push.
        if (info.activity_i_d() == id) End(player, info.category(), id);
    }
}

}  // namespace localserver
