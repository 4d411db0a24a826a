#include "platform/services/AccountSnapshots.h"

#include "platform/core/Config.h"
#include "platform/core/net/CallInvokerCreator.h"
#include "platform/core/net/ProtobufUtils.h"
#include "zek/services/entityexport/diagnostic/accountsnapshot.client.h"
#include "zek/services/entityexport/diagnostic/accountsnapshot.pb.h"

namespace platform::AccountSnapshots {

using namespace zek::services::entityexport::diagnostic;

base::Task<SnapshotList> GetSnapshots(std::string url, std::string nameSpace,
                                      std::string language) {
    SnapshotList result;
    if (url.empty()) co_return result;
    try {
        Config config;
        config.URL = std::move(url);
        const DebugAccountSnapshotServiceClient client{CallInvokerCreator::CreateChannel(config)};
        ListAccountSnapshotsRequest request;
        request.set_namespace_(std::move(nameSpace));
        request.set_language(std::move(language));
        const auto reply = co_await client.ListAccountSnapshots(std::move(request));
        result.Snapshots = ToVector(reply.snapshots());
    } catch (...) {
        result.Error = std::current_exception();
    }
    co_return result;
}

}  // namespace platform::AccountSnapshots
