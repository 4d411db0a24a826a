/*
 * Sends the wanted number of fake friends, as given, to the diagnostic lists service; the task
 * completes when the call returns and passes on its failure.
 */
#include "social/lists/ListsDebugManager.h"

#include "platform/core/Root.h"
#include "social/services/lists/diagnostic/lists.pb.h"

namespace social {

ListsDebugManager::ListsDebugManager(platform::Root& root)
    : Manager(root, "lists"), _client{root.CallInvoker()} {}

base::Task<> ListsDebugManager::MakeDebugFriends(int32_t number) {
    services::lists::diagnostic::DebugMakeFakeFriendsRequest request;
    request.set_num_friends(number);
    co_await _client.DebugMakeFakeFriends(std::move(request));
}

}  // namespace social
