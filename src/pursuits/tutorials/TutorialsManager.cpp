/*
 * Mirrors the player's tutorial runs from the server and reports what the player does in them. The
 * reply at the login replaces everything, while pushed reports and the reply to `FailTutorial`
 * change single entries; all of them pass through `Apply`, after which the caller signals
 * `_changed`. `With` joins each report with its config data, and `OnAssets` repeats that join when
 * the config data changes. `StartTutorial` and `ProgressTutorial` only send a request and don't
 * touch the maps.
 */
#include "pursuits/tutorials/TutorialsManager.h"

#include <algorithm>

#include "economy/brokerage/BrokerageManager.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/services/ClientTelemetryManager.h"
#include "pursuits/assets/tutorials/client/tutorials.pb.h"
#include "pursuits/services/tutorials/common/v1/errors.pb.h"
#include "pursuits/services/tutorials/common/v1/tutorials.pb.h"
#include "pursuits/services/tutorials/game/v1/tutorials.pb.h"
#include "pursuits/telemetry/tutorials/client/tutorials.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace pursuits {

using namespace services::tutorials::game::v1;
using services::tutorials::common::v1::FailTutorialError;
using services::tutorials::common::v1::ProgressTutorialError;
using services::tutorials::common::v1::StartTutorialError;

namespace {

// Makes failed calls with this detail throw a `TutorialsException` that carries it along with the
// status message.
template <class Detail>
void RegisterError(platform::Root& root) {
    root.RegisterException<Detail>([](const auto& status, const Detail& detail) {
        return TutorialsException<Detail>(status.message(), detail);
    });
}

}  // namespace

TutorialsManager::TutorialsManager(platform::Root& root)
    : Manager(root, "tutorials"), _client{root.CallInvoker()}, _feed(*this, [this] {
          // Drops everything that belongs to the player and tells the observers. `_assets` stays,
          // because the config data doesn't depend on who is logged in.
          _isProgressKnown = false;
          _progresses.clear();
          _completed.clear();
          _stepActionCounters.clear();
          _changed.OnNext({});
      }) {}

void TutorialsManager::Init() {
    RegisterError<StartTutorialError>(Root());
    RegisterError<ProgressTutorialError>(Root());
    RegisterError<FailTutorialError>(Root());
    _feed.Follow<Report>([this](const Report& report) {
        // A push is applied in any case, so the result is ignored. The call notes a fresh number
        // for this tutorial, against which `FailTutorial` checks the older number of its reply.
        _feed.IsNews(report.tutorial_i_d(), _feed.NextNews());
        Apply(report);
        _changed.OnNext({});
    });
    _assetsSubject.emplace(*this);
    _subs.Add(_assetsSubject->All().Subscribe([this](const auto& assets) { OnAssets(assets); }));
}

base::Task<> TutorialsManager::Shut() {
    _subs.Clear();
    _feed.End();
    co_return;
}

base::Task<> TutorialsManager::OnLogin() {
    return _feed.Fetch(_client.GetTutorialState({}).Response(),
                       [this](const GetTutorialStateResponse& reply) {
                           // The reply is a full picture, so old entries must go first; otherwise
                           // runs that it no longer lists would stay.
                           _progresses.clear();
                           _completed.clear();
                           _stepActionCounters.clear();
                           // Completed reports come first because `Apply` removes the active run
                           // of the same tutorial for them. If a tutorial was completed once and
                           // is running again, the opposite order would lose the present run.
                           for (const Report& report : reply.completed_tutorials()) Apply(report);
                           for (const Report& report : reply.active_tutorials()) Apply(report);
                           // Set before the signal, so observers that react to it already see the
                           // progress as known.
                           _isProgressKnown = true;
                           _changed.OnNext({});
                       });
}

base::Task<> TutorialsManager::OnLogout() {
    _feed.End();
    co_return;
}

void TutorialsManager::OnAssets(const std::vector<platform::TypedAsset<Tutorial>>& assets) {
    _assets.clear();
    for (const auto& asset : assets) {
        // Caught for each asset, so that one malformed ID is logged and skipped while the others
        // still load.
        try {
            _assets[TutorialAssetID::FromAssetID(asset.Id.Id())] = asset.Value;
        } catch (const base::ArgumentError& error) {
            Logger().Logf(platform::LogLevel::Error, "Failed to load tutorials data: {0}: {1}",
                          asset.Id.Id(), error.what());
        }
    }
    // Progress objects are immutable and point into the config data they were made with, so each
    // is built again from a copy of its report. Only the values change, not the keys, which keeps
    // the iteration valid.
    const auto renew = [this](auto& progresses) {
        for (auto& [id, progress] : progresses) {
            progress = With(std::make_shared<const Report>(progress->Current()));
        }
    };
    renew(_progresses);
    renew(_completed);
    _changed.OnNext({});
}

