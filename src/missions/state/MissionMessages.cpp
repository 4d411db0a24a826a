/*
 * Answers common questions about mission messages, so that callers needn't know their fields. The
 * reward and exchange functions go through List and ExchangeOf, which turn an absent field into
 * null, and the progress checks build on ProgressStateUtils.
 */
#include "missions/state/MissionMessages.h"

#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"

namespace missions::assets::missions::common {

bool AllowZoom(const MissionPresentable& presentable) {
    const float min = presentable.min_zoom(), max = presentable.max_zoom();
    // A limit that isn't set reads as 0 and rules out zooming. With limits of 1 and 1.05 the range
    // is too small, with 0.5 and 2 the player can zoom; swapped limits give a negative difference
    // and so false.
    return min > 0 && max > 0 && max - min > 0.1f;
}

std::string Label(const EncounterPresentable& presentable) {
    return presentable.label_localized().translated();
}

std::string Name(const EncounterPresentable& presentable) {
    return presentable.name_localized().translated();
}

std::string Description(const EncounterPresentable& presentable) {
    return presentable.description_localized().translated();
}

}  // namespace missions::assets::missions::common

namespace missions::services::missions::game::v1 {

namespace {

economy::BrokerageListPtr List(bool isThere, const economy::BrokerageListAsset::Message& list) {
    // The getter of an absent field returns an empty default message, so without this check "no
    // rewards" would look like an empty list. The message is copied, so the result may outlive the
    // reply.
    if (!isThere) return nullptr;
    return std::make_shared<const economy::BrokerageListAsset>(
        std::make_shared<const economy::BrokerageListAsset::Message>(list));
}

template <class Message>
economy::ExchangeResultPtr ExchangeOf(const Message& message) {
    if (!message.has_exchange_result()) return nullptr;
    return std::make_shared<const economy::ExchangeResult>(message.exchange_result());
}

}  // namespace

bool ProgressStateUtils::IsActiveForState(ProgressState state) {
    // A won or lost mission still counts as active, until its state changes to one other than
    // these three.
    return state == PROGRESS_STATE_STARTED || IsReadyToCompleteForState(state);
}

bool ProgressStateUtils::IsReadyToCompleteForState(ProgressState state) {
    return state == PROGRESS_STATE_SUCCESS || state == PROGRESS_STATE_FAILED;
}

economy::BrokerageListPtr ImmediateRewards(const EncounterOpResponse& reply) {
    return List(reply.has_immediate_awards(), reply.immediate_awards());
}

economy::BrokerageListPtr DeferredRewards(const EncounterOpResponse& reply) {
    return List(reply.has_deferred_awards(), reply.deferred_awards());
}

economy::ExchangeResultPtr Exchange(const EncounterOpResponse& reply) { return ExchangeOf(reply); }

bool IsReadyToComplete(const MissionResolved& resolved) {
    return ProgressStateUtils::IsReadyToCompleteForState(resolved.progress_state());
}

bool Won(const MissionResolved& resolved) {
    // The leading :: is needed, since a plain `missions` would be found as
    // missions::services::missions from inside this namespace.
    return resolved.resolve_state() ==
           ::missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
}

economy::BrokerageListPtr ResolveRewards(const MissionResolved& resolved) {
    return List(resolved.has_resolved_awards(), resolved.resolved_awards());
}

economy::ExchangeResultPtr Exchange(const MissionResolved& resolved) {
    return ExchangeOf(resolved);
}

}  // namespace missions::services::missions::game::v1
