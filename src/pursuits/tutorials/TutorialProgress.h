#pragma once

#include <compare>
#include <memory>
#include <string>

#include "base/UtcTime.h"
#include "pursuits/assets/tutorials/client/tutorials.fwd.h"
#include "pursuits/services/tutorials/common/v1/tutorials.fwd.h"

namespace pursuits {

/// Identifies a variant of a tutorial.
struct TutorialAssetID {
    std::string TutorialID, Variant;
    /// "tutorials/{tutorialID}/{variant}"
    std::string FullAssetID;

    auto operator<=>(const TutorialAssetID&) const = default;

    /// Throws an `ArgumentError` if the text isn't a full asset id.
    static TutorialAssetID FromAssetID(const std::string& assetId);
    static TutorialAssetID FromServiceProto(
        const services::tutorials::common::v1::TutorialAssetID& id);
};

/// The player's progress in a run of a tutorial, with the tutorial's config data. Immutable: each
/// report of the server creates a new object.
class TutorialProgressWithState {
public:
    using Report = services::tutorials::common::v1::TutorialProgress;
    using Tutorial = assets::tutorials::client::Tutorial;
    using Stage = assets::tutorials::client::Stage;
    using Step = assets::tutorials::client::Step;

    TutorialProgressWithState(std::shared_ptr<const Report> report,
                              std::shared_ptr<const Tutorial> tutorial);

    const TutorialAssetID& AssetID() const { return _assetId; }
    const std::string& TutorialID() const;
    /// The server's full report on the run.
    const Report& Current() const { return *_report; }
    bool IsInProgress() const;
    /// The default `UtcTime` if the server hasn't sent it.
    base::UtcTime CurrentStepStartTime() const;

    // Null if the config data lacks the tutorial, the stage or the step.
    const std::shared_ptr<const Tutorial>& TutorialData() const { return _tutorial; }
    const Stage* CurrentStageData() const { return _stage; }
    const Step* CurrentStepData() const { return _step; }

private:
    const std::shared_ptr<const Report> _report;
    const TutorialAssetID _assetId;
    const std::shared_ptr<const Tutorial> _tutorial;
    const Stage* _stage = nullptr;
    const Step* _step = nullptr;
};
using TutorialProgressPtr = std::shared_ptr<const TutorialProgressWithState>;

}  // namespace pursuits
