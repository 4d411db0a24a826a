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

/// The players' login calendars. One reward can be claimed each day, by UTC; a day without a claim
/// doesn't move a calendar on, but breaks the streak, which a repair can bring back for some days.
/// Nobody has shields.
class LoginCalendarService {
public:
    explicit LoginCalendarService(Server& server);

private:
    using Calendar = pursuits::assets::login_calendar::client::Calendar;
    using CalendarState = pursuits::services::login_calendar::game::v1::CalendarState;
    using StreakView = pursuits::services::login_calendar::game::v1::StreakView;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    /// Fails for what isn't active.
    std::shared_ptr<const Calendar> Find(const std::string& id) const;
    bool IsActive(const Calendar& calendar) const;
    /// The calendar's present day, counted from 1970.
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
