#include "platform/core/net/Channel.h"

#include <arpa/inet.h>
#include <grpcpp/channel.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <unistd.h>

#include <future>
#include <thread>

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

using namespace std::chrono_literals;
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

TEST(Channel, AcceptsOnlyHttpsAddresses) {
    for (const char* url : {"", "platform.example", "http://platform.example", "https://",
                            "https://platform.example:port", "https://:443"}) {
        Config config;
        config.URL = url;
        EXPECT_THROW(CallInvokerCreator::CreateChannel(config), base::ArgumentError) << url;
    }
}

TEST(Channel, DoesNotRetryCallsItself) {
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

/// A reply without its last byte.
struct Cut {
    std::string SerializeAsString() const {
        const std::string whole = Numbered(500).SerializeAsString();
        return whole.substr(0, whole.size() - 1);
    }
};

TEST(Channel, ADamagedOrMissingAnswerIsAnError) {
    Server server;
    server.Handle<Message, Cut>("a.B", "Cut",
                                [](const Message&, localserver::Call&) { return Cut(); });
    server.HandlePush<Message, Message>("a.B", "None",
                                        [](const ServerStream& stream) { stream->Close(); });
    const auto channel = Connect(server);
    for (const char* name : {"Cut", "None"}) {
        const auto call = UnaryMethod<Message, Message>(channel, {"a.B", name})({});
        EXPECT_THROW(call.Response().Get(), base::FormatError) << name;
        EXPECT_EQ(call.GetStatus(), grpc::DATA_LOSS) << name;
    }
    channel->Close().Get();
}

/// A proxy between a client and a server that can stop forwarding without closing the connection.
/// It closes the first `failures` connections immediately.
class Line {
public:
    explicit Line(const Server& server, int failures = 0)
        : _port(std::stoi(server.Address().substr(10))), _failures(failures) {
        const sockaddr_in any = Local(0);
        bind(_listener, reinterpret_cast<const sockaddr*>(&any), sizeof any);
        listen(_listener, 1);
        _thread = std::thread([this] { Carry(); });
    }
    ~Line() {
        _closing = true;
        shutdown(_listener, SHUT_RDWR);
        _thread.join();
        close(_listener);
    }

    std::string Url() const {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
        return "https://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    }

    std::atomic<bool> Silent = false;

private:
    static sockaddr_in Local(int port) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        return address;
    }

    void Carry() {
        for (int i = 0; i < _failures; ++i) close(accept(_listener, nullptr, nullptr));
        const int client = accept(_listener, nullptr, nullptr);
        const int server = socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in address = Local(_port);
        connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof address);
        pollfd ends[] = {{client, POLLIN, 0}, {server, POLLIN, 0}};
        while (!_closing) {
            poll(ends, Silent ? 0 : 2, 10);
            for (int i = 0; i < 2 && !Silent; ++i) {
                if (!ends[i].revents) continue;
                char bytes[16'384];
                const ssize_t count = read(ends[i].fd, bytes, sizeof bytes);
                if (count <= 0 || write(ends[1 - i].fd, bytes, count) != count) _closing = true;
            }
        }
        close(client);
        close(server);
    }

    const int _port;
    const int _failures;
    const int _listener = socket(AF_INET, SOCK_STREAM, 0);
    std::atomic<bool> _closing = false;
    std::thread _thread;
};

TEST(Channel, TimesOutIfTheServerStopsResponding) {
    Server server;
    server.HandleDuplex<Message, Message>(
        "a.B", "Listen", [](const ServerStream& stream) { stream->Send(Numbered(1)); });
    server.Handle<Message, Message>("a.B", "Wait", [](const Message&, localserver::Call& call) {
        call.Hold();
        return Message();
    });
    Line line(server);
    Config config;
    config.URL = line.Url();
    config.Cert = server.Authority();
    config.AnswerTimeout = 300ms;
    const auto channel = CallInvokerCreator::CreateChannel(config);
    const auto stream = StreamMethod<Message, Message>(channel, {"a.B", "Listen"})();
    EXPECT_EQ(stream.Next().Get()->code(), 1);

    const auto call = UnaryMethod<Message, Message>(channel, {"a.B", "Wait"})({});
    EXPECT_THROW(call.Response().Get(), RpcException);
    EXPECT_EQ(call.GetStatus(), grpc::DEADLINE_EXCEEDED);

    line.Silent = true;
    EXPECT_THROW(stream.Next().Get(), RpcException);
    channel->Close().Get();
}

TEST(Channel, ReconnectsQuicklyAfterALongOutage) {
    Server server;
    Line line(server, 14);
    Config config;
    config.URL = line.Url();
    config.Cert = server.Authority();
    config.AnswerTimeout = 300ms;
    const auto channel = CallInvokerCreator::CreateChannel(config);
    // This takes two seconds. With ever longer pauses between the attempts, it would take minutes.
    EXPECT_TRUE(channel->Connection()->WaitForConnected(std::chrono::system_clock::now() + 30s));
    channel->Close().Get();
}

/// Returns everything that an observer receives.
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

    // A dropped call is cancelled. Otherwise `Close` would wait for it.
    (void)twice();
    channel->Close().Get();
    EXPECT_THROW(twice().Next().Get(), RpcException);
}

}  // namespace
}  // namespace platform
