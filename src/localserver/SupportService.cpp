/*
 * Registers two support handlers that work on the calling player. The short id made by
 * `CustomerId` is both the answer to the setup call and the prefix of each ticket id.
 */
#include "localserver/SupportService.h"

#include "base/Text.h"
#include "localserver/Server.h"
#include "localserver/profiles.pb.h"
#include "zek/services/px/game/v1/px.methods.h"

namespace localserver {

using namespace zek::services::px::game::v1;

namespace {

/// Returns an id that is short enough to be read out on the phone.
std::string CustomerId(const Player& player) {
    // An id with fewer than eight characters is used whole. For example, "ab12cd34ef" becomes
    // "AB12CD34".
    return base::ToUpperAscii(player.Id().substr(0, 8));
}

}  // namespace

SupportService::SupportService(Server& server) {
    server.Handle(PxServiceMethods::FetchForSetup, [](const FetchForSetupRequest&, Player& player) {
        FetchForSetupResponse reply;
        reply.set_customer_service_i_d(CustomerId(player));
        return reply;
    });
    server.Handle(
        PxServiceMethods::CreateSupportTicket,
        [](const CreateSupportTicketRequest& request, Player& player) {
            auto& tickets = *player.State<SavedTickets>().mutable_tickets();
            CreateSupportTicketResponse reply;
            // The number is taken before the ticket is added, so the third one gets "AB12CD34-3".
            reply.set_ticket_i_d(CustomerId(player) + "-" + std::to_string(tickets.size() + 1));
            *tickets.Add() = request;
            return reply;
        });
}

}  // namespace localserver
