#pragma once

#include <utility>

#include "base/Observable.h"
#include "platform/core/Manager.h"
#include "trov/services/trovdebug/diagnostic/trovdebug.client.h"
#include "trov/services/trovdebug/diagnostic/trovdebug.pb.h"

namespace platform {

/// Tries how long the metadata of calls and pushes may be.
class DebugTrovDebugManager : public Manager {
public:
    using Payload = trov::services::trovdebug::diagnostic::TestNotificationPayload;

    explicit DebugTrovDebugManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    /// Whether it arrived, and how long it was there.
    base::Task<std::pair<bool, int32_t>> TestMetadataLength(int32_t length);
    /// What the server pushes to try that, on workers.
    base::Observable<Payload> OnNotificationReceived() const { return _received; }

private:
    const trov::services::trovdebug::diagnostic::DebugTrovDebugServiceClient _client;
    const base::Subject<Payload> _received;
    base::Subscription _pushes;
};

}  // namespace platform
