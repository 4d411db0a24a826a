#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace base {

/// An absolute URL, split into its parts.
struct Url {
    std::string Scheme;  ///< lowercase
    std::string Host;    ///< empty for URLs without a host, such as "mailto:…"
    std::string Path;    ///< still encoded, with the leading "/"
    std::string Query;   ///< still encoded, without the "?"
    int Port = 0;        ///< the scheme's default port if none is given; 0 if unknown

    /// Returns no value if the text isn't an absolute URL.
    static std::optional<Url> Parse(std::string_view text);

    std::string PathAndQuery() const { return Query.empty() ? Path : Path + "?" + Query; }

    /// Returns the decoded query parameters by name. If a name is repeated, its first value is
    /// returned.
    std::map<std::string, std::string> Parameters() const;
};

}  // namespace base
