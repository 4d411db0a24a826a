#pragma once

#include <string>

#include "economy/assets/promocodes/common/promocodes.pb.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/services/promocodes/game/v1/promocodes.client.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"

namespace economy {

/// Thrown when the server refuses a promo code.
class PromoCodeException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    using Type = assets::promocodes::common::ErrorType;

    PromoCodeException(const std::string& message, Type errorType)
        : CustomException(message), ErrorType(errorType) {}

    Type ErrorType;
};

/// Redeems the promo codes that players enter.
class PromoCodesManager : public platform::Manager {
public:
    explicit PromoCodesManager(platform::Root& root);
    void Init() override;

    /// Returns what the player receives, or null if the server doesn't say.
    base::Task<ExchangeResultPtr> RedeemPromoCode(std::string code);

private:
    const services::promocodes::game::v1::PromoCodeServiceClient _client;
};

}  // namespace economy
