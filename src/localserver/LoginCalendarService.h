#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "localserver/pursuits.pb.h"
#include "pursuits/assets/login_calendar/client/login_calendar.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class Server;

/// Manages the players' login calendars. One reward can be claimed per day (UTC). A day without a
/// claim doesn't advance the calendar, but breaks the streak, which can be repaired for some days.
/// Shields are not supported.
class LoginCalendarService {
public:
    explicit LoginCalendarService(Server& server);

private:
    using Calendar = pursuits::assets::login_calendar::client::Calendar;
    using CalendarState = pursuits::services::login_calendar::game::v1::CalendarState;
    using StreakView = pursuits::services::login_calendar::game::v1::StreakView;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    /// Returns the calendar. Throws if there is none or it isn't active.
    std::shared_ptr<const Calendar> Find(const std::string& id) const;
    bool IsActive(const Calendar& calendar) const;
    /// Returns the calendar's current day, counted from 1970.
    int64_t Today(const Calendar& calendar) const;
    CalendarState StateOf(Player& player, const Calendar& calendar) const;
    bool CanRepair(const SavedCalendars& saved, const Calendar& calendar) const;
    ExchangeResult Claim(Player& player, const std::string& id);
    ExchangeResult Repair(Player& player, const std::string& id);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
};

}  // namespace localserver
