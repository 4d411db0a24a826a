/*
 * Sends a player's code to the server and returns the exchange result, while `Init` registers how
 * a refusal becomes a typed exception.
 */
#include "economy/promocodes/PromoCodesManager.h"

#include "economy/services/promocodes/game/v1/promocodes.pb.h"
#include "platform/core/Root.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace economy {

PromoCodesManager::PromoCodesManager(platform::Root& root)
    : Manager(root, "promocodes"), _client{root.CallInvoker()} {}

void PromoCodesManager::Init() {
    // Callers of `RedeemPromoCode` can tell refusals apart by the error type, which comes from the
    // details and not from the message.
    Root().RegisterException<assets::promocodes::common::PromoCodeError>(
        [](const auto& status, const auto& details) {
            return PromoCodeException(status.message(), details.error_type());
        });
}

base::Task<ExchangeResultPtr> PromoCodesManager::RedeemPromoCode(std::string code) {
    services::promocodes::game::v1::RedeemCodeRequest request;
    request.set_code(std::move(code));
    const auto response = co_await _client.RedeemCode(std::move(request));
    if (!response.has_exchange_result()) co_return nullptr;
    // Copied, because `response` ends with this coroutine.
    co_return std::make_shared<const ExchangeResult>(response.exchange_result());
}

}  // namespace economy
