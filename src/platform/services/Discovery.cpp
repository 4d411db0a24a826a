/*
 * Asks a server for its data namespaces over gRPC, and a tunnel's host for its connected clients
 * over HTTP. Both are coroutines without shared state. They report problems differently: the first
 * catches exceptions and puts them into its result, while the second lets them reach whoever
 * awaits the task.
 */
#include "platform/services/Discovery.h"

#include "base/Culture.h"
#include "base/HttpClient.h"
#include "base/Json.h"
#include "base/Text.h"
#include "platform/core/Config.h"
#include "platform/core/net/CallInvokerCreator.h"
#include "zek/services/data/common/v1/discovery.client.h"
#include "zek/services/data/common/v1/discovery.pb.h"

namespace platform::Discovery {

using namespace zek::services::data::common::v1;

base::Task<NamespaceList> GetNamespaces(std::string url, std::string signature,
                                        std::optional<base::UtcTime> updatedSince) {
    NamespaceList result;
    try {
        Config config;
        config.URL = std::move(url);
        const DiscoverServiceClient client{CallInvokerCreator::CreateChannel(config)};
        GetNamespaceRequest request;
        request.set_signature(std::move(signature));
        // Without a time the field stays unset, which protobuf keeps distinct from a time of zero.
        if (updatedSince) *request.mutable_updated_since() = base::ToTimestamp(*updatedSince);
        const auto reply = co_await client.GetNamespaces(std::move(request));
        result.Names.assign(reply.namespaces().begin(), reply.namespaces().end());
        base::SortTexts(result.Names);
        result.Message = reply.status();
    } catch (const std::exception& error) {
        // An exception can come after the names were assigned, so they are dropped: an error is
        // never returned with a partial list.
        result.Names.clear();
        result.Message = error.what();
        result.Error = std::current_exception();
    }
    co_return result;
}

base::Task<std::vector<Server>> GetServers(std::string tunnelUrl) {
    const auto reply = co_await base::SendHttp({.Url = tunnelUrl + "/api/status"});
    const base::Json status = base::ParseJson(reply.Body);
    const auto clients = status.find("clients");
    if (clients == status.end() || !clients->is_array()) {
        throw base::FormatError("the tunnel's host doesn't list its clients");
    }
    std::vector<Server> servers;
    for (const base::Json& client : *clients) {
        if (client.is_structured())
            throw base::FormatError("the tunnel's list contains a client without a name");
        // `dump` would put a string in quotes, so it serves just the other scalars: the number 7
        // becomes "7".
        const std::string name = client.is_string() ? client.get<std::string>() : client.dump();
        servers.push_back({.Name = "Tunnel:" + name,
                           .Url = base::ReplaceAll(tunnelUrl, "://", "://" + name + ".")});
    }
    co_return servers;
}

}  // namespace platform::Discovery
