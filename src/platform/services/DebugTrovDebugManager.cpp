#include "platform/services/DebugTrovDebugManager.h"

#include "platform/core/Root.h"
#include "platform/notifications/NotificationsManager.h"

namespace platform {

DebugTrovDebugManager::DebugTrovDebugManager(platform::Root& root)
    : Manager(root, "debugtrovdebug"), _client{root.CallInvoker()} {}

void DebugTrovDebugManager::Init() {
    _pushes =
        Root()
            .MustGetManagerOfType<NotificationsManager>()
            .ObserveNotification<Payload>()
            .Subscribe([received = _received](const Payload& push) { received.OnNext(push); });
}

base::Task<> DebugTrovDebugManager::Shut() {
    _pushes.End();
    co_return;
}

base::Task<std::pair<bool, int32_t>> DebugTrovDebugManager::TestMetadataLength(int32_t length) {
    trov::services::trovdebug::diagnostic::TestMetadataLengthRequest request;
    request.set_length(length);
    const auto reply = co_await _client.TestMetadataLength(std::move(request));
    co_return {reply.success(), reply.actual_length()};
}

}  // namespace platform
