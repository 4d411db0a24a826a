#pragma once

#include <google/protobuf/message.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace platform {

/// Gives config assets by path: "abilities/punch" or "zek://abilities/punch" for the asset of the
/// id "abilities/punch".
class IAssetContainer {
public:
    using AssetPtr = std::shared_ptr<const google::protobuf::Message>;

    virtual ~IAssetContainer() = default;

    /// The addresses of all assets below the path.
    virtual std::vector<std::string> GetAssetPaths(const std::string& path) const = 0;

    /// None where there is no such asset.
    virtual AssetPtr Load(const std::string& path) const = 0;
    /// None for an asset of another type, too.
    template <class T>
    std::shared_ptr<const T> Load(const std::string& path) const {
        return std::dynamic_pointer_cast<const T>(Load(path));
    }
};

/// A manager that holds all its config assets in memory, as they were at the last `PreloadAll`.
class PreloadedAssetContainerManager : public Manager, public IAssetContainer {
public:
    using Manager::Manager;

    /// Waits until all assets are there, which takes some updates of the root.
    base::Task<> PreloadAll();
    /// Whether it has ever succeeded.
    bool IsPreloaded() const { return _isPreloaded; }

    std::vector<std::string> GetAssetPaths(const std::string& path) const override;
    AssetPtr Load(const std::string& path) const override;
    using IAssetContainer::Load;

protected:
    /// Which assets these are.
    virtual const AssetBehaviorSubject& AssetsSubject() const = 0;

private:
    std::map<std::string, AssetPtr> _loaded;
    bool _isPreloaded = false;
};

}  // namespace platform
