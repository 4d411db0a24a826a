#pragma once

#include <string>
#include <string_view>

/// Asset addresses of the game's scenes.
namespace game::SceneAddresses {

inline constexpr const char *Empty = "Assets/Scenes/empty.norvu",
                            *Home = "Assets/Scenes/home.norvu",
                            *Launch = "Assets/Scenes/launch.norvu",
                            *Selector = "Assets/Scenes/selector.norvu";

/// Returns the address of an arena's scene. `arena` is its bare name or already the full address.
inline std::string GetArenaAddress(std::string_view arena) {
    constexpr std::string_view folder = "Assets/Scenes/arenas/", extension = ".norvu";
    std::string address(arena);
    if (!address.starts_with(folder)) address.insert(0, folder);
    if (!address.ends_with(extension)) address += extension;
    return address;
}

}  // namespace game::SceneAddresses
