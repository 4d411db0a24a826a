#pragma once

#include <exception>
#include <string>

#include "game/downloads/DownloadTracking.h"

/// Reports failed downloads of content to the server. Events are held back until the platform is
/// connected. Main thread only.
namespace game::AssetDownloadTelemetry {

enum class AssetDownloadFailureSource { LoadAsset, LoadScene, DownloadJob, CatalogUpdate };

/// Only this many failed attempts of a single load are reported.
inline constexpr int MaxReportedAttempts = 3;
/// Further events of the session are dropped.
inline constexpr int MaxEventsPerSession = 100;

struct Failure {
    AssetDownloadFailureSource Source = AssetDownloadFailureSource::LoadAsset;
    std::string AssetKey;
    bool Fatal = false;  ///< the game can't continue without the asset
    int64_t ElapsedMilliseconds = 0;
    int Attempt = 1;
    DownloadMetadata Metadata = {};
};

void SendLoadFailed(const Failure& failure, const std::exception_ptr& error);
void SendFailed(const Failure& failure, const std::string& errorCategory,
                const std::string& errorMessage);

/// Sends pending events. Call it once a frame.
void FlushPending();

}  // namespace game::AssetDownloadTelemetry
