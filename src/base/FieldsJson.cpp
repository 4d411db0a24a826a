/*
 * Converts between C++ values and JSON, guided by a TypeInfo that describes the value behind an
 * untyped pointer. Reading and writing both switch on the kind and recurse into record members,
 * list elements and the contents of optionals. While reading, one Reader carries the hook and the
 * path of the current value, with which its error messages begin. Values are set in place as the
 * JSON is walked, so an exception leaves the parts already read changed. The writer uses forms
 * that the reader takes back: enumeration names or numbers, null for an empty optional, and
 * "class" for objects.
 */
#include "base/FieldsJson.h"

#include <limits>

#include "base/Exception.h"
#include "base/FP.h"
#include "base/Json.h"

namespace base {

namespace {

using Kinds = TypeInfo::Kinds;

/// Reads a value and keeps track of the current location for error messages.
class Reader {
public:
    // Keeps only a reference, so the hook must outlive the reader. ReadJson ensures this by using
    // a temporary reader for a single call.
    explicit Reader(const JsonHook& hook) : _hook(hook) {}

    // The hook is asked first, also for nested values, because their reads come back through here.
    // An object behind a pointer is offered twice unless the hook takes it: with the pointer's
    // type and, once created, with the type of its class.
    void Read(const Json& json, const TypeInfo& type, void* value) {
        if (_hook && _hook(type, json, value)) return;
        switch (type.Kind) {
            case Kinds::Bool:
                if (!json.is_boolean()) Fail("expected true or false");
                *static_cast<bool*>(value) = json.get<bool>();
                break;
            case Kinds::Integer:
                ReadInteger(json, type, value);
                break;
            case Kinds::Enum:
                ReadEnum(json, type, value);
                break;
            case Kinds::Fixed:
                if (!json.is_number()) Fail("expected a number");
                *static_cast<FP*>(value) = FP::FromDouble(json.get<double>());
                break;
            case Kinds::Real:
                if (!json.is_number()) Fail("expected a number");
                // The kind covers both float and double; only the size tells which one the pointer
                // refers to.
                if (type.Size == sizeof(float)) {
                    *static_cast<float*>(value) = json.get<float>();
                } else {
                    *static_cast<double*>(value) = json.get<double>();
                }
                break;
            case Kinds::Text:
                if (!json.is_string()) Fail("expected a string");
                if (!type.SetText(value, json.get_ref<const std::string&>())) FailUnknown(json);
                break;
            case Kinds::Record:
                ReadRecord(json, type, value);
                break;
            case Kinds::List:
                ReadList(json, type, value);
                break;
            case Kinds::Optional:
                ReadOptional(json, type, value);
                break;
        }
    }

private:
    void ReadInteger(const Json& json, const TypeInfo& type, void* value) {
        if (!json.is_number_integer()) Fail("expected an integer");
        // Numbers above the int64_t maximum keep their bit pattern: 18446744073709551615 goes in
        // as -1 and ToJson casts it back. The check further down would reject it as negative.
        if (json.is_number_unsigned() && type.Size == 8 && !type.IsSigned) {
            type.SetInteger(value, static_cast<int64_t>(json.get<uint64_t>()));
            return;
        }
        const auto number = json.get<int64_t>();
        type.SetInteger(value, number);
        // Reading the number back shows whether it fitted: 300 can't come back unchanged from a
        // one-byte integer. The sign needs its own test, because -1 in an eight-byte unsigned type
        // does read back as -1.
        if (type.GetInteger(value) != number || (number < 0 && !type.IsSigned)) {
            Fail("the number is out of range");
        }
    }

    void ReadEnum(const Json& json, const TypeInfo& type, void* value) {
        // A number needs no matching name here, since ToJson writes a bare number for values
        // without one.
        if (!json.is_string()) return ReadInteger(json, type, value);
        if (type.Values) {
            for (const auto& [name, number] : type.Values()) {
                if (json.get_ref<const std::string&>() == name)
                    return type.SetInteger(value, number);
            }
        }
        FailUnknown(json);
    }

