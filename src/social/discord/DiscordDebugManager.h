#pragma once

#include <memory>
#include <vector>

#include "platform/core/Manager.h"
#include "social/lists/ISocialListsDebugManager.h"
#include "social/services/discord/diagnostic/discord.client.h"

namespace social {

/// Lets made-up users of Discord ask the player for friendship. Main thread.
class DiscordDebugManager : public platform::Manager,
                            public platform::LoginCallbacks,
                            public ISocialListsDebugManager {
public:
    explicit DiscordDebugManager(platform::Root& root);
    ~DiscordDebugManager() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override { co_return; }
    base::Task<> OnLogout() override;

    /// Ends before they have asked.
    base::Task<> MakeDebugFriends(int32_t number) override;
    std::vector<std::string> DescribeRelationships() const override;

private:
    class FakeFriendClient;

    const services::discord::diagnostic::DebugDiscordServiceClient _client;
    std::vector<std::shared_ptr<FakeFriendClient>> _fakeFriends;
};

}  // namespace social
