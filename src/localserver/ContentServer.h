#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "localserver/Certificates.h"

namespace localserver {

/// A fault that the content server simulates for a path.
enum class Fault {
    None,
    NotFound,  ///< 404, though the file is there
    Cut,       ///< closes the connection after half of the body
    Stall,     ///< sends half of the body, then nothing until the client goes away
};

/// Serves files over plain HTTP/1.1. GET and HEAD (with byte ranges) read from memory or from a
/// folder; PUT and POST store in memory and are accepted only from this machine. Thread-safe.
class ContentServer {
public:
    /// Starts serving; port 0 picks a free one. `folder` contains the files that weren't added with
    /// `Put`. Other machines can connect only if `address` is the one by which they know this
    /// machine.
    explicit ContentServer(std::filesystem::path folder = {}, int port = 0,
                           std::string address = Loopback);
    ~ContentServer();

    std::string Url(const std::string& path = "/") const;

    void Put(const std::string& path, std::string body);
    /// Returns the body stored in memory for this path, by `Put` or by a client's upload.
    std::optional<std::string> Get(const std::string& path) const;

    /// Returns the status and body of the response to a request with this body. Called on a thread
    /// of the server.
    using Answerer = std::function<std::pair<int, std::string>(const std::string& body)>;
    void SetAnswer(const std::string& path, Answerer answerer);

    /// Applies the fault to the next `times` requests for the path, or to all if negative.
    void SetFault(const std::string& path, Fault fault, int times = -1);
    /// Returns the heads of the latest requests, oldest first.
    std::vector<std::string> Requests() const;

private:
    struct Request;
    struct Body;
    struct Connection {
        int Socket;
        uint32_t Client;  ///< the IPv4 address
        std::thread Thread;
        std::atomic<bool> Done = false;
    };

    void Accept();
    void Serve(int socket);
    bool Answer(int socket, const Request& request);
    std::unique_ptr<Body> Find(const std::string& path) const;
    Fault TakeFault(const std::string& path);

    const std::filesystem::path _folder;
    const std::string _address;
    int _listener = -1;
    int _port = 0;
    mutable std::mutex _lock;
    std::map<std::string, std::string> _bodies;
    std::map<std::string, Answerer> _answerers;
    std::map<std::string, std::pair<Fault, int>> _faults;
    std::deque<std::string> _requests;
    std::list<Connection> _connections;
    bool _stopping = false;
    std::thread _acceptor;
};

}  // namespace localserver
