#include "platform/core/Authenticator.h"
#include "platform/core/net/ProtobufUtils.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginManager.h"
#include "platform/login/device/DeviceAuthenticator.h"
#include "zek/services/login/game/v1/login.pb.h"

/// Operations on the player's account.
namespace platform {

namespace {

template <class Response>
AccountDeletionStatus ToStatus(const Response& response) {
    AccountDeletionStatus status{.IsPending = response.deletion_pending()};
    if (response.has_requested_at()) status.RequestedAt = base::ToUtcTime(response.requested_at());
    if (response.has_delete_after()) status.DeleteAfter = base::ToUtcTime(response.delete_after());
    return status;
}

}  // namespace

base::Task<std::vector<LoginManager::LinkedAccountInfo>> LoginManager::GetLinkedAccounts() {
    co_return ToVector((co_await _accountClient.GetLinkedAccounts({})).linked_accounts());
}

base::Task<> LoginManager::LinkAccount(std::string authType, bool silent) {
    const auto hold = Hold();
    const auto authenticator = GetAuthenticator(authType);
    if (!authenticator) throw base::Exception("Invalid authenticator " + authType);
    zek::services::login::game::v1::LinkAccountRequest request;
    request.set_auth_type(authType);
    const std::string player = LocalPlayerID();
    request.set_auth_token(co_await authenticator->Authenicate(silent));
    // Don't link the credential to another player who has logged in meanwhile.
    if (LocalPlayerID() != player) throw base::CancelledError();
    if (request.auth_token().empty()) throw LoginException_AuthFailed(authType);
    co_await _accountClient.LinkAccount(std::move(request));
}

base::Task<> LoginManager::UnlinkAccount(LinkedAccountInfo account) {
    zek::services::login::game::v1::UnlinkAccountRequest request;
    *request.mutable_account() = std::move(account);
    co_await _accountClient.UnlinkAccount(std::move(request));
}

base::Task<std::vector<LoginManager::LegalDocument>> LoginManager::GetLegalDocuments() {
    const auto hold = Hold();
    zek::services::login::game::v1::FetchDocumentsRequest request;
    request.set_platform((co_await DeviceAuthenticator::GetDevice()).pla());
    co_return ToVector((co_await _accountClient.FetchDocuments(std::move(request))).docs());
}

base::Task<> LoginManager::SetMarketingOptIn(bool optIn) {
    const auto hold = Hold();
    zek::services::login::game::v1::SetMarketingOptInRequest request;
    request.set_opt_in(optIn);
    const int logouts = Logouts();
    co_await _accountClient.SetMarketingOptIn(std::move(request));
    if (logouts == Logouts()) _marketingOptIn.OnNext(optIn);
}

base::Task<AccountDeletionStatus> LoginManager::RequestAccountDeletion() {
    co_return ToStatus(co_await _accountClient.RequestAccountDeletion({}));
}

base::Task<> LoginManager::CancelAccountDeletion() {
    co_await _accountClient.CancelAccountDeletion({});
}

base::Task<AccountDeletionStatus> LoginManager::GetAccountDeletionStatus() {
    co_return ToStatus(co_await _accountClient.GetAccountDeletionStatus({}));
}

}  // namespace platform
