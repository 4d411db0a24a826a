/*
 * Answers requests about login calendars from the calendar assets and the player's
 * `SavedCalendars`. That state holds an entry per calendar, with its claimed days and last claim,
 * and one streak that all calendars share. `StateOf` derives what the player sees without writing
 * anything, and `Claim` builds on its result, so both agree on what can be claimed. Days are
 * compared as the whole numbers that `Today` returns. Requests that name a calendar go through
 * `Find`, which rejects inactive ones.
 */
#include "localserver/LoginCalendarService.h"

#include <algorithm>

#include "base/UtcTime.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "pursuits/assets/login_calendar/client/login_calendar.pb.h"
#include "pursuits/services/login_calendar/game/v1/login_calendar.methods.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace pursuits::assets::login_calendar::client;
using namespace pursuits::services::login_calendar::game::v1;

LoginCalendarService::LoginCalendarService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()) {
    // Handlers copy this lambda, since they outlive the constructor. It finds the calendar anew
    // for each call, so an id that isn't active throws here.
    const auto stateOf = [this](Player& player, const std::string& id) {
        const CalendarState state = StateOf(player, *Find(id));
        GetStateResponse reply;
        *reply.mutable_calendar() = state.calendar();
        *reply.mutable_player() = state.player();
        *reply.mutable_streak() = player.State<SavedCalendars>().streak();
        return reply;
    };
    server.Handle(LoginCalendarServiceMethods::GetState,
                  [stateOf](const GetStateRequest& request, Player& player) {
                      return stateOf(player, request.calendar_i_d());
                  });
    server.Handle(LoginCalendarServiceMethods::GetActiveStates,
                  [this](const auto&, Player& player) {
                      GetActiveStatesResponse reply;
                      for (const auto& [id, calendar] : _assets.All<Calendar>()) {
                          if (IsActive(*calendar))
                              *reply.add_calendars() = StateOf(player, *calendar);
                      }
                      *reply.mutable_streak() = player.State<SavedCalendars>().streak();
                      return reply;
                  });
    server.Handle(LoginCalendarServiceMethods::Claim,
                  [this](const ClaimRequest& request, Player& player) {
                      return Claim(player, request.calendar_i_d());
                  });
    server.Handle(LoginCalendarServiceMethods::Repair,
                  [this](const RepairRequest& request, Player& player) {
                      return Repair(player, request.calendar_i_d());
                  });
    server.Handle(LoginCalendarServiceMethods::Restart,
                  [this, stateOf](const RestartRequest& request, Player& player) {
                      // Called only for its check, so that an unknown id throws before the next
                      // lines create an entry for it.
                      Find(request.calendar_i_d());
                      auto& calendars = *player.State<SavedCalendars>().mutable_calendars();
                      // The day of the last claim stays, so a restart doesn't allow a second claim
                      // on the same day.
                      calendars[request.calendar_i_d()].clear_claimed_days();
                      return stateOf(player, request.calendar_i_d());
                  });
}

std::shared_ptr<const Calendar> LoginCalendarService::Find(const std::string& id) const {
    const auto calendar = _assets.Find<Calendar>(id);
    if (!calendar || !IsActive(*calendar)) throw BadRequest("there is no calendar " + id);
    return calendar;
}

// The start is inclusive and the end exclusive. A missing bound leaves that side open.
bool LoginCalendarService::IsActive(const Calendar& calendar) const {
    const auto& schedule = calendar.schedule();
    return (!schedule.has_starts_at() || base::ToUtcTime(schedule.starts_at()) <= _server.Now()) &&
           (!schedule.has_ends_at() || base::ToUtcTime(schedule.ends_at()) > _server.Now());
}

// Shifts the day's boundary to the reset hour. With a reset hour of 5, hour 244 gives 239 / 24 =
// 9, and hour 245 gives 240 / 24 = 10, so the new day begins at 05:00 UTC.
int64_t LoginCalendarService::Today(const Calendar& calendar) const {
    const int64_t hours = _server.Now().UnixSeconds() / 3600;
    return (hours - calendar.schedule().reset_hour()) / 24;
}

