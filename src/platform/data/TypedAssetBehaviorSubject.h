#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "platform/data/Asset.h"
#include "platform/data/AssetManager.h"
#include "platform/statestore/EntityState.h"

namespace platform {

/// The ids of the assets in one system, updated with each new dataset and empty before the first
/// one. A manager creates this object in its `Init`, with itself as the owner, and keeps it for the
/// rest of its life. The system has the manager's name.
class AssetBehaviorSubject : public base::BehaviorSubject<std::vector<AssetId>> {
public:
    using IdFilter = std::function<bool(const AssetId&)>;
    using Values = std::vector<std::shared_ptr<const google::protobuf::Message>>;

    /// If `type` isn't null, only ids of that type are included.
    explicit AssetBehaviorSubject(const Manager& owner,
                                  const google::protobuf::Descriptor* type = nullptr);
    AssetBehaviorSubject(std::string assetSystem, AssetManager& assetManager,
                         const google::protobuf::Descriptor* type = nullptr);

    /// Publishes the assets whenever a new dataset or some of their chunks have loaded; sometimes
    /// these are the same assets again. Publishes nothing before the first dataset. Runs on the
    /// main thread.
    base::Observable<std::vector<Asset>> All() const { return Filter(nullptr); }
    base::Observable<Values> AllValues() const;
    /// Publishes only the assets whose id passes the filter.
    base::Observable<std::vector<Asset>> Filter(IdFilter filter) const;

    /// Returns a function that logs an asset which is left out because its message has no id.
    std::function<void()> MissingIdLog() const;

private:
    std::string _assetSystem;
    std::weak_ptr<AssetManager> _assetManager;
    base::Subscription _sub;
};

/// Like `AssetBehaviorSubject`, for the assets of one type:
///
///     _terms.emplace(*this);  // a std::optional<TypedAssetBehaviorSubject<Term>>
///     _subscriptions.Add(_terms->AllValues().Subscribe([this](const auto& terms) { ... }));
template <class T>
class TypedAssetBehaviorSubject : public AssetBehaviorSubject {
public:
    using Values = std::vector<std::shared_ptr<const T>>;

    explicit TypedAssetBehaviorSubject(const Manager& owner)
        : AssetBehaviorSubject(owner, T::descriptor()) {}
    TypedAssetBehaviorSubject(std::string assetSystem, AssetManager& assetManager)
        : AssetBehaviorSubject(std::move(assetSystem), assetManager, T::descriptor()) {}

    base::Observable<std::vector<TypedAsset<T>>> All() const { return Filter(nullptr); }
    base::Observable<std::vector<TypedAsset<T>>> Filter(IdFilter filter) const {
        return AssetBehaviorSubject::Filter(std::move(filter)).Select(OfType<T>);
    }
    base::Observable<Values> AllValues() const {
        return All().Select([](const std::vector<TypedAsset<T>>& assets) {
            Values values;
            values.reserve(assets.size());
            for (const auto& asset : assets) values.push_back(asset.Value);
            return values;
        });
    }

    /// Publishes the assets by the ids in their messages. Assets without an id are left out.
    base::Observable<EntityState<std::string, T>> AllById() const {
        return AllValues().Select([log = MissingIdLog()](Values values) {
            std::erase_if(values, [&log](const auto& value) {
                if (!IdIn(*value).empty()) return false;
                log();
                return true;
            });
            return ById(values, IdIn);
        });
    }

    base::Observable<EntityState<AssetId, TypedAsset<T>>> AllAsDictionary() const {
        return All().Select([](const std::vector<TypedAsset<T>>& assets) {
            std::vector<EntityPtr<TypedAsset<T>>> entities;
            for (const auto& asset : assets) {
                entities.push_back(std::make_shared<const TypedAsset<T>>(asset));
            }
            return EntityState<AssetId, TypedAsset<T>>(Ids(assets), std::move(entities));
        });
    }

    base::Observable<EntityState<AssetId, T>> AllValuesAsDictionary() const {
        return All().Select([](const std::vector<TypedAsset<T>>& assets) {
            Values values;
            for (const auto& asset : assets) values.push_back(asset.Value);
            return EntityState<AssetId, T>(Ids(assets), std::move(values));
        });
    }

private:
    static const std::string& IdIn(const T& value) {
        if constexpr (requires { value.i_d(); }) {
            return value.i_d();
        } else {
            return value.id();
        }
    }

    static std::vector<AssetId> Ids(const std::vector<TypedAsset<T>>& assets) {
        std::vector<AssetId> ids;
        for (const auto& asset : assets) ids.push_back(asset.Id);
        return ids;
    }
};

}  // namespace platform
