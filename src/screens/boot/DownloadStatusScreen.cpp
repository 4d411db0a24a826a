/*
 * Lists the bundle groups with their download state and shows what the download manager is doing.
 * Bind subscribes to two sources: the version of the bundle model, which leads to ApplyModel, and
 * the manager's activity, which leads to ApplyActivity. ApplyModel sums the bundles into groups
 * and writes each group into the data of a row. A row's button goes the other way and asks the
 * manager to download its group.
 */
#include "screens/boot/DownloadStatusScreen.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "downloads/DownloadManager.h"
#include "downloads/DownloadSize.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using base::CompositeFormat;
using downloads::DownloadManager;
using engine::BundleState;

namespace {

std::string Size(int64_t bytes) { return downloads::DownloadSize::Format(bytes, 1); }

const char* NameOf(engine::CatalogState state) {
    switch (state) {
        case engine::CatalogState::Initializing:
            return "Initializing";
        case engine::CatalogState::Updating:
            return "Updating";
        case engine::CatalogState::Ready:
            return "Ready";
        case engine::CatalogState::StaleOffline:
            return "StaleOffline";
    }
    return "";
}

// Sums over the bundles that share a key. FirstHash is the hash of the first bundle met, so it
// describes the whole group only when Count is 1.
struct Group {
    std::string Key, FirstHash;
    int Count = 0;
    int64_t SizeBytes = 0, RemainingBytes = 0;
    bool IsDownloading = false;
};

// Keeps the groups in the order in which their first bundles appear in the model. Bundles of 300
// bytes with 0 remaining and 200 bytes with 200 remaining under one key give Count 2, SizeBytes
// 500 and RemainingBytes 200.
std::vector<Group> GroupsOf(const engine::BundleStatusModel& model) {
    std::vector<Group> groups;
    for (const auto& bundle : model.Bundles()) {
        auto group = std::ranges::find(groups, bundle.GroupKey, &Group::Key);
        if (group == groups.end()) {
            group = groups.insert(groups.end(), {bundle.GroupKey, bundle.Hash});
        }
        ++group->Count;
        group->SizeBytes += bundle.SizeBytes;
        group->RemainingBytes += bundle.RemainingBytes;
        // One downloading bundle is enough to mark the whole group.
        group->IsDownloading |= bundle.State == BundleState::Downloading;
    }
    return groups;
}

void ShowGroup(const Group& group, DownloadBundleRowData& row) {
    row.SetGroupKey(group.Key);
    // A single bundle "ui" with the hash "abcdef0123" is named "ui (1) - abcdef0". With two
    // bundles the name is "ui (2)", because one hash can't stand for both.
    const bool hasHash = group.Count == 1 && !group.FirstHash.empty();
    row.SetName(CompositeFormat(hasHash ? "{0} ({1}) - {2}" : "{0} ({1})", group.Key, group.Count,
                                group.FirstHash.substr(0, 7)));
    // Must be tested before the remaining bytes: a group that is downloading can still have bytes
    // left, and would otherwise get the state NeedsDownload and offer its button again.
    if (group.IsDownloading) {
        row.SetStatusText("⬇ downloading...");
        row.SetState(BundleState::Downloading);
    } else if (group.RemainingBytes < 1) {
        row.SetStatusText("✓ cached (" + Size(group.SizeBytes) + ")");
        row.SetState(BundleState::Cached);
    } else {
        row.SetStatusText("⬇ " + Size(group.RemainingBytes) + " to download");
        row.SetState(BundleState::NeedsDownload);
    }
}

}  // namespace

void DownloadBundleRow::Bind() {
    auto* const button = Q<toolkit::Button>("download-bundle-row__download");
    if (button) AddSubscription(button->OnClicked(WithClickSound([this] { OnDownloadPressed(); })));
    RegisterPropertyChangeCallback("State", [this, button](DownloadBundleRowData& data) {
        static const std::map<BundleState, std::string> classes = {
            {BundleState::Cached, "download-bundle-row--cached"},
            {BundleState::Downloading, "download-bundle-row--downloading"},
            {BundleState::NeedsDownload, "download-bundle-row--needs-download"}};
        SwapInClassList(*this, data.State(), classes);
        // The button is offered only while pressing it has an effect; OnDownloadPressed checks for
        // the same state.
        SetVisible(button, data.State() == BundleState::NeedsDownload);
    });
}

