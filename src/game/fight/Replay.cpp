/*
 * Reads a recorded fight from a JSON file into a shared read-only object, and gives the default
 * replay folder under the device's data path.
 */
#include "game/fight/Replay.h"

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Files.h"
#include "base/Json.h"
#include "engine/device/Device.h"

namespace game {

std::shared_ptr<const TrovReplayFile> TrovReplayFile::Load(const std::filesystem::path& path) {
    const auto text = base::ReadFileIfThere(path);
    if (!text) {
        throw base::InvalidOperationError("Replay runner could not find replay file " +
                                          path.string());
    }
    const auto file = std::make_shared<TrovReplayFile>();
    try {
        // Only format errors are caught, to put the path before their message; other errors pass
        // through unchanged.
        base::ReadJson(base::ParseJson(*text), *file);
    } catch (const base::FormatError& error) {
        throw base::FormatError(path.string() + ", " + error.what());
    }
    return file;
}

std::filesystem::path ReplayConfig::DefaultReplaysPath() {
    return engine::Device::Current().DataPath / "autoreplay";
}

}  // namespace game
