#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Task.h"

namespace social {

/// Made-up friends for developers, and a look at whom the player knows.
class ISocialListsDebugManager {
public:
    virtual ~ISocialListsDebugManager() = default;

    virtual base::Task<> MakeDebugFriends(int32_t number) = 0;
    /// A line for each.
    virtual std::vector<std::string> DescribeRelationships() const = 0;
};

}  // namespace social
