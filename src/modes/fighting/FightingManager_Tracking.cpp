/*
 * Streams samples of the active fight to the server. OnActiveFight starts Track, which opens a
 * connection and a timer; each tick takes a sample, reopens a broken connection if its waiting
 * time is over, and writes. _tracked names the fight being tracked, and coroutines compare it with
 * their own fight after waiting, since the fight may have changed. StopTracked ends the timer and
 * either completes the stream or disposes of it.
 */
#include <algorithm>
#include <random>

#include "base/Operators.h"
#include "modes/fighting/FightingManager.h"
#include "platform/core/net/StreamConnection.h"
#include "trov/services/fighting/game/v1/fighting.pb.h"

namespace modes {

using namespace trov::services::fighting::game::v1;
using platform::LogLevel;

/// The tracking of one fight, across all its connections.
struct FightingManager::TrackedFight {
    using StreamConnection = platform::StreamConnection<TrackFightRequest, TrackFightResponse>;

    static constexpr int MaxReconnectBackoffTicks = 30;

    /// If the server refuses a connection, the first writes still succeed. So a new connection only
    /// counts as good once it has carried samples for more than one tick.
    void OnBroken() {
        IsBroken = true;
        const bool wasGood = !IsReconnected || Samples > 1;
        // After failed reconnects in a row the limit grows from 0 to 1, 2, 4, 8, 16 and then 30. A
        // connection that was good resets it to 0, which means a retry on the next tick.
        BackoffTicks = wasGood ? 0 : std::clamp(2 * BackoffTicks, 1, MaxReconnectBackoffTicks);
        // The random wait keeps clients that lost their connections together from all returning at
        // the same time.
        TicksBeforeRetry = std::uniform_int_distribution<int>(0, BackoffTicks)(Jitter);
    }

