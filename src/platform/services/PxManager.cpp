/*
 * Publishes the support contact that the server returns at login, and passes on new tickets.
 * `OnLogin` and `OnLogout` can overlap, and share a counter that tells a stale reply from a
 * current one.
 */
#include "platform/services/PxManager.h"

#include "platform/core/Root.h"
#include "zek/assets/calltoaction/common/calltoaction.pb.h"

namespace platform {

PxManager::PxManager(platform::Root& root) : Manager(root, "px"), _client{root.CallInvoker()} {}

base::Task<> PxManager::OnLogin() {
    const auto hold = Hold();
    // If a logout raises the counter from 0 to 1 during the wait, this copy still holds 0 and the
    // reply is dropped.
    const int logouts = _logouts;
    const auto setup = co_await _client.FetchForSetup({});
    if (logouts != _logouts) co_return;
    _customerServiceId.OnNext(setup.customer_service_i_d());
    // A reply without a link gives an empty URL here, which replaces an older one.
    _customerServiceLink.OnNext(setup.customer_service_link().url());
}

base::Task<> PxManager::OnLogout() {
    ++_logouts;
    _customerServiceId.OnNext("");
    co_return;
}

base::Task<std::string> PxManager::CreateSupportTicket(std::string email,
                                                       SupportTicketCategory category,
                                                       std::string description) {
    zek::services::px::game::v1::CreateSupportTicketRequest request;
    request.set_email(std::move(email));
    request.set_category(category);
    request.set_description(std::move(description));
    co_return (co_await _client.CreateSupportTicket(std::move(request))).ticket_i_d();
}

}  // namespace platform
