/*
 * Redeems a code by looking up its list of rewards in the config data, noting the code in the
 * player's state and handing the rewards to the brokerage. The one handler captures the services
 * it needs, so the object itself keeps no state.
 */
#include "localserver/PromoCodeService.h"

#include <algorithm>

#include "base/Text.h"
#include "economy/assets/promocodes/common/promocodes.pb.h"
#include "economy/services/promocodes/game/v1/promocodes.methods.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "localserver/economy.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace economy::assets::promocodes::common;
using namespace economy::services::promocodes::game::v1;
using zek::assets::brokerage::common::BrokerageListAsset;

namespace {

// Both refusals have the same gRPC status; clients can tell them apart by the error type in the
// details. The caller has to throw the result.
Error Refuse(ErrorType type, const std::string& reason) {
    PromoCodeError details;
    details.set_error_type(type);
    return Error(grpc::FAILED_PRECONDITION, reason).With(details);
}

}  // namespace

PromoCodeService::PromoCodeService(Server& server) {
    server.Handle(
        PromoCodeServiceMethods::RedeemCode,
        [&assets = server.Get<AssetsService>(), &brokerage = server.Get<BrokerageService>()](
            const RedeemCodeRequest& request, Player& player) {
            // " Gift1 " becomes "gift1", so the list is "promocode/gift1". The same form is
            // stored, so another spelling doesn't redeem the code again.
            const std::string code = base::ToLowerAscii(base::Trim(request.code()));
            const auto rewards = assets.Find<BrokerageListAsset>("promocode/" + code);
            if (!rewards) throw Refuse(ERROR_TYPE_INVALID_CODE, "there is no such code");
            auto& redeemed = *player.State<RedeemedCodes>().mutable_codes();
            if (std::ranges::find(redeemed, code) != redeemed.end()) {
                throw Refuse(ERROR_TYPE_ALREADY_REDEEMED, "the code has already been redeemed");
            }
            *redeemed.Add() = code;
            RedeemCodeResponse response;
            *response.mutable_exchange_result() = brokerage.Give(player, *rewards);
            return response;
        });
}

}  // namespace localserver