    void ReadRecord(const Json& json, const TypeInfo& type, void* value) {
        if (!json.is_object()) Fail("expected an object");
        for (const auto& [name, member] : json.items()) {
            const Field* field = FindField(type, name);
            // Remembers where to cut the path again after the member. The radius of the first
            // shape is reported as "Shapes[0].Radius"; the dot is left out at the start.
            const size_t length = _place.size();
            _place += (_place.empty() ? "" : ".") + name;
            if (field) {
                Read(member, *field->Type, field->In(value));
            } else if (name != "class") {
                // "class" is passed over if no field has that name, because ReadOptional has
                // already used it to create the object.
                Fail("unknown member");
            }
            _place.resize(length);
        }
    }

    void ReadList(const Json& json, const TypeInfo& type, void* value) {
        if (!json.is_array()) Fail("expected a list");
        // Without Resize the list has a fixed length. A shorter JSON list is accepted and leaves
        // the remaining elements as they were.
        if (type.Resize) {
            type.Resize(value, json.size());
        } else if (json.size() > type.Count(value)) {
            Fail("the list is too long");
        }
        for (size_t i = 0; i < json.size(); ++i) {
            const size_t length = _place.size();
            _place += "[" + std::to_string(i) + "]";
            Read(json[i], *type.Element, type.At(value, i));
            _place.resize(length);
        }
    }

    void ReadOptional(const Json& json, const TypeInfo& type, void* value) {
        // Comes before the test for Make, so that null also empties a pointer to an object.
        if (json.is_null()) return type.Resize(value, 0);
        if (type.Make) {
            // For anything but an object, end() stands in for "not found", so both cases end in
            // the same error.
            const auto name = json.is_object() ? json.find("class") : json.end();
            if (name == json.end() || !name->is_string()) Fail("expected an object with a class");
            if (!type.Make(value, name->get_ref<const std::string&>())) {
                Fail("no class " + name->get<std::string>());
            }
            // ClassOf looks at the object itself, so this must follow Make. The same JSON is then
            // read as a record of the actual class.
            return Read(json, type.ClassOf(value), type.At(value, 0));
        }
        type.Resize(value, 1);
        Read(json, *type.Element, type.At(value, 0));
    }

    [[noreturn]] void FailUnknown(const Json& value) const {
        Fail("unknown value " + value.dump());
    }
    [[noreturn]] void Fail(const std::string& what) const {
        throw FormatError((_place.empty() ? "The value" : _place) + ": " + what);
    }

    const JsonHook& _hook;
    std::string _place;
};

}  // namespace

void ReadJson(const Json& json, const TypeInfo& type, void* value, const JsonHook& hook) {
    Reader(hook).Read(json, type, value);
}

Json ToJson(const TypeInfo& type, const void* value) {
    switch (type.Kind) {
        case Kinds::Bool:
            return *static_cast<const bool*>(value);
        case Kinds::Integer:
            if (type.Size == 8 && !type.IsSigned)
                return static_cast<uint64_t>(type.GetInteger(value));
            return type.GetInteger(value);
        case Kinds::Enum: {
            const int64_t number = type.GetInteger(value);
            if (type.Values) {
                for (const auto& each : type.Values()) {
                    // The first name wins if several share a number.
                    if (each.Value == number) return each.Name;
                }
            }
            return number;
        }
        case Kinds::Fixed:
            return static_cast<const FP*>(value)->ToDouble();
        case Kinds::Real:
            // A float is widened to double here, so 0.1f is written as 0.10000000149011612 and
            // narrows back to the same float.
            return type.Size == sizeof(float) ? *static_cast<const float*>(value)
                                              : *static_cast<const double*>(value);
        case Kinds::Text:
            return type.GetText(value);
        case Kinds::Record: {
            Json json = Json::object();
            ForEachField(type, [&](const Field& field) {
                json[field.Name] = ToJson(*field.Type, field.In(value));
            });
            return json;
        }
        case Kinds::List: {
            Json json = Json::array();
            for (size_t i = 0; i < type.Count(value); ++i) {
                // At takes a mutable pointer; the element is only read.
                json.push_back(ToJson(*type.Element, type.At(const_cast<void*>(value), i)));
            }
            return json;
        }
        case Kinds::Optional: {
            if (!type.Count(value)) return nullptr;
            const void* inner = type.At(const_cast<void*>(value), 0);
            if (!type.ClassOf) return ToJson(*type.Element, inner);
            const TypeInfo& classOf = type.ClassOf(value);
            // Goes in first so that "class" precedes the fields in the ordered JSON.
            Json json{{"class", classOf.Name}};
            json.update(ToJson(classOf, inner));
            return json;
        }
    }
    return nullptr;
}

}  // namespace base
