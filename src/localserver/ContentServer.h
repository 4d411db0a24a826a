#pragma once

#include <atomic>
#include <deque>
#include <filesystem>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "localserver/Certificates.h"

namespace localserver {

/// How the content server treats requests for a path.
enum class Fault {
    None,
    NotFound,  ///< 404, though the file is there
    Cut,       ///< closes the connection after half of the body
    Stall,     ///< sends half of the body, then nothing until the client goes away
};

/// Serves files over plain HTTP/1.1: GET and HEAD with byte ranges, from memory or
/// from a folder, and PUT and POST, which store into the memory and are for this machine only.
/// Operations may be called from any thread.
class ContentServer {
public:
    /// Serves from now on; port 0 picks a free one. `folder` holds the files that nobody put. Other
    /// machines reach it only if it is given the address by which they know this one.
    explicit ContentServer(std::filesystem::path folder = {}, int port = 0,
                           std::string address = Loopback);
    ~ContentServer();

    std::string Url(const std::string& path = "/") const;

    void Put(const std::string& path, std::string body);
    /// The body of a path in memory, what a client uploaded included.
    std::optional<std::string> Get(const std::string& path) const;

    /// Answers requests for the path with a status and a body, made from the request's body on a
    /// thread of the server.
    using Answerer = std::function<std::pair<int, std::string>(const std::string& body)>;
    void SetAnswer(const std::string& path, Answerer answerer);

    /// The next `times` requests for the path meet the fault; a negative number means all.
    void SetFault(const std::string& path, Fault fault, int times = -1);
    /// The heads of the latest requests, in order of arrival.
    std::vector<std::string> Requests() const;

private:
    struct Request;
    struct Connection {
        int Socket;
        std::thread Thread;
        std::atomic<bool> Done = false;
    };

    void Accept();
    void Serve(int socket);
    bool Answer(int socket, const Request& request);
    std::optional<std::string> Find(const std::string& path) const;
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
