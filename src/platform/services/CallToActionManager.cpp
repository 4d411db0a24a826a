#include "platform/services/CallToActionManager.h"

#include "base/ScopeGuard.h"
#include "platform/core/Root.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/calltoaction/common/v1/errors.pb.h"
#include "zek/services/calltoaction/game/v1/calltoaction.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace platform {

using zek::services::calltoaction::common::v1::FailedToAcknowledgeCallToActionError;

CallToActionManager::CallToActionManager(platform::Root& root)
    : Manager(root, "calltoaction"), _client{root.CallInvoker()} {
    root.RegisterException<FailedToAcknowledgeCallToActionError>(
        [](const auto& status, const FailedToAcknowledgeCallToActionError&) {
            return CallToActionException_FailedToAcknowledge(status.message());
        });
}

base::Task<CallToActionManager::ExchangeResult> CallToActionManager::AcknowledgeCallToAction(
    std::string url) {
    const auto hold = Hold();
    {
        const std::lock_guard lock(_lock);
        if (!_acksInFlight.insert(url).second) {
            throw CallToActionException_AcknowledgementInProgress(url);
        }
    }
    const base::ScopeGuard done([&] {
        const std::lock_guard lock(_lock);
        _acksInFlight.erase(url);
    });
    zek::services::calltoaction::game::v1::AcknowledgeCallToActionRequest request;
    request.set_url(url);
    auto response = co_await _client.AcknowledgeCallToAction(std::move(request));
    co_return std::move(*response.mutable_result());
}

}  // namespace platform
