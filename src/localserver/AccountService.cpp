/*
 * Registers the handlers of the account service and a hook that runs before each login. The
 * handlers keep their data in the player's state, using the reply messages themselves as storage,
 * so the getters can return them as they are. A deletion request only records dates; the hook
 * compares them with the server's time and carries out what is due. Handlers and hook hold
 * references to the server and its services, which must outlive them.
 */
#include "localserver/AccountService.h"

#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/DiscordService.h"
#include "localserver/ListsService.h"
#include "localserver/LoginService.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"
#include "zek/assets/login/common/login.pb.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/services/login/game/v1/login.methods.h"

namespace localserver {

using namespace std::chrono_literals;
using namespace zek::services::login::game::v1;

namespace {
constexpr base::Ticks gracePeriod = 14 * 24h;
}

AccountService::AccountService(Server& server) {
    server.Handle(GameAccountServiceMethods::FetchDocuments,
                  [&assets = server.Get<AssetsService>()](const FetchDocumentsRequest&, Player&) {
                      FetchDocumentsResponse reply;
                      for (const auto& [id, document] :
                           assets.All<zek::assets::login::common::LegalDocument>()) {
                          *reply.add_docs() = *document;
                          // Set after the copy, which would otherwise overwrite it. The id is the
                          // asset's key, and the shared asset itself stays unchanged.
                          reply.mutable_docs()->rbegin()->set_id(id);
                      }
                      return reply;
                  });

    // Tokens aren't verified, because there is no identity provider to ask.
    server.Handle(GameAccountServiceMethods::LinkAccount, [](const LinkAccountRequest& request,
                                                             Player& player) {
        auto& accounts = *player.State<GetLinkedAccountsResponse>().mutable_linked_accounts();
        // There is at most one account for each auth_type. Linking a second one of the same type
        // replaces the auth_id instead of adding an entry.
        const auto known =
            std::ranges::find(accounts, request.auth_type(), &LinkedAccountInfo::auth_type);
        auto& account = known == accounts.end() ? *accounts.Add() : *known;
        account.set_auth_type(request.auth_type());
        // The token as sent serves as the id, so a different token for the same login gives a
        // different id.
        account.set_auth_id(request.auth_token());
        return LinkAccountResponse();
    });
    server.Handle(GameAccountServiceMethods::UnlinkAccount, [](const UnlinkAccountRequest& request,
                                                               Player& player) {
        auto& accounts = *player.State<GetLinkedAccountsResponse>().mutable_linked_accounts();
        const auto known = std::ranges::find(accounts, request.account().auth_type(),
                                             &LinkedAccountInfo::auth_type);
        // This also protects the erase below, which needs a valid position.
        if (known == accounts.end()) throw BadRequest("there is no such account");
        accounts.erase(known);
        return UnlinkAccountResponse();
    });
    server.Handle(GameAccountServiceMethods::GetLinkedAccounts,
                  [](const GetLinkedAccountsRequest&, Player& player) {
                      return player.State<GetLinkedAccountsResponse>();
                  });

    server.Handle(GameAccountServiceMethods::SetMarketingOptIn,
                  [](const SetMarketingOptInRequest& request, Player& player) {
                      player.State<Account>().set_marketing_opt_in(request.opt_in());
                      return SetMarketingOptInResponse();
                  });

    using Deletion = GetAccountDeletionStatusResponse;
    server.Handle(GameAccountServiceMethods::RequestAccountDeletion,
                  [&server](const RequestAccountDeletionRequest&, Player& player) {
                      auto& deletion = player.State<Deletion>();
                      // Asking again doesn't extend the period: after a request on day 0 and
                      // another on day 10, the account is still due on day 14.
                      if (!deletion.deletion_pending()) {
                          deletion.set_deletion_pending(true);
                          *deletion.mutable_requested_at() = base::ToTimestamp(server.Now());
                          *deletion.mutable_delete_after() =
                              base::ToTimestamp(server.Now() + gracePeriod);
                      }
                      // Filled from the stored state, so a repeated request gets the dates of the
                      // first one.
                      RequestAccountDeletionResponse reply;
                      reply.set_deletion_pending(true);
                      *reply.mutable_requested_at() = deletion.requested_at();
                      *reply.mutable_delete_after() = deletion.delete_after();
                      return reply;
                  });
    server.Handle(GameAccountServiceMethods::CancelAccountDeletion,
                  [](const CancelAccountDeletionRequest&, Player& player) {
                      // Clears the dates together with the flag, so a later request starts a full
                      // new period.
                      player.State<Deletion>().Clear();
                      return CancelAccountDeletionResponse();
                  });
    server.Handle(GameAccountServiceMethods::GetAccountDeletionStatus,
                  [](const GetAccountDeletionStatusRequest&, Player& player) {
                      return player.State<Deletion>();
                  });
    auto& lists = server.Get<ListsService>();
    auto& discord = server.Get<DiscordService>();
    auto& notifications = server.Get<NotificationsService>();
    server.Get<LoginService>().BeforeLogin = [&server, &lists, &discord,
                                              &notifications](Player& player) {
        // Check the accounts of all players. Those who never come back would otherwise remain in
        // their friends' lists.
        for (const std::string& id : server.Players.Ids()) {
            Player& each = *server.Players.Find(id);
            const auto& deletion = each.State<Deletion>();
            // Due from the exact moment of delete_after, as only an earlier time is skipped.
            // Others are spared while connected and are checked again at the next login of any
            // player. The player who is logging in isn't spared, even if another device is
            // connected, so an overdue account doesn't survive its own login.
            if (!deletion.deletion_pending() ||
                server.Now() < base::ToUtcTime(deletion.delete_after()) ||
                (&each != &player && notifications.IsConnected(id))) {
                continue;
            }
            // Both calls come before Reset, while the player still has the state from which
            // friends and other ties can be found.
            lists.Leave(each);
            discord.Leave(each);
            each.Reset();
            // Another device may still be logged in and show the deleted account.
            if (notifications.IsConnected(id)) {
                // This can only be the player who is logging in, since other connected players
                // were skipped above.
                each.Push(zek::assets::login::common::LoggedOutNotification());
            }
        }
    };
}

}  // namespace localserver
