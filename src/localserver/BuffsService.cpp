/*
 * Turns buff templates from the assets into active buffs of a player, and lets those buffs raise
 * what the brokerage gives. Activation can come from a brokerage entry or a debug request; both
 * paths build a changed copy of the player's buffs and hand it to Set, which stores and pushes it.
 * Expired buffs aren't deleted when their time is up: Unexpired filters them out when a bonus is
 * computed. MakeRoom limits how many buffs of a stack group a target can collect.
 */
#include "localserver/BuffsService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/MissionMessages.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/brokerage/common/buffs/buffs.pb.h"
#include "zek/assets/buffs/common/buffs.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/buffs/common/errors.pb.h"
#include "zek/services/buffs/diagnostic/buffs.methods.h"
#include "zek/services/buffs/game/v1/buffs.methods.h"

namespace localserver {

using namespace zek::assets::brokerage::common::buffs;
using namespace zek::assets::buffs::common;
using namespace zek::services::buffs::diagnostic;
using namespace zek::services::buffs::game::v1;
using zek::services::buffs::common::ActivateBuffsError;
using zek::services::buffs::common::BuffDuration;

BuffsService::BuffsService(Server& server) : _server(server), _assets(server.Get<AssetsService>()) {
    auto& brokerage = server.Get<BrokerageService>();
    // The balance is 0 because such an entry takes effect at once and leaves nothing to own. The
    // target is a default one, as the buffs apply to the player as a whole.
    brokerage.Register({"ab"}, {.Balance = [](Player&, const auto&) { return 0.0; },
                                .Apply = [this](Player& player, const Broker::Entry& entry,
                                                auto&) { Activate(player, entry.i_d(), {}); }});
    brokerage.SetBonus([this](Player& player, const Broker::Entry& entry) {
        double bonus = 0;
        // The bonuses of several buffs are summed, not compounded: two multiplicative buffs of 0.5
        // on a quantity of 10 add 5 + 5 = 10.
        for (const ActiveBuff* const active : Unexpired(player)) {
            const auto buff =
                UnpackAny<BrokerageBuff>(active->buff_instance().buff_data().type_data().data());
            // Buffs can carry data of other types. Unpacking then yields nothing, and the buff
            // doesn't count towards the bonus.
            if (buff) {
                bonus += BonusOf(*buff, buff->fixed_value().value(), entry, QuantityOf(entry));
            }
        }
        return bonus;
    });

    server.Handle(BuffsServiceMethods::GetActiveBuffs, [](const auto&, Player& player) {
        GetActiveBuffsResponse response;
        *response.mutable_active_buffs() = player.State<ActiveBuffs>();
        return response;
    });

    server.Handle(DebugBuffsServiceMethods::DebugActivateBuffs,
                  [this](const DebugActivateBuffsRequest& request, Player& player) {
                      Activate(player, request.activatable_buff_templates_container_i_d(),
                               request.buff_target());
                      DebugActivateBuffsResponse response;
                      *response.mutable_active_buffs() = player.State<ActiveBuffs>();
                      return response;
                  });
    server.Handle(DebugBuffsServiceMethods::DebugDeactivateBuffs,
                  [this](const DebugDeactivateBuffsRequest& request, Player& player) {
                      // Edits a copy, so that the stored buffs change in one go in Set. Ids that
                      // match no buff have no effect, but the list is pushed regardless.
                      ActiveBuffs buffs = player.State<ActiveBuffs>();
                      auto& all = *buffs.mutable_activated_buff_instances();
                      const auto isNamed = [&](const auto& buff) {
                          const auto& ids = request.buff_instance_i_ds();
                          return std::ranges::find(ids, buff.buff_instance().instance_i_d()) !=
                                 ids.end();
                      };
                      all.erase(std::remove_if(all.begin(), all.end(), isNamed), all.end());
                      Set(player, buffs);

                      DebugDeactivateBuffsResponse response;
                      *response.mutable_active_buffs() = buffs;
                      return response;
                  });
}

void BuffsService::Activate(Player& player, const std::string& containerID, const Target& target) {
    // Used for a missing container as well as for a missing template within it. The error carries
    // an ActivateBuffsError as its detail.
    const auto unknown = [](const std::string& id) {
        return Error(grpc::StatusCode::NOT_FOUND, "there are no such buffs: " + id)
            .With(ActivateBuffsError());
    };
    const auto container = _assets.Find<ActivatableBuffTemplatesContainer>(containerID);
    if (!container) throw unknown(containerID);
    BuffDuration lasts;
    if (container->has_duration()) {
        // The number and its unit are joined into one text for ParseSpan; a value of 2 with the
        // type "h" would become "2h". The end time is computed once, so the buffs of one container
        // expire together.
        const base::Ticks span =
            ParseSpan(std::to_string(container->duration().value()) + container->duration().type());
        *lasts.mutable_time()->mutable_end_time() = base::ToTimestamp(_server.Now() + span);
    } else {
        lasts.mutable_endless();
    }
    ActiveBuffs buffs = player.State<ActiveBuffs>();
    // Runs before the new buffs are appended, so that it can't remove buffs of this same
    // activation.
    MakeRoom(buffs, target.i_d(), container->stack_group_i_d());
    for (const std::string& id : container->template_i_ds()) {
        const auto buff = _assets.Find<BuffTemplate>(id, player.State<Account>().language());
        // The buffs were collected in a copy, so a missing template in the middle of the container
        // leaves the player's stored buffs as they were.
        if (!buff) throw unknown(id);
        auto& active = *buffs.add_activated_buff_instances();
        BuffInstance& instance = *active.mutable_buff_instance();
        instance.set_template_i_d(buff->template_i_d());
        // The template's id may occur in several active buffs. This fresh id tells the instances
        // apart, and deactivation refers to it.
        instance.set_instance_i_d(base::NewGuid());
        *instance.mutable_presentable() = buff->presentable();
        *instance.mutable_presentables() = buff->presentables();
        instance.set_is_visible(buff->is_visible());
        instance.set_origin(buff->origin());
        *instance.mutable_buff_data() = buff->buff_data();
        active.set_target_i_d(target.i_d());
        active.set_target_type(target.type());
        *active.mutable_target_extras() = target.extras();
        *active.mutable_activation_time() = base::ToTimestamp(_server.Now());
        *active.mutable_duration() = lasts;
        active.set_stack_group_i_d(container->stack_group_i_d());
    }
    Set(player, buffs);
}

std::vector<const BuffsService::ActiveBuff*> BuffsService::Unexpired(Player& player) const {
    std::vector<const ActiveBuff*> buffs;
    for (const ActiveBuff& buff : player.State<ActiveBuffs>().activated_buff_instances()) {
        const BuffDuration& lasts = buff.duration();
        // A buff whose end time equals the current time counts as expired. Endless buffs have no
        // time set and pass.
        if (lasts.has_time() && base::ToUtcTime(lasts.time().end_time()) <= _server.Now()) continue;
        buffs.push_back(&buff);
    }
    return buffs;
}

/// Removes the oldest buffs of the target's stack group if no more may be active at a time.
void BuffsService::MakeRoom(ActiveBuffs& buffs, const std::string& target,
                            const std::string& stackGroup) const {
    const auto group = _assets.Find<StackGroup>(stackGroup);
    // Without a known stack group there is no limit.
    if (!group) return;
    auto& all = *buffs.mutable_activated_buff_instances();
    const auto isInGroup = [&](const auto& buff) {
        return buff.stack_group_i_d() == stackGroup && buff.target_i_d() == target;
    };
    // Stops one below the limit to leave a place for the newcomer: with a stack count of 3 and 3
    // active buffs, one is removed and 2 remain. A stack count below 1 is treated as 1, which also
    // keeps the count above 0 inside the loop, so the search there finds a buff.
    for (auto count = std::ranges::count_if(all, isInGroup);
         count >= std::max<int64_t>(group->stack_count(), 1); --count) {
        // New buffs are appended at the end, so the first match is the oldest.
        all.erase(std::ranges::find_if(all, isInGroup));
    }
}

void BuffsService::Set(Player& player, const ActiveBuffs& buffs) {
    player.State<ActiveBuffs>() = buffs;
    player.Push(buffs);
}

/// The filters in the config data only list types and ids.
double BonusOf(const BrokerageBuff& buff, int64_t value, const Broker::Entry& entry,
               double quantity) {
    // An empty list in the filter admits everything. If both lists are filled, the entry must
    // match both.
    const auto& types = buff.filter().types();
    const auto& ids = buff.filter().valid_i_ds().i_ds();
    if ((!types.empty() && !Has(types, entry.type())) || (!ids.empty() && !Has(ids, entry.i_d()))) {
        return 0;
    }
    // The value has 16 fractional bits, so 65536 stands for 1. A value of 16384 is 0.25: as a
    // multiplicative buff it adds 10 to a quantity of 40, otherwise it adds 0.25 whatever the
    // quantity.
    const double amount = static_cast<double>(value) / (1 << 16);
    return buff.value_type() == BROKERAGE_BUFF_VALUE_TYPE_MULTIPLICATIVE ? amount * quantity
                                                                         : amount;
}

}  // namespace localserver
