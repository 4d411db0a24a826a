// Tests of the HTTP client in base/. They are in this module because they need a server.
#include "base/HttpClient.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>

#include <atomic>
#include <barrier>
#include <filesystem>
#include <future>
#include <thread>

#include "base/Encoding.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "localserver/Certificates.h"
#include "localserver/ContentServer.h"
#include "localserver/Server.h"

using base::HttpFailure;
using base::SendHttp;
using localserver::ContentServer;
using localserver::Fault;

namespace {

// Returns nothing if the request succeeded. Only HttpError is translated: an exception of another
// type leaves this function and fails the test that called it.
std::optional<HttpFailure> FailureOf(const base::AnyTask& task) {
    task.Wait();
    try {
        if (task.Error()) std::rethrow_exception(task.Error());
    } catch (const base::HttpError& error) {
        return error.Failure;
    }
    return std::nullopt;
}

}  // namespace

TEST(HttpClient, GetsAndSendsBodies) {
    ContentServer server;
    // The zero byte shows that bodies aren't treated as C strings, and 0xff that they needn't be
    // valid text. With them the body has 100,002 bytes.
    const std::string body = base::FromHex("00ff") + std::string(100'000, 'x');
    server.Put("/a", body);
    EXPECT_EQ(SendHttp({.Url = server.Url("/a")}).Get().Body, body);

    for (const std::string method : {"PUT", "POST"}) {
        std::vector<int64_t> steps;
        SendHttp({.Url = server.Url("/" + method),
                  .Method = method,
                  .Headers = {{"X-Name", "value"}, {"X-Empty", ""}},
                  .Body = body,
                  .Progress =
                      [&](int64_t done, int64_t all) {
                          // The total has to be known from the first call on, not just at the end.
                          EXPECT_EQ(all, static_cast<int64_t>(body.size()));
                          steps.push_back(done);
                      }})
            .Get();
        EXPECT_EQ(server.Get("/" + method), body);
        // Progress may repeat a value but never go back, and the last call has to report the whole
        // body.
        EXPECT_TRUE(std::is_sorted(steps.begin(), steps.end()));
        EXPECT_EQ(steps.back(), static_cast<int64_t>(body.size()));
        const std::string head = server.Requests().back();
        EXPECT_NE(head.find("X-Name: value\r\n"), std::string::npos);
        // A header with an empty value must be sent rather than dropped. Only the name is
        // compared, so a space after the colon makes no difference.
        EXPECT_NE(head.find("X-Empty:"), std::string::npos);
    }
}

TEST(HttpClient, DistinguishesTypesOfFailures) {
    ContentServer server;
    server.Put("/cut", std::string(1000, 'x'));
    server.SetFault("/cut", Fault::Cut);
    EXPECT_EQ(FailureOf(SendHttp({.Url = server.Url("/cut")})), HttpFailure::BadData);
    // Nothing was stored under this path, so the server does answer, but with an error status.
    // That differs from the next case, where no server answers at all.
    EXPECT_EQ(FailureOf(SendHttp({.Url = server.Url("/none")})), HttpFailure::Status);
    EXPECT_EQ(FailureOf(SendHttp({.Url = "http://127.0.0.1:1/"})), HttpFailure::NoConnection);
    // Other URL schemes must fail. Which kind of failure is reported is left open.
    EXPECT_NE(FailureOf(SendHttp({.Url = "file:///etc/passwd"})), std::nullopt);
    // A line break in a value would let it add a header of its own. The bad header comes second,
    // so checking just the first wouldn't be enough. It is an error of the caller and therefore
    // not an HttpError.
    EXPECT_THROW(
        SendHttp({.Url = server.Url("/none"), .Headers = {{"X", "y"}, {"A", "b\r\nC: d"}}}).Get(),
        base::ArgumentError);

    const base::TestFolder folder;
    server.Put("/long", std::string(1000, 'x'));
    // The empty path keeps the reply in memory and the other one writes it to a file. The limit
    // has to work for both, and it is inclusive: 1000 bytes fail with a limit of 999 and pass with
    // 1000.
    for (const auto& file : {std::filesystem::path(), folder / "long"}) {
        EXPECT_EQ(FailureOf(SendHttp({.Url = server.Url("/long"), .File = file, .MaxBytes = 999})),
                  HttpFailure::BadData);
        EXPECT_EQ(FailureOf(SendHttp({.Url = server.Url("/long"), .File = file, .MaxBytes = 1000})),
                  std::nullopt);
    }

    server.Put("/stall", std::string(1000, 'x'));
    server.SetFault("/stall", Fault::Stall);
    // A server that stops answering counts as a missing connection, not as bad data.
    EXPECT_EQ(FailureOf(SendHttp(
                  {.Url = server.Url("/stall"), .Timeout = std::chrono::milliseconds(50)})),
              HttpFailure::NoConnection);
}

TEST(HttpClient, DownloadsFilesAtomically) {
    namespace fs = std::filesystem;
    const base::TestFolder folder;
    ContentServer server;
    server.Put("/a", std::string(300'000, 'x'));
    // The fault applies to one request, so the same URL works for the last download of this test.
    server.SetFault("/a", Fault::Cut, 1);

    EXPECT_EQ(FailureOf(SendHttp({.Url = server.Url("/a"), .File = folder / "a"})),
              HttpFailure::BadData);
    EXPECT_EQ(FailureOf(SendHttp({.Url = server.Url("/none"), .File = folder / "a"})),
              HttpFailure::Status);
    // Neither failure may leave anything behind, be it part of the file, the body of the error
    // reply or a temporary file.
    EXPECT_TRUE(fs::is_empty(folder.Path()));
    SendHttp({.Url = server.Url("/a"), .File = folder / "a"}).Get();
    EXPECT_EQ(fs::file_size(folder / "a"), 300'000u);
}

TEST(HttpClient, OpensOnlyAFewConnectionsToAServer) {
    constexpr int most = 8;
    // The counter and the barrier are declared before the server, so they are destroyed after it
    // and its answers can still use them.
    std::atomic<int> running = 0;
    std::barrier all(most);  // the server answers once it has received so many requests
    ContentServer server;
    server.SetAnswer("/a", [&](const std::string&) {
        // Fails if a ninth request arrives while eight are running. The count goes down before the
        // answer is returned, so the next request on the same connection isn't counted together
        // with the last one.
        EXPECT_LE(++running, most);
        all.arrive_and_wait();
        --running;
        return std::pair(200, std::string());
    });
    std::vector<base::Task<base::HttpReply>> requests;
    // All requests are started before any is waited for, since the barrier opens only for eight at
    // once. Their number must be a multiple of eight: 40 make five full rounds, while 41 would
    // leave the last one waiting forever.
    for (int i = 0; i < 5 * most; ++i) requests.push_back(SendHttp({.Url = server.Url("/a")}));
    for (const auto& request : requests) EXPECT_EQ(request.Get().Status, 200);
}

TEST(HttpClient, CanBeCancelled) {
    ContentServer server;
    server.Put("/a", std::string(1'000, 'x'));
    server.SetFault("/a", Fault::Stall);
    base::CancellationSource source;
    std::promise<void> begun;
    const auto request = SendHttp({.Url = server.Url("/a"),
                                   .Progress =
                                       [&, once = false](int64_t, int64_t) mutable {
                                           // Progress can be reported more than once, but setting
                                           // a promise a second time throws.
                                           if (!std::exchange(once, true)) begun.set_value();
                                       }},
                                  source.Token());
    // Waits until the transfer is under way, so that the test cancels a running request and not
    // one that hasn't begun.
    begun.get_future().wait();
    source.Cancel();
    EXPECT_THROW(request.Get(), base::CancelledError);
    // A token that is already cancelled has to stop a new request too.
    EXPECT_THROW(SendHttp({.Url = server.Url("/a")}, source.Token()).Get(), base::CancelledError);
}

TEST(HttpClient, TrustsTheCertificatesThatTheEnvironmentNames) {
    localserver::Server server;
    // The server's certificate comes from its own authority, which isn't among the usual roots, so
    // the connection is refused at first.
    EXPECT_EQ(FailureOf(base::TestConnection(server.Url())), HttpFailure::NoConnection);

    const base::TestFolder folder;
    const auto file = folder / "roots.pem";
    base::WriteFile(file, server.Authority());
    setenv("SSL_CERT_FILE", file.c_str(), 1);
    EXPECT_EQ(FailureOf(base::TestConnection(server.Url())), std::nullopt);
    // The variable belongs to the whole process and would otherwise affect the tests that run
    // later.
    unsetenv("SSL_CERT_FILE");
}

namespace {

/// Answers a single HTTPS request with a redirect.
class Redirector {
public:
    Redirector(const localserver::Certificates& certificates, std::string target)
        : _target(std::move(target)) {
        // Both PEM readers take the same four parameters, so one helper serves for the certificate
        // and the key.
        const auto read = [](const std::string& pem, auto parse) {
            const std::unique_ptr<BIO, decltype(&BIO_free)> bio(
                BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())), BIO_free);
            return parse(bio.get(), nullptr, nullptr, nullptr);
        };
        X509* const certificate = read(certificates.Server, PEM_read_bio_X509);
        EVP_PKEY* const key = read(certificates.Key, PEM_read_bio_PrivateKey);
        SSL_CTX_use_certificate(_context.get(), certificate);
        SSL_CTX_use_PrivateKey(_context.get(), key);
        // The context holds its own references to both objects, so these can be released here.
        X509_free(certificate);
        EVP_PKEY_free(key);

        _address.sin_family = AF_INET;
        _address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        // The port is still 0, which lets the system choose a free one. getsockname then reads it
        // back for Url.
        bind(_listener, reinterpret_cast<const sockaddr*>(&_address), sizeof _address);
        socklen_t size = sizeof _address;
        getsockname(_listener, reinterpret_cast<sockaddr*>(&_address), &size);
        listen(_listener, 1);
        // Started last, when the socket is listening and the address is final. A client that
        // connects before the thread reaches accept waits in the queue.
        _thread = std::thread([this] { Answer(); });
    }
    ~Redirector() {
        // Waits for the one answer. If no client ever connects, accept doesn't return and this
        // blocks, so every test has to send a request.
        _thread.join();
        close(_listener);
    }

    std::string Url() const {
        return "https://127.0.0.1:" + std::to_string(ntohs(_address.sin_port)) + "/";
    }

private:
    void Answer() {
        const int client = accept(_listener, nullptr, nullptr);
        const std::unique_ptr<SSL, decltype(&SSL_free)> tls(SSL_new(_context.get()), SSL_free);
        SSL_set_fd(tls.get(), client);
        char request[4096];
        // The request is read just to know that it has arrived. Its content isn't used.
        if (SSL_accept(tls.get()) == 1 && SSL_read(tls.get(), request, sizeof request) > 0) {
            // Status 307 tells the client to repeat the same method and body at the new address,
            // so following it would send the POST body there.
            const std::string answer =
                "HTTP/1.1 307 Moved\r\nContent-Length: 0\r\nLocation: " + _target + "\r\n\r\n";
            SSL_write(tls.get(), answer.data(), static_cast<int>(answer.size()));
            SSL_shutdown(tls.get());
        }
        close(client);
    }

    const std::string _target;
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> _context{
        SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
    const int _listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in _address{};
    std::thread _thread;
};

}  // namespace

TEST(HttpClient, DoesNotSendSecretsToPlainHttpAfterARedirect) {
    const localserver::Certificates certificates = localserver::MakeCertificates();
    const base::TestFolder folder;
    base::WriteFile(folder / "roots.pem", certificates.Authority);
    // The redirector's certificate has to be accepted, or the request would fail before it ever
    // saw the redirect.
    setenv("SSL_CERT_FILE", (folder / "roots.pem").c_str(), 1);
    ContentServer plain;
    const Redirector redirector(certificates, plain.Url("/"));
    const auto sent =
        SendHttp({.Url = redirector.Url(), .Method = "POST", .Body = "refresh_token=secret"});
    EXPECT_EQ(FailureOf(sent), HttpFailure::BadData);
    // This is the decisive check: the failure must come before the plain server receives any
    // request, not after.
    EXPECT_TRUE(plain.Requests().empty());
    unsetenv("SSL_CERT_FILE");
}
