#pragma once

#include <string>

#include "base/Observable.h"
#include "platform/core/Manager.h"
#include "zek/services/px/game/v1/px.client.h"
#include "zek/services/px/game/v1/px.pb.h"

namespace platform {

/// Player support: provides the player's customer id and the link to the support site, and creates
/// tickets.
class PxManager : public Manager, public LoginCallbacks {
public:
    using SupportTicketCategory = zek::services::px::game::v1::SupportTicketCategory;

    explicit PxManager(platform::Root& root);
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Empty while nobody is logged in.
    std::string CustomerServiceID() const { return _customerServiceId.Value(); }
    base::Observable<std::string> CustomerServiceIDAsObservable() const {
        return _customerServiceId;
    }
    /// Empty before the first login, or if there is no link.
    std::string CustomerServiceLink() const { return _customerServiceLink.Value(); }
    base::Observable<std::string> CustomerServiceLinkAsObservable() const {
        return _customerServiceLink;
    }

    /// Returns the ticket's id.
    base::Task<std::string> CreateSupportTicket(std::string email, SupportTicketCategory category,
                                                std::string description);

private:
    const zek::services::px::game::v1::PxServiceClient _client;
    const base::BehaviorSubject<std::string> _customerServiceId;
    const base::BehaviorSubject<std::string> _customerServiceLink;
    int _logouts = 0;  ///< used to drop replies that arrive after a logout
};

}  // namespace platform
