#pragma once

#include "base/Fields.h"
#include "engine/core/ClassTable.h"
#include "engine/core/Object.h"

namespace engine {

/// Base class for settings that are part of the content. A derived class declares its fields with
/// OBJECT_FIELDS(Self, DataAsset, ...) and is registered in `DataAssetClasses`.
class DataAsset : public Object {
public:
    virtual const base::TypeInfo& Class() const { return *base::TypeOf<DataAsset>; }
    FIELDS(DataAsset)

    /// Called after the fields have been set.
    virtual void AfterLoad() {}
};

using DataAssetClasses = ClassTable<DataAsset>;

}  // namespace engine
