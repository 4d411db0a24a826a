#include "platform/core/net/Channel.h"

#include <gtest/gtest.h>

#include <future>

#include "base/Text.h"
#include "base/Unhandled.h"
#include "localserver/Server.h"
#include "platform/core/Config.h"
#include "platform/core/Errors.h"
#include "platform/core/net/CallInvokerCreator.h"
#include "platform/core/net/StreamReadUtils.h"
#include "zek/services/errors/common/v1/errors.pb.h"

namespace platform {
namespace {

using Message = zek::services::errors::common::v1::StatusErrorDetails;
using localserver::Server;
using ServerStream = std::shared_ptr<localserver::Stream<Message, Message>>;

Message Numbered(int number) {
    Message message;
    message.set_code(number);
    return message;
}

std::shared_ptr<Channel> Connect(const Server& server) {
    Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    return CallInvokerCreator::CreateChannel(config);
}

TEST(Channel, TakesOnlySecureAddresses) {
    for (const char* url : {"", "platform.example", "http://platform.example", "https://",
                            "https://platform.example:port", "https://:443"}) {
        Config config;
        config.URL = url;
        EXPECT_THROW(CallInvokerCreator::CreateChannel(config), base::ArgumentError) << url;
    }
}

TEST(Channel, SendsEachCallOnce) {
    Server server;
    std::atomic<int> calls = 0;
    server.Handle<Message, Message>("a.B", "C", [&](const Message&, localserver::Call&) -> Message {
        ++calls;
        throw localserver::Error(grpc::UNAVAILABLE, "busy");
    });
    const auto channel = Connect(server);
    const UnaryMethod<Message, Message> method(channel, {"a.B", "C"});
    EXPECT_THROW(method({}).Response().Get(), RpcException);
    EXPECT_EQ(calls, 1);
    channel->Close().Get();
}

/// Everything that an observer is told.
std::string Observe(const StreamCall<Message, Message>& call) {
    std::promise<void> ended;
    std::string seen;
    const auto subscription = StreamReadUtils::Observe(call).Subscribe(
        [&](const Message& message) { seen += std::to_string(message.code()) + " "; },
        [&](const std::exception_ptr& error) {
            seen += base::MessageOf(error);
            ended.set_value();
        },
        [&] {
            seen += "end";
            ended.set_value();
        });
    ended.get_future().wait();
    return seen;
}

TEST(Channel, CarriesStreamsOfEveryKind) {
    Server server;
    server.HandlePush<Message, Message>("a.B", "Count", [](const ServerStream& stream) {
        stream->OnMessage([stream](const Message& request) {
            for (int i = 1; i <= request.code(); ++i) stream->Send(Numbered(i));
            request.code() < 3 ? stream->Close(grpc::ABORTED, "too few") : stream->Close();
        });
    });
    server.HandleDuplex<Message, Message>("a.B", "Double", [](const ServerStream& stream) {
        stream->OnMessage(
            [stream](const Message& request) { stream->Send(Numbered(2 * request.code())); });
    });
    const auto channel = Connect(server);

    const ServerStreamMethod<Message, Message> count(channel, {"a.B", "Count"});
    EXPECT_EQ(Observe(count(Numbered(3))), "1 2 3 end");
    EXPECT_EQ(Observe(count(Numbered(1))), "1 The call failed with Aborted: too few");

    const StreamMethod<Message, Message> twice(channel, {"a.B", "Double"});
    const auto call = twice();
    for (int i = 1; i <= 3; ++i) {
        call.Write(Numbered(i)).Get();
        EXPECT_EQ(call.Next().Get()->code(), 2 * i);
    }
    call.CompleteWriting().Get();
    EXPECT_FALSE(call.Next().Get());
    EXPECT_THROW(call.Write({}).Get(), RpcException);

    // A dropped call is cancelled, else the channel would wait for it.
    (void)twice();
    channel->Close().Get();
    EXPECT_THROW(twice().Next().Get(), RpcException);
}

}  // namespace
}  // namespace platform
