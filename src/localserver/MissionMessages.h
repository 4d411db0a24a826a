#pragma once

#include <google/protobuf/message.h>

#include <algorithm>
#include <optional>
#include <string>

#include "localserver/Stream.h"
#include "zek/assets/proto2any/common/any.pb.h"

/// What the parts of `MissionsService` share.
namespace localserver {

inline constexpr const char* MissionServiceName =
    "missions.services.missions.game.v1.MissionService";

inline zek::assets::proto2any::common::Any PackAny(const google::protobuf::Message& message) {
    zek::assets::proto2any::common::Any any;
    any.set_type_url_any("type.googleapis.com/" + message.GetTypeName());
    any.set_value(message.SerializeAsString());
    return any;
}

/// For what definitions hold, which name their types; clients only hash them. None for another
/// type.
template <class T>
std::optional<T> UnpackAny(const zek::assets::proto2any::common::Any& any) {
    if (!any.type_url_any().ends_with("/" + T::descriptor()->full_name())) return std::nullopt;
    return Parse<T>(any.value());
}

template <class List>
bool Has(const List& ids, const std::string& id) {
    return std::ranges::find(ids, id) != ids.end();
}

template <class List>
void AddOnce(List& ids, const std::string& id) {
    if (!Has(ids, id)) *ids.Add() = id;
}

}  // namespace localserver
