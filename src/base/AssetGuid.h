#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace base {

/// Identifies a simulation asset; zero means none. The text form is hexadecimal.
struct [[gnu::packed, gnu::aligned(4)]] AssetGuid {
    int64_t Value = 0;

    explicit constexpr operator bool() const { return Value != 0; }
    friend constexpr bool operator==(AssetGuid a, AssetGuid b) { return a.Value == b.Value; }
    friend constexpr bool operator<(AssetGuid a, AssetGuid b) { return a.Value < b.Value; }

    std::string ToString() const;
    /// Returns a null GUID if the text isn't a valid one.
    static AssetGuid Parse(std::string_view text);
    /// Returns the GUID of an asset that has no authored one.
    static constexpr AssetGuid FromPath(std::string_view path) { return FromPath("", path); }
    /// Returns the GUID of the asset `name` in `folder`.
    static constexpr AssetGuid FromPath(std::string_view folder, std::string_view name) {
        uint64_t hash = 0xCBF29CE484222325;
        for (const std::string_view part : {folder, name}) {
            for (const char c : part) hash = (hash ^ static_cast<uint8_t>(c)) * 0x100000001B3;
        }
        return {static_cast<int64_t>(hash | 1)};
    }
};

}  // namespace base
