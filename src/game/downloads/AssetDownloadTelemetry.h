#pragma once

#include <exception>
#include <string>

#include "game/downloads/DownloadTracking.h"

/// Tells the server which content couldn't be had, and why. What is reported before there is a
/// platform is sent as soon as there is one. Main thread.
namespace game::AssetDownloadTelemetry {

enum class AssetDownloadFailureSource { LoadAsset, LoadScene, DownloadJob, CatalogUpdate };

/// Attempts of one load that are reported.
inline constexpr int MaxReportedAttempts = 3;
/// Beyond these a run of the program reports nothing more.
inline constexpr int MaxEventsPerSession = 100;

struct Failure {
    AssetDownloadFailureSource Source = AssetDownloadFailureSource::LoadAsset;
    std::string AssetKey;
    bool Fatal = false;  ///< whoever wanted the asset can't go on
    int64_t ElapsedMilliseconds = 0;
    int Attempt = 1;
    DownloadMetadata Metadata = {};
};

void SendLoadFailed(const Failure& failure, const std::exception_ptr& error);
void SendFailed(const Failure& failure, const std::string& errorCategory,
                const std::string& errorMessage);

/// Once a frame.
void FlushPending();

}  // namespace game::AssetDownloadTelemetry
