/*
 * Reads player profiles from the loosely typed details that the server sends. Each lookup
 * tolerates a missing key or a value of another kind, so a malformed profile yields empty texts or
 * unchanged fields instead of an error. `Map` starts from a fresh object, whereas
 * `FromPlayerProfile` updates an existing one: it reads the game's own values and then leaves the
 * common ones to the base.
 */
#include "pursuits/username/TrovPlayerProfile.h"

#include <google/protobuf/struct.pb.h>

#include "economy/brokerage/BrokerageEntry.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace pursuits {

namespace {

using google::protobuf::Struct;
using google::protobuf::Value;

/// Returns a value without a kind if the key is missing.
const Value& Find(const Struct& details, const char* key) {
    const auto found = details.fields().find(key);
    // The default instance lives as long as the program, so a reference to it can be returned. A
    // found value lives only as long as the details.
    return found == details.fields().end() ? Value::default_instance() : found->second;
}

const std::string& Text(const Struct& details, const char* key) {
    // Protobuf returns an empty text for a value of another kind, so the number 5 as a name reads
    // as no name.
    return Find(details, key).string_value();
}

void ReadFlag(const Struct& details, const char* key, bool& flag) {
    const Value& value = Find(details, key);
    if (value.has_bool_value()) flag = value.bool_value();
}

}  // namespace

void UsernamePlayerProfile::FromPlayerProfile(const PlayerProfile& profile) {
    const Struct& details = profile.details();
    PlayerID = profile.entity_i_d();
    Name = Text(details, "name");
    Tag = Text(details, "tag");
    Username = Name + Tag;
    DisplayName = Text(details, "displayName");
    if (DisplayName.empty()) DisplayName = Username;
    ProfileImage = Text(details, "image");
    // The other fields are overwritten, but old decorations would remain in an object that is
    // filled again.
    Decorations.clear();
    // If the decorations are missing or aren't a struct, this is an empty struct and the loop
    // doesn't run.
    for (const auto& [key, value] : Find(details, "decorations").struct_value().fields()) {
        // A value has one kind at a time, so at most one of these lines applies. Nulls, lists and
        // nested structs are left out.
        if (value.has_string_value()) Decorations[key] = value.string_value();
        if (value.has_number_value()) Decorations[key] = value.number_value();
        if (value.has_bool_value()) Decorations[key] = value.bool_value();
    }
}

TrovPlayerProfile TrovPlayerProfile::Map(const PlayerProfile& profile) {
    TrovPlayerProfile typed;
    typed.FromPlayerProfile(profile);
    return typed;
}

void TrovPlayerProfile::FromPlayerProfile(const PlayerProfile& profile) {
    const Struct& details = profile.details();
    const Value& level = Find(details, "xp_level");
    // Fractions are dropped and large numbers are capped: 7.9 becomes 7, and 1e99 becomes
    // 2147483647.
    if (level.has_number_value()) Level = economy::WholeQuantity(level.number_value());
    ReadFlag(details, "block_incoming_requests", BlocksIncomingRequests);
    ReadFlag(details, "blocked", Blocked);
    UsernamePlayerProfile::FromPlayerProfile(profile);
}

std::string TrovPlayerProfile::Frame() const {
    const auto found = Decorations.find("frame");
    // Null also if the frame is a number or a flag, which then counts as no frame.
    const auto* const frame =
        found == Decorations.end() ? nullptr : std::get_if<std::string>(&found->second);
    return frame ? *frame : "";
}

}  // namespace pursuits
