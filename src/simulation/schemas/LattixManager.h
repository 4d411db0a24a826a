#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "lattix/assets/lattix/client/lattixpresentation.fwd.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace simulation {

/// Provides the presentation of the simulation's assets by their GUIDs. Presentations that are
/// removed from the config data are kept. Can be used on any thread; changes are published on the
/// main thread.
class LattixManager : public platform::Manager {
public:
    using LattixPresentation = lattix::assets::lattix::client::LattixPresentation;
    using Presentations = std::map<std::string, std::shared_ptr<const LattixPresentation>>;
    using PresentationsPtr = std::shared_ptr<const Presentations>;

    explicit LattixManager(platform::Root& root) : Manager(root, "lattix") {}
    void Init() override;
    base::Task<> Shut() override;

    PresentationsPtr LattixPresentationMap() const { return _presentations.Value(); }
    base::Observable<PresentationsPtr> LattixPresentationMapAsObservable() const {
        return _presentations;
    }
    /// Returns null if the asset has no presentation.
    std::shared_ptr<const LattixPresentation> TryGetLattixPresentationForGuid(
        const std::string& guid) const;

private:
    const base::BehaviorSubject<PresentationsPtr> _presentations{
        std::make_shared<const Presentations>()};
    std::optional<platform::TypedAssetBehaviorSubject<LattixPresentation>> _assets;
    base::DisposableCollection _subscriptions;
};

}  // namespace simulation
