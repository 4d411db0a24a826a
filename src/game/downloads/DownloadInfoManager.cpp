/*
 * Turns the server's download assets into a map by id, lets a server push arm one simulated
 * failure, and builds the events that describe downloads and prompts. Asset updates flow through
 * Take into the published map, which GetDownloadEntry reads. A push flows through Arm into the
 * armed failure, which TryConsumeInjectedFailure hands to one matching download;
 * ReportInjectedFailure then sends it by the same path as other failures. Init must run first,
 * because it creates the subscriptions that feed both flows.
 */
#include "game/downloads/DownloadInfoManager.h"

#include <algorithm>

#include "base/Guid.h"
#include "base/Text.h"
#include "engine/device/Device.h"
#include "norvu_ui/assets/corvane/client/download.pb.h"
#include "norvu_ui/services/corvane/common/v1/fail_download.pb.h"
#include "norvu_ui/telemetry/corvane/client/asset_download_failed.pb.h"
#include "platform/core/Root.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/services/ClientTelemetryManager.h"

namespace game {

using platform::LogLevel;

namespace {

constexpr size_t ErrorMessageMaxLength = 256;

// Merges labels and then keys in order of first appearance: labels {a, b} and keys {b, c} give {a,
// b, c}.
AddressableDownload ToEntry(const norvu_ui::assets::corvane::client::Download& asset) {
    AddressableDownload entry{asset.i_d()};
    for (const auto* const list : {&asset.labels(), &asset.keys()}) {
        for (const std::string& key : *list) {
            if (std::ranges::find(entry.Keys, key) == entry.Keys.end()) entry.Keys.push_back(key);
        }
    }
    return entry;
}

}  // namespace

DownloadInfoManager::DownloadInfoManager(platform::Root& root) : Manager(root, "corvane") {}

void DownloadInfoManager::Init() {
    _assets.emplace(*this);
    _subscriptions.Add(
        _assets->AllValues().Subscribe([this](const auto& assets) { Take(assets); }));
    // Without a notifications manager the download sets still load, but no push can arm a failure.
    // Pushes are moved to the main thread because Arm changes the counter and the armed failure
    // without a lock.
    if (auto* const pushes = Root().GetManagerOfType<platform::NotificationsManager>()) {
        _subscriptions.Add(
            pushes->ObserveNotification<FailDownloadNotification>().ObserveOnMainThread().Subscribe(
                [this](const auto& push) { Arm(push); }));
    }
}

base::Task<> DownloadInfoManager::Shut() {
    // Both callbacks capture `this`, so they must end before the manager goes away.
    _subscriptions.Clear();
    co_return;
}

void DownloadInfoManager::Take(const std::vector<std::shared_ptr<const Download>>& assets) {
    DownloadsById downloads;
    for (const auto& asset : assets) {
        // emplace leaves an existing entry untouched, so the first asset with an id wins.
        if (!downloads.emplace(asset->i_d(), ToEntry(*asset)).second) {
            Logger().Logf(LogLevel::Error, "There are two downloads \"{0}\"; the first one counts.",
                          asset->i_d());
        }
    }
    // Replaces the whole map, so a set that is absent from the new assets disappears. It is
    // published before the task completes so that code waiting for readiness finds the sets in
    // place. Take runs again on later updates, hence the Try variant, which tolerates a task that
    // is already complete.
    _downloads.OnNext(std::move(downloads));
    _ready.TrySetResult();
}

// Returns a copy, which stays valid when Take publishes a new map, or nothing for an unknown id.
std::optional<AddressableDownload> DownloadInfoManager::GetDownloadEntry(
    const std::string& id) const {
    const auto downloads = _downloads.Latest();
    const auto found = downloads->find(id);
    return found == downloads->end() ? std::nullopt : std::optional(found->second);
}

void DownloadInfoManager::Arm(const FailDownloadNotification& push) {
    const auto orElse = [](const std::string& text, const char* otherwise) {
        return text.empty() ? otherwise : text;
    };
    // A negative count becomes 0, which makes the first matching download fail.
    const InjectedDownloadFailure failure{
        push.download_id(), std::max(push.after_downloads(), 0),
        orElse(push.error_category(), "Injected"),
        orElse(push.error_message(), "Injected download failure")};
    Logger().Logf(LogLevel::Info, "Armed injected download failure for {0} after {1} downloads.",
                  orElse(failure.DownloadID, "any download"), failure.AfterDownloads);
    // Arming replaces a failure that is still waiting. Without the reset, downloads counted for
    // the old one would count towards the new one.
    _seenDownloads = 0;
    _armedFailure.OnNext(failure);
}

std::optional<InjectedDownloadFailure> DownloadInfoManager::TryConsumeInjectedFailure(
    const std::string& downloadId) {
    auto failure = _armedFailure.Value();
    // The increment must stay last: short-circuiting keeps downloads that don't match, or that
    // come while nothing is armed, out of the count. With AfterDownloads = 2, the first two
    // matching calls compare 0 and 1 and return nothing; the third compares 2 and gets the
    // failure.
    if (!failure || (!failure->DownloadID.empty() && failure->DownloadID != downloadId) ||
        _seenDownloads++ < failure->AfterDownloads) {
        return std::nullopt;
    }
    // Disarms, so one push fails one download. `failure` is a local copy and survives this.
    ClearInjectedFailure();
    return failure;
}

void DownloadInfoManager::ReportInjectedFailure(const InjectedDownloadFailure& failure,
                                                const std::string& sourceName,
                                                const std::string& assetKey, bool fatal) {
    norvu_ui::telemetry::corvane::client::AssetDownloadFailedEventData event;
    event.set_source_name(sourceName);
    event.set_asset_key(assetKey);
    event.set_error_category(failure.ErrorCategory);
    event.set_error_message(failure.ErrorMessage);
    event.set_exception_type("InjectedDownloadFailure");
    event.set_game_state(CurrentGameStateName());
    event.set_fatal(fatal);
    // This id is the one the failure was armed with, so it is empty if the push targeted any
    // download.
    AddMetadata(event, {{"injected", "true"}, {"download_id", failure.DownloadID}});
    SendAssetDownloadFailed(std::move(event));
}

void DownloadInfoManager::SendAssetDownloadFailed(
    norvu_ui::telemetry::corvane::client::AssetDownloadFailedEventData event) {
    event.set_error_message(
        std::string(base::CutUtf8(event.error_message(), ErrorMessageMaxLength)));
    // Without a '?', find returns npos and substr keeps the whole URL; "a.bundle?x=1" becomes
    // "a.bundle".
    event.set_url(event.url().substr(0, event.url().find('?')));
    // Attempts count from 1, so an event that leaves the field unset is reported as the first
    // attempt.
    event.set_attempt(std::max(event.attempt(), 1));
    Root().MustGetManagerOfType<platform::ClientTelemetryManager>().SendEvent(event);
}

std::shared_ptr<AssetDownloadTiming> DownloadInfoManager::StartAssetDownload(
    const std::string& sourceName, const std::optional<AddressableDownload>& entry,
    const std::vector<std::string>& keys, int64_t expectedBytes, const Metadata& metadata) {
    AssetDownloadTiming::Event identity;
    identity.set_download_id(base::NewGuid());
    identity.set_source_name(sourceName);
    if (entry) identity.set_download_name(entry->ID);
    // The server's set takes precedence; `keys` is used only when there is no entry.
    for (const std::string& key : entry ? entry->Keys : keys) identity.add_keys(key);
    identity.set_expected_bytes(expectedBytes);
    identity.set_game_state(CurrentGameStateName());
    identity.set_internet_reachability(InternetReachability());
    identity.set_content_catalog_id(ContentCatalogId());
    // The timing gets a weak pointer, so a download that is still running doesn't keep the root
    // alive.
    return std::make_shared<AssetDownloadTiming>(Root().weak_from_this(), std::move(identity),
                                                 metadata);
}

std::shared_ptr<AskForDownloadTracking> DownloadInfoManager::StartAskForDownload(
    int64_t expectedBytes, int64_t totalBytes, const std::string& downloadInstanceId,
    const std::string& lastConfirmedVersion) {
    AskForDownloadTracking::Event identity;
    identity.set_prompt_id(base::NewGuid());
    identity.set_expected_bytes(expectedBytes);
    identity.set_total_bytes(totalBytes);
    identity.set_download_instance_id(downloadInstanceId);
    identity.set_last_confirmed_version(lastConfirmedVersion);
    identity.set_app_version(engine::Device::Current().AppVersion);
    identity.set_game_state(CurrentGameStateName());
    return std::make_shared<AskForDownloadTracking>(Root().weak_from_this(), std::move(identity));
}

}  // namespace game
