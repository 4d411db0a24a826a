#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "missions/assets/backgrounds/common/backgrounds.pb.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace missions {

/// The backgrounds of mission maps: layered images, which mission definitions refer to by id.
class BackgroundsManager : public platform::Manager {
public:
    using Background = assets::backgrounds::common::Background;
    using BackgroundList = std::vector<std::shared_ptr<const Background>>;

    explicit BackgroundsManager(platform::Root& root) : Manager(root, "backgrounds") {}
    void Init() override;
    base::Task<> Shut() override;

    /// If several backgrounds have the same id, the list contains only the first.
    base::Observable<BackgroundList> BackgroundsAsObservable() const { return _backgrounds; }

private:
    const base::BehaviorSubject<BackgroundList> _backgrounds;
    std::optional<platform::TypedAssetBehaviorSubject<Background>> _assets;
    base::Subscription _subscription;
};

}  // namespace missions