// A run without config data is kept, with a null tutorial. The ID is read first because the report
// is moved away afterwards.
TutorialProgressPtr TutorialsManager::With(std::shared_ptr<const Report> report) const {
    const auto id = TutorialAssetID::FromServiceProto(report->tutorial_asset_i_d());
    const auto asset = _assets.find(id);
    return std::make_shared<const TutorialProgressWithState>(
        std::move(report), asset == _assets.end() ? nullptr : asset->second);
}

// Doesn't signal `_changed`, so that a caller can apply many reports and notify once. Active runs
// are stored by tutorial ID, at most one for each tutorial, but completed ones by asset ID, so
// each variant is remembered separately.
void TutorialsManager::Apply(const Report& report) {
    switch (report.state()) {
        case services::tutorials::common::v1::TUTORIAL_STATE_UNSPECIFIED:
        case services::tutorials::common::v1::TUTORIAL_STATE_NOT_STARTED:
            // Only the active run goes; an earlier completion stays in `_completed`.
            _progresses.erase(report.tutorial_i_d());
            break;
        case services::tutorials::common::v1::TUTORIAL_STATE_COMPLETED: {
            _progresses.erase(report.tutorial_i_d());
            const auto progress = With(std::make_shared<const Report>(report));
            _completed[progress->AssetID()] = progress;
            break;
        }
        // Any other state, not just being in progress, keeps the run in the map with its latest
        // report.
        default:
            _progresses[report.tutorial_i_d()] = With(std::make_shared<const Report>(report));
    }
}

base::Task<> TutorialsManager::StartTutorial(TutorialAssetID id, bool forceMeetPrerequisites,
                                             ClientData clientData) {
    StartTutorialRequest request;
    request.set_tutorial_asset_i_d(id.FullAssetID);
    request.set_force_meet_prerequisites(forceMeetPrerequisites);
    if (clientData) *request.mutable_client_data() = *clientData;
    co_await _client.StartTutorial(std::move(request));
}

base::Task<> TutorialsManager::ProgressTutorial(TutorialAssetID id, bool forceMeetPrerequisites,
                                                bool skippedStep, ClientData clientData,
                                                std::shared_ptr<const Metrics> metrics,
                                                platform::CallOptions options) {
    ProgressTutorialRequest request;
    // The tutorial's ID is enough here, whereas `StartTutorial` sends the full asset ID to choose
    // the variant.
    request.set_tutorial_i_d(id.TutorialID);
    request.set_force_meet_prerequisites(forceMeetPrerequisites);
    request.set_skipped_step(skippedStep);
    if (clientData) *request.mutable_client_data() = *clientData;
    if (metrics) *request.mutable_metrics() = *metrics;
    co_await _client.ProgressTutorial(std::move(request), std::move(options));
}

base::Task<> TutorialsManager::FailTutorial(TutorialAssetID id, bool forceResetToTutorialStart,
                                            ClientData clientData,
                                            std::shared_ptr<const Metrics> metrics) {
    FailTutorialRequest request;
    request.set_tutorial_i_d(id.TutorialID);
    request.set_force_reset_to_tutorial_start(forceResetToTutorialStart);
    if (clientData) *request.mutable_client_data() = *clientData;
    if (metrics) *request.mutable_metrics() = *metrics;
    // Don't wait for the push: until it arrives, the old attempt would seem to continue.
    const int asked = _feed.NextNews();
    return _feed.Ask(
        _client.FailTutorial(std::move(request)).Response(),
        [this, asked](const FailTutorialResponse& reply) {
            const Report& report = reply.failed_tutorial();
            // Skips a reply that a push has overtaken. If this request took number 5 and a push
            // for the same tutorial was noted as 6, the reply is older and mustn't overwrite it.
            if (!reply.has_failed_tutorial() || !_feed.IsNews(report.tutorial_i_d(), asked)) return;
            Apply(report);
            _changed.OnNext({});
        });
}

