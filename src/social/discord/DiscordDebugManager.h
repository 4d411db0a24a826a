#pragma once

#include <memory>
#include <vector>

#include "platform/core/Manager.h"
#include "social/lists/ISocialListsDebugManager.h"
#include "social/services/discord/diagnostic/discord.client.h"

namespace social {

/// Creates fake Discord users that send friend requests to the player. Main thread only.
class DiscordDebugManager : public platform::Manager,
                            public platform::LoginCallbacks,
                            public ISocialListsDebugManager {
public:
    explicit DiscordDebugManager(platform::Root& root);
    ~DiscordDebugManager() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override { co_return; }
    base::Task<> OnLogout() override;

    /// The task completes before the requests have been sent.
    base::Task<> MakeDebugFriends(int32_t number) override;
    std::vector<std::string> DescribeRelationships() const override;

private:
    class FakeFriendClient;

    const services::discord::diagnostic::DebugDiscordServiceClient _client;
    std::vector<std::shared_ptr<FakeFriendClient>> _fakeFriends;
};

}  // namespace social
