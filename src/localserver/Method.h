#pragma once

#include <string>

namespace localserver {

/// A method of a service, by which the server's handlers are found. The build writes those of a
/// schema into "<schema>.methods.h": `BuffsServiceMethods::GetActiveBuffs`.
struct Method {
    const char* Service;  ///< with its package
    const char* Name;

    std::string Path() const { return std::string("/") + Service + "/" + Name; }
};

template <class Request, class Reply>
struct UnaryMethod : Method {};

/// Where one of the sides, or both, send a stream of messages.
template <class In, class Out>
struct StreamMethod : Method {};

}  // namespace localserver
