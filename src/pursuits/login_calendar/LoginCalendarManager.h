/*
 * Serves the config data and the player's progress as subjects that can be read at once or
 * observed, and sends the player's requests to the server. The list of calendars with state is
 * derived from two of the other subjects and is rebuilt when either changes. Among the requests,
 * only `GetActiveStates` and `GetState` write to the subjects, so a claim shows in the getters
 * after the next `GetActiveStates`.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/ExchangeResult.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "pursuits/login_calendar/CalendarWithState.h"
#include "pursuits/services/login_calendar/game/v1/login_calendar.client.h"

namespace pursuits {

/// The calendars with rewards for logging in each day. The server sends the player's progress at
/// the login. After that, call `GetActiveStates` to update it. Main thread.
class LoginCalendarManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using Calendar = CalendarWithState::Calendar;
    using MilestoneSet = assets::login_calendar::client::MilestoneSet;
    using CalendarState = CalendarWithState::CalendarState;
    using StreakView = services::login_calendar::game::v1::StreakView;
    using GetActiveStatesResponse = services::login_calendar::game::v1::GetActiveStatesResponse;
    using GetStateResponse = services::login_calendar::game::v1::GetStateResponse;
    // The elements are shared and read-only, so copying a list copies pointers and not messages.
    template <class T>
    using ListOf = std::vector<std::shared_ptr<const T>>;

    explicit LoginCalendarManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    // The config data.
    ListOf<Calendar> Calendars() const { return _calendars.Value(); }
    base::Observable<ListOf<Calendar>> CalendarsAsObservable() const { return _calendars; }
    ListOf<MilestoneSet> MilestoneSets() const { return _milestoneSets.Value(); }
    base::Observable<ListOf<MilestoneSet>> MilestoneSetsAsObservable() const {
        return _milestoneSets;
    }

    // The player's progress; never null.
    ListOf<CalendarState> ActiveStates() const { return _activeStates.Value(); }
    base::Observable<ListOf<CalendarState>> ActiveStatesAsObservable() const {
        return _activeStates;
    }
    std::shared_ptr<const StreakView> Streak() const { return _streak.Value(); }
    base::Observable<std::shared_ptr<const StreakView>> StreakAsObservable() const {
        return _streak;
    }
    /// The active calendars that are in the config data.
    ListOf<CalendarWithState> CalendarsWithState() const { return _calendarsWithState.Value(); }
    base::Observable<ListOf<CalendarWithState>> CalendarsWithStateAsObservable() const {
        return _calendarsWithState;
    }

    // Replaces the active states and the streak as a whole; a calendar that the reply lacks
    // disappears from the lists.
    base::Task<GetActiveStatesResponse> GetActiveStates();
    /// Returns the calendar's state and the current streak.
    base::Task<GetStateResponse> GetState(std::string calendarId);
    // Returns the outcome of the exchange, while the getters keep the old state. A second claim on
    // the same day throws.
    base::Task<economy::ExchangeResultPtr> Claim(std::string calendarId);
    base::Task<economy::ExchangeResultPtr> Repair(std::string calendarId);
    // The returned state isn't put into `ActiveStates`.
    base::Task<GetStateResponse> Restart(std::string calendarId);

private:
    // Replaces all the progress; an empty reply clears it.
    void Apply(const GetActiveStatesResponse& reply);
    void Pair();

    const services::login_calendar::game::v1::LoginCalendarServiceClient _client;
    // Empty until `Init`, which creates it and subscribes to it.
    std::optional<platform::TypedAssetBehaviorSubject<Calendar>> _calendarAssets;
    std::optional<platform::TypedAssetBehaviorSubject<MilestoneSet>> _milestoneSetAssets;
    const base::BehaviorSubject<ListOf<Calendar>> _calendars;
    const base::BehaviorSubject<ListOf<MilestoneSet>> _milestoneSets;
    const base::BehaviorSubject<ListOf<CalendarState>> _activeStates;
    const base::BehaviorSubject<std::shared_ptr<const StreakView>> _streak;
    // Written only by `Pair`, from `_calendars` and `_activeStates`.
    const base::BehaviorSubject<ListOf<CalendarWithState>> _calendarsWithState;
    // Declared after the subjects, as is `_subs`, so both are destroyed before the subjects that
    // their callbacks write to.
    platform::PlayerFeed _feed;
    base::DisposableCollection _subs;
};

}  // namespace pursuits
