#include <iostream>

#include "engine/assets/PackAssets.h"

namespace {

/// Each kind of content with what packs it.
constexpr struct {
    const char* Name;
    void (*Pack)(const std::filesystem::path& content, const std::filesystem::path& out);
} Kinds[] = {
    {"assets", engine::PackAssets},
};

}  // namespace

/// pack CONTENT_FOLDER OUT_FOLDER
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
