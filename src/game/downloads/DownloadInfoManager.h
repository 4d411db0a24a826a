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

/// A set of content that the server has named, such as "launch".
struct AddressableDownload {
    std::string ID;
    std::vector<std::string> Keys;  ///< labels, then addresses, each once
};

/// A failure that the server wants to see: code that downloads takes it in the place of its own
/// result.
struct InjectedDownloadFailure {
    std::string DownloadID;  ///< empty for any download
    int AfterDownloads = 0;  ///< how many downloads pass before it
    std::string ErrorCategory, ErrorMessage;
};

/// What the server says about downloads, and what it is told of them. Main thread.
class DownloadInfoManager : public platform::Manager {
public:
    using Metadata = DownloadMetadata;
    using DownloadsById = std::map<std::string, AddressableDownload>;

    explicit DownloadInfoManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    base::Observable<DownloadsById> Downloads() const { return _downloads; }
    std::optional<AddressableDownload> GetDownloadEntry(const std::string& id) const;
    /// Ends once it is known what the server has.
    base::Task<> WaitUntilReady() const { return _ready.Task(); }

    base::Observable<std::optional<InjectedDownloadFailure>> ArmedFailure() const {
        return _armedFailure;
    }
    /// Asked once for each download. None unless it is this one that is to fail.
    std::optional<InjectedDownloadFailure> TryConsumeInjectedFailure(const std::string& downloadId);
    void ClearInjectedFailure() { _armedFailure.OnNext(std::nullopt); }
    void ReportInjectedFailure(const InjectedDownloadFailure& failure,
                               const std::string& sourceName, const std::string& assetKey,
                               bool fatal);

    /// Shortens what is too long.
    void SendAssetDownloadFailed(
        norvu_ui::telemetry::corvane::client::AssetDownloadFailedEventData event);

    /// Reports that a download begins; the result reports its end. `entry` may be none.
    std::shared_ptr<AssetDownloadTiming> StartAssetDownload(
        const std::string& sourceName, const std::optional<AddressableDownload>& entry,
        const std::vector<std::string>& keys, int64_t expectedBytes, const Metadata& metadata);

    /// Follows one pass through the question whether to download.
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
    int _seenDownloads = 0;  // since the failure was armed
    std::optional<platform::TypedAssetBehaviorSubject<Download>> _assets;
    base::DisposableCollection _subscriptions;
};

}  // namespace game
