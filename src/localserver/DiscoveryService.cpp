/*
 * Lists the config namespace and the account snapshots for a client that hasn't logged in, so both
 * handlers take a Call instead of a Player. It also fills in the login service's BeginWithSnapshot
 * hook, which gives a player the goods of the chosen snapshot.
 */
#include "localserver/DiscoveryService.h"

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/LoginService.h"
#include "localserver/Server.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/data/common/v1/discovery.methods.h"
#include "zek/services/entityexport/diagnostic/accountsnapshot.methods.h"

namespace localserver {

using namespace zek::services::data::common::v1;
using namespace zek::services::entityexport::diagnostic;

namespace {

constexpr const char* TheNamespace = "default";

}  // namespace

DiscoveryService::DiscoveryService(Server& server) {
    auto& assets = server.Get<AssetsService>();
    auto& brokerage = server.Get<BrokerageService>();
    server.Handle(DiscoverServiceMethods::GetNamespaces, [](const GetNamespaceRequest&, Call&) {
        GetNamespaceResponse reply;
        reply.add_namespaces(TheNamespace);
        reply.set_recommended(TheNamespace);
        return reply;
    });
    server.Handle(
        DebugAccountSnapshotServiceMethods::ListAccountSnapshots,
        [&assets](const ListAccountSnapshotsRequest& request, Call&) {
            ListAccountSnapshotsResponse reply;
            // Another namespace has no snapshots, which is an empty answer and not an error.
            if (request.namespace_() != TheNamespace) return reply;
            for (const auto& [id, snapshot] : assets.All<AccountSnapshotInfo>(request.language())) {
                *reply.add_snapshots() = *snapshot;
            }
            return reply;
        });
    server.Get<LoginService>().BeginWithSnapshot = [&assets, &brokerage](Player& player,
                                                                         const std::string& id) {
        // For the id "rich" this looks up the list "snapshot/rich". If there is no such list, the
        // player gets nothing and the caller learns it from the false result.
        const auto gives = assets.Find<BrokerageService::Entries>("snapshot/" + id);
        if (gives) brokerage.Give(player, *gives);
        return gives != nullptr;
    };
}

}  // namespace localserver
