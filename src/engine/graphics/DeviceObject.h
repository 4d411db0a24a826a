#pragma once

#include <memory>

namespace engine {

/// The device's version of a resource. The render backend creates it when the resource is first
/// used, and it is destroyed with the resource.
struct DeviceObject {
    virtual ~DeviceObject() = default;
};

/// Where a resource keeps the backend's object.
using DeviceObjectPtr = std::unique_ptr<DeviceObject>;

}  // namespace engine
