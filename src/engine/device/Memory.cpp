/*
 * Converts the page counts in /proc/self/statm to bytes; resident pages that aren't shared count
 * as the program's own data.
 */
#include "engine/device/Memory.h"

#include <unistd.h>

#include <fstream>

namespace engine {

std::optional<MemoryUse> MemoryUse::Read() {
    std::ifstream file("/proc/self/statm");
    std::int64_t size = 0, resident = 0, shared = 0;
    if (!(file >> size >> resident >> shared)) return std::nullopt;
    const std::int64_t page = sysconf(_SC_PAGESIZE);
    return MemoryUse{(resident - shared) * page, resident * page};
}

}  // namespace engine
