#pragma once

#include <utility>

#include "base/Observable.h"
#include "platform/core/Manager.h"
#include "trov/services/trovdebug/diagnostic/trovdebug.client.h"
#include "trov/services/trovdebug/diagnostic/trovdebug.pb.h"

namespace platform {

/// Tests how long the metadata of calls and notifications may be.
class DebugTrovDebugManager : public Manager {
public:
    using Payload = trov::services::trovdebug::diagnostic::TestNotificationPayload;

    explicit DebugTrovDebugManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    /// Returns whether the metadata arrived, and the length that the server received.
    base::Task<std::pair<bool, int32_t>> TestMetadataLength(int32_t length);
    /// Publishes the notifications that the server sends for this test, on worker threads.
    base::Observable<Payload> OnNotificationReceived() const { return _received; }

private:
    const trov::services::trovdebug::diagnostic::DebugTrovDebugServiceClient _client;
    const base::Subject<Payload> _received;
    base::Subscription _pushes;
};

}  // namespace platform
