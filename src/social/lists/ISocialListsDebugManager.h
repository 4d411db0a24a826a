#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Task.h"

namespace social {

/// For developers: creates fake friends and describes the player's relationships.
class ISocialListsDebugManager {
public:
    virtual ~ISocialListsDebugManager() = default;

    virtual base::Task<> MakeDebugFriends(int32_t number) = 0;
    /// Returns one line for each relationship.
    virtual std::vector<std::string> DescribeRelationships() const = 0;
};

}  // namespace social
