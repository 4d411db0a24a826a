/*
 * Tests the server from outside, with real gRPC clients that connect over TLS to servers on free
 * ports. `Connect` makes a channel that trusts one server's authority, and `Call` sends a unary
 * request by path and waits for its status. Most handlers are registered under invented names such
 * as "a.B", with clock messages as plain carriers of a number. Where the order of events matters,
 * promises set by handlers tell the test how far the server has come, so no test has to sleep.
 */
#include "localserver/Server.h"

#include <arpa/inet.h>
#include <grpcpp/create_channel.h>
#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/impl/codegen/proto_utils.h>
#include <grpcpp/security/credentials.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>
#include <map>

#include "base/Files.h"
#include "base/HttpClient.h"
#include "base/TestFolder.h"
#include "localserver/CampaignsService.h"
#include "localserver/ClockService.h"
#include "localserver/ContentServer.h"
#include "localserver/players.pb.h"
#include "missions/services/campaigns/game/v1/campaigns.pb.h"
#include "zek/services/clock/common/v1/clock.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace localserver {
namespace {

namespace v1 = zek::services::clock::common::v1;
using google::protobuf::MessageLite;

// The address is separate from the server whose authority is trusted, so a test can trust one
// server and connect to another.
std::shared_ptr<grpc::Channel> Connect(const Server& server, const std::string& address) {
    grpc::SslCredentialsOptions options;
    options.pem_root_certs = server.Authority();
    return grpc::CreateChannel(address, grpc::SslCredentials(options));
}
std::shared_ptr<grpc::Channel> Connect(const Server& server) {
    return Connect(server, server.Address());
}

grpc::Status Call(grpc::Channel& channel, grpc::ClientContext& context, const std::string& path,
                  const MessageLite& request, MessageLite& reply) {
    // This pointer owns nothing. It only lends the channel to the stub, so the caller must keep
    // the channel alive until the call returns.
    const std::shared_ptr<grpc::Channel> borrowed(std::shared_ptr<void>(), &channel);
    grpc::TemplatedGenericStub<MessageLite, MessageLite> stub(borrowed);
    std::promise<grpc::Status> done;
    stub.UnaryCall(&context, path, {}, &request, &reply,
                   [&](grpc::Status status) { done.set_value(std::move(status)); });
    // Waiting here keeps the request, the reply and the promise alive until gRPC has finished with
    // them.
    return done.get_future().get();
}

TEST(Server, AnswersUnknownMethodsWithAnEmptyMessageAndItsTime) {
    Server server;
    server.SetClock([] { return base::UtcTime::FromUnixMilliseconds(1234); });
    const auto channel = Connect(server);
    grpc::ClientContext context;
    v1::GetNowResponse reply;
    // No handler has this path, so the reply stays empty and the time arrives as a header, in
    // milliseconds.
    const auto status = Call(*channel, context, "/some.Service/Method", v1::GetNowRequest(), reply);
    EXPECT_TRUE(status.ok()) << status.error_message();
    EXPECT_FALSE(reply.has_now());
    EXPECT_EQ(context.GetServerInitialMetadata().find("zek-time")->second, "1234");
}

TEST(Server, AnswersThroughItsServices) {
    Server server;
    server.Add<ClockService>();
    server.SetClock([] { return base::UtcTime::FromUnixMilliseconds(1500); });
    const auto channel = Connect(server);
    grpc::ClientContext context;
    v1::GetNowResponse reply;
    const auto status = Call(*channel, context, "/zek.services.clock.common.v1.ClockService/GetNow",
                             v1::GetNowRequest(), reply);
    EXPECT_TRUE(status.ok()) << status.error_message();
    // 1500 ms are split into 1 whole second and 500 ms, which are 500,000,000 ns.
    EXPECT_EQ(reply.now().seconds(), 1);
    EXPECT_EQ(reply.now().nanos(), 500'000'000);
}

TEST(Server, ABookThatDoesNotExistHasNoMissions) {
    Server server;
    server.Add<CampaignsService>();
    grpc::ClientContext context;
    // `Admit` returns the token by which the server recognizes the player in later calls.
    context.AddMetadata("authorization", "Bearer " + server.Players.Admit("ann"));
    missions::services::campaigns::game::v1::GetBookStatusRequest request;
    request.set_book_id("unknown");
    missions::services::campaigns::game::v1::BookStatusResponse reply;
    const std::string path = "/missions.services.campaigns.game.v1.CampaignService/GetBookStatus";
    // The temporary channel lives until the end of the full expression, and so for the whole call.
    EXPECT_TRUE(Call(*Connect(server), context, path, request, reply).ok());
    EXPECT_EQ(reply.book_status().missions_size(), 0);
}

TEST(Server, FailsCallsWithRichErrors) {
    Server server;
    // The handler takes a `Call&` rather than a `Player&`, so it needs no login. The type is
    // qualified because the function `Call` above hides the class of the same name.
    server.Handle<v1::GetNowRequest, v1::GetNowResponse>(
        "a.B", "C", [](const auto&, localserver::Call&) -> v1::GetNowResponse {
            zek::services::errors::common::v1::LocalizedErrorDetails details;
            details.set_localized_message("Nein");
            throw Error(grpc::NOT_FOUND, "no").With(details);
        });
    const auto channel = Connect(server);
    grpc::ClientContext context;
    v1::GetNowResponse reply;
    const auto status = Call(*channel, context, "/a.B/C", v1::GetNowRequest(), reply);
    EXPECT_EQ(status.error_code(), grpc::NOT_FOUND);
    EXPECT_EQ(status.error_message(), "no");

    // gRPC carries the plain code and message itself. The details travel in this trailer, whose
    // suffix "-bin" allows binary values.
    const auto trailer = context.GetServerTrailingMetadata().find("grpc-status-details-bin");
    ASSERT_NE(trailer, context.GetServerTrailingMetadata().end());
    zek::services::framework::common::Status rich;
    // Metadata values aren't terminated by a zero and may contain zeros, so the size must be
    // passed along.
    ASSERT_TRUE(rich.ParseFromArray(trailer->second.data(), trailer->second.size()));
    EXPECT_EQ(rich.code(), grpc::NOT_FOUND);
    ASSERT_EQ(rich.details_size(), 1);
    EXPECT_EQ(rich.details(0).type_url_any(),
              "type.googleapis.com/zek.services.errors.common.v1.LocalizedErrorDetails");
}

/// Returns the address by which other machines know this one, or an empty string without a network.
std::string OwnAddress() {
    // Connecting a datagram socket only makes the system choose a route. The local end of the
    // socket then has the address that this machine uses towards other networks.
    const int probe = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in far{}, own{};
    socklen_t size = sizeof own;
    far.sin_family = AF_INET;
    far.sin_port = htons(9);
    // This address is reserved for documentation, so it belongs to no real host, but it is routed
    // like any distant one.
    inet_pton(AF_INET, "192.0.2.1", &far.sin_addr);
    // `getsockname` is useful only after `connect` has succeeded. Without a route, `connect` fails
    // and the result is an empty string.
    const bool isFound =
        connect(probe, reinterpret_cast<sockaddr*>(&far), sizeof far) == 0 &&  // sends nothing
        getsockname(probe, reinterpret_cast<sockaddr*>(&own), &size) == 0;
    close(probe);
    char text[INET_ADDRSTRLEN] = "";
    return isFound ? inet_ntop(AF_INET, &own.sin_addr, text, sizeof text) : "";
}

// Clients on other machines may be anybody, so they can't use developer calls or upload files.
TEST(Server, AllowsOtherMachinesOnlyGameCalls) {
    const std::string address = OwnAddress();
    if (address.empty()) GTEST_SKIP() << "this machine has no network address";
    // An address other than `Loopback` makes the server listen on all interfaces, so both hosts
    // below reach it.
    Server server(0, address);
    bool isFromThisMachine = false;
    server.Handle<v1::GetNowRequest, v1::GetNowResponse>(
        "a.B", "C", [&](const auto&, localserver::Call& call) {
            isFromThisMachine = call.IsFromThisMachine;
            return v1::GetNowResponse();
        });
    const std::string port = std::to_string(server.Port());
    // A connection to the machine's own network address doesn't come from the loopback address, so
    // it stands for a client on another machine.
    for (const std::string host : {"127.0.0.1", address.c_str()}) {
        const auto channel = Connect(server, host + ":" + port);
        const auto call = [&](const std::string& path) {
            grpc::ClientContext context;
            v1::GetNowResponse reply;
            return Call(*channel, context, path, v1::GetNowRequest(), reply).error_code();
        };
        // No handler exists for the three paths checked with this. From the loopback address they
        // succeed like any unknown method, so a refusal can only come from the check of the path.
        const auto expected = host == address ? grpc::PERMISSION_DENIED : grpc::OK;
        EXPECT_EQ(call("/trov.services.characters.diagnostic.Any/Give"), expected);
        EXPECT_EQ(call("/zek.services.test.common.TestService/Any"), expected);
        EXPECT_EQ(call("/monetization.services.iap.game.v1.Any/CompletePurchaseIntent"), expected);
        EXPECT_EQ(call("/trov.services.characters.game.v1.Any/Get"), grpc::OK);
        EXPECT_EQ(call("/a.B/C"), grpc::OK);
        // Reads what the handler of "/a.B/C" has stored during the call just before, so that call
        // must stay the last one.
        EXPECT_EQ(isFromThisMachine, host != address);
    }

    const base::TestFolder folder;
    base::WriteFile(folder / "secret", "x");
    base::WriteFile(folder / "served/file", "x");
    ContentServer content(folder / "served", 0, address);
    // The first path names an existing file outside the served folder. The second has 300
    // characters, more than the 255 bytes that common file systems allow for a name, so looking it
    // up fails in another way. Both must end as HTTP errors.
    for (const std::string& path : {(folder / "secret").string(), std::string(300, 'x')}) {
        EXPECT_THROW(base::SendHttp({.Url = content.Url("/" + path)}).Get(), base::HttpError);
    }
    // Shows that the failures above are due to their paths, since a file within the folder is
    // served at the same address.
    EXPECT_EQ(base::SendHttp({.Url = content.Url("/file")}).Get().Body, "x");
    EXPECT_THROW(base::SendHttp({.Url = content.Url("/file"), .Method = "PUT", .Body = "y"}).Get(),
                 base::HttpError);
    // The refused upload must not have left anything behind.
    EXPECT_FALSE(content.Get("/file"));
}

TEST(Server, KeepsItsCertificateAuthorityAfterARestart) {
    const base::TestFolder folder;
    // `before` and `next` share a key file and hence an authority, while `other` has one of its
    // own. All three run at once, each on its own port.
    const Server before(0, Loopback, folder / "key"), next(0, Loopback, folder / "key"), other;
    for (const Server* const server : {&next, &other}) {
        // The client trusts the authority of `before` but connects to the other server, as a
        // client does that has kept the certificate over a restart.
        const auto channel = Connect(before, server->Address());
        grpc::ClientContext context;
        v1::GetNowResponse reply;
        const auto status = Call(*channel, context, "/a.B/C", v1::GetNowRequest(), reply);
        // The method is unknown to both servers, so the call succeeds whenever the TLS handshake
        // does. It must fail with `other`.
        EXPECT_EQ(status.ok(), server == &next) << status.error_message();
    }
}

TEST(Server, ExecutesARepeatedCallOnlyOnce) {
    Server server;
    std::atomic<int> done = 0;
    server.Handle<v1::GetNowRequest, v1::GetNowResponse>(
        "a.B", "Buy", [&](const v1::GetNowRequest& request, Player& player) {
            // The third run fails within the step, so its answer must not be remembered.
            if (++done == 3) throw Error(grpc::UNAVAILABLE, "busy");
            // The seventh run succeeds, but its push fails after the step has been stored. The
            // client sees an error although the handler has taken effect.
            if (done == 7) player.Push(request);
            v1::GetNowResponse response;
            response.mutable_now()->set_seconds(done);
            return response;
        });
    const std::map<std::string, std::string> tokens = {{"ann", server.Players.Admit("ann")},
                                                       {"eve", server.Players.Admit("eve")}};
    server.Players.SetPushes([](const auto&...) { throw base::Exception("no connection"); });
    // An answer of 0 stands for a failed call. Calls 1 and 2 run the handler, and the third
    // repeats the first. The first call of "eve" is run 3, which fails, so her retry is run 4,
    // whose answer is then repeated. Her nonce "1" doesn't collide with that of "ann". Calls
    // without a nonce run each time, giving 5 and 6. Run 7 fails only in its push, so the retry
    // gets the stored 7 instead of causing run 8.
    const struct {
        const char* Player;
        const char* Nonce;
        int Answer;
    } calls[] = {
        {"ann", "1", 1}, {"ann", "2", 2}, {"ann", "1", 1}, {"eve", "1", 0},
        {"eve", "1", 4}, {"eve", "1", 4}, {"ann", "2", 2}, {"ann", "", 5},
        {"ann", "", 6},  {"ann", "7", 0}, {"ann", "7", 7},
    };
    const auto channel = Connect(server);
    for (const auto& [player, nonce, answer] : calls) {
        grpc::ClientContext context;
        context.AddMetadata("authorization", "Bearer " + tokens.at(player));
        if (*nonce) context.AddMetadata("zek-nonce", nonce);
        v1::GetNowResponse reply;
        const auto status = Call(*channel, context, "/a.B/Buy", v1::GetNowRequest(), reply);
        EXPECT_EQ(status.ok(), answer > 0) << player << nonce;
        // A failed call leaves the reply empty, so its seconds are 0 like the expected answer.
        EXPECT_EQ(reply.now().seconds(), answer) << player << nonce;
    }
}

TEST(Server, ExecutesARepeatedCallOnlyOnceAcrossRestarts) {
    const base::TestFolder folder;
    std::string token;
    for (int server = 0; server < 2; ++server) {
        // Each server ends with its pass of the loop, so the second one opens the folder after the
        // first has closed. It starts with no answers in memory and knows only what the files
        // contain.
        Server next;
        next.Players.Open(folder / "players");
        next.Handle<v1::GetNowRequest, v1::GetNowResponse>(
            "a.B", "Buy", [&](const auto&, Player& player) {
                // The count is part of the player's stored state. If the second server ran the
                // handler again, it would answer 2.
                auto& bought = (*player.State<Purse>().mutable_balances())["x"];
                v1::GetNowResponse response;
                response.mutable_now()->set_seconds(static_cast<int64_t>(++bought));
                return response;
            });
        // The second server must accept the token issued by the first, so logins have to survive
        // the restart, too.
        if (token.empty()) token = next.Players.Admit("ann");
        grpc::ClientContext context;
        context.AddMetadata("authorization", "Bearer " + token);
        context.AddMetadata("zek-nonce", "1");
        v1::GetNowResponse reply;
        EXPECT_TRUE(Call(*Connect(next), context, "/a.B/Buy", v1::GetNowRequest(), reply).ok());
        EXPECT_EQ(reply.now().seconds(), 1);
    }
}

TEST(Server, HoldsAResponseUntilReleasedOrCancelled) {
    Server server;
    // The handler passes the release function of each call to the test through one of these. A
    // promise can be set only once, so each serves a single call.
    std::promise<std::function<void()>> released, cancelled;
    server.Handle<v1::GetNowRequest, v1::GetNowResponse>(
        "a.B", "Hold", [&](const auto&, localserver::Call& call) {
            (call.Header("give-up").empty() ? released : cancelled).set_value(call.Hold());
            return v1::GetNowResponse();
        });
    const auto channel = Connect(server);
    // Runs the blocking call on another thread. It refers to the context, which must therefore
    // live until the future is ready.
    const auto start = [&](grpc::ClientContext& context) {
        return std::async(std::launch::async, [&] {
            v1::GetNowResponse reply;
            return Call(*channel, context, "/a.B/Hold", v1::GetNowRequest(), reply).error_code();
        });
    };

    grpc::ClientContext patient;
    auto answered = start(patient);
    // Waits until the handler has held the answer, then calls the release function with the last
    // pair of parentheses.
    released.get_future().get()();
    EXPECT_EQ(answered.get(), grpc::OK);

    grpc::ClientContext impatient;
    impatient.AddMetadata("give-up", "1");
    auto givenUp = start(impatient);
    // Waiting for the handler first makes sure that the cancellation meets an answer that is
    // already held.
    const auto release = cancelled.get_future().get();
    impatient.TryCancel();
    EXPECT_EQ(givenUp.get(), grpc::CANCELLED);
    // A release that comes after the client has given up must do no harm.
    release();

    // `HoldNext` delays an answer whatever the handler does.
    std::promise<void> handled;
    // Replaces the handler above. This one doesn't hold its answer, so only the gate from
    // `HoldNext` can delay it.
    server.Handle<v1::GetNowRequest, v1::GetNowResponse>("a.B", "Hold",
                                                         [&](const auto&, localserver::Call&) {
                                                             handled.set_value();
                                                             return v1::GetNowResponse();
                                                         });
    // Must come before the call starts, because a call that has already taken its gate isn't
    // affected.
    const auto releaseNext = server.HoldNext("a.B", "Hold");
    grpc::ClientContext held;
    auto unanswered = start(held);
    // The handler has finished its work by now, yet the client still gets no answer and can
    // cancel.
    handled.get_future().get();
    held.TryCancel();
    EXPECT_EQ(unanswered.get(), grpc::CANCELLED);
}

/// A client that keeps a duplex stream open until three messages have come.
class Client : public grpc::ClientBidiReactor<MessageLite, MessageLite> {
public:
    explicit Client(std::shared_ptr<grpc::Channel> channel) : _stub(std::move(channel)) {
        _request.mutable_now()->set_seconds(7);
        _stub.PrepareBidiStreamingCall(&_context, "/a.B/Stream", {}, this);
        // Operations started before `StartCall` are kept until the call begins. The messages are
        // members because gRPC uses them until the operation has ended.
        StartWrite(&_request);
        StartRead(&_reply);
        StartCall();
    }
    // Can be called once, as a promise gives out a single future.
    std::vector<int64_t> Wait() { return _done.get_future().get(); }

private:
    void OnReadDone(bool ok) override {
        // A failed read means that the server has ended the stream. No further read is started, so
        // that `OnDone` can follow.
        if (!ok) return;
        // The next read overwrites `_reply`, so its value is copied first.
        _received.push_back(_reply.now().seconds());
        if (_received.size() == 3) {
            // Ends only the client's side. The server then ends the stream, which the next read
            // notices.
            StartWritesDone();
        }
        StartRead(&_reply);
    }
    void OnDone(const grpc::Status& status) override {
        EXPECT_TRUE(status.ok()) << status.error_message();
        // Must stay last, because `Wait` may return at once and the client may then be destroyed.
        _done.set_value(_received);
    }

