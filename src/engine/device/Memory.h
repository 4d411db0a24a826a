#pragma once

#include <cstdint>
#include <optional>

namespace engine {

/// What the program takes of the device's memory, in bytes.
struct MemoryUse {
    std::int64_t Used = 0;    ///< its own data
    std::int64_t System = 0;  ///< all that the system counts as the program's

    /// None where the system doesn't tell.
    static std::optional<MemoryUse> Read();
};

}  // namespace engine
