#pragma once

#include <compare>
#include <memory>
#include <string>

#include "base/UtcTime.h"
#include "pursuits/assets/tutorials/client/tutorials.fwd.h"
#include "pursuits/services/tutorials/common/v1/tutorials.fwd.h"

namespace pursuits {

/// Names a variant of a tutorial.
struct TutorialAssetID {
    std::string TutorialID, Variant;
    /// "tutorials/{tutorialID}/{variant}"
    std::string FullAssetID;

    auto operator<=>(const TutorialAssetID&) const = default;

    /// Throws `ArgumentError` for anything else than a full id.
    static TutorialAssetID FromAssetID(const std::string& assetId);
    static TutorialAssetID FromServiceProto(
        const services::tutorials::common::v1::TutorialAssetID& id);
};

/// How far the player is in a run of a tutorial, with the tutorial's config data. It never changes:
/// each report of the server makes another one.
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
    /// What else the server says of the run.
    const Report& Current() const { return *_report; }
    bool IsInProgress() const;
    /// The earliest time there is if the server doesn't tell.
    base::UtcTime CurrentStepStartTime() const;

    // Null as long as the config data has no such tutorial, or not as many stages and steps.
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
