/*
 * Keeps the registered sessions, drives them once per frame and passes their notifications on to
 * subscribers. `Update` first updates the sessions and then settles the tasks of `StartAsync`
 * whose sessions have started, ended or run out of time. Sessions report back through the observer
 * methods, which publish to the subjects; `OnShutdown` also unregisters the session.
 */
#include "simulation/session/Runners.h"

#include <algorithm>

#include "base/Exception.h"
#include "simulation/core/Log.h"

namespace simulation {

Runners& Runners::Instance() {
    static Runners instance;
    return instance;
}

// Runs while the subjects still exist, so subscribers can be notified of these endings.
Runners::~Runners() { ShutdownAll(); }

void Runners::ShutdownAll() {
    while (!_sessions.empty()) Shutdown(_sessions.back()->Id());
}

std::shared_ptr<Session> Runners::Start(SessionArguments arguments) {
    ISessionObserver& observer = *this;
    auto session = std::make_shared<Session>(std::move(arguments), observer);
    // Registered before it starts, so that `Find` already returns it to code that runs during the
    // start. A duplicate ID throws here, before anything has started.
    Add(session);
    try {
        session->Start();
    } catch (...) {
        std::erase(_sessions, session);
        throw;
    }
    return session;
}

base::Task<std::shared_ptr<Session>> Runners::StartAsync(SessionArguments arguments,
                                                         base::Ticks timeout) {
    // An error during the start is thrown to the caller directly, not reported through the task.
    auto session = Start(std::move(arguments));
    _starting.push_back({session, std::chrono::duration<double>(timeout).count(), {}});
    const auto task = _starting.back().Result.Task();
    if (session->IsStarted()) {
        _starting.back().Result.SetResult(std::move(session));
        _starting.pop_back();
    }
    return task;
}

std::shared_ptr<Session> Runners::Find(std::string_view id) const {
    const auto found = std::ranges::find(_sessions, id, &Session::Id);
    return found == _sessions.end() ? nullptr : *found;
}

void Runners::Add(std::shared_ptr<Session> session) {
    if (Find(session->Id())) throw base::ArgumentError("There is a runner " + session->Id());
    _sessions.push_back(std::move(session));
}

std::shared_ptr<Session> Runners::Remove(std::string_view id) {
    auto session = Find(id);
    std::erase(_sessions, session);
    return session;
}

void Runners::Shutdown(std::string_view id, ShutdownCause cause) {
    // The session is unregistered first, which also lets the loop in `ShutdownAll` end. An unknown
    // ID has no effect.
    if (const auto session = Remove(id)) session->Shutdown(cause);
}

void Runners::Update(double seconds) {
    _updating = _sessions;  // a session may end during the update
    // The copy also keeps each session alive while its reference is in use. Sessions added
    // meanwhile wait for the next call.
    for (const auto& session : _updating) UpdateSession(*session, seconds);
    _updating.clear();

    for (size_t i = 0; i < _starting.size(); ++i) {
        _starting[i].SecondsLeft -= seconds;
        // A copy, because the entry is erased before its result is set, and code that reacts to
        // the result may start further sessions and change `_starting`.
        const Starting each = _starting[i];
        if (!each.Waiting->IsStarted() && !each.Waiting->IsShutDown() && each.SecondsLeft > 0)
            continue;
        // The decrement makes the loop visit the entry that moves into this place. At index 0 the
        // unsigned value wraps around, and `++i` brings it back to 0.
        _starting.erase(_starting.begin() + static_cast<ptrdiff_t>(i--));
        // Checked first, so a session that has started counts as a success even if its time ran
        // out in this call.
        if (each.Waiting->IsStarted()) {
            each.Result.SetResult(each.Waiting);
        } else if (each.Waiting->IsShutDown()) {
            each.Result.SetError(std::make_exception_ptr(
                base::InvalidOperationError("The session ended before it started")));
        } else {
            each.Waiting->Shutdown(ShutdownCause::StartFailed);
            each.Result.SetError(std::make_exception_ptr(
                base::TimeoutError("The other players didn't join in time")));
        }
    }
}

void Runners::UpdateSession(Session& session, double seconds) {
    try {
        session.Update(seconds);
    } catch (const std::exception& error) {
        Log::Error("Runner " + session.Id() + " stops: " + error.what());
        // Published before the shutdown, so that subscribers can still examine the session as it
        // was when it failed.
        _failed.OnNext({&session, std::current_exception()});
        session.Shutdown(session.IsStarted() ? ShutdownCause::SimulationStopped
                                             : ShutdownCause::StartFailed);
    }
}

void Runners::OnStarted(Session& session) { _started.OnNext(&session); }

void Runners::OnSimulateFinished(Session& session, int tick, bool isPredicted) {
    _simulated.OnNext({&session, tick, isPredicted});
}

void Runners::OnEvent(Session& session, const EventNotice& notice) {
    const Notice item{&session, &notice};
    _notices.OnNext(item);
    if (!notice.Event) return;
    // Walks from the event's own class up to its base classes, so a handler for a base class also
    // gets derived events. If C derives from B and B from A, the subscribers of C are called
    // first, then those of B, then those of A.
    for (const base::TypeInfo* type = &notice.Event->Class(); type; type = type->Parent) {
        const auto found = _events.find(type);
        if (found == _events.end()) continue;
        // Copy the subject, because a callback may add to the map.
        const base::Subject<Notice> subject = found->second;
        subject.OnNext(item);
    }
}

void Runners::OnChecksumError(Session& session, int tick, const std::vector<uint64_t>& checksums) {
    Log::Error("Runner " + session.Id() + " is out of sync at tick " + std::to_string(tick));
    _checksumErrors.OnNext({&session, tick, checksums});
}

void Runners::OnFrameDump(Session& session, int actor, int tick, const std::string& text) {
    _frameDumps.OnNext({&session, actor, tick, text});
}

void Runners::OnPluginDisconnect(Session&, const std::string& reason) {
    _pluginDisconnects.OnNext(reason);
}

void Runners::OnShutdown(Session& session, ShutdownCause cause) {
    // Finds nothing if `Shutdown` has already removed the session. Otherwise it makes sure that
    // subscribers to the ending no longer find it and can reuse its ID.
    std::erase_if(_sessions, [&](const auto& each) { return each.get() == &session; });
    _ended.OnNext({&session, cause});
}

}  // namespace simulation
