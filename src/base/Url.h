#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace base {

/// An absolute address, taken apart.
struct Url {
    std::string Scheme;  ///< in lower case
    std::string Host;    ///< empty for an address without one, such as "mailto:…"
    std::string Path;    ///< as it stands there, with the "/" in front
    std::string Query;   ///< as it stands there, without the "?"
    int Port = 0;        ///< that of the scheme where none stands there; 0 if nobody knows it

    /// None for what isn't an absolute address.
    static std::optional<Url> Parse(std::string_view text);

    std::string PathAndQuery() const { return Query.empty() ? Path : Path + "?" + Query; }

    /// What the query says by names, decoded. Of equal names the first counts.
    std::map<std::string, std::string> Parameters() const;
};

}  // namespace base
