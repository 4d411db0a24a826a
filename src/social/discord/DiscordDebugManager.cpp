#include "social/discord/DiscordDebugManager.h"

#include "platform/core/Root.h"
#include "social/discord/DiscordManager.h"
#include "social/services/discord/diagnostic/discord.pb.h"

namespace social {

using namespace services::discord::diagnostic;

/// Signs in as a fake user, sends a friend request and disconnects.
class DiscordDebugManager::FakeFriendClient
    : public std::enable_shared_from_this<FakeFriendClient> {
public:
    static base::Task<> Run(std::shared_ptr<FakeFriendClient> self, uint64_t ownerId,
                            std::string token) {
        self->_client = DiscordClient::Create(
            {.StatusChanged = [weak = std::weak_ptr(self), ownerId](DiscordClientStatus status,
                                                                    DiscordErrorType, int32_t) {
                const auto connected = weak.lock();
                if (connected && status == DiscordClientStatus::Connected) {
                    (void)Ask(connected, ownerId);
                }
            }});
        if (!self->_client) co_return;
        co_await self->_client->UpdateToken(std::move(token));
        if (self->_client) self->_client->Connect();
    }

    void Dispose() { const auto client = std::exchange(_client, nullptr); }

private:
    static base::Task<> Ask(std::shared_ptr<FakeFriendClient> self, uint64_t ownerId) {
        co_await self->_client->ChangeFriendship(DiscordFriendOperation::SendGameFriendRequest,
                                                 ownerId);
        if (self->_client) self->_client->Disconnect();
    }

    std::unique_ptr<DiscordClient> _client;
};

DiscordDebugManager::DiscordDebugManager(platform::Root& root)
    : Manager(root, "discord"), _client{root.CallInvoker()} {}

DiscordDebugManager::~DiscordDebugManager() = default;

base::Task<> DiscordDebugManager::Shut() { return OnLogout(); }

base::Task<> DiscordDebugManager::OnLogout() {
    for (const auto& made : std::exchange(_fakeFriends, {})) made->Dispose();
    co_return;
}

base::Task<> DiscordDebugManager::MakeDebugFriends(int32_t number) {
    const auto hold = Hold();
    const auto& discord = Root().MustGetManagerOfType<DiscordManager>();
    const auto session = discord.Session();
    const uint64_t ownerId = discord.LocalUserDiscordId();
    if (!session || !ownerId) {
        Logger().Log(platform::LogLevel::Error, "local user isn't logged into discord");
        co_return;
    }
    DebugMakeFakeFriendsRequest request;
    request.set_num_friends(number);
    const auto response = co_await _client.DebugMakeFakeFriends(std::move(request));
    if (session->IsOver) co_return;
    for (const FakeFriend& made : response.friends()) {
        const auto client = _fakeFriends.emplace_back(std::make_shared<FakeFriendClient>());
        (void)FakeFriendClient::Run(client, ownerId, made.discord_token());
    }
}

std::vector<std::string> DiscordDebugManager::DescribeRelationships() const {
    return Root().MustGetManagerOfType<DiscordManager>().DescribeRelationships();
}

}  // namespace social
