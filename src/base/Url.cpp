/*
 * Splits absolute URLs with libcurl and decodes their query parameters. The scheme is checked by
 * hand first, and only a text with "://" after it goes on to libcurl. The query stays encoded
 * until Parameters has split it, so an encoded "&" or "=" within a value isn't taken for a
 * separator.
 */
#include "base/Url.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/Text.h"

namespace base {
namespace {

struct Deleter {
    void operator()(CURLU* url) const { curl_url_cleanup(url); }
};

std::string Part(CURLU* url, CURLUPart part, unsigned flags = 0) {
    char* text = nullptr;
    // A part that the URL lacks makes this call fail and becomes an empty string.
    if (curl_url_get(url, part, &text, flags) != CURLUE_OK) return "";
    const std::unique_ptr<char, decltype(&curl_free)> owned(text, &curl_free);
    return text;
}

/// Returns the scheme of a URL in lowercase, or an empty string if there is none.
std::string SchemeOnly(std::string_view text) {
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    const auto scheme = text.substr(0, text.find(':'));
    const bool isScheme =
        scheme.size() < text.size() && !scheme.empty() && isLetter(scheme[0]) &&
        std::ranges::all_of(scheme, [&](char c) {
            return isLetter(c) || (c >= '0' && c <= '9') || c == '+' || c == '-' || c == '.';
        });
    return isScheme ? ToLowerAscii(scheme) : "";
}

// Falls back to the text as it stands if UnescapeQuery throws a FormatError, so that one bad
// parameter doesn't cost the others.
std::string Decoded(std::string_view text) {
    try {
        return UnescapeQuery(text);
    } catch (const FormatError&) {
        return std::string(text);
    }
}

}  // namespace

std::optional<Url> Url::Parse(std::string_view text) {
    const std::string scheme = SchemeOnly(text);
    if (scheme.empty()) return std::nullopt;
    if (!text.substr(scheme.size()).starts_with("://")) {
        // "tel:123" becomes the scheme "tel" and the path "123". A query isn't split off here but
        // stays in the path.
        return Url{scheme, "", std::string(text.substr(scheme.size() + 1)), ""};
    }
    const std::unique_ptr<CURLU, Deleter> url(curl_url());
    if (curl_url_set(url.get(), CURLUPART_URL, std::string(text).c_str(),
                     CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK) {
        return std::nullopt;
    }
    return Url{scheme, Part(url.get(), CURLUPART_HOST), Part(url.get(), CURLUPART_PATH),
               Part(url.get(), CURLUPART_QUERY),
               ParseNumber<int>(Part(url.get(), CURLUPART_PORT, CURLU_DEFAULT_PORT)).value_or(0)};
}

std::map<std::string, std::string> Url::Parameters() const {
    std::map<std::string, std::string> parameters;
    for (const auto part : Split(Query, '&')) {
        // Both positions are capped at the size: "a=1=2" gives "a" and "1=2", while "a" alone
        // gives "a" and an empty value.
        const size_t equals = std::min(part.find('='), part.size());
        const size_t value = std::min(equals + 1, part.size());
        parameters.emplace(Decoded(part.substr(0, equals)), Decoded(part.substr(value)));
    }
    return parameters;
}

}  // namespace base
