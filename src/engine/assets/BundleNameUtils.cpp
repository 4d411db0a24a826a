/*
 * Cuts names, groups and path segments out of bundle URLs by plain text search, without decoding
 * escapes or asking the catalog. DisplayName strips the folders and passes the rest to
 * ShortenBundleHash, and GroupKey is meant for the result. The functions keep no state and return
 * copies, so the views they work on needn't outlive a call.
 */
#include "engine/assets/BundleNameUtils.h"

#include <algorithm>

namespace engine {
namespace {

constexpr std::string_view VexaBadgeMarker = "release_by_badge/";
constexpr std::string_view VexaEnvironmentMarker = "environments/";
constexpr std::string_view Extension = ".bundle";

// Without a slash, rfind returns npos, and adding 1 wraps around to 0, so the whole text is
// returned.
std::string_view AfterLastSlash(std::string_view text) { return text.substr(text.rfind('/') + 1); }

// The segment ends at the next slash or at the end of the text: "x/environments/beta/a.bundle"
// gives "beta".
std::optional<std::string> SegmentAfter(std::string_view marker, std::string_view id) {
    const size_t found = id.find(marker);
    if (found == id.npos) return std::nullopt;
    const std::string_view rest = id.substr(found + marker.size());
    return std::string(rest.substr(0, rest.find('/')));
}

bool IsHexDigit(char c) {
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F');
}

}  // namespace

std::string BundleNameUtils::DisplayName(const AssetLocation& bundle) {
    constexpr std::string_view query = "?path=";
    std::string_view name = bundle.InternalId;
    if (const size_t found = name.find(query); found != name.npos) {
        name.remove_prefix(found + query.size());
    }
    name = AfterLastSlash(name);
    // An id that ends in a slash leaves no name, so the first key stands in.
    return name.empty() ? bundle.PrimaryKey() : ShortenBundleHash(name);
}

std::string BundleNameUtils::ShortenBundleHash(std::string_view fileName) {
    if (!fileName.ends_with(Extension)) return std::string(fileName);
    const std::string_view stem = fileName.substr(0, fileName.size() - Extension.size());
    const size_t hashStart = stem.rfind('_') + 1;
    const std::string_view hash = stem.substr(hashStart);
    // hashStart is 0 if the stem has no underscore. A hash of 7 digits has been shortened already
    // and stays as it is, so shortening twice does no harm.
    if (hashStart == 0 || hash.size() < 8 || !std::all_of(hash.begin(), hash.end(), IsHexDigit)) {
        return std::string(fileName);
    }
    return std::string(stem.substr(0, hashStart + 7)).append(Extension);
}

std::string BundleNameUtils::GroupKey(std::string_view displayName) {
    size_t end = displayName.npos;
    for (const char* marker : {"_assets_", "_scenes_"}) {
        const size_t found = displayName.find(marker);
        // A marker at the very start would make an empty group, so it is ignored. Of the two
        // markers the earlier one counts, and npos never lowers the minimum.
        if (found != 0) end = std::min(end, found);
    }
    return end == displayName.npos ? "(ungrouped)" : std::string(displayName.substr(0, end));
}

// Unlike DisplayName, this keeps folders and accepts the parameter anywhere in the query:
// "get?v=2&path=/a/b.bundle&x=1" gives "a/b.bundle".
std::string BundleNameUtils::RequestFileName(std::string_view url) {
    constexpr std::string_view parameter = "path=";
    const size_t query = url.find('?');
    const size_t found = query == url.npos ? url.npos : url.find(parameter, query + 1);
    if (found == url.npos) return std::string(AfterLastSlash(url));
    std::string_view path = url.substr(found + parameter.size());
    path = path.substr(0, path.find('&'));
    // If the path is empty or has only slashes, find_first_not_of returns npos. The minimum turns
    // that into an empty result, where substr would throw.
    return std::string(path.substr(std::min(path.find_first_not_of('/'), path.size())));
}

std::optional<std::string> BundleNameUtils::TryGetBadge(const AssetLocation& bundle) {
    return SegmentAfter(VexaBadgeMarker, bundle.InternalId);
}

std::optional<std::string> BundleNameUtils::TryGetEnvironment(const AssetLocation& bundle) {
    return SegmentAfter(VexaEnvironmentMarker, bundle.InternalId);
}

}  // namespace engine
