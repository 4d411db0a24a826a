#pragma once

#include <google/protobuf/message.h>

#include <algorithm>
#include <optional>
#include <string>

#include "base/Fnv1a.h"
#include "localserver/Server.h"
#include "localserver/Stream.h"
#include "missions/services/missions/common/v1/errors.pb.h"
#include "zek/assets/proto2any/common/any.pb.h"

/// Helpers shared by the parts of `MissionsService`.
namespace localserver {

inline zek::assets::proto2any::common::Any PackAny(const google::protobuf::Message& message) {
    zek::assets::proto2any::common::Any any;
    any.set_type_url_any("type.googleapis.com/" + message.GetTypeName());
    any.set_value(message.SerializeAsString());
    return any;
}

/// Returns none if `any` contains another type. Definitions contain the name of their type,
/// messages from clients only its hash.
template <class T>
std::optional<T> UnpackAny(const zek::assets::proto2any::common::Any& any) {
    const std::string& name = T::descriptor()->full_name();
    if (!any.type_url_any().ends_with("/" + name) &&
        any.type_hash() != base::Fnv1a("type.googleapis.com/" + name)) {
        return std::nullopt;
    }
    return Parse<T>(any.value());
}

/// The error for steps that don't fit the state of the mission. It tells the client that it has
/// missed something and must fetch the current state.
inline Error OutOfSync(const std::string& missionID, const std::string& reason) {
    missions::services::missions::common::v1::MissionOutOfSyncError details;
    details.set_mission_i_d(missionID);
    return Error(grpc::ABORTED, reason).With(details);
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
