/*
 * Measures what the client adds to two basic operations, each against a plain equivalent: a unary
 * call against the same call on a bare gRPC channel, and a manager lookup against a find in a hash
 * map. Each benchmark starts its own local server and a root with a single manager, and shuts the
 * root down before the server goes away.
 */
#include <grpcpp/create_channel.h>
#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/impl/codegen/proto_utils.h>
#include <grpcpp/security/credentials.h>

#include <future>
#include <typeindex>
#include <unordered_map>

#include "base/Bench.h"
#include "localserver/ClockService.h"
#include "localserver/Server.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "zek/services/clock/common/v1/clock.pb.h"

namespace platform {
namespace {

using google::protobuf::MessageLite;
using namespace zek::services::clock::common::v1;

std::shared_ptr<Root> CreateRoot(const localserver::Server& server) {
    Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    config.ManagerTypes = {CreateManager<ClockManager>};
    return Root::Create(std::move(config));
}

void CallBare(const std::shared_ptr<grpc::Channel>& channel) {
    grpc::TemplatedGenericStub<MessageLite, MessageLite> stub(channel);
    grpc::ClientContext context;
    const GetNowRequest request;
    GetNowResponse reply;
    std::promise<void> done;
    stub.UnaryCall(&context, "/zek.services.clock.common.v1.ClockService/GetNow", {}, &request,
                   &reply, [&done](const grpc::Status&) { done.set_value(); });
    // The call is asynchronous and uses the context, request and reply on this stack, so the
    // function must not return before the callback has run.
    done.get_future().wait();
}

/// Compares a unary call with headers, monitoring and retries to the same call on a bare channel.
void UnaryCallThroughThePipeline(benchmark::State& state) {
    localserver::Server server;
    server.Add<localserver::ClockService>();
    const auto root = CreateRoot(server);
    const ClockServiceClient client{root->CallInvoker()};
    grpc::SslCredentialsOptions tls;
    tls.pem_root_certs = server.Authority();
    // The bare channel uses TLS with the same authority that `CreateRoot` configures, so
    // encryption doesn't count as a cost of the pipeline.
    const auto channel = grpc::CreateChannel(server.Address(), grpc::SslCredentials(tls));

    for (auto _ : state) {
        const double times = base::TimesOf(
            5001, [&client] { client.GetNow({}).Response().Get(); },
            [&channel] { CallBare(channel); });
        base::Goal(state, times, 1.5);
    }
    // `server` was declared first and is destroyed last, so it is still running while the root
    // closes.
    root->Shutdown().Get();
}
BENCHMARK(UnaryCallThroughThePipeline)->Iterations(1);

/// Compares the lookup to that in a hash map.
void LookUpOfAManager(benchmark::State& state) {
    const localserver::Server server;
    const auto root = CreateRoot(server);
    // A single lookup is too short to time, so each measured function repeats it 100,000 times.
    constexpr int rounds = 100'000;
    // Holds one entry, matching the root's single manager.
    const std::unordered_map<std::type_index, int> map{{typeid(ClockManager), 1}};
    for (auto _ : state) {
        const double times = base::TimesOf(
            99,
            [&] {
                for (int i = 0; i < rounds; ++i) {
                    // Keeps the compiler from removing a lookup whose result isn't used.
                    benchmark::DoNotOptimize(root->GetManagerOfType<ClockManager>());
                }
            },
            [&] {
                for (int i = 0; i < rounds; ++i) {
                    benchmark::DoNotOptimize(map.find(typeid(ClockManager)));
                }
            });
        base::Goal(state, times, 4);
    }
    root->Shutdown().Get();
}
BENCHMARK(LookUpOfAManager)->Iterations(1);

}  // namespace
}  // namespace platform