void DownloadBundleRow::OnDownloadPressed() {
    auto* const manager = DownloadManager::Current();
    const auto* const data = DataSourceOfType();
    // The state is read again at the click, so a group that is cached or already downloading by
    // then isn't requested a second time.
    if (!manager || !data || data->State() != BundleState::NeedsDownload) return;
    manager->DownloadBundleGroup(data->GroupKey(), downloads::DownloadPriority::Background);
}

void DownloadStatusScreen::OnInit() {
    if (auto* const close =
            TryQFromInstance<StandardButton>(*this, "download-status-screen__close")) {
        close->SetUp(StandardButtonStyle::Primary, "Close",
                     [] { ScreenManager::Instance()->GoBack(); });
    }
    // Without a manager Bind subscribes to nothing, so ApplyModel doesn't replace this text.
    if (!DownloadManager::Current()) Data()->SetIdentityText("Download manager not available");
}

void DownloadStatusScreen::Bind() {
    auto* const manager = DownloadManager::Current();
    if (!manager || !Data()) return;
    auto& model = manager->BundleStatus();
    AddSubscription(model.Version().Subscribe([this, &model] { ApplyModel(model); }));
    AddSubscription(
        manager->Activity().Subscribe([this](const auto& activity) { ApplyActivity(activity); }));
    // Starts the scan after both subscriptions, so that a version change while it runs reaches
    // ApplyModel. If the model has been scanned before, its results are used as they are.
    if (!model.HasScanned()) base::FireAndForget(model.RefreshAsync());
}

void DownloadStatusScreen::ApplyModel(const engine::BundleStatusModel& model) {
    const auto orNone = [](const std::string& text) {
        return text.empty() ? std::string("<local / none>") : text;
    };
    Data()->SetIdentityText(CompositeFormat(
        "Content: {0} / {1}\nCatalog: {2} ({3})", orNone(model.VexaEnvironment()),
        orNone(model.VexaBadge()), orNone(model.CatalogHash()), NameOf(model.CatalogState())));
    Data()->SetTotalsText(model.HasScanned()
                              ? CompositeFormat("{0}/{1} bundles cached — {2} to download",
                                                model.BundlesCached(), model.BundlesTotal(),
                                                Size(model.RemainingBytes()))
                              : "Scanning...");
    std::vector<std::shared_ptr<DownloadBundleRowData>> rows;
    for (const Group& group : GroupsOf(model)) {
        // Reuses the row data of a known group, so an update changes the existing object instead
        // of replacing it. For a new key the map creates an empty pointer, which the next line
        // fills. The list is built from the current groups alone, whatever other keys the map
        // holds.
        auto& row = _rowsByGroup[group.Key];
        if (!row) row = std::make_shared<DownloadBundleRowData>();
        ShowGroup(group, *row);
        rows.push_back(row);
    }
    Data()->SetBundles(toolkit::MakeItems(std::move(rows)));
}

void DownloadStatusScreen::ApplyActivity(const downloads::DownloadActivity& activity) {
    if (!activity.IsDownloading) {
        return void(Data()->SetActiveJobText(CompositeFormat("Idle (queued: {0} fg / {1} bg)",
                                                             activity.QueuedForeground,
                                                             activity.QueuedBackground)));
    }
    // Below 1 byte per second the speed is left out, and the closing bracket follows the total
    // directly.
    const std::string speed =
        activity.BytesPerSecond < 1 ? "" : " @ " + Size(activity.BytesPerSecond) + "/s";
    Data()->SetActiveJobText(CompositeFormat(
        "Downloading {0}: {1:P0} ({2}/{3}{4})", activity.ActiveClassification, activity.Progress,
        Size(activity.DownloadedBytes), Size(activity.TotalBytes), speed));
}

}  // namespace ui