// Returns false, with a log entry, if no event was sent. Null metrics are fine and add none to the
// event.
bool TutorialsManager::SendTutorialAction(const std::string& tutorialId,
                                          const std::string& actionId, const Metrics* metrics) {
    if (tutorialId.empty()) {
        Logger().Logf(platform::LogLevel::Error,
                      "Cannot send tutorial action telemetry: tutorial ID is null or empty.");
        return false;
    }
    if (actionId.empty()) {
        Logger().Logf(
            platform::LogLevel::Error,
            "Cannot send tutorial action telemetry for tutorial {0}: action ID is null or empty.",
            tutorialId);
        return false;
    }
    // Completed tutorials aren't in this map, so actions after the end are refused too.
    const auto found = _progresses.find(tutorialId);
    if (found == _progresses.end()) {
        Logger().Logf(
            platform::LogLevel::Warn,
            "Cannot send tutorial action telemetry for action {0}: tutorial {1} is not in "
            "progress.",
            actionId, tutorialId);
        return false;
    }
    auto* const telemetry = Root().GetManagerOfType<platform::ClientTelemetryManager>();
    if (!telemetry) {
        Logger().Logf(
            platform::LogLevel::Warn,
            "Cannot send tutorial action telemetry for action {0}: no ClientTelemetryManager is "
            "registered.",
            actionId);
        return false;
    }
    const TutorialProgressWithState& progress = *found->second;
    const Report& now = progress.Current();
    // Counts the actions within one attempt at a step. The key includes the run and both attempt
    // numbers, so three actions get the indexes 0, 1 and 2, and the first one after a retry of the
    // same step gets 0 again.
    auto& [step, actions] = _stepActionCounters[tutorialId];
    const StepKey present(now.instance_i_d(), now.stage_idx(), now.step_idx(),
                          now.stage_attempt_num(), now.step_attempt_num());
    if (step != present) {
        step = present;
        actions = 0;
    }

    telemetry::tutorials::client::TutorialActionEventData event;
    event.set_tutorial_i_d(tutorialId);
    event.set_variant_i_d(progress.AssetID().Variant);
    event.set_instance_i_d(now.instance_i_d());
    event.set_stage_i_d(now.stage_i_d());
    event.set_stage_idx(now.stage_idx());
    event.set_step_i_d(now.step_i_d());
    event.set_step_idx(now.step_idx());
    event.set_stage_attempt_num(now.stage_attempt_num());
    event.set_step_attempt_num(now.step_attempt_num());
    event.set_action_i_d(actionId);
    event.set_action_idx(actions++);
    if (now.has_step_start_time()) {
        // Both times are on the server's clock. A negative difference becomes zero: a step that
        // started at 10.0 s, seen when `ServerNow` gives 9.8 s, counts as 0 s old and not -0.2 s.
        const base::Ticks since =
            Root().MustGetManagerOfType<platform::ClockManager>().ServerNow() -
            progress.CurrentStepStartTime();
        *event.mutable_step_start_time() = now.step_start_time();
        *event.mutable_time_since_step_start() =
            base::ToDuration(std::max(since, base::Ticks::zero()));
    }
    // Both types of metrics have the same wire format.
    if (metrics) {
        // Serializing and parsing turns each metric into the event's own type, which a plain
        // assignment couldn't do.
        for (const auto& metric : metrics->metrics()) {
            event.add_metrics()->ParseFromString(metric.SerializeAsString());
        }
    }
    telemetry->SendEvent(event);
    return true;
}

// Takes shared ownership of the tutorial, so it outlives the wait for the brokerage. Throws an
// `ArgumentError` for indexes outside the config data: with 2 stages, only 0 and 1 are accepted.
base::Task<bool> TutorialsManager::AreTutorialPrerequisitesMet(
    std::shared_ptr<const Tutorial> tutorial, int stageIdx, int stepIdx) {
    if (stageIdx < 0 || stageIdx >= tutorial->stages_size()) {
        throw base::ArgumentError("Stage index is out of range.");
    }
    const auto& stage = tutorial->stages(stageIdx);
    if (stepIdx < 0 || stepIdx >= stage.steps_size()) {
        throw base::ArgumentError("Step index is out of range.");
    }
    const auto& prerequisites = stage.steps(stepIdx).prerequisites();
    // Without prerequisites there is nothing to check, so the brokerage isn't needed.
    if (prerequisites.entries_size() == 0) co_return true;
    // The pointer refers to the prerequisites but shares ownership of the whole tutorial, so the
    // list stays valid without being copied.
    const auto result = co_await Root().MustGetManagerOfType<economy::BrokerageManager>().CanTake(
        std::make_shared<economy::BrokerageListAsset>(
            std::shared_ptr<const economy::BrokerageListAsset::Message>(tutorial, &prerequisites)),
        false);
    co_return result.CanTake;
}

}  // namespace pursuits
