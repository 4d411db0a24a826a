#pragma once

#include <optional>
#include <string>

#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "trov/assets/ai_profiles/client/ai_profiles.pb.h"

namespace trov::assets::ai_profiles::client {

/// Returns the name to display, or the id if the profile has no name.
std::string Name(const AIProfile& profile);

}  // namespace trov::assets::ai_profiles::client

namespace platform {

/// The computer opponents from which the player can choose.
class AIProfilesManager : public Manager {
public:
    using AIProfile = trov::assets::ai_profiles::client::AIProfile;
    using Profiles = EntityState<std::string, AIProfile>;

    explicit AIProfilesManager(platform::Root& root) : Manager(root, "ai_profiles") {}
    void Init() override;
    base::Task<> Shut() override;

    /// Sorted from the easiest to the hardest.
    Profiles AIProfiles() const { return _profiles.Value(); }
    base::Observable<Profiles> AIProfilesAsObservable() const { return _profiles; }

private:
    const base::BehaviorSubject<Profiles> _profiles;
    std::optional<TypedAssetBehaviorSubject<AIProfile>> _profileAssets;
    base::Subscription _subscription;
};

}  // namespace platform
