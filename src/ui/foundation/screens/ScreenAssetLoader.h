#pragma once

#include <memory>
#include <string>

namespace toolkit {
class Element;
}

namespace ui {

/// Where the layout documents of screens come from, by their ids.
class IAssetLoader {
public:
    virtual ~IAssetLoader() = default;
    /// None when there is no such document.
    virtual std::shared_ptr<toolkit::Element> InstantiateAsset(const std::string& key) = 0;
    virtual void ReleaseAsset(const std::string& key) = 0;
};

/// Gives them out of the asset catalog, unless another loader is set.
class ScreenManagerAssetLoader final : public IAssetLoader {
public:
    static std::shared_ptr<IAssetLoader> Instance();
    static void Set(std::shared_ptr<IAssetLoader> other);

    std::shared_ptr<toolkit::Element> InstantiateAsset(const std::string& key) override;
    void ReleaseAsset(const std::string& key) override;
};

}  // namespace ui
