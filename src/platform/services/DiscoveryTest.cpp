/*
 * Tests the lookups of namespaces, tunnel clients, account snapshots and languages. Handlers on a
 * local server echo parts of the request in their replies, so the expected values also prove what
 * was sent. Each test covers a failure too, and shows whether it is thrown, returned in the result
 * or replaced by a default.
 */
#include "platform/services/Discovery.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/TestFolder.h"
#include "localserver/ContentServer.h"
#include "localserver/Server.h"
#include "platform/core/Errors.h"
#include "platform/localization/Languages.h"
#include "platform/services/AccountSnapshots.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/localization/common/localization.pb.h"
#include "zek/services/data/common/v1/discovery.methods.h"
#include "zek/services/entityexport/diagnostic/accountsnapshot.methods.h"
#include "zek/services/localization/common/v1/localization.methods.h"

namespace platform {
namespace {

using namespace zek::services::data::common::v1;
using namespace zek::services::localization::common::v1;

/// Adds the test server's certificate to those that the device trusts, because connections outside
/// a root use only these.
class DiscoveryTest : public testing::Test {
protected:
    // The members exist before this body runs, so the server can already supply its certificate.
    // The file lies in `folder`, which is declared first and so outlives `client`.
    DiscoveryTest() {
        base::WriteFile(folder / "roots.pem", client.Server.Authority());
        setenv("SSL_CERT_FILE", (folder / "roots.pem").c_str(), 1);
    }
    // The variable applies to the whole process, so later tests would otherwise inherit a path
    // that is meant for this test alone.
    ~DiscoveryTest() override { unsetenv("SSL_CERT_FILE"); }

    const base::TestFolder folder;
    TestClient client{{}};
};

TEST_F(DiscoveryTest, ListsTheNamespacesOfAServerOrReportsTheError) {
    client.Server.Handle(DiscoverServiceMethods::GetNamespaces,
                         [](const GetNamespaceRequest& request, localserver::Call& call) {
                             // An empty signature selects the failure, so that one handler serves
                             // both halves of the test.
                             if (request.signature().empty())
                                 throw localserver::Error(grpc::UNAVAILABLE, "closed");
                             EXPECT_EQ(call.Header("zek-nonce"), "");
                             GetNamespaceResponse response;
                             // The order "a", "b", "C" expected below shows that the sorting
                             // ignores case; by character codes "C" would come first.
                             for (const char* name : {"b", "C", "a"}) response.add_namespaces(name);
                             // Echoes the time, so the message "7" proves that `updatedSince`
                             // arrived.
                             response.set_status(std::to_string(request.updated_since().seconds()));
                             return response;
                         });
    const auto found =
        Discovery::GetNamespaces(client.Server.Url(), "me", base::UtcTime::FromUnix(7)).Get();
    EXPECT_EQ(found.Names, (std::vector<std::string>{"a", "b", "C"}));
    EXPECT_EQ(found.Message, "7");
    EXPECT_EQ(found.Error, nullptr);

    const auto closed = Discovery::GetNamespaces(client.Server.Url(), "").Get();
    EXPECT_THROW(std::rethrow_exception(closed.Error), RpcException);
    EXPECT_NE(closed.Message.find("closed"), closed.Message.npos);
    EXPECT_NE(Discovery::GetNamespaces("", "me").Get().Message, "");
}

TEST_F(DiscoveryTest, ListsTheClientsOfATunnel) {
    localserver::ContentServer tunnel;
    // A string and a number take the two ways in which `GetServers` forms a name.
    tunnel.Put("/api/status", R"({"clients": ["ann", 7]})");
    std::string servers;
    for (const auto& server : Discovery::GetServers(tunnel.Url("")).Get()) {
        servers += server.Name + " " + server.Url + "\n";
    }
    const std::string host = tunnel.Url("").substr(7);
    EXPECT_EQ(servers, "Tunnel:ann http://ann." + host + "\nTunnel:7 http://7." + host + "\n");

    // The inner empty array is a structured value and thus no name, which makes the whole call
    // fail.
    tunnel.Put("/api/status", R"({"clients": [[]]})");
    EXPECT_THROW(Discovery::GetServers(tunnel.Url("")).Get(), base::FormatError);
}

TEST_F(DiscoveryTest, ListsTheSnapshotsOfAccountsWhereThereIsAServer) {
    using namespace zek::services::entityexport::diagnostic;
    client.Server.Handle(
        DebugAccountSnapshotServiceMethods::ListAccountSnapshots,
        [](const ListAccountSnapshotsRequest& request, localserver::Call&) {
            ListAccountSnapshotsResponse response;
            response.add_snapshots()->set_i_d(request.namespace_() + request.language());
            return response;
        });
    const auto found = AccountSnapshots::GetSnapshots(client.Server.Url(), "ns", "fr").Get();
    EXPECT_EQ(found.Snapshots.at(0).i_d(), "nsfr");
    EXPECT_FALSE(found.Error);
    // Here an empty URL isn't an error, unlike in `GetNamespaces`.
    EXPECT_FALSE(AccountSnapshots::GetSnapshots("", "ns", "fr").Get().Error);
    const auto refused = AccountSnapshots::GetSnapshots("https://127.0.0.1:1", "", "").Get();
    EXPECT_THROW(std::rethrow_exception(refused.Error), RpcException);
}

TEST_F(DiscoveryTest, OffersEnglishIfTheServerHasNoLanguages) {
    const auto codes = [](const Localization::Languages& languages) {
        std::string codes;
        for (const auto& language : languages) codes += language.code() + " ";
        return codes;
    };
    const std::string url = client.Server.Url();
    // No handler for languages is set yet, so the default has to come from the client's side.
    EXPECT_EQ(codes(Localization::TryGetLanguages(url, "ns").Get()), "en-US ");
    EXPECT_EQ(codes(Localization::TryGetLanguages("", "ns").Get()), "en-US ");
    EXPECT_THROW(Localization::GetLanguages("", "ns").Get(), base::ArgumentError);

    client.Server.Handle(LocalizationServiceMethods::GetLanguages,
                         [](const GetLanguagesRequest& request, localserver::Call&) {
                             GetLanguagesResponse response;
                             response.add_languages()->set_code("fr-FR");
                             // Echoes the namespace as a second code. The call with a root sends
                             // an empty one, hence the two spaces at the end of the text expected
                             // for it.
                             response.add_languages()->set_code(request.namespace_());
                             return response;
                         });
    EXPECT_EQ(codes(Localization::TryGetLanguages(url, "ns").Get()), "fr-FR ns ");
    EXPECT_EQ(codes(Localization::TryGetLanguages(client.Root).Get()), "fr-FR  ");

    // A server that never answers.
    client.Server.Handle(LocalizationServiceMethods::GetLanguages,
                         [](const GetLanguagesRequest&, localserver::Call& call) {
                             call.Hold();
                             return GetLanguagesResponse();
                         });
    client.Root->Config().AnswerTimeout = std::chrono::milliseconds(50);
    const auto languages = Localization::TryGetLanguages(client.Root);
    // The timer must exist before the clock moves, or the advance would come too early and the
    // call would wait on. The 500 ms are well beyond the limit of 50 ms.
    client.Clock.WaitForTimers(1);
    client.Clock.Advance(std::chrono::milliseconds(500));
    EXPECT_EQ(codes(languages.Get()), "en-US ");
}

}  // namespace
}  // namespace platform
