#pragma once

#include "platform/core/Manager.h"
#include "social/lists/ISocialListsDebugManager.h"
#include "social/services/lists/diagnostic/lists.client.h"

namespace social {

/// Lets developers create fake friends on the platform's own server.
class ListsDebugManager : public platform::Manager, public ISocialListsDebugManager {
public:
    explicit ListsDebugManager(platform::Root& root);

    base::Task<> MakeDebugFriends(int32_t number) override;
    /// Returns nothing, because the server doesn't report relationships.
    std::vector<std::string> DescribeRelationships() const override { return {}; }

private:
    const services::lists::diagnostic::DebugListsServiceClient _client;
};

}  // namespace social
