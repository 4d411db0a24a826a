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

/// What the server refuses, with its own details.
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

/// The tutorials that there are, and how far the player is in them. The server tells that at each
/// login and pushes each change, also those that are asked for here. Main thread.
class TutorialsManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using Tutorial = TutorialProgressWithState::Tutorial;
    using Assets = std::map<TutorialAssetID, std::shared_ptr<const Tutorial>>;
    /// How far tutorials are, by their ids, whatever their variants.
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
    /// The progress of all tutorials, also of those that were failed or skipped.
    const Progresses& TutorialProgressMap() const { return _progresses; }
    const Completed& CompletedTutorialsMap() const { return _completed; }
    /// Whether the server has told how far the player is; it does so a moment after the login.
    bool IsProgressKnown() const { return _isProgressKnown; }
    /// Comes after any change of a tutorial's progress.
    base::Observable<base::Unit> Changed() const { return _changed; }

    // Null data and metrics are left out.
    base::Task<> StartTutorial(TutorialAssetID id, bool forceMeetPrerequisites,
                               ClientData clientData = nullptr);
    base::Task<> ProgressTutorial(TutorialAssetID id, bool forceMeetPrerequisites, bool skippedStep,
                                  ClientData clientData = nullptr,
                                  std::shared_ptr<const Metrics> metrics = nullptr);
    base::Task<> FailTutorial(TutorialAssetID id, bool forceResetToTutorialStart,
                              ClientData clientData = nullptr,
                              std::shared_ptr<const Metrics> metrics = nullptr);

    /// Records that the player has reached a section of the present step. False if it can't.
    bool SendTutorialAction(const std::string& tutorialId, const std::string& actionId,
                            const Metrics* metrics = nullptr);
    /// Throws `ArgumentError` for a step that there isn't.
    base::Task<bool> AreTutorialPrerequisitesMet(std::shared_ptr<const Tutorial> tutorial,
                                                 int stageIdx = 0, int stepIdx = 0);

private:
    using Report = TutorialProgressWithState::Report;
    /// The run, the stage, the step and the attempts at them.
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
    /// By the tutorials' ids: the step, and how many actions it has had.
    std::map<std::string, std::pair<StepKey, uint32_t>> _stepActionCounters;
    platform::PlayerFeed _feed;
    base::DisposableCollection _subs;
};

}  // namespace pursuits
