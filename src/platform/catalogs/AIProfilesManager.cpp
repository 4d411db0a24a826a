/*
 * Keeps the loaded AI profiles sorted by difficulty in a subject until Shut ends the subscription.
 */
#include "platform/catalogs/AIProfilesManager.h"

#include <algorithm>

#include "platform/assets/StandardPresentables.h"

namespace trov::assets::ai_profiles::client {

std::string Name(const AIProfile& profile) {
    // A name that is set but empty counts as present, so the id isn't used.
    return profile.presentable().has_name_localized()
               ? zek::assets::presentables::common::presentables::Name(profile.presentable())
               : profile.i_d();
}

}  // namespace trov::assets::ai_profiles::client

namespace platform {

void AIProfilesManager::Init() {
    _profileAssets.emplace(*this);
    const auto sorted = [](const Profiles& assets) {
        auto profiles = assets.Entities();
        // Stable, so equal difficulties keep their loaded order. A missing difficulty reads as 0
        // and comes between -1 and 32768.
        std::ranges::stable_sort(profiles, {},
                                 [](const auto& each) { return each->difficulty().value(); });
        return ById(profiles, [](const AIProfile& profile) { return profile.i_d(); });
    };
    _subscription = _profileAssets->AllById().Select(sorted).ForwardTo(_profiles);
}

base::Task<> AIProfilesManager::Shut() {
    _subscription.End();
    co_return;
}

}  // namespace platform
