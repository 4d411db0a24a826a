#pragma once

#include <cstdint>
#include <optional>

namespace engine {

/// The program's memory use, in bytes.
struct MemoryUse {
    std::int64_t Used = 0;    ///< the program's own data
    std::int64_t System = 0;  ///< everything that the system attributes to the program

    /// Returns nothing if the system doesn't report these numbers.
    static std::optional<MemoryUse> Read();
};

}  // namespace engine
