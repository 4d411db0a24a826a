/*
 * Declares a plain asset whose fields cover the value types of config messages, so that a
 * converted message can be checked field by field.
 */
#pragma once

#include "simulation/core/Assets.h"

namespace simulation {

/// An asset with one field of each type that can be read from config messages.
class SerializationCoverageAllTypes : public AssetObject {
public:
    bool FromBool = false;
    uint32_t FromUInt32 = 0;
    int32_t FromInt32 = 0;
    uint64_t FromUInt64 = 0;
    int64_t FromInt64 = 0;
    // In protobuf, sint32 and sfixed32 differ from int32 only in their encoding, so they share its
    // C++ type.
    int32_t FromSInt32 = 0;
    int64_t FromSInt64 = 0;
    uint32_t FromFixed32 = 0;
    uint64_t FromFixed64 = 0;
    int32_t FromSFixed32 = 0;
    int64_t FromSFixed64 = 0;
    std::string FromString;
    FP FromFP;
    FPVector2 FromFPVector2;
    FPVector3 FromFPVector3;
    FPQuaternion FromFPQuaternion;
    NullableFP FromNullableFP;
    // The macro gets the fields by name, so a new field must be added here too.
    OBJECT_FIELDS(SerializationCoverageAllTypes, AssetObject, FromBool, FromUInt32, FromInt32,
                  FromUInt64, FromInt64, FromSInt32, FromSInt64, FromFixed32, FromFixed64,
                  FromSFixed32, FromSFixed64, FromString, FromFP, FromFPVector2, FromFPVector3,
                  FromFPQuaternion, FromNullableFP)
};

}  // namespace simulation
