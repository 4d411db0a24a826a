/*
 * Tracks the progress of players on objectives that are defined in assets, and pays the rewards.
 * Game events enter through Count, which finds the matching active objectives and passes them to
 * Advance; that updates the state, tells the client and either pays at once or leaves the reward
 * for Claim. Scheduled categories are filled by Issue, while objectives of immediate categories
 * get their state when FindActive first looks for them. The states are part of the saved player
 * data and are reached through Of, which first removes expired ones.
 */
#include "localserver/ObjectivesService.h"

#include <algorithm>

#include "base/Text.h"
#include "base/UtcTime.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/BulletinService.h"
#include "localserver/MissionMessages.h"
#include "localserver/Server.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/assets/fighting/common/objectives/objectives.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/objectives/diagnostic/objectives.methods.h"
#include "zek/services/objectives/game/v1/objectives.methods.h"

namespace localserver {

using namespace zek::assets::objectives::common;
using namespace zek::services::objectives::game::v1;
using namespace zek::services::objectives::diagnostic;
using trov::assets::fighting::common::encounters::FightEncounterResolveData;
using trov::assets::fighting::common::objectives::FightingStatsObjective;

namespace {

// In seconds. Dividing Unix time by it numbers the days in UTC, so a new day begins at midnight
// UTC.
constexpr int64_t day = 24 * 60 * 60;

// Claimable means finished with the reward still waiting, complete means that nothing is left to
// collect. Neither makes further progress.
bool IsOver(const ObjectiveState& state) { return state.is_claimable() || state.is_complete(); }

/// Returns the id of the chain that this objective belongs to, or an empty string.
std::string ParentOf(const std::string& id) {
    // The last separator counts, so chains can be nested: "a/b#2#1" belongs to "a/b#2", which in
    // turn belongs to "a/b".
    const size_t separator = id.rfind('#');
    return separator == std::string::npos ? "" : id.substr(0, separator);
}

// An explicit number of steps wins over the number of links. A chain of 3 links without one needs
// 3 steps, and an objective with neither needs 1.
int32_t StepsOf(const Objective& objective) {
    const int32_t links = objective.multi_objective().sub_objective_i_ds_size();
    return std::max(1, objective.num_steps() > 0 ? objective.num_steps() : links);
}

/// Returns true if both objectives count the same, for example 50 and 200 victories.
bool CountSame(const Objective& a, const Objective& b) {
    // Objectives without a type are never the same, not even as each other, because no common
    // event is known for them.
    return !a.objective_type().empty() && a.objective_type() == b.objective_type() &&
           a.category() == b.category() &&
           a.objective_data().SerializeAsString() == b.objective_data().SerializeAsString();
}

// Sends a copy of the whole state, so call it after the last change.
void Tell(Player& player, const ObjectiveState& state) {
    ObjectivesUpdate update;
    *update.add_objective_states() = state;
    player.Push(update);
}

}  // namespace

ObjectivesService::ObjectivesService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _mails(server.Get<BulletinService>()) {
    // For "obj", the player has 1 as soon as a state exists, whatever its progress. For "objc",
    // the objective must also be finished, so a half-done one gives 0.
    const auto has = [this](Player& player, const Broker::Entry& entry) {
        const auto& states = Of(player).states();
        const auto state = states.find(entry.i_d());
        return state == states.end()    ? 0.
               : entry.type() == "objc" ? static_cast<double>(IsOver(state->second))
                                        : 1.;
    };
    const auto give = [this](Player& player, const Broker::Entry& entry,
                             const Broker::LedgerResult& line) {
        const Definitions all = All();
        const auto objective = all.find(entry.i_d());
        if (objective == all.end() || line.q() < 0) {
            throw BadRequest("this operation isn't supported for the objective " + entry.i_d());
        }
        // Creating the state first makes the objective active even if it was never issued, because
        // FindActive accepts a known state without checking the activation rules.
        auto& state = (*Of(player).mutable_states())[entry.i_d()];
        state.set_objective_i_d(entry.i_d());
        if (entry.type() == "objc" && !IsOver(state)) {
            // Adding the full number of steps finishes the objective from any progress, since
            // Advance caps the sum. Going through Advance also handles the rewards and the parent
            // chain.
            Advance(player, entry.i_d(), StepsOf(*objective->second), all);
        } else {
            Tell(player, state);
        }
    };
    _brokerage.Register({"obj", "objc"}, {.Balance = has, .Apply = give});

    server.Handle(ObjectivesServiceMethods::GetObjectiveStates,
                  [this](const GetObjectiveStatesRequest& request, Player& player) {
                      // Create the states of new objectives, because these may begin with progress.
                      const Definitions all = All();
                      // Called for its side effect; the result isn't needed.
                      for (const auto& [id, objective] : all) FindActive(player, id, all);
                      GetObjectiveStatesResponse reply;
                      const auto& ids = request.objective_i_ds();
                      for (const auto& [id, state] : Of(player).states()) {
                          // A request without ids asks for the states of all objectives.
                          if (ids.empty() || std::ranges::find(ids, id) != ids.end()) {
                              *reply.mutable_update()->add_objective_states() = state;
                          }
                      }
                      return reply;
                  });
    server.Handle(ObjectivesServiceMethods::IssueObjectives, [this](const auto&, Player& player) {
        // These run first, so that Issue works on whatever they have changed.
        for (const auto& f : _beforeIssue) f(player);
        return Issue(player);
    });
    server.Handle(ObjectivesServiceMethods::ClaimObjectives,
                  [this](const ClaimObjectivesRequest& request, Player& player) {
                      std::vector<std::string> ids(request.objective_i_ds().begin(),
                                                   request.objective_i_ds().end());
                      // Without ids, the request claims whatever is claimable. The filter below
                      // matters because Claim throws for an id that has no definition.
                      if (ids.empty()) {
                          // Skip objectives that an update has removed.
                          const Definitions all = All();
                          for (const auto& [id, state] : Of(player).states()) {
                              if (state.is_claimable() && all.contains(id)) ids.push_back(id);
                          }
                      }
                      return Claim(player, ids);
                  });
    server.Handle(ObjectivesServiceMethods::ClaimObjectivesByCategory,
                  [this](const ClaimObjectivesByCategoryRequest& request, Player& player) {
                      return ClaimCategory(player, request.category());
                  });
    HandleDebug(server);
}

void ObjectivesService::HandleDebug(Server& server) {
    server.Handle(DebugObjectivesServiceMethods::DebugSetObjectiveToClaimable,
                  [this](const DebugSetObjectiveToClaimableRequest& request, Player& player) {
                      const std::string& id = request.objective_key();
                      if (!All().contains(id))
                          throw BadRequest("there is no such objective: " + id);
                      // Works for objectives that were never issued, too. The completed steps stay
                      // as they are; the flags alone decide whether Claim accepts it.
                      auto& state = (*Of(player).mutable_states())[id];
                      state.set_objective_i_d(id);
                      state.set_is_claimable(true);
                      state.set_is_complete(false);
                      Tell(player, state);
                      return DebugSetObjectiveToClaimableResponse();
                  });
    server.Handle(DebugObjectivesServiceMethods::DebugResetCategory,
                  [this](const DebugResetCategoryRequest& request, Player& player) {
                      BeginAnew(player, request.category());
                      return DebugResetCategoryResponse();
                  });
}

// Resets a category and returns the rewards that were earned but not collected. They are not paid
// here, so the caller has to deal with them.
ObjectivesService::Entries ObjectivesService::BeginAnew(Player& player,
                                                        const std::string& category) {
    SavedObjectives& saved = Of(player);
    const Definitions all = All();
    Entries unclaimed;
    DeletedObjectives deleted;
    for (const auto& [id, objective] : all) {
        if (objective->category() != category) continue;
        const auto state = saved.mutable_states()->find(id);
        if (state == saved.mutable_states()->end()) continue;
        if (state->second.is_claimable()) unclaimed.MergeFrom(objective->rewards());
        saved.mutable_states()->erase(state);
        deleted.add_objective_i_ds(id);
    }
    // Without this time, the next Issue fills the category immediately instead of waiting for the
    // next day.
    saved.mutable_next_issue_at()->erase(category);
    player.Push(deleted);
    // Clients hide deleted objectives, but those that needn't be issued are active again.
    ObjectivesUpdate active;
    // By now the category's defined states are all erased, so FindActive finds no progress to
    // carry over from a similar objective and starts at 0.
    for (const std::string& id : deleted.objective_i_ds()) {
        if (const auto* const state = FindActive(player, id, all)) {
            *active.add_objective_states() = *state;
        }
    }
    if (!active.objective_states().empty()) player.Push(active);
    return unclaimed;
}

// Builds the ids from category, optional group and name: "daily", "easy" and "win" give
// "daily/easy/win", or "daily/win" without the group. If two assets yield the same id, the later
// one wins. The map is built anew on each call, so methods pass it on to each other.
ObjectivesService::Definitions ObjectivesService::All() const {
    Definitions all;
    for (const auto& [assetId, objective] : _assets.All<Objective>()) {
        const std::string group = objective->group().empty() ? "" : objective->group() + "/";
        all[objective->category() + "/" + group + objective->name()] = objective;
    }
    return all;
}

// Any call can erase expired states, so don't hold a pointer to a state across it. The client is
// told about the removal, and earned rewards are mailed.
SavedObjectives& ObjectivesService::Of(Player& player) {
    auto& saved = player.State<SavedObjectives>();
    DeletedObjectives expired;
    Entries unclaimed;
    for (const auto& [id, state] : saved.states()) {
        // A state that expires exactly now is already expired.
        if (!state.has_expires_at() || base::ToUtcTime(state.expires_at()) > _server.Now())
            continue;
        expired.add_objective_i_ds(id);
        // Unfinished objectives expire without any reward.
        if (!state.is_claimable()) continue;
        const Definitions all = All();
        const auto objective = all.find(id);
        if (objective != all.end()) unclaimed.MergeFrom(objective->second->rewards());
    }
    // Erased after the loop, because erasing inside it would invalidate the iteration. It also
    // comes before the mail, so that another call can't find the same rewards again.
    for (const auto& id : expired.objective_i_ds()) saved.mutable_states()->erase(id);
    if (!expired.objective_i_ds().empty()) player.Push(expired);
    SendUnclaimed(player, unclaimed);
    return saved;
}

void ObjectivesService::SendUnclaimed(Player& player, const Entries& rewards) {
    if (rewards.entries().empty()) return;
    BulletinService::Bulletin mail;
    mail.mutable_definition()->set_subtemplate_i_d("unclaimed-objectives");
    *mail.mutable_definition()->mutable_rewards() = rewards;
    // The call alone marks the empty state as present in the message.
    mail.mutable_state();
    _mails.Send(player, mail);
}

IssueObjectivesResponse ObjectivesService::Issue(Player& player) {
    IssueObjectivesResponse reply;
    const Definitions all = All();
    for (const auto& [assetId, category] : _assets.All<Category>()) {
        const auto mode = category->activation().mode();
        // Immediate categories are left out, because FindActive activates their objectives without
        // issuing.
        if (mode == ACTIVATION_MODE_SCHEDULED_BANKED ||
            mode == ACTIVATION_MODE_SCHEDULED_ROTATION) {
            IssueCategory(player, *category, all, reply);
        }
    }
    // Also push the new objectives, because the reply may arrive before the push that deletes an
    // expired objective with the same id.
    if (reply.has_update()) player.Push(reply.update());
    return reply;
}

// Fills the free slots of a category at most once per UTC day. A banked category keeps its
// unfinished objectives and replaces completed ones, while a rotation starts over with a new set.
void ObjectivesService::IssueCategory(Player& player, const Category& category,
                                      const Definitions& all, IssueObjectivesResponse& reply) {
    const base::UtcTime now = _server.Now();
    // For example, 200,000 seconds fall on day 2, and the next issue is at 3 * 86,400 = 259,200.
    const int64_t today = now.UnixSeconds() / day;
    const base::UtcTime tomorrow = base::UtcTime::FromUnix((today + 1) * day);
    SavedObjectives& saved = Of(player);
    // A category that was never issued gets an empty timestamp here, which is 1970 and therefore
    // due.
    auto& next = (*saved.mutable_next_issue_at())[category.name()];
    auto& told = *reply.add_categories();
    told.set_name(category.name());
    // The client learns the next time even if nothing is issued now.
    if (base::ToUtcTime(next) > now) {
        *told.mutable_next_issue_at() = next;
        return;
    }
    next = base::ToTimestamp(tomorrow);
    *told.mutable_next_issue_at() = next;

    const bool isRotation = category.activation().mode() == ACTIVATION_MODE_SCHEDULED_ROTATION;
    auto& states = *saved.mutable_states();
    std::vector<std::string> ids;
    int free = category.activation().active_slot_count();
    for (const auto& [id, objective] : all) {
        // Links of a chain take no slot; they become active through their chain.
        if (objective->category() != category.name() || !ParentOf(id).empty()) continue;
        ids.push_back(id);
        const auto state = states.find(id);
        if (state == states.end()) continue;
        // An objective that is claimable but not yet claimed isn't complete, so in a banked
        // category it still occupies its slot. Rotated objectives expire when the category is due
        // again, so Of has usually removed them already.
        if (isRotation || state->second.is_complete()) {
            states.erase(state);
        } else {
            --free;
        }
    }
    // The day alone sets the start, so players share the same rotation. With 3 slots and 10
    // objectives, day 100 starts at 300 % 10 = 0 and takes 0 to 2, and day 101 takes 3 to 5. A
    // banked category moves its start by one a day.
    const size_t first = isRotation ? today * category.activation().active_slot_count() : today;
    // Tries each id at most once. If there are none, the loop doesn't run, which also avoids the
    // modulo by zero. The free count may be negative if the player holds more than the slots
    // allow.
    for (size_t i = 0; i < ids.size() && free > 0; ++i) {
        const std::string& id = ids[(first + i) % ids.size()];
        if (states.contains(id)) continue;
        ObjectiveState& state = states[id];
        state.set_objective_i_d(id);
        if (isRotation) *state.mutable_expires_at() = next;
        *reply.mutable_update()->add_objective_states() = state;
        --free;
    }
}

// Returns the state if the objective can still make progress, otherwise null. It creates a missing
// state when the objective is active without being issued, so even a mere lookup can change the
// player.
ObjectiveState* ObjectivesService::FindActive(Player& player, const std::string& id,
                                              const Definitions& all) {
    const auto objective = all.find(id);
    if (objective == all.end()) return nullptr;
    auto& states = *Of(player).mutable_states();
    const auto known = states.find(id);
    // A known state is enough. This is how issued objectives count, although their category isn't
    // immediate.
    if (known != states.end()) return IsOver(known->second) ? nullptr : &known->second;

    int32_t stepsBefore = 0;
    if (const std::string parent = ParentOf(id); !parent.empty()) {
        // A link is active only while its chain is. The recursion creates the state of the chain
        // if needed and climbs through nested chains.
        const ObjectiveState* const chain = FindActive(player, parent, all);
        if (!chain) return nullptr;
        // In an ordered chain, only the next objective is active.
        if (all.at(parent)->multi_objective().ordered() &&
            id != parent + "#" + std::to_string(chain->num_completed_steps() + 1)) {
            // With 2 links done, only the link ending in "#3" gets past this check.
            return nullptr;
        }
    } else {
        const auto category = _assets.All<Category>();
        const auto own = std::ranges::find_if(category, [&](const auto& each) {
            return each.second->name() == objective->second->category();
        });
        if (!objective->second->active() || own == category.end() ||
            own->second->activation().mode() != ACTIVATION_MODE_IMMEDIATE) {
            return nullptr;
        }
        // A new objective inherits the progress of those that count the same: if 30 of 50
        // victories are done, one for 200 starts at 30. It takes the maximum and not the sum,
        // because the same victory counted for each of them.
        for (const auto& [otherId, other] : all) {
            const auto counted = states.find(otherId);
            if (counted != states.end() && CountSame(*objective->second, *other)) {
                stepsBefore = std::max(stepsBefore, counted->second.num_completed_steps());
            }
        }
    }
    ObjectiveState& state = states[id];
    state.set_objective_i_d(id);
    state.set_num_completed_steps(stepsBefore);
    return &state;
}

// Reports one event. The callback reads an objective's data and returns how many steps the event
// is worth, with 0 or less for none.
void ObjectivesService::Count(Player& player, const std::string& type,
                              const std::function<int32_t(const Any& data)>& stepsFor) {
    const Definitions all = All();
    // Find the active objectives first, so that one event can't advance a chain by more than one
    // objective.
    std::vector<std::pair<std::string, int32_t>> counting;
    for (const auto& [id, objective] : all) {
        if (objective->objective_type() != type) continue;
        // Asked before FindActive, so that an event doesn't create states for objectives that it
        // doesn't advance.
        const int32_t steps = stepsFor(objective->objective_data().data());
        if (steps > 0 && FindActive(player, id, all)) counting.emplace_back(id, steps);
    }
    // Advance looks up the state again, because an earlier round may have finished this objective,
    // for example through a reward.
    for (const auto& [id, steps] : counting) Advance(player, id, steps, all);
}

void ObjectivesService::CountFight(Player& player, const FightEncounterResolveData& report) {
    const auto& stats = report.left().stats().fields();
    Count(player, "fighting:stats", [&stats](const Any& data) {
        const auto goal = UnpackAny<FightingStatsObjective>(data);
        // Data of another kind is worth no steps.
        if (!goal) return 0;
        double sum = 0;
        for (const std::string& name : goal->stats()) {
            const auto stat = stats.find(name);
            if (stat != stats.end()) sum += stat->second.number_value();
        }
        constexpr double most = 1'000'000;  // the report comes from the client
        // Fractions are dropped after summing, so 2.5 and 1 give 3 steps. A negative sum or NaN
        // gives 0, and the cap keeps the conversion within the range of the integer.
        return sum > 0 ? static_cast<int32_t>(std::min(sum, most)) : 0;
    });
}

// Adds steps to an active objective and does nothing for others. Finishing a link also adds one
// step to its chain, which may finish in turn.
void ObjectivesService::Advance(Player& player, const std::string& id, int32_t steps,
                                const Definitions& all) {
    ObjectiveState* const state = FindActive(player, id, all);
    if (!state) return;
    const Objective& objective = *all.at(id);
    const int32_t needed = StepsOf(objective);
    // Surplus steps are lost: 48 + 5 of 50 gives 50.
    state->set_num_completed_steps(std::min(state->num_completed_steps() + steps, needed));
    const bool isDone = state->num_completed_steps() == needed;
    // Without rewards, or with automatic payment, the objective skips the claimable phase and is
    // complete at once.
    const bool isPaidLater = !objective.rewards().entries().empty() && !objective.auto_claim();
    state->set_is_claimable(isDone && isPaidLater);
    state->set_is_complete(isDone && !isPaidLater);
    Tell(player, *state);
    if (!isDone) return;
    // Paid after the state is complete, because the rewards may include objectives and lead back
    // here. The finished state then prevents a second payment.
    if (objective.auto_claim()) _brokerage.Give(player, objective.rewards());
    // The chain moves on when the link is finished, even if its reward hasn't been claimed yet.
    if (const std::string parent = ParentOf(id); !parent.empty()) Advance(player, parent, 1, all);
}

ClaimObjectivesResponse ObjectivesService::ClaimCategory(Player& player,
                                                         const std::string& category) {
    std::vector<std::string> ids;
    const auto& states = Of(player).states();
    for (const auto& [id, objective] : All()) {
        const auto state = states.find(id);
        // These are the conditions that Claim checks, since it throws for an objective that
        // doesn't meet them.
        if (objective->category() == category && state != states.end() &&
            state->second.is_claimable()) {
            ids.push_back(id);
        }
    }
    return Claim(player, ids);
}

ClaimObjectivesResponse ObjectivesService::Claim(Player& player,
                                                 const std::vector<std::string>& ids) {
    ClaimObjectivesResponse reply;
    const Definitions all = All();
    BrokerageService::Entries rewards;
    for (const std::string& id : ids) {
        auto& states = *Of(player).mutable_states();
        const auto state = states.find(id);
        const auto objective = all.find(id);
        // An id that occurs twice in the request also ends here, because its first occurrence has
        // cleared the flag.
        if (state == states.end() || !state->second.is_claimable() || objective == all.end()) {
            throw BadRequest("this objective can't be claimed: " + id);
        }
        state->second.set_is_claimable(false);
        state->second.set_is_complete(true);
        *reply.mutable_update()->add_objective_states() = state->second;
        // Merging appends the entries, so the rewards of several objectives are paid in a single
        // exchange with one result for the reply.
        rewards.MergeFrom(objective->second->rewards());
        Broker::Entry& claim = *rewards.add_entries();
        claim.set_type("objclaim");
        claim.set_i_d(id);
        claim.set_quantity("1");
    }
    reply.set_num_claimed(static_cast<int32_t>(ids.size()));
    // With nothing to claim, the reply just reports 0, and there is no push and no exchange.
    if (ids.empty()) return reply;
    // Also push the new states, because pushes of earlier states may arrive after the reply.
    player.Push(reply.update());
    *reply.mutable_exchange_result() = _brokerage.Give(player, rewards);
    return reply;
}

}  // namespace localserver
