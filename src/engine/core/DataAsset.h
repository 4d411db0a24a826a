#pragma once

#include "base/Fields.h"
#include "engine/core/ClassTable.h"
#include "engine/core/Object.h"

namespace engine {

/// Settings made with the content: a class lists its fields with OBJECT_FIELDS(Self, DataAsset,
/// ...) and stands in `DataAssetClasses`.
class DataAsset : public Object {
public:
    virtual const base::TypeInfo& Class() const { return *base::TypeOf<DataAsset>; }
    FIELDS(DataAsset)

    /// After its fields are set.
    virtual void AfterLoad() {}
};

using DataAssetClasses = ClassTable<DataAsset>;

}  // namespace engine
