#include <filesystem>
#include <iostream>
#include <set>

#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Files.h"
#include "base/Json.h"
#include "engine/assets/PackAssets.h"
#include "localserver/PackConfig.h"

namespace {

namespace fs = std::filesystem;

/// Copies files that the program reads unchanged.
void PackResources(const fs::path& content, const fs::path& out) {
    fs::copy(content / "resources", out / "app",
             fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

/// Writes the manifest by which crash reports identify the simulation's content.
void PackSimulationManifest(const fs::path& content, const fs::path& out) {
    const fs::path folder = content / "simulation";
    std::set<fs::path> files;
    for (const auto& file : fs::recursive_directory_iterator(folder)) {
        if (file.is_regular_file()) files.insert(file.path());
    }
    std::string digests;
    for (const fs::path& file : files) {
        digests += file.lexically_relative(folder).string() + base::Sha256(base::ReadFile(file));
    }
    const std::string digest = base::ToHex(base::Sha256(digests));
    base::WriteFile(out / "embedded/Assets/Lattix/LattixContentManifest.data.json",
                    base::WriteJson({{"class", "LattixContentManifest"},
                                     {"Digest", digest},
                                     {"ShortHash", digest.substr(0, 8)},
                                     {"AssetCount", files.size()}}));
}

/// The kinds of content and the functions that pack them, in this order.
constexpr struct {
    const char* Name;
    void (*Pack)(const fs::path& content, const fs::path& out);
} Kinds[] = {
    {"config", localserver::PackConfig},    {"texts", localserver::PackTexts},
    {"simulation", PackSimulationManifest}, {"assets", engine::PackAssets},
    {"resources", PackResources},
};

}  // namespace

/// Usage: pack CONTENT_FOLDER OUT_FOLDER
///
/// OUT_FOLDER/app is shipped with the program, and OUT_FOLDER/server is served by the local server.
int main(int count, char** values) {
    if (count != 3) {
        std::cerr << "usage: pack CONTENT_FOLDER OUT_FOLDER\n";
        return 2;
    }
    for (const auto& kind : Kinds) {
        try {
            kind.Pack(values[1], values[2]);
        } catch (const std::exception& error) {
            std::cerr << "pack: " << kind.Name << ": " << error.what() << "\n";
            return 1;
        }
    }
    return 0;
}