CalendarState LoginCalendarService::StateOf(Player& player, const Calendar& calendar) const {
    const SavedCalendars& saved = player.State<SavedCalendars>();
    // A player without an entry gets the defaults: no claimed days, and a last claim on day 0,
    // which lies before today.
    const auto found = saved.calendars().find(calendar.i_d());
    const SavedCalendar own = found == saved.calendars().end() ? SavedCalendar() : found->second;

    CalendarState state;
    auto& view = *state.mutable_calendar();
    view.set_calendar_i_d(calendar.i_d());
    view.set_length(calendar.days_size());
    view.set_loops(calendar.on_complete() != ON_COMPLETE_END);
    const bool canClaim = own.last_claim() < Today(calendar);
    // A completed calendar that loops starts again on the next day.
    const bool beginsAgain =
        own.claimed_days_size() == calendar.days_size() && view.loops() && canClaim;
    // The saved days are left alone when a calendar begins again; `Claim` replaces them. The
    // minimum keeps the index within the calendar if it has fewer days than were saved.
    const int claimed = beginsAgain ? 0 : std::min(own.claimed_days_size(), calendar.days_size());
    for (int i = 0; i < calendar.days_size(); ++i) {
        auto& day = *view.add_days();
        day.set_day(calendar.days(i).day());
        day.set_milestone(calendar.days(i).milestone());
        day.set_claimed(i < claimed);
        if (day.claimed()) state.mutable_player()->add_claimed_days(day.day());
    }
    auto& progress = *state.mutable_player();
    progress.set_cycle_completions(own.cycle_completions());
    // A completed calendar that doesn't loop has `claimed` equal to its length, so it can't be
    // claimed again on later days.
    progress.set_can_claim_today(canClaim && claimed < calendar.days_size());
    progress.set_repair_available(CanRepair(saved, calendar));
    // Points to the next day to claim, or else to the latest claimed one. With three days claimed,
    // this is index 3 while a claim is possible and index 2 afterwards. It is -1 if nothing is
    // claimed or claimable, for example after a restart on the day of a claim, and then no current
    // day is set.
    const int current = progress.can_claim_today() ? claimed : claimed - 1;
    if (current >= 0) progress.set_current_day(calendar.days(current).day());
    return state;
}

// The last day of the window is included: with a streak lost on day 100 and a window of 3, repairs
// work up to day 103.
bool LoginCalendarService::CanRepair(const SavedCalendars& saved, const Calendar& calendar) const {
    return calendar.repair().enabled() && saved.lost_streak() > 0 &&
           Today(calendar) - saved.lost_at() <= calendar.repair().grace_window_days();
}

LoginCalendarService::ExchangeResult LoginCalendarService::Claim(Player& player,
                                                                 const std::string& id) {
    const auto calendar = Find(id);
    const CalendarState state = StateOf(player, *calendar);
    if (!state.player().can_claim_today()) throw BadRequest("nothing can be claimed today");
    // Also the index of the next slot. It is within the calendar, because `can_claim_today`
    // requires fewer claimed days than slots.
    const int claimed = state.player().claimed_days_size();
    const auto& slot = calendar->days(claimed);

    auto& saved = player.State<SavedCalendars>();
    // Takes the claimed days from the derived state instead of extending the saved ones. When a
    // calendar begins again they are empty there, which drops the previous cycle.
    SavedCalendar& own = (*saved.mutable_calendars())[id];
    *own.mutable_claimed_days() = state.player().claimed_days();
    own.add_claimed_days(slot.day());
    own.set_last_claim(Today(*calendar));
    if (claimed + 1 == calendar->days_size()) {
        own.set_cycle_completions(own.cycle_completions() + 1);
    }

    // The streak counts days with a claim in any calendar. If another calendar was already claimed
    // today, `passed` is 0 and the streak stays as it is.
    StreakView& streak = *saved.mutable_streak();
    const int64_t passed = own.last_claim() - saved.last_claim();
    if (passed > 0) {
        // After a claim on day 100 with a streak of 5, a claim on day 103 gives `passed` = 3: the
        // 5 is kept as the lost streak and the new streak is 1. For the very first claim `passed`
        // is large too, but a streak of 0 can't break.
        streak.set_broken(streak.streak() > 0 && passed > 1);
        if (streak.broken()) {
            saved.set_lost_streak(streak.streak());
            saved.set_lost_at(own.last_claim());
            streak.set_streak(0);
        }
        streak.set_streak(streak.streak() + 1);
        streak.set_longest(std::max(streak.longest(), streak.streak()));
        saved.set_last_claim(own.last_claim());
    }
    return _brokerage.Give(player, slot.reward());
}

LoginCalendarService::ExchangeResult LoginCalendarService::Repair(Player& player,
                                                                  const std::string& id) {
    const auto calendar = Find(id);
    auto& saved = player.State<SavedCalendars>();
    if (!CanRepair(saved, *calendar)) throw BadRequest("nothing can be repaired");
    StreakView& streak = *saved.mutable_streak();
    // Adds the lost streak to what was claimed since. A lost streak of 5 and a new one of 1 give
    // 6.
    streak.set_streak(streak.streak() + saved.lost_streak());
    streak.set_longest(std::max(streak.longest(), streak.streak()));
    streak.set_broken(false);
    // `CanRepair` needs a lost streak above 0, so clearing it prevents a second repair of the same
    // loss.
    saved.clear_lost_streak();
    return _brokerage.Take(player, calendar->repair().cost());
}

}  // namespace localserver
