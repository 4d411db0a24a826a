/*
 * Takes a download job from resolving its bundles to a final or paused state. RunAsync wraps
 * Download, which finds the bundles, drops those already present, checks the storage and waits for
 * the transfer; End then turns the outcome into a job state. TickProgress copies figures to the
 * job while _download exists. Abort and AbortForPause set a flag and drop _download, which ends
 * the wait in Download on a later frame and lets RunAsync finish.
 */
#include "downloads/DownloadWorker.h"

#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "downloads/DownloadSize.h"
#include "engine/assets/BundleSweep.h"
#include "engine/assets/DownloadStorage.h"
#include "engine/device/Log.h"

namespace downloads {

base::Task<> DownloadWorker::RunAsync() {
    // Keeps the worker alive until the coroutine ends, even if its owner lets go of it during an
    // await.
    const auto self = shared_from_this();
    _start = base::Clock::Uptime();
    _job->SetState(DownloadState::Resolving);
    std::exception_ptr error;
    try {
        co_await Download();
    } catch (...) {
        error = std::current_exception();
    }
    _download = nullptr;
    // Download may have failed the job itself, for lack of storage; End would overwrite that
    // result.
    if (!_job->IsTerminal()) End(error);
    // Filled just before MarkDownloading, so the status model hears of the end of a fetch after
    // success, error, abort and pause alike.
    if (!_fetching.empty()) _status->OnFetchEnded(_fetching);
    // Added rather than assigned, so that the time of several runs of one job sums up.
    _job->ElapsedSeconds += Elapsed();
    _isDone = true;
}

base::Task<> DownloadWorker::Download() {
    co_await engine::AddressableManager::Instance().EnsureInitializationStarted();
    // The job may have been stopped during the await. Returning is enough, as End reads the flags.
    if (IsStopped()) co_return;
    std::vector<engine::LocationPtr> bundles;
    if (_job->ExplicitBundles) {
        bundles = *_job->ExplicitBundles;
    } else {
        // Names the step in the failure report if the lookup throws.
        _phase = "resolve";
        bundles = engine::BundleSweep::CollectBundlesFrom(
            engine::AssetSystem::Current().Locate(_job->Keys));
        _phase = "download";
    }
    _job->BundleCount = static_cast<std::int32_t>(bundles.size());
    _job->ResolveSeconds = Elapsed();

    // BundleCount above includes the bundles removed here, while TotalBytes below covers only what
    // is left to fetch.
    std::erase_if(bundles,
                  [](const auto& bundle) { return engine::BundleSweep::IsCachedOrLocal(*bundle); });
    _job->TotalBytes = engine::BundleSweep::RemainingBytes(bundles);
    _job->DownloadedBytes = 0;  // a run before an interruption may have fetched other bundles
    // With nothing left to fetch, End marks the job as succeeded with 0 of 0 bytes.
    if (bundles.empty()) co_return;

    const auto fit = engine::DownloadStorage::WillFit(_job->TotalBytes);
    if (!fit.WillFit) {
        Fail("storage", "storage",
             "storage failure: needs ~" + DownloadSize::Format(fit.RequiredBytes, 1) + " free (" +
                 DownloadSize::Format(_job->TotalBytes, 1) + " download), device has " +
                 DownloadSize::Format(fit.FreeBytes, 1));
        co_return;
    }

    _job->SetState(DownloadState::Downloading);
    _fetching = std::move(bundles);
    _status->MarkDownloading(_fetching);
    // There is no await since the last check, so a stop seen here comes from code run by the calls
    // above, such as an observer of the new state.
    if (IsStopped()) co_return;
    _download = std::make_unique<engine::BundleDownload>(_fetching);
    // Wait for at least a frame. Otherwise observers of the active job may miss a quick download.
    do co_await base::NextFrame();
    while (_download && !_download->IsDone());
    // Handed to the catch in RunAsync. After a stop _download is null and there is no error to
    // read.
    if (_download && _download->Error()) std::rethrow_exception(_download->Error());
}

void DownloadWorker::End(const std::exception_ptr& error) {
    StampTimes();
    // The flags come before the error, so a stopped job does not count as failed, and an abort
    // wins over a pause.
    if (_aborted) {
        _job->SetState(DownloadState::Cancelled);
    } else if (_pausedForPreemption) {
        _job->SetState(DownloadState::Paused);
    } else if (error) {
        const std::string message = FlattenExceptionMessages(error);
        const std::string kind = ClassifyFailure(message);
        _job->FailureException = error;
        Fail(_phase, kind, std::string(_phase) + " " + kind + " failure: " + message);
    } else {
        // The last TickProgress may have run before the final bytes arrived.
        _job->DownloadedBytes = _job->TotalBytes;
        _job->SetState(DownloadState::Succeeded);
    }
}

void DownloadWorker::Fail(std::string phase, std::string kind, std::string detail) {
    StampTimes();
    engine::Log::Error("[DownloadManager] Job '" + _job->Classification + "' (" + _job->InstanceID +
                       ") " + detail);
    // The failure fields are filled before the state changes, so that whoever reacts to Failed can
    // read them.
    _job->FailurePhase = std::move(phase);
    _job->FailureKind = std::move(kind);
    _job->FailureDetail = std::move(detail);
    _job->SetState(DownloadState::Failed);
}

void DownloadWorker::TickProgress(DownloadSpeedTracker& speed) {
    if (!_download || _isDone) return;
    _job->DownloadedBytes = _download->DownloadedBytes();
    speed.Sample(_job->DownloadedBytes);
    _job->BytesPerSecond = speed.BytesPerSecond();
    // Stamped once, at the first tick that sees 99.9%; the time after it counts as decompression.
    if (_networkCompleteSeconds == 0 && _download->Percent() >= 0.999f) {
        _networkCompleteSeconds = Elapsed();
    }
}

void DownloadWorker::Abort() {
    _aborted = true;
    _download = nullptr;
}

void DownloadWorker::AbortForPause() {
    _pausedForPreemption = true;
    _download = nullptr;
}

void DownloadWorker::StampTimes() {
    const double elapsed = Elapsed();
    // Both times start at _start, so NetworkSeconds includes resolving. Bytes complete after 8 of
    // 10 seconds give 8 and 2; if completion was not seen, all 10 count as network.
    _job->NetworkSeconds = _networkCompleteSeconds > 0 ? _networkCompleteSeconds : elapsed;
    _job->DecompressSeconds = elapsed - _job->NetworkSeconds;
}

double DownloadWorker::Elapsed() const {
    return std::chrono::duration<double>(base::Clock::Uptime() - _start).count();
}

std::string FlattenExceptionMessages(std::exception_ptr error) {
    if (!error) return "unknown error";
    std::string messages;
    for (int depth = 0; error && depth <= 4; ++depth) {
        if (depth > 0) messages += " <- ";
        messages += base::MessageOf(error);
        try {
            // Clearing error before the throw ends the loop, unless the handler below finds a
            // nested error to put in its place.
            std::rethrow_exception(std::exchange(error, nullptr));
        } catch (const base::Exception& exception) {
            error = exception.Inner();
        } catch (...) {
        }
    }
    return messages;
}

std::string ClassifyFailure(std::string_view message) {
    // The first match wins, so the order matters: "Unable to load asset bundle: CRC mismatch" is
    // "integrity", not "network". Parts must be in lower case, like the text they are sought in.
    constexpr struct {
        const char* Part;
        const char* Kind;
    } Kinds[] = {
        {"crc", "integrity"},           {"checksum", "integrity"},
        {"hash", "integrity"},          {"unable to load asset bundle", "network"},
        {"connectionerror", "network"}, {"cannot resolve", "network"},
        {"timed out", "network"},       {"remoteproviderexception", "network"},
    };
    const std::string text = base::ToLowerAscii(message);
    for (const auto& each : Kinds) {
        if (text.find(each.Part) != text.npos) return each.Kind;
    }
    return "unknown";
}

}  // namespace downloads
