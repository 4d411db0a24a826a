/*
 * Accepts HTTP/1.1 connections on one thread and serves each on a thread of its own. `Accept`
 * keeps the list of connections and starts `Serve`, which splits the received bytes into requests
 * and passes them to `Answer`. That takes the response from an answerer if the path has one,
 * otherwise from memory or the folder, altered by a fault if one is set. `_lock` guards the maps,
 * the request log, the connection list and `_stopping`; it isn't held while a response is sent.
 */
#include "localserver/ContentServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <sstream>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/Text.h"
#include "base/Unhandled.h"

namespace localserver {

// `Head` lacks the blank line that ends it, `Path` still has its query, and the keys of `Headers`
// are in lower case.
struct ContentServer::Request {
    std::string Head;
    std::string Method;
    std::string Path;
    std::map<std::string, std::string> Headers;
    std::string Body;
};

/// A body in memory or, if it comes from the folder, in a file. Files aren't read into memory,
/// because slow clients could fill it.
struct ContentServer::Body {
    std::string Memory;
    std::unique_ptr<base::MappedFile> File;

    // The view is valid only while this object lives.
    std::string_view Bytes() const { return File ? File->Bytes() : Memory; }
};

namespace {

constexpr size_t LongestHead = 8 << 10;
// One client can't use up all connections.
constexpr size_t MostConnections = 512, MostPerClient = 128;
// A `recv` that gets nothing for this long fails, which also ends connections that are idle
// between two requests.
constexpr timeval Patience{.tv_sec = 30, .tv_usec = 0};
constexpr size_t KeptRequests = 10'000;

/// Returns the client's IPv4 address.
uint32_t ClientOf(int socket) {
    sockaddr_in other{};
    socklen_t size = sizeof other;
    // If this fails, the address stays 0, which isn't loopback, so `Serve` refuses uploads from
    // it.
    getpeername(socket, reinterpret_cast<sockaddr*>(&other), &size);
    return ntohl(other.sin_addr.s_addr);
}

bool SendAll(int socket, std::string_view bytes) {
    while (!bytes.empty()) {
        // `send` may take only part of the bytes. Without MSG_NOSIGNAL, writing to a closed
        // connection would raise SIGPIPE, which by default ends the process.
        const ssize_t sent = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent <= 0) return false;
        bytes.remove_prefix(sent);
    }
    return true;
}

/// Appends the next bytes received. Returns false if the client has disconnected.
bool Receive(int socket, std::string& buffer) {
    char chunk[64 * 1024];
    const ssize_t size = recv(socket, chunk, sizeof chunk, 0);
    if (size > 0) buffer.append(chunk, size);
    return size > 0;
}

// Also returns after `Patience` without a byte, or when the destructor shuts the socket down.
void WaitUntilGone(int socket) {
    std::string ignored;
    while (Receive(socket, ignored)) ignored.clear();
}

/// Returns the first and last byte of the range "bytes=FIRST-LAST", "bytes=FIRST-" or
/// "bytes=-COUNT".
std::optional<std::pair<size_t, size_t>> ParseRange(std::string_view text, size_t size) {
    constexpr std::string_view unit = "bytes=";
    const size_t dash = text.find('-');
    // The unit contains no dash, so the dash is behind it and the length below can't wrap around.
    if (!text.starts_with(unit) || dash == text.npos || size == 0) return {};
    const std::string_view first = text.substr(unit.size(), dash - unit.size());
    const std::string_view last = text.substr(dash + 1);
    const auto toNumber = [](std::string_view digits, size_t otherwise) {
        return base::ParseNumber<size_t>(digits).value_or(otherwise);
    };
    // "bytes=-3" of 10 bytes gives 7 to 9, and a larger count than 10 gives all of them.
    // "bytes=-0" gives 10 to 9, which `Answer` rejects because the first byte is behind the last.
    if (first.empty()) return {{size - std::min(toNumber(last, 0), size), size - 1}};
    // Of 10 bytes, "bytes=4-99" gives 4 to 9. A first byte that isn't a number becomes 10, so that
    // range is rejected too.
    return {{toNumber(first, size), std::min(toNumber(last, size - 1), size - 1)}};
}

}  // namespace