    grpc::ClientContext _context;
    grpc::TemplatedGenericStub<MessageLite, MessageLite> _stub;
    v1::GetNowResponse _request, _reply;
    std::vector<int64_t> _received;
    std::promise<std::vector<int64_t>> _done;
};

TEST(Server, KeepsDuplexStreamsUntilTheClientEnds) {
    Server server;
    std::promise<void> ended;
    using Message = v1::GetNowResponse;
    server.HandleDuplex<Message, Message>(
        "a.B", "Stream", [&](std::shared_ptr<Stream<Message, Message>> stream) {
            // Holds a plain pointer, which is enough while the stream is kept alive elsewhere.
            const auto send = [stream = stream.get()](int64_t seconds) {
                Message message;
                message.mutable_now()->set_seconds(seconds);
                EXPECT_TRUE(stream->Send(message));
            };
            send(1);
            // `keep` owns the stream after the opening handler has returned. Without it, nothing
            // here would keep the stream for later messages.
            stream->OnMessage([=, keep = stream](const Message& message) {
                send(message.now().seconds());
                send(message.now().seconds() + 1);
            });
            stream->OnEnd([&] {
                ended.set_value();
                throw base::Exception("the disk is full");  // must not end the server
            });
        });
    Client client(Connect(server));
    // The 1 is sent on opening, before any message is handled. The client's 7 then brings 7 and 7
    // + 1 = 8.
    EXPECT_EQ(client.Wait(), (std::vector<int64_t>{1, 7, 8}));
    // Makes sure that the end handler has run, and so has thrown, before the test finishes.
    ended.get_future().get();
}

}  // namespace
}  // namespace localserver
