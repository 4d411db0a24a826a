/*
 * Converts between YAML text and values that `base::TypeInfo` describes at run time. `Read` and
 * `Write` both recurse over the type and not over the document, so they have to support the same
 * kinds and share `KeyOf` for a written value to be readable again. Reading changes the value in
 * place, so fields read before an error keep their new contents.
 */
#include "devtools/fightsim/Yaml.h"

#include <yaml-cpp/yaml.h>

#include "base/Exception.h"
#include "base/Text.h"

namespace devtools {
namespace {

using Kinds = base::TypeInfo::Kinds;

std::string KeyOf(const base::Field& field) {
    std::string key = field.Name;
    // Only the first letter changes: `MaxTicks` becomes `maxTicks`. The name must not be empty.
    key.front() = base::ToLowerAscii(key.substr(0, 1)).front();
    return key;
}

[[noreturn]] void Fail(const YAML::Mark& mark, const std::string& what) {
    // Missing nodes have no position.
    const std::string place = mark.is_null() ? "" : "line " + std::to_string(mark.line + 1) + ": ";
    throw base::FormatError(place + what);
}

/// `key` is the last key on the path to the value.
void Read(const YAML::Node& node, const base::TypeInfo& type, void* value, const std::string& key) {
    // Builds messages such as `"rounds" is "abc", but should be an integer`. Maps and lists have
    // no short text to quote, so that part is left out for them.
    const auto expect = [&](const char* what, bool isThat) {
        if (isThat) return;
        const std::string present = node.IsScalar() ? "is \"" + node.Scalar() + "\", but " : "";
        Fail(node.Mark(), "\"" + key + "\" " + present + "should be " + what);
    };
    switch (type.Kind) {
        case Kinds::Bool:
            expect("true or false", YAML::convert<bool>::decode(node, *static_cast<bool*>(value)));
            break;
        case Kinds::Integer: {
            const auto number = base::ParseNumber<int64_t>(node.IsScalar() ? node.Scalar() : "");
            // The number is stored first and then read back, which shows whether the field can
            // hold it. 300 can't come back from a field of 8 bits, so it is rejected.
            if (number) type.SetInteger(value, *number);
            expect(type.IsSigned ? "an integer" : "a non-negative integer",
                   number && type.GetInteger(value) == *number);
            break;
        }
        case Kinds::Text:
            expect("a string", node.IsScalar() || node.IsNull());
            type.SetText(value, node.IsNull() ? "" : node.Scalar());
            break;
        case Kinds::Record:
            expect("a map", node.IsMap());
            base::ForEachField(type, [&](const base::Field& field) {
                const std::string name = KeyOf(field);
                // Looking up a missing key in a const node gives a node that tests false, so
                // `Read` isn't called and the field isn't touched.
                if (const YAML::Node member = node[name]) {
                    Read(member, *field.Type, field.In(value), name);
                }
            });
            break;
        case Kinds::List:
            expect("a list", node.IsSequence() || node.IsNull());
            // The list takes the node's length, whatever it held before. Null has size 0 and so
            // empties it.
            type.Resize(value, node.size());
            for (size_t i = 0; i < node.size(); ++i) {
                // Items have no key of their own, so errors name the list's key, and the line
                // tells the items apart.
                Read(node[i], *type.Element, type.At(value, i), key);
            }
            break;
        case Kinds::Optional:
            // The element has to exist before `At(value, 0)` can be filled.
            type.Resize(value, node.IsNull() ? 0 : 1);
            if (!node.IsNull()) Read(node, *type.Element, type.At(value, 0), key);
            break;
        default:
            throw base::ArgumentError(std::string("Unsupported type in YAML: ") + key);
    }
}

void Write(YAML::Emitter& out, const base::TypeInfo& type, void* value) {
    switch (type.Kind) {
        case Kinds::Bool:
            out << *static_cast<const bool*>(value);
            break;
        case Kinds::Integer:
            out << type.GetInteger(value);
            break;
        case Kinds::Text:
            out << type.GetText(value);
            break;
        case Kinds::Record:
            out << YAML::BeginMap;
            base::ForEachField(type, [&](const base::Field& field) {
                out << YAML::Key << KeyOf(field) << YAML::Value;
                Write(out, *field.Type, field.In(value));
            });
            out << YAML::EndMap;
            break;
        case Kinds::List:
            out << YAML::BeginSeq;
            for (size_t i = 0; i < type.Count(value); ++i) {
                Write(out, *type.Element, type.At(value, i));
            }
            out << YAML::EndSeq;
            break;
        case Kinds::Optional:
            if (type.Count(value)) {
                Write(out, *type.Element, type.At(value, 0));
            } else {
                // `Read` turns an explicit null back into an empty optional. Without the key, it
                // would leave the field's old value.
                out << YAML::Null;
            }
            break;
        default:
            throw base::ArgumentError("Unsupported type for YAML");
    }
}

}  // namespace

void ReadYaml(std::string_view text, const base::TypeInfo& type, void* value) {
    try {
        Read(YAML::Load(std::string(text)), type, value, "the document");
    } catch (const YAML::Exception& error) {
        Fail(error.mark, error.msg);
    }
}

std::string WriteYaml(const base::TypeInfo& type, const void* value) {
    YAML::Emitter out;
    Write(out, type, const_cast<void*>(value));
    return std::string(out.c_str(), out.size()) + "\n";
}

}  // namespace devtools
