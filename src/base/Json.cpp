#include "base/Json.h"

#include <algorithm>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/CompositeFormat.h"
#include "base/Exception.h"

namespace base {

namespace {

[[noreturn]] void Fail(std::string_view text, size_t at, std::string_view what) {
    const std::string_view before = text.substr(0, at);
    const auto line = 1 + std::count(before.begin(), before.end(), '\n');
    const auto column = at - (before.rfind('\n') + 1) + 1;  // npos + 1 is 0
    throw FormatError(CompositeFormat("JSON line {0}, column {1}: {2}", line, column, what));
}

void CheckDepth(std::string_view text, int maxDepth) {
    int depth = 0;
    bool quoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (quoted) {
            if (c == '\\') ++i;
            if (c == '"') quoted = false;
        } else if (c == '"') {
            quoted = true;
        } else if (c == '{' || c == '[') {
            if (++depth > maxDepth) Fail(text, i, "nested too deeply");
        } else if (c == '}' || c == ']') {
            --depth;
        }
    }
}

/// Builds the document like the JSON library does, but uses an index to find repeated members. The
/// library compares each member with all previous ones, which takes minutes for large objects.
class Builder {
public:
    explicit Builder(std::string_view text) : _text(text) {}
    Json Root;

    bool null() { return Add(nullptr); }
    bool boolean(bool value) { return Add(value); }
    bool number_integer(Json::number_integer_t value) { return Add(value); }
    bool number_unsigned(Json::number_unsigned_t value) { return Add(value); }
    bool number_float(Json::number_float_t value, const std::string&) { return Add(value); }
    bool string(std::string& value) { return Add(std::move(value)); }
    bool binary(Json::binary_t&) { return false; }  // doesn't occur in text

    bool start_object(size_t) { return Open(Json::object()); }
    bool end_object() { return Close(); }
    bool start_array(size_t) { return Open(Json::array()); }
    bool end_array() { return Close(); }

    bool key(std::string& name) {
        Level& level = _levels.back();
        Members& members = level.Value->get_ref<Json::object_t&>();
        if (members.size() == IndexFrom) {
            for (const auto& member : members)
                level.Places.emplace(member.first, level.Places.size());
        }
        size_t place = members.size();
        if (place < IndexFrom) {
            const auto isNamed = [&](const auto& member) { return member.first == name; };
            place = std::find_if(members.begin(), members.end(), isNamed) - members.begin();
        } else {
            place = level.Places.emplace(name, place).first->second;
        }
        if (place == members.size()) members.emplace_back(std::move(name), nullptr);
        _member = &members[place].second;
        return true;
    }

    bool parse_error(size_t byte, const std::string&, const Json::exception& error) {
        if (dynamic_cast<const Json::out_of_range*>(&error)) Fail(_text, 0, "number out of range");
        Fail(_text, std::min(_text.size(), byte ? byte - 1 : 0), "syntax error");
    }

private:
    using Members = std::vector<std::pair<const std::string, Json>>;
    static constexpr size_t IndexFrom = 32;
    struct Level {
        Json* Value;
        // The members' indices by name, only used for large objects.
        std::unordered_map<std::string, size_t> Places;
    };

    Json& Put(Json value) {
        if (_levels.empty()) return Root = std::move(value);
        Json& outer = *_levels.back().Value;
        if (outer.is_object()) return *_member = std::move(value);
        return outer.get_ref<Json::array_t&>().emplace_back(std::move(value));
    }
    bool Add(Json value) {
        Put(std::move(value));
        return true;
    }
    bool Open(Json value) {
        _levels.push_back({&Put(std::move(value)), {}});
        return true;
    }
    bool Close() {
        _levels.pop_back();
        return true;
    }

    const std::string_view _text;
    std::vector<Level> _levels;
    Json* _member = nullptr;  // receives the next value
};

}  // namespace

Json ParseJson(std::string_view text, int maxDepth) {
    CheckDepth(text, maxDepth);
    Builder builder(text);
    Json::sax_parse(text, &builder);
    return std::move(builder.Root);
}

size_t ReadSize(const Json& json) {
    if (!json.is_number_unsigned()) throw FormatError("JSON: expected a non-negative integer");
    return json.get<size_t>();
}

std::string WriteJson(const Json& json, int indent) {
    return json.dump(indent, ' ', false, Json::error_handler_t::replace);
}

}  // namespace base
