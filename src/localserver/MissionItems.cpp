/*
 * Applies the items that players use during a mission, by registering two brokers with the
 * brokerage. Heals and revives change the health that the missions service keeps for the team
 * between fights. Boosts are activated in the buffs service with the mission as their target,
 * which is how they are later found again, to be added to a team or removed.
 */
#include "localserver/MissionItems.h"

#include <algorithm>
#include <cmath>

#include "localserver/BrokerageService.h"
#include "localserver/BuffsService.h"
#include "localserver/FightSetups.h"
#include "localserver/MissionsService.h"
#include "localserver/Server.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/buffs/common/buffs.pb.h"
#include "zek/services/buffs/common/buffs.pb.h"
#include "zek/services/buffs/diagnostic/buffs.pb.h"

namespace localserver {

using trov::assets::fighting::common::encounters::FightMissionData;
using trov::assets::fighting::common::encounters::FightResolveCharacter;
using zek::services::buffs::common::ActiveBuffs;

namespace {

// One in fixed point with 16 fractional bits. As a health value it means full health, so half
// health is 32768.
constexpr int64_t Whole = 1 << 16;

std::string TextOf(const Broker::Entry& entry, const std::string& key) {
    const auto* const extra = ExtraOf(entry, key);
    return extra ? extra->string_value() : "";
}

// Sets up a team of just this hero, so that the bonus health is included, and converts the sum
// from fixed point to a plain number.
double MaxHealth(FightSetups& fights, Player& player, const std::string& hero) {
    const auto team = fights.TeamOf(player, {&hero, 1});
    const auto& health = team.main().stats().health();
    return static_cast<double>(health.base().value() + health.bonus().value()) / Whole;
}

void Heal(MissionsService& missions, FightSetups& fights, Player& player,
          const Broker::Entry& entry) {
    const std::string mission = TextOf(entry, "mid"), id = TextOf(entry, "cid");
    const bool revives = entry.type() == "fcra";
    missions.CheckIsIn(player, mission);
    FightMissionData data = missions.FightsOn(player, mission);
    bool isUsed = false;
    for (FightResolveCharacter& hero : *data.mutable_team_characters()) {
        // A hero without a health value hasn't been hurt yet and counts as having full health.
        const int64_t health = hero.has_health() ? hero.health().value() : Whole;
        // "fmh" goes to the whole team, the other types only to the hero named in "cid". Revives
        // work only on heroes without health, heals only on those who have some left.
        if ((entry.type() != "fmh" && hero.character() != id) || (health <= 0) != revives) continue;
        // The quantity becomes a share of full health. For "fcra" and "fcha" it is in health
        // points, so 500 of 2000 gives 0.25, stored as 16384. For the others it is a share
        // already, or a percentage if above 1, so 30 becomes 0.3.
        double share = QuantityOf(entry);
        if (revives || entry.type() == "fcha") {
            share /= MaxHealth(fights, player, hero.character());
        } else if (share > 1) {
            share /= 100;
        }
        // Round up, so that a hero who is revived with 500 health doesn't have 499.
        hero.mutable_health()->set_value(
            std::min(Whole, health + static_cast<int64_t>(std::ceil(share * Whole))));
        isUsed = true;
    }
    // This comes before the state is stored, so an item without effect changes nothing in the
    // mission.
    if (!isUsed) throw BadRequest("this item has no effect on the hero: " + id);
    missions.SetFightsOn(player, mission, data);
}

void Boost(MissionsService& missions, BuffsService& buffs, Player& player,
           const Broker::Entry& entry) {
    BuffsService::Target mission;
    mission.set_type("mission");
    mission.set_i_d(TextOf(entry, "mid"));
    // Must come before the activation, so that no boost starts for a mission the player isn't in.
    missions.CheckIsIn(player, mission.i_d());
    buffs.Activate(player, entry.i_d(), mission);
}

auto IsOn(const std::string& missionID) {
    // The id is captured by reference, so the string must outlive the returned predicate.
    return [&missionID](const auto& buff) {
        return buff.target_type() == "mission" && buff.target_i_d() == missionID;
    };
}

}  // namespace

void MissionItems::Register(Server& server, MissionsService& missions) {
    auto& brokerage = server.Get<BrokerageService>();
    auto& fights = server.Get<FightSetups>();
    // These items take effect at once and aren't held, so their balance is always 0.
    const auto none = [](Player&, const Broker::Entry&) -> double { return 0; };
    brokerage.Register(
        {"fmh", "fch", "fcha", "fcra"},
        {.Balance = none,
         .Apply = [&missions, &fights](Player& player, const Broker::Entry& entry, auto&) {
             Heal(missions, fights, player, entry);
         }});
    auto& buffs = server.Get<BuffsService>();
    brokerage.Register(
        {"mab"}, {.Balance = none,
                  .Apply = [&missions, &buffs](Player& player, const Broker::Entry& entry, auto&) {
                      Boost(missions, buffs, player, entry);
                  }});
}

void MissionItems::AddBoosts(Player& player, const std::string& missionID,
                             zek::assets::buffs::common::BuffInstancesContainer& buffs) {
    for (const auto& active : player.State<ActiveBuffs>().activated_buff_instances()) {
        if (IsOn(missionID)(active)) *buffs.add_buffs() = active.buff_instance();
    }
}

void MissionItems::EndBoosts(Player& player, const std::string& missionID) {
    auto& buffs = player.State<ActiveBuffs>();
    auto& all = *buffs.mutable_activated_buff_instances();
    const auto over = std::remove_if(all.begin(), all.end(), IsOn(missionID));
    // Without a boost to end there is nothing to tell the client.
    if (over == all.end()) return;
    all.erase(over, all.end());
    player.Push(buffs);
}

}  // namespace localserver
