#pragma once

#include <google/protobuf/message.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace platform {

/// Provides config assets by path: both "abilities/punch" and "zek://abilities/punch" refer to the
/// asset with the id "abilities/punch".
class IAssetContainer {
public:
    using AssetPtr = std::shared_ptr<const google::protobuf::Message>;

    virtual ~IAssetContainer() = default;

    /// Returns the addresses of all assets below `path`.
    virtual std::vector<std::string> GetAssetPaths(const std::string& path) const = 0;

    /// Returns null if there is no such asset.
    virtual AssetPtr Load(const std::string& path) const = 0;
    /// Also returns null if the asset has another type.
    template <class T>
    std::shared_ptr<const T> Load(const std::string& path) const {
        return std::dynamic_pointer_cast<const T>(Load(path));
    }
};

/// A manager that keeps all its config assets in memory, as they were at the last `PreloadAll`.
class PreloadedAssetContainerManager : public Manager, public IAssetContainer {
public:
    using Manager::Manager;

    /// Waits until all assets have loaded, which takes several updates of the root.
    base::Task<> PreloadAll();
    /// True if `PreloadAll` has ever succeeded.
    bool IsPreloaded() const { return _isPreloaded; }

    std::vector<std::string> GetAssetPaths(const std::string& path) const override;
    AssetPtr Load(const std::string& path) const override;
    using IAssetContainer::Load;

protected:
    /// Returns the ids of the assets to preload.
    virtual const AssetBehaviorSubject& AssetsSubject() const = 0;

private:
    std::map<std::string, AssetPtr> _loaded;
    bool _isPreloaded = false;
};

}  // namespace platform
