#pragma once

#include <string>

namespace localserver {

/// Identifies a method of a service; the server finds its handlers by it. The build writes the
/// methods of each schema into "<schema>.methods.h", for example
/// `BuffsServiceMethods::GetActiveBuffs`.
struct Method {
    const char* Service;  ///< including its package
    const char* Name;

    std::string Path() const { return std::string("/") + Service + "/" + Name; }
};

template <class Request, class Reply>
struct UnaryMethod : Method {};

/// A method with a stream of messages from the client, from the server or from both.
template <class In, class Out>
struct StreamMethod : Method {};

}  // namespace localserver
