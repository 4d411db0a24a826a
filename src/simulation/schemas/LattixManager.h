#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/ConcurrentMap.h"
#include "base/DisposableCollection.h"
#include "lattix/assets/lattix/client/lattixpresentation.fwd.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace simulation {

/// Knows how the simulation's assets are shown.
class LattixManager : public platform::Manager {
public:
    using LattixPresentation = lattix::assets::lattix::client::LattixPresentation;

    explicit LattixManager(platform::Root& root) : Manager(root, "lattix") {}
    void Init() override;
    base::Task<> Shut() override;

    /// Null if there is none. What the config data no longer has stays. Any thread.
    std::shared_ptr<const LattixPresentation> TryGetLattixPresentationForGuid(
        const std::string& guid) const;
    /// After every change of the above; on the main thread.
    base::Observable<base::Unit> PresentationsChanged() const { return _changed; }

private:
    base::ConcurrentMap<std::string, std::shared_ptr<const LattixPresentation>> _presentations;
    const base::Subject<base::Unit> _changed;
    std::optional<platform::TypedAssetBehaviorSubject<LattixPresentation>> _assets;
    base::DisposableCollection _subscriptions;
};

}  // namespace simulation