ContentServer::ContentServer(std::filesystem::path folder, int port, std::string address)
    : _folder(std::move(folder)), _address(std::move(address)) {
    _listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(_listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in own{};
    own.sin_family = AF_INET;
    own.sin_port = htons(port);
    // Any address but `Loopback` listens on all interfaces; the address itself is only used in
    // `Url`.
    own.sin_addr.s_addr = htonl(_address == Loopback ? INADDR_LOOPBACK : INADDR_ANY);
    socklen_t size = sizeof own;
    if (bind(_listener, reinterpret_cast<sockaddr*>(&own), size) != 0 ||
        listen(_listener, 64) != 0 ||
        getsockname(_listener, reinterpret_cast<sockaddr*>(&own), &size) != 0) {
        // The destructor doesn't run if the constructor throws.
        close(_listener);
        throw base::Exception("the content server cannot listen on port " + std::to_string(port));
    }
    // For port 0, `getsockname` has written the port that the system picked to `own`.
    _port = ntohs(own.sin_port);
    _acceptor = std::thread([this] { Accept(); });
}

// Shutting the sockets down wakes the threads that are blocked on them. They are joined without
// the lock, because they take it in `Answer`. Once the acceptor has ended, nothing else changes
// `_connections`. Each socket is closed after its thread has ended, so that its number can't be
// reused while the thread still needs it.
ContentServer::~ContentServer() {
    {
        const std::lock_guard lock(_lock);
        _stopping = true;
        for (Connection& connection : _connections) shutdown(connection.Socket, SHUT_RDWR);
    }
    shutdown(_listener, SHUT_RDWR);
    _acceptor.join();
    for (Connection& connection : _connections) {
        connection.Thread.join();
        close(connection.Socket);
    }
    close(_listener);
}

std::string ContentServer::Url(const std::string& path) const {
    return "http://" + _address + ":" + std::to_string(_port) + path;
}

void ContentServer::Put(const std::string& path, std::string body) {
    const std::lock_guard lock(_lock);
    _bodies[path] = std::move(body);
}

std::optional<std::string> ContentServer::Get(const std::string& path) const {
    const std::lock_guard lock(_lock);
    const auto found = _bodies.find(path);
    if (found == _bodies.end()) return {};
    return found->second;
}

void ContentServer::SetAnswer(const std::string& path, Answerer answerer) {
    const std::lock_guard lock(_lock);
    _answerers[path] = std::move(answerer);
}

void ContentServer::SetFault(const std::string& path, Fault fault, int times) {
    const std::lock_guard lock(_lock);
    _faults[path] = {fault, times};
}

// Counts the request: with a count of 2, the next two calls return the fault and later ones
// `None`. A negative count never changes.
Fault ContentServer::TakeFault(const std::string& path) {
    const std::lock_guard lock(_lock);
    const auto found = _faults.find(path);
    if (found == _faults.end() || found->second.second == 0) return Fault::None;
    if (found->second.second > 0) --found->second.second;
    return found->second.first;
}

std::vector<std::string> ContentServer::Requests() const {
    const std::lock_guard lock(_lock);
    return {_requests.begin(), _requests.end()};
}

void ContentServer::Accept() {
    while (true) {
        const int socket = accept4(_listener, nullptr, nullptr, SOCK_CLOEXEC);
        // Taken only after `accept4`, which can block for long. The destructor sets `_stopping`
        // under the same lock, so no connection can join the list after those in it have been shut
        // down.
        const std::lock_guard lock(_lock);
        if (_stopping) {
            if (socket >= 0) close(socket);
            return;
        }
        if (socket < 0) continue;
        // `Answer` sends head and body separately. Without this, a small body could be held back
        // until the client has acknowledged the head.
        const int yes = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);

        // Finished connections are removed before the limits are checked, so they don't count.
        // Joining under the lock can't deadlock, because a thread sets `Done` last, when it no
        // longer needs the lock.
        std::erase_if(_connections, [](Connection& connection) {
            if (!connection.Done) return false;
            connection.Thread.join();
            close(connection.Socket);
            return true;
        });
        const uint32_t client = ClientOf(socket);
        const auto present = std::ranges::count(_connections, client, &Connection::Client);
        if (_connections.size() == MostConnections || present == MostPerClient) {
            close(socket);
            continue;
        }
        // Don't wait forever for a client that has lost its network.
        setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &Patience, sizeof Patience);
        setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &Patience, sizeof Patience);
        // A list doesn't move its elements, so the thread can use this reference until it has been
        // joined.
        Connection& connection = _connections.emplace_back();
        connection.Socket = socket;
        connection.Client = client;
        connection.Thread = std::thread([this, &connection] {
            try {
                Serve(connection.Socket);
            } catch (...) {
                base::ReportUnhandled(std::current_exception(), "the content server");
            }
            // Lets the client see the end at once, since `close` waits for the next connection or
            // the destructor.
            shutdown(connection.Socket, SHUT_RDWR);
            connection.Done = true;
        });
    }
}

