#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/UtcTime.h"

/// Finds the servers and data namespaces from which a developer can choose before a login.
namespace platform::Discovery {

/// Describes an error which means that the server is unavailable: a failed call with this gRPC code
/// and a message that matches the regular expression. An empty expression matches every message.
struct Unavailable {
    int32_t Code = 0;
    std::string Regex;
};

struct Server {
    std::string Name;
    std::string Url;
    std::vector<Unavailable> Unavailables;
};

struct NamespaceList {
    std::vector<std::string> Names;  ///< sorted
    std::string Message;             ///< describes the problem; empty if the names can be used
    std::exception_ptr Error;
};

/// Returns the data namespaces of a server. If `updatedSince` is given, returns only those with
/// newer data. Never fails: an error is returned in the result.
base::Task<NamespaceList> GetNamespaces(std::string url, std::string signature,
                                        std::optional<base::UtcTime> updatedSince = {});

/// Returns the developers' clients that are connected to a tunnel's host, each as a server.
base::Task<std::vector<Server>> GetServers(std::string tunnelUrl);

}  // namespace platform::Discovery
