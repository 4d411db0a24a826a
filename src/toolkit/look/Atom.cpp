/*
 * Stores each distinct text once and numbers it, so that equal texts get equal ids.
 */
#include "toolkit/look/Atom.h"

#include <deque>
#include <unordered_map>

namespace toolkit {

namespace {

// The keys of `ids` are views into `texts`. A deque doesn't move its strings when it grows at the
// end, so they stay valid.
struct Table {
    std::deque<std::string> texts{""};
    std::unordered_map<std::string_view, uint32_t> ids{{"", 0}};
};

Table& Texts() {
    static auto* table = new Table;  // never destroyed, because static objects may contain atoms
    return *table;
}

}  // namespace

Atom::Atom(std::string_view text) {
    if (text.empty()) return;
    auto& [texts, ids] = Texts();
    const auto found = ids.find(text);
    if (found != ids.end()) {
        _id = found->second;
        return;
    }
    _id = static_cast<uint32_t>(texts.size());
    ids.emplace(texts.emplace_back(text), _id);
}

const std::string& Atom::Text() const { return Texts().texts[_id]; }

}  // namespace toolkit
