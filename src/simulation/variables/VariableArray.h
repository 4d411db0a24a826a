#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/AssetClasses.h"
#include "simulation/model/TrovVariable.h"

/// Operations on arrays of variables. Each array is an entity with a list. If the entity has a
/// `ChildComponent`, the array is destroyed together with its owner.
namespace simulation::VariableArray {

VariableArrayPtr Create(Frame& f, EntityRef owner);
/// Creates an array without an owner. It must be stored in a variable or destroyed explicitly;
/// otherwise it is never freed.
VariableArrayPtr CreateUnparented(Frame& f);
/// Creates an array that is destroyed at the end of the tick unless it is stored in a variable.
VariableArrayPtr CreateTemporary(Frame& f);
void SetOwner(Frame& f, VariableArrayPtr array, EntityRef owner);
/// Creates an array of the tags, in the order of the set. The array has no owner.
VariableArrayPtr UnparentedFrom(Frame& f, QHashSetPtr<AssetRef<Tag>> tags);

/// Returns an empty list if the array doesn't exist.
QList<TrovVariable> Resolve(const Frame& f, VariableArrayPtr array);

}  // namespace simulation::VariableArray
