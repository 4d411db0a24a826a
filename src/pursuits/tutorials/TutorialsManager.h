#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "base/DisposableCollection.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "pursuits/services/tutorials/common/v1/errors.fwd.h"
#include "pursuits/services/tutorials/game/v1/tutorials.client.h"
#include "pursuits/tutorials/TutorialProgress.h"

namespace google::protobuf {
class Struct;
}

namespace pursuits {

/// An error of the server, with its details.
template <class Detail>
class TutorialsException : public platform::CustomException {
public:
    using Base = CustomException;
    TutorialsException(const std::string& message, const Detail& details)
        : CustomException(message), _details(std::make_shared<Detail>(details)) {}

    const Detail& Details() const { return *_details; }

private:
    std::shared_ptr<const Detail> _details;
};
using TutorialsException_StartTutorialError =
    TutorialsException<services::tutorials::common::v1::StartTutorialError>;
using TutorialsException_ProgressTutorialError =
    TutorialsException<services::tutorials::common::v1::ProgressTutorialError>;
using TutorialsException_FailTutorialError =
    TutorialsException<services::tutorials::common::v1::FailTutorialError>;

/// The available tutorials and the player's progress in them. The server sends the progress at each
/// login and pushes every change, including those requested through this class. Main thread.
class TutorialsManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using Tutorial = TutorialProgressWithState::Tutorial;
    using Assets = std::map<TutorialAssetID, std::shared_ptr<const Tutorial>>;
    /// The progress by tutorial id, regardless of the variant.
    using Progresses = std::map<std::string, TutorialProgressPtr>;
    using Completed = std::map<TutorialAssetID, TutorialProgressPtr>;
    using Metrics = services::tutorials::common::v1::TutorialStepMetrics;
    using ClientData = std::shared_ptr<const google::protobuf::Struct>;

    explicit TutorialsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    const Assets& TutorialsAssets() const { return _assets; }
    /// The progress of all tutorials, including failed and skipped ones.
    const Progresses& TutorialProgressMap() const { return _progresses; }
    const Completed& CompletedTutorialsMap() const { return _completed; }
    /// False until the server has sent the player's progress, shortly after the login.
    bool IsProgressKnown() const { return _isProgressKnown; }
    /// Emits after each change of a tutorial's progress.
    base::Observable<base::Unit> Changed() const { return _changed; }

    // Null data and metrics are omitted from the request.
    base::Task<> StartTutorial(TutorialAssetID id, bool forceMeetPrerequisites,
                               ClientData clientData = nullptr);
    base::Task<> ProgressTutorial(TutorialAssetID id, bool forceMeetPrerequisites, bool skippedStep,
                                  ClientData clientData = nullptr,
                                  std::shared_ptr<const Metrics> metrics = nullptr,
                                  platform::CallOptions options = {});
    base::Task<> FailTutorial(TutorialAssetID id, bool forceResetToTutorialStart,
                              ClientData clientData = nullptr,
                              std::shared_ptr<const Metrics> metrics = nullptr);

    /// Reports that the player has reached a section of the current step. Returns false if that
    /// isn't possible.
    bool SendTutorialAction(const std::string& tutorialId, const std::string& actionId,
                            const Metrics* metrics = nullptr);
    /// Throws an `ArgumentError` if there is no such step.
    base::Task<bool> AreTutorialPrerequisitesMet(std::shared_ptr<const Tutorial> tutorial,
                                                 int stageIdx = 0, int stepIdx = 0);

private:
    using Report = TutorialProgressWithState::Report;
    /// The run, the stage, the step, and the numbers of attempts at the stage and the step.
    using StepKey = std::tuple<uint32_t, uint32_t, uint32_t, uint32_t, uint32_t>;

    TutorialProgressPtr With(std::shared_ptr<const Report> report) const;
    void Apply(const Report& report);
    void OnAssets(const std::vector<platform::TypedAsset<Tutorial>>& assets);

    const services::tutorials::game::v1::TutorialsServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<Tutorial>> _assetsSubject;
    Assets _assets;
    Progresses _progresses;
    Completed _completed;
    bool _isProgressKnown = false;
    const base::Subject<base::Unit> _changed;
    /// By tutorial id: the current step, and the number of actions reported for it.
    std::map<std::string, std::pair<StepKey, uint32_t>> _stepActionCounters;
    platform::PlayerFeed _feed;
    base::DisposableCollection _subs;
};

}  // namespace pursuits
