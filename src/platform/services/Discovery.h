#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/UtcTime.h"

/// Finds the servers and data that a developer may choose before a login.
namespace platform::Discovery {

/// A failed call with this gRPC code, and a message that the expression finds, means that the
/// server isn't available. An empty expression finds all.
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
    std::string Message;             ///< what is wrong; empty when the names can be used
    std::exception_ptr Error;
};

/// The data namespaces of a server, if `updatedSince` is given only those with newer data. Never
/// fails.
base::Task<NamespaceList> GetNamespaces(std::string url, std::string signature,
                                        std::optional<base::UtcTime> updatedSince = {});

/// The developers' clients that are connected to a tunnel's host, each as a server.
base::Task<std::vector<Server>> GetServers(std::string tunnelUrl);

}  // namespace platform::Discovery
