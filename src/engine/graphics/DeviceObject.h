#pragma once

#include <memory>

namespace engine {

/// What the render backend has made out of a resource. The backend makes it at the first use; it
/// goes with the resource.
struct DeviceObject {
    virtual ~DeviceObject() = default;
};

/// The backend's slot in a resource.
using DeviceObjectPtr = std::unique_ptr<DeviceObject>;

}  // namespace engine
