#pragma once

#include <mutex>
#include <set>
#include <string>

#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"
#include "zek/services/calltoaction/game/v1/calltoaction.client.h"

namespace platform {

/// The server rejected the acknowledgement.
class CallToActionException_FailedToAcknowledge : public CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

class CallToActionException_AcknowledgementInProgress : public base::Exception {
public:
    using Base = base::Exception;
    explicit CallToActionException_AcknowledgementInProgress(const std::string& url)
        : Exception("CTA ack already in progress for '" + url + "'") {}
};

/// Tells the server that the player has followed a link, which may earn a reward. Thread-safe.
class CallToActionManager : public Manager {
public:
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    explicit CallToActionManager(platform::Root& root);

    /// Fails if the same link is already being acknowledged.
    base::Task<ExchangeResult> AcknowledgeCallToAction(std::string url);

private:
    const zek::services::calltoaction::game::v1::CallToActionServiceClient _client;
    std::mutex _lock;
    std::set<std::string> _acksInFlight;
};

}  // namespace platform
