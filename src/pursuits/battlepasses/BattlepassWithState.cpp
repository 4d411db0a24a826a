/*
 * Merges two independent inputs into one state that the getters read: config data through OnData
 * and server messages through OnState. Each copies the current state, replaces its own part and
 * hands the result to Set, which works out the XP total again because that depends on both inputs,
 * then stores and publishes everything together. The constructor starts with an empty message, so
 * the getters work before any config data arrives.
 */
#include "pursuits/battlepasses/BattlepassWithState.h"

#include <algorithm>

#include "platform/assets/Curves.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "pursuits/services/battlepasses/common/v1/battlepasses.pb.h"

namespace pursuits {

std::vector<uint32_t> UnclaimedLevels::Levels() const {
    std::vector<uint32_t> levels;
    for (const auto* const track : {&FreeLevels, &PremiumLevels}) {
        for (const uint32_t level : *track) {
            // Keeps the order of first appearance: free levels {3, 1} and premium levels {1, 5}
            // give {3, 1, 5}.
            if (std::ranges::find(levels, level) == levels.end()) levels.push_back(level);
        }
    }
    return levels;
}

BattlepassWithState::BattlepassWithState(std::string id) : _id(std::move(id)) {
    Set({.Data = std::make_shared<const Asset>()});
}

std::string BattlepassWithState::Name() const {
    return zek::assets::presentables::common::presentables::Name(Data()->presentable());
}

std::string BattlepassWithState::Description() const {
    return zek::assets::presentables::common::presentables::Description(Data()->presentable());
}

std::string BattlepassWithState::Icon() const { return Data()->presentable().icon(); }

const std::string& BattlepassWithState::PremiumOfferId() const {
    return Data()->premium_offer_id();
}

const std::string& BattlepassWithState::BattlepassStoreTabId() const { return Data()->store_tab(); }

base::Observable<BattlepassPtr> BattlepassWithState::Changed() const {
    return _state.AsObservable()
        .Select([weak = weak_from_this()](const auto&) { return weak.lock(); })
        .WhereNotNull();
}

void BattlepassWithState::OnData(const platform::TypedAsset<Asset>& asset) {
    State state = *_state;
    state.Data = asset.Value;
    state.EndDate = asset.Metadata.EndDate;
    Set(std::move(state));
}

void BattlepassWithState::OnState(const services::battlepasses::common::v1::Battlepass& message) {
    State state = *_state;
    // A message may carry only some of the parts, and an absent part keeps its current values.
    // Claims that are present but empty do clear the unclaimed levels.
    if (message.has_progress()) {
        state.Progress = {message.progress().level(), message.progress().x_p()};
    }
    if (message.has_unlocks()) state.PremiumUnlocked = message.unlocks().premium_unlocked();
    if (message.has_claims()) {
        state.UnclaimedLevels = {};
        for (const auto& claim : message.claims().claims()) {
            auto& [free, premium] = state.UnclaimedLevels;
            if (claim.unclaimed_free_reward()) free.push_back(claim.level());
            if (claim.unclaimed_premium_reward()) premium.push_back(claim.level());
        }
    }
    Set(std::move(state));
}

void BattlepassWithState::Set(State state) {
    // Level 0 has no total of its own and leaves the previous one in place.
    if (const uint32_t level = state.Progress.Level; level > 0) {
        const float total = level == state.Data->max_level()
                                ? 0
                                : Calculate(state.Data->level_curve(), static_cast<float>(level));
        constexpr float most = 4294967040;  // the largest float below 2^32
        // Converting a float that doesn't fit into uint32_t is undefined, hence the upper bound. A
        // negative total or NaN fails the comparison and gives 0, and 250.7 becomes 250.
        state.LevelXPTotal = total > 0 ? static_cast<uint32_t>(std::min(total, most)) : 0;
    }
    _state.Set(std::move(state));
    _state.Publish();
}

}  // namespace pursuits
