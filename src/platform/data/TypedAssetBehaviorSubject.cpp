/*
 * Publishes the asset ids of one system and derives the assets themselves from them. The
 * constructor forwards the ids from the `AssetManager` into the subject, and `Filter` turns each
 * list of ids into an observable of assets. The subject refers to the manager weakly, so it
 * doesn't keep it alive.
 */
#include "platform/data/TypedAssetBehaviorSubject.h"

#include "platform/core/Root.h"

namespace platform {

// The owner's name serves as the name of the asset system, so it has to match the system in the
// index.
AssetBehaviorSubject::AssetBehaviorSubject(const Manager& owner,
                                           const google::protobuf::Descriptor* type)
    : AssetBehaviorSubject(owner.Name(), owner.Root().MustGetManagerOfType<AssetManager>(), type) {}

AssetBehaviorSubject::AssetBehaviorSubject(std::string assetSystem, AssetManager& assetManager,
                                           const google::protobuf::Descriptor* type)
    : _assetSystem(std::move(assetSystem)), _assetManager(assetManager.Weak()) {
    if (type) assetManager.AddType(*type);
    // The callback captures a copy of the base subject instead of `this`, so it doesn't depend on
    // where this object lives.
    _sub = assetManager.ObserveAssetIds(_assetSystem, type)
               .Subscribe([subject = base::BehaviorSubject<std::vector<AssetId>>(*this)](
                              const std::vector<AssetId>& ids) { subject.OnNext(ids); });
}

base::Observable<std::vector<Asset>> AssetBehaviorSubject::Filter(IdFilter filter) const {
    // A new list of ids replaces the observable of the previous list. The lambda owns what it
    // captures, so the result may outlive this object.
    return SelectSwitch([system = _assetSystem, weak = _assetManager,
                         filter = std::move(filter)](std::vector<AssetId> ids) {
        const auto assetManager = weak.lock();
        if (!assetManager) return base::Observable<std::vector<Asset>>();
        // An empty filter keeps all ids. `ids` is taken by value, so it can be trimmed in place.
        if (filter) std::erase_if(ids, [&filter](const AssetId& id) { return !filter(id); });
        return assetManager->ObserveAssets(system, std::move(ids));
    });
}

// Returns a function that can be called later, even after the manager is gone, when it does
// nothing.
std::function<void()> AssetBehaviorSubject::MissingIdLog() const {
    return [system = _assetSystem, weak = _assetManager] {
        if (const auto manager = weak.lock()) {
            manager->Logger().Logf(LogLevel::Error, "An asset of \"{0}\" has no id", system);
        }
    };
}

// Drops the ids but keeps the order, so each value has the same position as its asset in `All`.
base::Observable<AssetBehaviorSubject::Values> AssetBehaviorSubject::AllValues() const {
    return All().Select([](const std::vector<Asset>& assets) {
        Values values;
        values.reserve(assets.size());
        for (const Asset& asset : assets) values.push_back(asset.Value);
        return values;
    });
}

}  // namespace platform