void ContentServer::Serve(int socket) {
    std::string buffer;
    while (true) {
        size_t end;
        while ((end = buffer.find("\r\n\r\n")) == buffer.npos) {
            if (buffer.size() > LongestHead || !Receive(socket, buffer)) return;
        }
        // One `Receive` can bring 64 KB, so even a complete head may be too long.
        if (end > LongestHead) return;

        Request request;
        request.Head = buffer.substr(0, end);
        // What follows the head stays in the buffer: it's the body or already the next request.
        buffer.erase(0, end + 4);
        std::istringstream lines(request.Head);
        std::string line;
        lines >> request.Method >> request.Path;
        std::getline(lines, line);
        while (std::getline(lines, line)) {
            const size_t colon = line.find(':');
            if (colon == line.npos) return;
            // Found before the line loses its '\r'. For "A: \r" this is 3, the '\r' itself; then
            // the line has only 3 characters, so the value is empty.
            const size_t value = line.find_first_not_of(' ', colon + 1);
            if (line.ends_with('\r')) line.pop_back();
            request.Headers[base::ToLowerAscii(line.substr(0, colon))] =
                value < line.size() ? line.substr(value) : "";
        }

        const size_t size =
            base::ParseNumber<size_t>(request.Headers["content-length"]).value_or(0);
        const bool isDownload = request.Method == "GET" || request.Method == "HEAD";
        // Refused before "100 Continue", so that a waiting client doesn't send its body. The
        // connection must close, since an unread body would be taken for the next request.
        if ((!isDownload || size > 0) && ClientOf(socket) != INADDR_LOOPBACK) {
            SendAll(socket, "HTTP/1.1 403 Forbidden\r\nContent-Length: 0\r\n\r\n");
            return;
        }
        if (base::ToLowerAscii(request.Headers["expect"]) == "100-continue") {
            SendAll(socket, "HTTP/1.1 100 Continue\r\n\r\n");
        }
        while (buffer.size() < size) {
            if (!Receive(socket, buffer)) return;
        }
        request.Body = buffer.substr(0, size);
        buffer.erase(0, size);
        if (!Answer(socket, request)) return;
    }
}

/// Returns false if the connection should be closed.
bool ContentServer::Answer(int socket, const Request& request) {
    const std::string path = request.Path.substr(0, request.Path.find('?'));
    Answerer answerer;
    {
        const std::lock_guard lock(_lock);
        if (_requests.size() == KeptRequests) _requests.pop_front();
        _requests.push_back(request.Head);
        if (const auto found = _answerers.find(path); found != _answerers.end()) {
            // Copied so that it runs without the lock: it may take long or call methods of this
            // server, which take the lock themselves.
            answerer = found->second;
        }
    }
    if (answerer) {
        const auto [status, answer] = answerer(request.Body);
        return SendAll(socket, "HTTP/1.1 " + std::to_string(status) +
                                   " Answer\r\nContent-Length: " + std::to_string(answer.size()) +
                                   "\r\n\r\n" + answer);
    }
    // Requests with an answerer don't use up faults, but HEAD and range requests do.
    const Fault fault = TakeFault(path);
    const bool upload = request.Method == "PUT" || request.Method == "POST";

    std::unique_ptr<Body> found;
    if (upload) {
        // An upload with a fault isn't stored. The response to an upload has an empty body.
        if (fault == Fault::None) Put(path, request.Body);
        found = std::make_unique<Body>();
    } else {
        found = Find(path);
    }
    if (!found || fault == Fault::NotFound) {
        return SendAll(socket, "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
    }

    std::string_view body = found->Bytes();
    std::string status = "200 OK";
    std::string headers = "Accept-Ranges: bytes\r\n";
    const auto range = request.Headers.find("range");
    if (range != request.Headers.end() && !upload) {
        const size_t whole = body.size();
        const auto span = ParseRange(range->second, whole);
        if (!span || span->first > span->second) {
            return SendAll(socket, "HTTP/1.1 416 Range Not Satisfiable\r\nContent-Range: bytes */" +
                                       std::to_string(whole) + "\r\nContent-Length: 0\r\n\r\n");
        }
        // For "bytes=10-19" of 100 bytes, the header says "10-19/100" and the body has 19 - 10 + 1
        // = 10 bytes.
        status = "206 Partial Content";
        headers += "Content-Range: bytes " + std::to_string(span->first) + "-" +
                   std::to_string(span->second) + "/" + std::to_string(whole) + "\r\n";
        body = body.substr(span->first, span->second - span->first + 1);
    }
    const std::string head = "HTTP/1.1 " + status + "\r\n" + headers +
                             "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n";
    if (!SendAll(socket, head)) return false;
    // HEAD gets the length that GET would get. `Cut` and `Stall` don't change its response.
    if (request.Method == "HEAD") return true;
    if (fault == Fault::None) return SendAll(socket, body);

    // The head has announced the full length, so the client can tell that bytes are missing: of 10
    // it gets 5.
    SendAll(socket, body.substr(0, body.size() / 2));
    if (fault == Fault::Stall) WaitUntilGone(socket);
    return false;
}

/// Returns null if there is nothing at this path.
std::unique_ptr<ContentServer::Body> ContentServer::Find(const std::string& path) const {
    auto body = std::make_unique<Body>();
    // Memory comes first, so a stored body hides a file with the same path.
    if (auto memory = Get(path)) {
        body->Memory = *std::move(memory);
        return body;
    }
    // With an empty folder, the path would be looked up in the working directory. ".." could lead
    // out of the folder and is refused even within a file name.
    if (_folder.empty() || path.find("..") != path.npos) return nullptr;
    // An absolute path would replace the folder.
    const auto file = _folder / std::filesystem::path(path).relative_path();
    std::error_code invalidPath;
    // With an error code, this returns false for an unusable path instead of throwing, so the
    // client gets a 404, as it does for a folder.
    if (!std::filesystem::is_regular_file(file, invalidPath)) return nullptr;
    body->File = std::make_unique<base::MappedFile>(file);
    return body;
}

}  // namespace localserver
