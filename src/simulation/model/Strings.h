#pragma once

#include "simulation/model/AssetClasses.h"

/// Named strings that code and content reference as assets.
namespace simulation {

class SimString : public AssetObject {
public:
    std::string Value;
    bool IsCodeAccessable = false;
    OBJECT_FIELDS(SimString, AssetObject, Value, IsCodeAccessable)

    /// If no value is given, the last part of the asset's path is used.
    void Loaded(AssetDatabase&) override {
        if (Value.empty()) Value = Path.substr(Path.rfind('/') + 1);
    }
};

class MiscString : public SimString {
public:
    OBJECT_FIELDS(MiscString, SimString)
};

/// The name of a bone or of another attachment point on a model.
class AttachmentName : public MiscString {
public:
    OBJECT_FIELDS(AttachmentName, MiscString)
};

class AnimString : public MiscString {
public:
    int32_t Hash = 0;
    OBJECT_FIELDS(AnimString, MiscString, Hash)
};

class PetName : public SimString {
public:
    OBJECT_FIELDS(PetName, SimString)
};

/// Identifies a level of an arena.
class Level : public AssetObject {
public:
    OBJECT_FIELDS(Level, AssetObject)
};

/// The text and sound of an affirmation banner.
class UIAffirmationData : public AssetObject {
public:
    std::string Message;
    std::string AudioEventPath;
    OBJECT_FIELDS(UIAffirmationData, AssetObject, Message, AudioEventPath)
};

}  // namespace simulation
