/*
 * Converts lists of entries to compact JSON and back, so that a whole list fits into one string,
 * such as the id of another entry. `ToMinifiedJSON` writes the extras through `ExtrasJson`, while
 * `FromMinifiedJSON` looks members up through `Find` and `Text` and collects them in a
 * `BrokerageListAsset`. `EncodedForID` sends the list inside a choice through the same writer.
 */
#include <algorithm>

#include "base/Exception.h"
#include "base/Json.h"
#include "base/Text.h"
#include "economy/brokerage/BrokerageChoices.h"
#include "economy/brokerage/BrokerageEntry.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace economy {

namespace {

using base::Json;

/// Returns null if there are no extras. Leaves out extras that aren't numbers, strings or booleans.
Json ExtrasJson(const IBrokerageEntry::Extras& extras) {
    using google::protobuf::Value;
    if (extras.empty()) return nullptr;
    // Starting from an object means that extras which are all left out give `{}`, not null.
    Json json = Json::object();
    for (const auto& extra : extras) {
        switch (extra.value().kind_case()) {
            case Value::kNumberValue:
                json[extra.key()] = extra.value().number_value();
                break;
            case Value::kStringValue:
                json[extra.key()] = extra.value().string_value();
                break;
            case Value::kBoolValue:
                json[extra.key()] = extra.value().bool_value();
                break;
            default:
                break;
        }
    }
    return json;
}

/// Returns the member of that name, ignoring case, or null if there is none.
const Json* Find(const Json& object, std::string_view name) {
    if (!object.is_object()) return nullptr;
    // An exact match wins over one that differs in case, so an object with both `ID` and `id`
    // gives the latter for `id`.
    if (const auto exact = object.find(name); exact != object.end()) return &*exact;
    for (const auto& [key, value] : object.items()) {
        if (base::EqualsIgnoreCase(key, name)) return &value;
    }
    return nullptr;
}

std::string Text(const Json& entry, std::string_view name) {
    const Json* const value = Find(entry, name);
    // A missing or null member becomes an empty string. A number makes `get` throw the
    // `type_error` that `FromMinifiedJSON` catches.
    return value && !value->is_null() ? value->get<std::string>() : "";
}

}  // namespace

std::string ToMinifiedJSON(const BrokerageList& list) {
    Json entries = Json::array();
    for (const auto& entry : list.BrokerageEntries()) {
        entries.push_back({{"t", entry->Type()},
                           {"id", entry->ID()},
                           {"q", entry->Quantity()},
                           {"e", ExtrasJson(entry->BrokerageExtras())}});
    }
    return base::WriteJson({{"entries", std::move(entries)}});
}

// Returns null for text that can't be read as a list, but an empty list for the JSON text `null`.
// For example, `{"entries":[{"T":"itm","q":"2"}]}` gives one entry with type `itm`, an empty id
// and quantity `2`, whereas `"q":2` makes the whole result null.
BrokerageListPtr FromMinifiedJSON(const std::string& text) {
    const auto list = std::make_shared<BrokerageListAsset::Message>();
    try {
        const Json json = base::ParseJson(text);
        if (json.is_null()) return std::make_shared<const BrokerageListAsset>(list);
        const Json* const entries = Find(json, "entries");
        if (!entries || !entries->is_array()) return nullptr;
        for (const Json& entry : *entries) {
            if (!entry.is_object()) return nullptr;
            auto& asset = *list->add_entries();
            asset.set_type(Text(entry, "t"));
            asset.set_i_d(Text(entry, "id"));
            asset.set_quantity(Text(entry, "q"));
        }
    } catch (const base::FormatError&) {
        return nullptr;
    } catch (const Json::type_error&) {  // for example, a number instead of a string
        return nullptr;
    }
    return std::make_shared<const BrokerageListAsset>(list);
}

}  // namespace economy

namespace zek::services::brokerage::game {

std::string EncodedForID(const BrokerageChoice& choice) {
    // This `shared_ptr` has no owner and merely points at the list inside `choice`, so it doesn't
    // free it. The wrapper must not outlive `choice`; here it is gone when the statement ends.
    return economy::ToMinifiedJSON(
        economy::BrokerageListAsset({std::shared_ptr<void>(), &choice.from()}));
}

}  // namespace zek::services::brokerage::game