    std::string FightID;
    std::shared_ptr<StreamConnection> Connection;
    base::Subscription Sampling;
    // Set by OnBroken and cleared by ConnectTracked.
    bool IsBroken = false;
    bool IsFinishing = false;  ///< the server must be told that the stream is complete
    bool IsReconnected = false;
    int Samples = 0;  ///< sent through the current connection
    // Only ticks with something to report are counted.
    int BackoffTicks = 0;
    int TicksBeforeRetry = 0;
    std::minstd_rand Jitter{std::random_device()()};
};

void FightingManager::InitTracking() {
    _configAssets.emplace(*this);
    _subs.Add(_configAssets->AllValues().Subscribe(
        [this](const auto& configs) { _config = configs.empty() ? nullptr : configs.front(); }));
    _subs.Add(_activeFight.Subscribe([this](const auto& fight) { OnActiveFight(fight); }));
}

void FightingManager::ShutTracking() {
    if (!_tracked) return;
    // With the mark removed, StopTracked disposes of the connection at once and doesn't start
    // CompleteTracked, which would go on in the background.
    _tracked->IsFinishing = false;
    StopTracked(_tracked);
}

uint32_t FightingManager::SamplePeriodSeconds() const {
    // Without a configuration, or with a period of 0, samples are taken every second, since a
    // timer needs a period above zero.
    return std::max(1u, _config ? _config->tracker().period_seconds() : 0);
}

void FightingManager::OnActiveFight(const FightIdentifierPtr& fight) {
    // The previous fight is stopped even if the new one can't be tracked.
    if (_tracked) StopTracked(_tracked);
    if (!fight || fight->FightID.empty() || !_sampler) return;
    _tracked = std::make_shared<TrackedFight>();
    _tracked->FightID = fight->FightID;
    base::FireAndForget(Track(_tracked));
}

void FightingManager::MarkTrackedFightFinishing() {
    if (_tracked) _tracked->IsFinishing = true;
}

void FightingManager::Debug_BreakFightTrackingStream() {
    if (_tracked) _tracked->Connection->Dispose();
}

base::Task<> FightingManager::Track(TrackedFightPtr fight) {
    const auto hold = Hold();
    // The result is ignored on purpose: if the first connection fails, sampling starts all the
    // same and the ticks reopen it.
    co_await ConnectTracked(fight, "write");
    if (_tracked != fight) co_return;
    // The fight owns this subscription, so the lambda holds only a weak pointer; a shared one
    // would keep the fight alive in a cycle. The period is read once and stays the same for the
    // whole fight.
    fight->Sampling = base::Interval(std::chrono::seconds(SamplePeriodSeconds()))
                          .Subscribe([this, weak = std::weak_ptr(fight)] {
                              const auto fight = weak.lock();
                              if (fight) base::FireAndForget(OnSampleTick(fight));
                          });
}

base::Task<> FightingManager::OnSampleTick(TrackedFightPtr fight) {
    const auto hold = Hold();
    TrackFightRequest request;
    const FightSampleResult result = _sampler(*request.mutable_sample());
    if (result == FightSampleResult::Skip) co_return;
    if (result == FightSampleResult::Stop) {
        StopTracked(fight);
        co_return;
    }
    const bool isLast = result == FightSampleResult::ReportAndStop;
    // The sample is dropped if the connection isn't open again. If it was the last one, tracking
    // stops without it.
    if (fight->IsBroken && !co_await ReopenTracked(fight)) {
        if (isLast) StopTracked(fight);
        co_return;
    }
    // If writing fails, the next tick takes a new sample.
    if (co_await WriteTracked(fight, std::move(request), "write") && isLast) StopTracked(fight);
}

base::Task<bool> FightingManager::ConnectTracked(TrackedFightPtr fight, const char* what) {
    // Replacing the connection makes writes still pending on the old one recognizable as outdated.
    // The broken mark is cleared before the first write, as WriteTracked would otherwise ignore
    // its failure and not raise the backoff.
    fight->Connection =
        std::make_shared<TrackedFight::StreamConnection>(_client.TrackFight(), Logger());
    fight->IsBroken = false;
    fight->Samples = 0;
    TrackFightRequest request;
    request.mutable_start()->set_fight_i_d(fight->FightID);
    return WriteTracked(std::move(fight), std::move(request), what);
}

base::Task<bool> FightingManager::WriteTracked(TrackedFightPtr fight, TrackFightRequest request,
                                               const char* what) {
    const auto hold = Hold();
    const auto connection = fight->Connection;
    std::exception_ptr error;
    try {
        // Read before the request is moved away. The start message doesn't count as a sample.
        const bool isSample = request.has_sample();
        co_await connection->Write(std::move(request));
        if (isSample && connection == fight->Connection) ++fight->Samples;
        co_return true;
    } catch (...) {
        error = std::current_exception();
    }
    // Only the first failure on the current connection counts. Overlapping or outdated writes
    // would otherwise raise the backoff several times for one break.
    if (connection != fight->Connection || fight->IsBroken) co_return false;
    fight->OnBroken();
    try {
        co_await connection->Next();
    } catch (...) {
        error = std::current_exception();  // this error says why the stream has failed
    }
    if (_tracked == fight) {
        Logger().Logf(LogLevel::Warn, "FightingManager: fight tracking {0} failed {1}", what,
                      error);
    }
    co_return false;
}

base::Task<bool> FightingManager::ReopenTracked(TrackedFightPtr fight) {
    const auto hold = Hold();
    if (_tracked != fight) co_return false;
    // Each tick uses up one step: with 2 left, two ticks pass and the third one reconnects.
    if (fight->TicksBeforeRetry > 0) {
        --fight->TicksBeforeRetry;
        co_return false;
    }
    fight->IsReconnected = true;
    co_return co_await ConnectTracked(fight, "reconnect");
}

void FightingManager::StopTracked(const TrackedFightPtr& fight) {
    const TrackedFightPtr stopped = fight;  // `fight` may refer to `_tracked` itself
    stopped->Sampling.End();
    // A second call for the same fight ends here, so its stream is completed or disposed of only
    // once.
    if (_tracked != stopped) return;
    _tracked = nullptr;
    if (stopped->IsFinishing) {
        base::FireAndForget(CompleteTracked(stopped));
    } else {
        stopped->Connection->Dispose();
    }
}

base::Task<> FightingManager::CompleteTracked(TrackedFightPtr fight) {
    const auto hold = Hold();
    const auto connection = fight->Connection;
    // Limits the wait for the server: disposing of the connection after 5 seconds is meant to end
    // a Complete that hangs.
    const auto giveUp =
        base::Timer(std::chrono::seconds(5)).Subscribe([connection] { connection->Dispose(); });
    try {
        co_await connection->Complete();
    } catch (...) {
        Logger().Logf(LogLevel::Warn, "FightingManager: fight tracking close failed {0}",
                      std::current_exception());
    }
    connection->Dispose();
}

}  // namespace modes
