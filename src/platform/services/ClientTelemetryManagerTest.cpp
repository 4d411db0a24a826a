#include "platform/services/ClientTelemetryManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "localserver/Server.h"
#include "platform/assets/Any.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/telemetry/common/v1/client_telemetry.methods.h"
#include "zek/telemetry/telemetry/client/v1/tooltips.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using namespace zek::services::telemetry::common::v1;
using zek::services::errors::common::v1::LocalizedErrorDetails;
using zek::telemetry::telemetry::client::v1::TooltipsEventData;

class ClientTelemetryManagerTest : public testing::Test {
protected:
    ClientTelemetryManagerTest() {
        server.Handle(
            ClientTelemetryServiceMethods::SendEvents,
            [this](const SendEventsRequest& request, localserver::Call& call) {
                if (holding) release = call.Hold();
                std::string text;
                for (const EventWithTime& event : request.events()) {
                    const auto tooltip =
                        zek::assets::proto2any::common::Unpack<TooltipsEventData>(event.event());
                    text += tooltip.element_i_d()[0] +
                            std::to_string(event.time().seconds() - start.UnixSeconds()) + " ";
                }
                const bool refused = failing;
                batches.OnNext(text);
                if (refused)
                    throw localserver::Error(grpc::INVALID_ARGUMENT, "no")
                        .With(LocalizedErrorDetails());
                return SendEventsResponse();
            });
        Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<ClientTelemetryManager>};
        root = Root::Create(config);
        manager = root->GetManagerOfType<ClientTelemetryManager>();
    }
    ~ClientTelemetryManagerTest() override { root->Shutdown().Get(); }

    void Send(const std::string& elements) {
        for (const char element : elements) {
            TooltipsEventData event;
            event.set_element_i_d(std::string(1, element));
            manager->SendEvent(event);
        }
    }
    /// Returns the batch that the next update sends, once the call has ended.
    std::string Update() {
        root->Update();
        const std::string batch = received.PullNextAsync().Get();
        manager->Flush().Wait();
        return batch;
    }

    base::TestClock clock;
    const base::UtcTime start = base::Clock::Now();
    localserver::Server server;
    std::atomic<bool> failing = false;
    std::atomic<bool> holding = false;
    std::function<void()> release;  // completes the held call
    const base::Subject<std::string> batches;
    AsyncItemBuffer<std::string> received{batches};
    std::shared_ptr<Root> root;
    ClientTelemetryManager* manager;
};

TEST_F(ClientTelemetryManagerTest, SendsABatchAfterMoreThanFiveSeconds) {
    Send("a");
    root->Update();
    clock.Advance(6s);
    Send("b");
    manager->OnLogin().Get();
    EXPECT_EQ(Update(), "a0 b6 ");

    // No batch is sent after exactly five seconds, nor while another one is being sent.
    Send("c");
    clock.Advance(5s);
    root->Update();
    EXPECT_EQ(manager->EventCount(), 1);
    clock.Advance(1ms);
    holding = true;
    root->Update();
    EXPECT_EQ(received.PullNextAsync().Get(), "c6 ");
    const auto sent = manager->Flush();
    Send("d");
    clock.Advance(6s);
    root->Update();
    EXPECT_EQ(manager->EventCount(), 1);
    holding = false;
    release();
    sent.Get();
    root->Update();
    EXPECT_EQ(manager->EventCount(), 1);

    // The server's clock steps back.
    clock.SetNow(start);
    root->MustGetManagerOfType<ClockManager>().Sync().Get();
    EXPECT_EQ(Update(), "d11 ");
}

TEST_F(ClientTelemetryManagerTest, QueuesRejectedEventsBehindNewOnes) {
    manager->OnLogin().Get();
    Send("ab");
    holding = failing = true;
    const auto refused = manager->Flush();
    EXPECT_EQ(received.PullNextAsync().Get(), "a0 b0 ");
    Send("cd");
    holding = failing = false;
    release();
    refused.Get();
    manager->Flush().Get();
    EXPECT_EQ(received.PullNextAsync().Get(), "c0 d0 a0 b0 ");
}

TEST_F(ClientTelemetryManagerTest, AFullQueueDropsTheOldest) {
    manager->OnLogin().Get();
    Send("a");
    holding = failing = true;
    const auto refused = manager->Flush();
    received.PullNextAsync().Get();
    clock.Advance(1s);
    Send(std::string(ClientTelemetryManager::MaxQueuedEvents, 'b'));
    holding = failing = false;
    release();
    refused.Get();
    EXPECT_EQ(manager->EventCount(), ClientTelemetryManager::MaxQueuedEvents);
    manager->Flush().Get();
    EXPECT_EQ(received.PullNextAsync().Get().find('a'), std::string::npos);
}

TEST_F(ClientTelemetryManagerTest, SplitsLargeBatches) {
    manager->OnLogin().Get();
    const size_t third = ClientTelemetryManager::MaxBatchBytes / 3;
    for (const size_t size : {third, third, third, 4 * third}) {
        TooltipsEventData event;
        event.set_element_i_d(std::string(size, 'x'));
        manager->SendEvent(event);
    }
    for (const std::string batch : {"x0 x0 ", "x0 "}) {
        manager->Flush().Get();
        EXPECT_EQ(received.PullNextAsync().Get(), batch);
    }
    EXPECT_EQ(manager->EventCount(), 0);
}

}  // namespace
}  // namespace platform
