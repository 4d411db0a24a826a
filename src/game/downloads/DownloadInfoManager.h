#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "game/downloads/DownloadTracking.h"
#include "norvu_ui/assets/corvane/client/download.fwd.h"
#include "norvu_ui/services/corvane/common/v1/fail_download.fwd.h"
#include "norvu_ui/telemetry/corvane/client/asset_download_failed.fwd.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace game {

/// A named set of content defined by the server, such as "launch".
struct AddressableDownload {
    std::string ID;
    std::vector<std::string> Keys;  ///< labels followed by addresses, without duplicates
};

/// A failure that the server injects for testing. Downloading code must report it in place of the
/// real result.
struct InjectedDownloadFailure {
    std::string DownloadID;  ///< empty for any download
    int AfterDownloads = 0;  ///< number of matching downloads to ignore first
    std::string ErrorCategory, ErrorMessage;
};

/// Provides the server's download sets and sends telemetry about downloads. Main thread only.
class DownloadInfoManager : public platform::Manager {
public:
    using Metadata = DownloadMetadata;
    using DownloadsById = std::map<std::string, AddressableDownload>;

    explicit DownloadInfoManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    base::Observable<DownloadsById> Downloads() const { return _downloads; }
    std::optional<AddressableDownload> GetDownloadEntry(const std::string& id) const;
    /// Completes when the server's download sets have been received.
    base::Task<> WaitUntilReady() const { return _ready.Task(); }

    base::Observable<std::optional<InjectedDownloadFailure>> ArmedFailure() const {
        return _armedFailure;
    }
    /// Call it once for each download. Returns the injected failure if this download must fail.
    std::optional<InjectedDownloadFailure> TryConsumeInjectedFailure(const std::string& downloadId);
    void ClearInjectedFailure() { _armedFailure.OnNext(std::nullopt); }
    void ReportInjectedFailure(const InjectedDownloadFailure& failure,
                               const std::string& sourceName, const std::string& assetKey,
                               bool fatal);

    /// Sends the event after truncating its message and removing the query of its URL.
    void SendAssetDownloadFailed(
        norvu_ui::telemetry::corvane::client::AssetDownloadFailedEventData event);

    /// Reports the start of a download. Use the returned object to report its end. `entry` is the
    /// server's download set, if any.
    std::shared_ptr<AssetDownloadTiming> StartAssetDownload(
        const std::string& sourceName, const std::optional<AddressableDownload>& entry,
        const std::vector<std::string>& keys, int64_t expectedBytes, const Metadata& metadata);

    /// Starts to track one run of the dialog that asks whether to download.
    std::shared_ptr<AskForDownloadTracking> StartAskForDownload(
        int64_t expectedBytes, int64_t totalBytes, const std::string& downloadInstanceId,
        const std::string& lastConfirmedVersion);

private:
    using Download = norvu_ui::assets::corvane::client::Download;
    using FailDownloadNotification =
        norvu_ui::services::corvane::common::v1::FailDownloadNotification;

    void Take(const std::vector<std::shared_ptr<const Download>>& assets);
    void Arm(const FailDownloadNotification& notification);

    const base::BehaviorSubject<DownloadsById> _downloads;
    const base::TaskCompletionSource<> _ready;
    const base::BehaviorSubject<std::optional<InjectedDownloadFailure>> _armedFailure;
    int _seenDownloads = 0;  // number of matching downloads since the failure was armed
    std::optional<platform::TypedAssetBehaviorSubject<Download>> _assets;
    base::DisposableCollection _subscriptions;
};

}  // namespace game
