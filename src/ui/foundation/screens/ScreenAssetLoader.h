#pragma once

#include <memory>
#include <string>

namespace toolkit {
class Element;
}

namespace ui {

/// Loads the layout documents of screens by their ids.
class IAssetLoader {
public:
    virtual ~IAssetLoader() = default;
    /// Returns null if there is no such document.
    virtual std::shared_ptr<toolkit::Element> InstantiateAsset(const std::string& key) = 0;
    virtual void ReleaseAsset(const std::string& key) = 0;
};

/// The default loader, which reads the asset catalog. `Set` replaces it, for example in tests.
class ScreenManagerAssetLoader final : public IAssetLoader {
public:
    static std::shared_ptr<IAssetLoader> Instance();
    static void Set(std::shared_ptr<IAssetLoader> other);

    std::shared_ptr<toolkit::Element> InstantiateAsset(const std::string& key) override;
    void ReleaseAsset(const std::string& key) override;
};

}  // namespace ui
