#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Observable.h"
#include "base/Task.h"
#include "simulation/session/Session.h"

namespace simulation {

/// The ids of the sessions that the game has.
inline constexpr const char *FIGHT_RUNNER = "GP", *MENU_RUNNER = "FE";

/// All sessions of this program by their ids, and the
/// place where everybody hears of them. Steps one session after the other. Main thread.
class Runners : private ISessionObserver {
public:
    Runners() = default;
    ~Runners() override;

    /// The program's own.
    static Runners& Instance();

    /// Registers the session and starts it; online the task ends when all players are there, or
    /// fails with a `TimeoutError`.
    base::Task<std::shared_ptr<Session>> StartAsync(SessionArguments arguments,
                                                    base::Ticks timeout = std::chrono::seconds(10));
    /// Starts a session that needs nobody else.
    std::shared_ptr<Session> Start(SessionArguments arguments);

    /// Null if there is none.
    std::shared_ptr<Session> Find(std::string_view id) const;
    /// Puts one back that was removed.
    void Add(std::shared_ptr<Session> session);
    /// It lives on with whoever holds it, but time doesn't pass for it.
    std::shared_ptr<Session> Remove(std::string_view id);
    void Shutdown(std::string_view id, ShutdownCause cause = ShutdownCause::Ok);
    void ShutdownAll();

    /// Once a frame. A session that fails is logged and shut down; the others go on.
    void Update(double seconds);

    struct SimulateFinished {
        Session* Of;
        int Tick;
        bool IsPredicted;
    };
    struct ChecksumError {
        Session* Of;
        int Tick;
        std::vector<uint64_t> Checksums;
    };
    struct FrameDump {
        Session* Of;
        int Actor;
        int Tick;
        std::string Text;
    };
    struct Notice {
        Session* Of;
        const EventNotice* Event;
    };
    struct Failed {
        Session* Of;
        std::exception_ptr Error;
    };
    struct Ended {
        Session* Of;
        ShutdownCause Cause;
    };

    const base::Observable<Session*>& GameStarted() const { return _started; }
    /// Comes when a session has failed, before it is shut down for that.
    const base::Observable<Failed>& GameFailed() const { return _failed; }
    const base::Observable<Ended>& GameDestroyed() const { return _ended; }
    const base::Observable<SimulateFinished>& Simulated() const { return _simulated; }
    const base::Observable<ChecksumError>& ChecksumErrors() const { return _checksumErrors; }
    const base::Observable<FrameDump>& FrameDumps() const { return _frameDumps; }
    const base::Observable<std::string>& PluginDisconnects() const { return _pluginDisconnects; }
    /// Events that are raised, and later which of them turned out true or false, by their keys.
    const base::Observable<Notice>& EventNotices() const { return _notices; }

    /// Calls back for every event of class `E` or one derived from it:
    /// `OnEvent<EventDeathEvent>([](const EventDeathEvent& event, Session& session) {...})`. With
    /// an `id` only for that session.
    template <class E, class Handler>
    base::Subscription OnEvent(Handler handler, std::string id = "") {
        return OnNotice<E>(
            [handler = std::move(handler)](const Notice& notice) {
                handler(static_cast<const E&>(*notice.Event->Event), *notice.Of);
            },
            std::move(id));
    }
    /// The same with the notice, whose event may be kept.
    template <class E, class Handler>
    base::Subscription OnNotice(Handler handler, std::string id = "") {
        return _events[base::TypeOf<E>].Subscribe(
            [handler = std::move(handler), id = std::move(id)](const Notice& notice) {
                if (id.empty() || notice.Of->Id() == id) handler(notice);
            });
    }

private:
    void OnStarted(Session& session) override;
    void OnSimulateFinished(Session& session, int tick, bool isPredicted) override;
    void OnEvent(Session& session, const EventNotice& notice) override;
    void OnChecksumError(Session& session, int tick, const std::vector<uint64_t>& sums) override;
    void OnFrameDump(Session& session, int actor, int tick, const std::string& text) override;
    void OnPluginDisconnect(Session&, const std::string& reason) override;
    void OnShutdown(Session& session, ShutdownCause cause) override;

    struct Starting {
        std::shared_ptr<Session> Waiting;
        double SecondsLeft;
        base::TaskCompletionSource<std::shared_ptr<Session>> Result;
    };
    void UpdateSession(Session& session, double seconds);

    std::vector<std::shared_ptr<Session>> _sessions, _updating;
    std::vector<Starting> _starting;
    base::Subject<Session*> _started;
    base::Subject<Failed> _failed;
    base::Subject<Ended> _ended;
    base::Subject<SimulateFinished> _simulated;
    base::Subject<ChecksumError> _checksumErrors;
    base::Subject<FrameDump> _frameDumps;
    base::Subject<std::string> _pluginDisconnects;
    base::Subject<Notice> _notices;
    std::unordered_map<const base::TypeInfo*, base::Subject<Notice>> _events;
};

}  // namespace simulation
