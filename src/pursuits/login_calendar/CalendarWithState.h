#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "economy/brokerage/BrokerageEntry.h"
#include "platform/assets/StandardPresentables.h"
#include "platform/statestore/StandardEntityConnector.h"
#include "pursuits/assets/login_calendar/client/login_calendar.fwd.h"
#include "pursuits/services/login_calendar/game/v1/login_calendar.fwd.h"

namespace pursuits {

struct DayWithState {
    int32_t Day = 0;
    bool Milestone = false;
    bool Claimed = false;
    economy::BrokerageListPtr Reward;  ///< null if there is none
};

/// A calendar and the player's progress in it. Immutable: each change creates a new object.
class CalendarWithState : public platform::INameDescriptionIcon {
public:
    using Calendar = assets::login_calendar::client::Calendar;
    using CalendarState = services::login_calendar::game::v1::CalendarState;
    using PlayerView = services::login_calendar::game::v1::PlayerView;

    CalendarWithState(std::shared_ptr<const Calendar> asset,
                      std::shared_ptr<const CalendarState> state);

    const std::string& CalendarID() const;
    std::string Name() const override;
    std::string Description() const override;
    std::string Icon() const override;

    /// An empty message if the server hasn't sent any.
    const PlayerView& Player() const;
    bool CanClaimToday() const;
    bool RepairAvailable() const;
    int32_t CurrentDay() const;

    const std::shared_ptr<const Calendar> Asset;
    const std::shared_ptr<const CalendarState> State;
    const std::vector<DayWithState> Days;  ///< in the order of the config data
};

/// Connects calendars to a member of a store's state.
template <class TRootState>
class Calendars : public platform::StandardEntityConnector<TRootState, CalendarWithState> {
public:
    explicit Calendars(platform::EntityState<std::string, CalendarWithState> TRootState::*slice)
        : platform::StandardEntityConnector<TRootState, CalendarWithState>(
              slice, [](const CalendarWithState& calendar) { return calendar.CalendarID(); }) {}
};

}  // namespace pursuits
