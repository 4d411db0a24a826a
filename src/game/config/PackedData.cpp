/*
 * Reads an asset's JSON text from the device's content folder, builds the object from it and names
 * it after its path.
 */
#include "game/config/PackedData.h"

#include "base/Files.h"
#include "engine/assets/ReadAsset.h"
#include "engine/device/Device.h"

namespace game {

std::shared_ptr<engine::DataAsset> LoadPackedData(const std::string& path) {
    const std::string file = path + std::string(PackedDataExtension);
    const auto text = base::ReadFileIfThere(engine::Device::Current().ContentPath / file);
    if (!text) return nullptr;
    std::shared_ptr<engine::Object> asset =
        engine::FinishAsset(file, engine::PrepareAsset(file, *text),
                            [](std::string_view) -> engine::Object* { return nullptr; });
    // Without a slash, `rfind` returns `npos`, and `npos + 1` wraps to 0, so the whole path
    // becomes the name.
    asset->SetName(path.substr(path.rfind('/') + 1));
    // Gives null if the object isn't a `DataAsset`.
    return std::dynamic_pointer_cast<engine::DataAsset>(asset);
}

}  // namespace game
