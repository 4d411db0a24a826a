/*
 * Joins two inputs, the calendars in the config data and the active states that the server
 * returns, into one list of calendars with progress. The two can arrive in either order: each
 * handler stores its part in a subject and then runs `Pair`, which rebuilds the list from the
 * latest values of both. `Claim`, `Repair` and `Restart` only hand back the server's answer and
 * leave the subjects as they were.
 */
#include "pursuits/login_calendar/LoginCalendarManager.h"

#include "platform/core/Root.h"
#include "pursuits/assets/login_calendar/client/login_calendar.pb.h"
#include "pursuits/services/login_calendar/game/v1/login_calendar.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace pursuits {

using namespace services::login_calendar::game::v1;

// The streak starts as an empty message, so it can be read before the first reply. The feed's
// callback applies an empty reply, which clears the states, the streak and the paired list but
// leaves the config data.
LoginCalendarManager::LoginCalendarManager(platform::Root& root)
    : Manager(root, "login_calendar"),
      _client{root.CallInvoker()},
      _streak(std::make_shared<const StreakView>()),
      _feed(*this, [this] { Apply({}); }) {}

void LoginCalendarManager::Init() {
    _calendarAssets.emplace(*this);
    _milestoneSetAssets.emplace(*this);
    _subs.Add(_calendarAssets->AllById().Subscribe([this](const auto& calendars) {
        _calendars.OnNext(calendars.Entities());
        Pair();
    }));
    // Milestone sets take no part in the pairing, so they are only stored.
    _subs.Add(_milestoneSetAssets->AllById().Subscribe(
        [this](const auto& sets) { _milestoneSets.OnNext(sets.Entities()); }));
}

base::Task<> LoginCalendarManager::Shut() {
    _subs.Clear();
    _feed.End();
    co_return;
}

base::Task<> LoginCalendarManager::OnLogin() {
    return _feed.Fetch(_client.GetActiveStates({}).Response(),
                       [this](const GetActiveStatesResponse& reply) { Apply(reply); });
}

base::Task<> LoginCalendarManager::OnLogout() {
    _feed.End();
    co_return;
}

void LoginCalendarManager::Apply(const GetActiveStatesResponse& reply) {
    ListOf<CalendarState> states;
    for (const auto& state : reply.calendars()) {
        states.push_back(std::make_shared<const CalendarState>(state));
    }
    // The states and the streak are published before the pairs, so an observer of the paired list
    // reads the streak of the same reply.
    _activeStates.OnNext(std::move(states));
    _streak.OnNext(std::make_shared<const StreakView>(reply.streak()));
    Pair();
}

void LoginCalendarManager::Pair() {
    const auto calendars =
        platform::ById(*_calendars.Latest(), [](const auto& calendar) { return calendar.i_d(); });
    ListOf<CalendarWithState> paired;
    for (const auto& state : *_activeStates.Latest()) {
        // A state whose calendar isn't in the config data is left out. With states for "week" and
        // "month" but config data only for "week", the list has one entry.
        if (const auto calendar = calendars.Find(state->calendar().calendar_i_d())) {
            paired.push_back(std::make_shared<const CalendarWithState>(calendar, state));
        }
    }
    _calendarsWithState.OnNext(std::move(paired));
}

base::Task<GetActiveStatesResponse> LoginCalendarManager::GetActiveStates() {
    const auto hold = Hold();
    const auto call = _client.GetActiveStates({}).Response();
    // The feed gets the call first, so a reply that it passes on is applied before the caller
    // receives it.
    co_await _feed.Ask(call, [this](const GetActiveStatesResponse& reply) { Apply(reply); });
    co_return co_await call;
}

base::Task<GetStateResponse> LoginCalendarManager::GetState(std::string calendarId) {
    const auto hold = Hold();
    GetStateRequest request;
    request.set_calendar_i_d(std::move(calendarId));
    const auto call = _client.GetState(std::move(request)).Response();
    co_await _feed.Ask(call, [this](const GetStateResponse& reply) {
        // A reply without a streak keeps the current one. The calendar's state in the reply goes
        // only to the caller.
        if (reply.has_streak()) _streak.OnNext(std::make_shared<const StreakView>(reply.streak()));
    });
    co_return co_await call;
}

base::Task<economy::ExchangeResultPtr> LoginCalendarManager::Claim(std::string calendarId) {
    ClaimRequest request;
    request.set_calendar_i_d(std::move(calendarId));
    const auto result = co_await _client.Claim(std::move(request));
    co_return std::make_shared<const economy::ExchangeResult>(result);
}

base::Task<economy::ExchangeResultPtr> LoginCalendarManager::Repair(std::string calendarId) {
    RepairRequest request;
    request.set_calendar_i_d(std::move(calendarId));
    const auto result = co_await _client.Repair(std::move(request));
    co_return std::make_shared<const economy::ExchangeResult>(result);
}

base::Task<GetStateResponse> LoginCalendarManager::Restart(std::string calendarId) {
    RestartRequest request;
    request.set_calendar_i_d(std::move(calendarId));
    co_return co_await _client.Restart(std::move(request));
}

}  // namespace pursuits
