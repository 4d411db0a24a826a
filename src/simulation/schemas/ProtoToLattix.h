#pragma once

#include <google/protobuf/message.h>

#include <functional>
#include <memory>
#include <string>

#include "simulation/core/Assets.h"

/// Creates assets of the simulation from config messages.
namespace simulation::ProtoToLattix {

using Log = std::function<void(const std::string&)>;

/// Copies booleans, integers, strings, fixed-point numbers and the asset's identity to the fields
/// of the same name ("from_u_int32" to `FromUInt32`). Values that have another type or aren't set
/// are skipped and reported to `log`, if there is one. Throws if a field can't hold its value.
void Convert(const google::protobuf::Message& message, AssetObject& target, const Log& log = {});

/// Returns null if the message is null.
template <class T>
std::unique_ptr<T> ConvertProtoToLattix(const google::protobuf::Message* message,
                                        const Log& log = {}) {
    if (!message) return nullptr;
    auto target = std::make_unique<T>();
    Convert(*message, *target, log);
    return target;
}

}  // namespace simulation::ProtoToLattix
