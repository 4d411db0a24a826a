/*
 * Chooses the loader of layout documents: the replacement given to Set if there is one, otherwise
 * a shared default that forwards to the addressable manager.
 */
#include "ui/foundation/screens/ScreenAssetLoader.h"

#include "engine/assets/AddressableManager.h"

namespace ui {

namespace {
std::shared_ptr<IAssetLoader>& Other() {
    // Created on first use, so Set also works during the static initialisation of other files.
    static std::shared_ptr<IAssetLoader> other;
    return other;
}
}  // namespace

std::shared_ptr<IAssetLoader> ScreenManagerAssetLoader::Instance() {
    static const auto instance = std::make_shared<ScreenManagerAssetLoader>();
    // Passing null to Set brings the default back.
    return Other() ? Other() : instance;
}

void ScreenManagerAssetLoader::Set(std::shared_ptr<IAssetLoader> other) {
    Other() = std::move(other);
}

std::shared_ptr<toolkit::Element> ScreenManagerAssetLoader::InstantiateAsset(
    const std::string& key) {
    return engine::AddressableManager::Instance().InstantiateLayoutTemplate(key);
}

void ScreenManagerAssetLoader::ReleaseAsset(const std::string& key) {
    engine::AddressableManager::Instance().ReleaseLayoutTemplateInstance(key);
}

}  // namespace ui
