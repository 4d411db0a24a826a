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

/// The IDs of the game's sessions.
inline constexpr const char *FIGHT_RUNNER = "GP", *MENU_RUNNER = "FE";

/// Manages all sessions of the program and publishes their notifications. The sessions are updated
/// one after the other. Must be used on the main thread.
class Runners : private ISessionObserver {
public:
    Runners() = default;
    ~Runners() override;

    /// The instance that the program uses.
    static Runners& Instance();

    /// Registers and starts a session. Online, the task completes when all players are present, and
    /// fails with a `TimeoutError` if they don't arrive in time.
    base::Task<std::shared_ptr<Session>> StartAsync(SessionArguments arguments,
                                                    base::Ticks timeout = std::chrono::seconds(10));
    /// Registers and starts a session without waiting for other players.
    std::shared_ptr<Session> Start(SessionArguments arguments);

    /// Returns null if there is no such session.
    std::shared_ptr<Session> Find(std::string_view id) const;
    /// Registers a session again after it was removed.
    void Add(std::shared_ptr<Session> session);
    /// Removes a session without ending it. It isn't updated until it is added again.
    std::shared_ptr<Session> Remove(std::string_view id);
    void Shutdown(std::string_view id, ShutdownCause cause = ShutdownCause::Ok);
    void ShutdownAll();

    /// Must be called once per frame. If a session fails, the error is logged and the session is
    /// shut down; the others continue.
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
    /// Notifies when a session has failed, before it is shut down.
    const base::Observable<Failed>& GameFailed() const { return _failed; }
    const base::Observable<Ended>& GameDestroyed() const { return _ended; }
    const base::Observable<SimulateFinished>& Simulated() const { return _simulated; }
    const base::Observable<ChecksumError>& ChecksumErrors() const { return _checksumErrors; }
    const base::Observable<FrameDump>& FrameDumps() const { return _frameDumps; }
    const base::Observable<std::string>& PluginDisconnects() const { return _pluginDisconnects; }
    /// Notifies when an event is raised, and later, identified by its key, when it is confirmed or
    /// cancelled.
    const base::Observable<Notice>& EventNotices() const { return _notices; }

    /// Calls the handler for every event of class `E` or a derived class:
    /// `OnEvent<EventDeathEvent>([](const EventDeathEvent& event, Session& session) {...})`. If
    /// `id` is given, only events of that session are reported.
    template <class E, class Handler>
    base::Subscription OnEvent(Handler handler, std::string id = "") {
        return OnNotice<E>(
            [handler = std::move(handler)](const Notice& notice) {
                handler(static_cast<const E&>(*notice.Event->Event), *notice.Of);
            },
            std::move(id));
    }
    /// Like `OnEvent`, but passes the notice, whose event may be kept.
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
