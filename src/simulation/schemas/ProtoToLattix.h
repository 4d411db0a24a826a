#pragma once

#include <google/protobuf/message.h>

#include <functional>
#include <memory>
#include <string>

#include "simulation/core/Assets.h"

/// Makes the simulation's assets out of config messages.
namespace simulation::ProtoToLattix {

using Log = std::function<void(const std::string&)>;

/// Copies truth values, whole numbers, texts, fixed-point numbers and the asset's identity into the
/// fields of the same name ("from_u_int32" into `FromUInt32`). What has another type or isn't set
/// is left out and, with a `log`, told. A field that can't hold its value is an error.
void Convert(const google::protobuf::Message& message, AssetObject& target, const Log& log = {});

/// Null for null.
template <class T>
std::unique_ptr<T> ConvertProtoToLattix(const google::protobuf::Message* message,
                                        const Log& log = {}) {
    if (!message) return nullptr;
    auto target = std::make_unique<T>();
    Convert(*message, *target, log);
    return target;
}

}  // namespace simulation::ProtoToLattix
