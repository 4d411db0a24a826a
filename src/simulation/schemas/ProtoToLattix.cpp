/*
 * Copies the fields of a protobuf message to the fields of an asset object with the corresponding
 * names. `Convert` walks through the message's fields, finds each target by name and lets `Copy`
 * read the value, which an `Assignment` writes if the types agree. A value that can't be held is
 * an error, while an unsupported kind of field is only logged.
 */
#include "simulation/schemas/ProtoToLattix.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "lattix/assets/core/common/lattix.pb.h"
#include "platform/assets/Fixed.h"
#include "zek/assets/fixedpoint/common/q4816.pb.h"

namespace simulation::ProtoToLattix {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using Kinds = base::TypeInfo::Kinds;

namespace {

/// Returns the name of the corresponding field: "entity_i_d" becomes "EntityID".
std::string PropertyName(const std::string& fieldName) {
    // Underscores are dropped and the character after one is capitalised, so "max_script_depth"
    // becomes "MaxScriptDepth". Other characters stay as they are.
    std::string name;
    bool isStart = true;
    for (const char c : fieldName) {
        if (c != '_') name += isStart ? static_cast<char>(std::toupper(c)) : c;
        isStart = c == '_';
    }
    return name;
}

/// Copies one value to a field. `Take` returns false if the field can't hold the value.
class Assignment {
public:
    // Keeps a reference to the field's type and a pointer into the target, so both must outlive
    // this object.
    Assignment(const base::Field& field, void* target)
        : _type(*field.Type), _value(field.In(target)) {}

    bool Take(bool value) { return _type.Kind == Kinds::Bool && Write(value); }
    template <std::integral I>
    bool Take(I value) {
        // Decided by type, not by value. An `int64_t` never fits a 4-byte field, even if it is 5.
        // A `uint32_t` fits a signed field only if that is larger: 8 bytes will do, 4 won't. A
        // signed value never fits an unsigned field.
        const bool fits = _type.IsSigned == std::is_signed_v<I>
                              ? _type.Size >= sizeof(I)
                              : _type.IsSigned && _type.Size > sizeof(I);
        if (_type.Kind != Kinds::Integer || !fits) return false;
        // A `uint64_t` beyond the signed range becomes negative here but keeps its bits: the
        // largest one is passed as -1.
        _type.SetInteger(_value, static_cast<int64_t>(value));
        return true;
    }
    bool Take(const std::string& value) {
        return _type.Kind == Kinds::Text && _type.SetText(_value, value);
    }
    bool Take(FP value) { return _type.Kind == Kinds::Fixed && Write(value); }

private:
    // The cast is unchecked, so callers must compare the field's kind with `T` first. The result
    // is always true, which lets the call follow that check in one expression.
    template <class T>
    bool Write(const T& value) {
        *static_cast<T*>(_value) = value;
        return true;
    }

    const base::TypeInfo& _type;
    void* const _value;
};

// `DoesNotFit` makes `Convert` throw, while `Unsupported` leaves the field unchanged and is
// logged.
enum class Outcome { Done, DoesNotFit, Unsupported };

Outcome Copy(const Message& message, const FieldDescriptor& field, Assignment target) {
    const auto done = [](bool fits) { return fits ? Outcome::Done : Outcome::DoesNotFit; };
    // Must come before the getters below, which protobuf allows only for singular fields.
    if (field.is_repeated()) return Outcome::Unsupported;
    const google::protobuf::Reflection& from = *message.GetReflection();
    // For an unset scalar the getters return its protobuf default, such as 0, and that replaces
    // the value the target had.
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_BOOL:
            return done(target.Take(from.GetBool(message, &field)));
        case FieldDescriptor::CPPTYPE_INT32:
            return done(target.Take(from.GetInt32(message, &field)));
        case FieldDescriptor::CPPTYPE_UINT32:
            return done(target.Take(from.GetUInt32(message, &field)));
        case FieldDescriptor::CPPTYPE_INT64:
            return done(target.Take(from.GetInt64(message, &field)));
        case FieldDescriptor::CPPTYPE_UINT64:
            return done(target.Take(from.GetUInt64(message, &field)));
        case FieldDescriptor::CPPTYPE_STRING:
            // Protobuf reports bytes fields as strings too, so only the declared type tells them
            // apart.
            if (field.type() == FieldDescriptor::TYPE_BYTES) return Outcome::Unsupported;
            return done(target.Take(from.GetString(message, &field)));
        case FieldDescriptor::CPPTYPE_MESSAGE: {
            using zek::assets::fixedpoint::common::Fixed;
            const bool isFixed = field.message_type() == Fixed::descriptor();
            // An unset fixed-point message isn't read as zero, so the target keeps its value.
            if (!isFixed || !from.HasField(message, &field)) return Outcome::Unsupported;
            return done(
                target.Take(ToFP(static_cast<const Fixed&>(from.GetMessage(message, &field)))));
        }
        // Floating-point numbers and enums end up here.
        default:
            return Outcome::Unsupported;
    }
}

}  // namespace

void Convert(const Message& message, AssetObject& target, const Log& log) {
    using lattix::assets::core::common::AssetObjectIdentifier;
    const google::protobuf::Descriptor& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor& field = *type.field(i);
        const std::string name = PropertyName(field.name());
        // `message_type()` is null for a field that isn't a message, so the comparison also rules
        // out scalars called "Identifier".
        if (name == "Identifier" && field.message_type() == AssetObjectIdentifier::descriptor() &&
            message.GetReflection()->HasField(message, &field)) {
            const auto& identifier = static_cast<const AssetObjectIdentifier&>(
                message.GetReflection()->GetMessage(message, &field));
            target.Guid = {identifier.guid()};
            target.Path = identifier.path();
            continue;
        }
        const base::Field* const slot = base::FindField(target.Class(), name);
        // Fields without a counterpart are skipped silently. An identifier that wasn't handled
        // above goes on, so that it gets logged.
        if (!slot && name != "Identifier") continue;
        const Outcome outcome =
            slot ? Copy(message, field, Assignment(*slot, &target)) : Outcome::Unsupported;
        if (outcome == Outcome::DoesNotFit) {
            // Fields that were copied before this one keep their new values, so the target may be
            // partly filled.
            throw base::ArgumentError(name + " can't hold the value of " + type.name());
        }
        if (outcome == Outcome::Unsupported && log) {
            log(base::CompositeFormat(
                "Property {0} of type {1} from {2}", name,
                std::string(field.message_type() ? field.message_type()->name()
                                                 : field.type_name()),
                type.name()));
        }
    }
}

}  // namespace simulation::ProtoToLattix
