/*
 * Joins the definition of a login calendar with the player's state. The list of days is built once
 * in the constructor, while the other values are read from the two messages on each call. Both
 * messages are shared and kept alive by this object.
 */
#include "pursuits/login_calendar/CalendarWithState.h"

#include <algorithm>

#include "pursuits/assets/login_calendar/client/login_calendar.pb.h"
#include "pursuits/services/login_calendar/game/v1/login_calendar.pb.h"

namespace pursuits {

namespace {

std::vector<DayWithState> DaysOf(const std::shared_ptr<const CalendarWithState::Calendar>& asset,
                                 const CalendarWithState::CalendarState& state) {
    const auto& claimed = state.player().claimed_days();
    std::vector<DayWithState> days;
    for (const auto& slot : asset->days()) {
        using economy::BrokerageListAsset;
        // A day counts as claimed if its number is in the player's list, whatever its position in
        // the calendar.
        days.push_back({.Day = slot.day(),
                        .Milestone = slot.milestone(),
                        .Claimed = std::ranges::find(claimed, slot.day()) != claimed.end()});
        // Days without a reward keep a null pointer.
        if (slot.has_reward()) {
            days.back().Reward = std::make_shared<const BrokerageListAsset>(
                std::shared_ptr<const BrokerageListAsset::Message>(asset, &slot.reward()));
        }
    }
    return days;
}

}  // namespace

// Days are built from the members, since the parameters have been moved from. Asset and State must
// therefore be declared before Days, and neither may be null.
CalendarWithState::CalendarWithState(std::shared_ptr<const Calendar> asset,
                                     std::shared_ptr<const CalendarState> state)
    : Asset(std::move(asset)), State(std::move(state)), Days(DaysOf(Asset, *State)) {}

const std::string& CalendarWithState::CalendarID() const { return Asset->i_d(); }

std::string CalendarWithState::Name() const {
    return zek::assets::presentables::common::presentables::Name(Asset->presentable());
}

std::string CalendarWithState::Description() const {
    return zek::assets::presentables::common::presentables::Description(Asset->presentable());
}

std::string CalendarWithState::Icon() const { return Asset->presentable().icon(); }

const CalendarWithState::PlayerView& CalendarWithState::Player() const { return State->player(); }

// Taken from the state as it was sent, not worked out from the days.
bool CalendarWithState::CanClaimToday() const { return Player().can_claim_today(); }

bool CalendarWithState::RepairAvailable() const { return Player().repair_available(); }

int32_t CalendarWithState::CurrentDay() const { return Player().current_day(); }

}  // namespace pursuits
