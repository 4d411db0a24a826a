/*
 * Splits asset IDs into their parts and links a server report to the config data it refers to. The
 * stage and the step are looked up once, in the constructor, and kept as pointers into the
 * tutorial that the object owns a share of.
 */
#include "pursuits/tutorials/TutorialProgress.h"

#include <algorithm>

#include "base/Exception.h"
#include "pursuits/assets/tutorials/client/tutorials.pb.h"
#include "pursuits/services/tutorials/common/v1/tutorials.pb.h"

namespace pursuits {

TutorialAssetID TutorialAssetID::FromAssetID(const std::string& assetId) {
    if (assetId.empty()) throw base::ArgumentError("Asset ID cannot be null or empty.");
    const size_t first = assetId.find('/');
    const size_t second = assetId.find('/', first + 1);
    // Checked before the positions are used. For "tutorials/intro/a" the slashes are at 9 and 15,
    // which gives "intro" and "a".
    if (std::ranges::count(assetId, '/') != 2) {
        throw base::ArgumentError(
            "Asset ID must be in the format 'tutorials/{tutorialID}/{variant}'.");
    }
    return {assetId.substr(first + 1, second - first - 1), assetId.substr(second + 1), assetId};
}

// Takes the parts as the server sent them, without parsing, so no format is enforced.
TutorialAssetID TutorialAssetID::FromServiceProto(
    const services::tutorials::common::v1::TutorialAssetID& id) {
    return {id.tutorial_i_d(), id.variant(), id.full_asset_i_d()};
}

TutorialProgressWithState::TutorialProgressWithState(std::shared_ptr<const Report> report,
                                                     std::shared_ptr<const Tutorial> tutorial)
    : _report(std::move(report)),
      _assetId(TutorialAssetID::FromServiceProto(_report->tutorial_asset_i_d())),
      _tutorial(std::move(tutorial)) {
    // Null for an index past the end: with 3 stages, index 2 is the last that gives a pointer.
    const auto at = [](const auto& list, uint32_t index) {
        return index < static_cast<uint32_t>(list.size()) ? &list[static_cast<int>(index)]
                                                          : nullptr;
    };
    if (_tutorial) _stage = at(_tutorial->stages(), _report->stage_idx());
    // Steps are numbered within their stage, so without a stage there is no step either.
    if (_stage) _step = at(_stage->steps(), _report->step_idx());
}

const std::string& TutorialProgressWithState::TutorialID() const { return _report->tutorial_i_d(); }

bool TutorialProgressWithState::IsInProgress() const {
    return _report->state() == services::tutorials::common::v1::TUTORIAL_STATE_IN_PROGRESS;
}

base::UtcTime TutorialProgressWithState::CurrentStepStartTime() const {
    return _report->has_step_start_time() ? base::ToUtcTime(_report->step_start_time())
                                          : base::UtcTime();
}

}  // namespace pursuits
