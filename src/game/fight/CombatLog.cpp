/*
 * Turns the simulation's combat events into records of plain text, and the records into JSON or
 * one-line summaries. `Follow` subscribes to the fight and passes each event to `Add`, which uses
 * the event type's schema to choose the values and resolves all names at once. `ToJson` and
 * `SummaryOf` then work from the stored texts and need no frame. The decided fight sets a flag in
 * the log, after which `Follow` adds nothing more.
 */
#include "game/fight/CombatLog.h"

#include <algorithm>

#include "base/Json.h"
#include "base/Text.h"
#include "engine/device/Log.h"
#include "simulation/core/Frame.h"
#include "simulation/fight/statistics/CombatLog.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/session/Runners.h"

namespace game {

using namespace simulation;

namespace {

// An entity that no longer exists gives just "Unknown Entity". One that exists without a name
// keeps its team, as in "Team 1 Unknown Entity".
std::string NameOf(const Frame& f, EntityRef entity) {
    const std::string unknown = "Unknown Entity";
    if (!f.Exists(entity)) return unknown;
    const auto* const name = f.TryGet<DebugNameComponent>(entity);
    const auto* const team = f.TryGet<TeamMember>(entity);
    return (team ? "Team " + std::to_string(team->TeamID) + " " : "") +
           (name ? name->Name.ToString() : unknown);
}

/// Returns the last part of the asset's path, by which the content names its assets.
std::string NameOf(const Frame& f, AssetGuid id, const char* missing) {
    const auto* const asset = f.FindAsset(AssetRef<>(id));
    // In a path without a slash, `rfind` returns `npos`, and adding 1 wraps to 0, so the whole
    // path is the name.
    return asset ? asset->Path.substr(asset->Path.rfind('/') + 1) : missing;
}

/// Returns the shortest decimal number that converts back to the same value.
std::string TextOfNumber(base::FP number) {
    constexpr int64_t One = 1 << 16, Unit = 10'000'000;
    // The sign is split off first, because the whole part alone would lose it: -0.5 has the whole
    // part 0 and is written as "-0.5".
    const int64_t raw = number.Raw(), magnitude = std::abs(raw), f = magnitude % One;
    const std::string whole = (raw < 0 ? "-" : "") + std::to_string(magnitude / One);
    if (f == 0) return whole;
    // The limits of the range that rounds to this fraction.
    const int64_t low = (2 * f - 1) * Unit / (2 * One), high = (2 * f + 1) * Unit / (2 * One);
    int digits = 1;
    int64_t step = Unit / 10;
    // Adds digits until the two limits differ within the digits kept, at most five. For one half,
    // the limits 4999923 and 5000076 differ in the first digit, so one digit is enough. For a raw
    // value of 65535, they are 9999771 and 9999923 and agree in four digits, so five are used.
    for (; digits < 5 && low / step == high / step; ++digits) step /= 10;
    // Rounds the middle of the range to the chosen digits. For 65535 that is (9999847 + 50) / 100
    // = 99998, which gives "0.99998".
    std::string tail = std::to_string(((low + high) / 2 + step / 2) / step);
    // Restores leading zeros that the integer lost: a raw value of 1 gives "2" with five digits,
    // which becomes "00002".
    tail.insert(0, digits - tail.size(), '0');
    while (tail.ends_with('0')) tail.pop_back();
    return whole + "." + tail;
}

template <class E>
std::string NameOf(E value) {
    for (const auto& [name, known] : EnumNamesOf(value)) {
        if (known == static_cast<int64_t>(value)) return std::string(name);
    }
    // Values without a name are written as their number, for example "10".
    return std::to_string(static_cast<int32_t>(value));
}

// Lists the names of the set flags, as in "Hit, Crit". `SummaryOf` takes this text apart again, so
// the separator must stay the same in both places.
std::string NamesOf(HitResultFlags flags) {
    auto left = static_cast<int32_t>(flags);
    if (left == 0) return "None";
    std::vector<std::string> names;
    for (const auto& [name, flag] : EnumNamesOf(flags)) {
        if (flag == 0 || !(left & flag)) continue;
        names.push_back(std::string(name));
        // Clears the bits that have been named. If some remain at the end, the names would be
        // incomplete, and the number of the whole value is returned instead.
        left &= ~static_cast<int32_t>(flag);
    }
    return left ? std::to_string(static_cast<int32_t>(flags)) : base::Join(names, ", ");
}

// The key decides which kind of value is read: an entity, an asset or a fixed-point number. Flags
// and attack types also travel as numbers and are converted back to their enums here.
std::string TextOf(const Frame& f, CombatLog::Key key, const TrovVariable& value) {
    switch (key) {
        case CombatLog::Key::Source:
        case CombatLog::Key::Target:
            return NameOf(f, value.GetEntity());
        case CombatLog::Key::StatusEffect:
        case CombatLog::Key::Script:
            // Misspelled on purpose, as in all existing logs.
            return NameOf(f, value.GetAsset(), "Unkown Asset");
        case CombatLog::Key::HitFlags:
            return NamesOf(static_cast<HitResultFlags>(value.GetFP().ToInt()));
        case CombatLog::Key::AttackType:
            return NameOf(static_cast<AttackType>(value.GetFP().ToInt()));
        default:
            return TextOfNumber(value.GetFP());
    }
}

// Decides whether `ToJson` writes a value without quotes. Flags and attack types are stored as
// numbers but shown as names, so they need quotes, even if an attack type has no name and reads
// "10".
bool IsNumber(CombatLog::Key key) {
    return CombatLogEventSchema::TypeForKey(key) == VariableType::FP &&
           key != CombatLog::Key::HitFlags && key != CombatLog::Key::AttackType;
}

// The first use creates an empty log, so `OfFight` doesn't return null before the first fight. The
// reference lets `Begin` replace the pointer.
std::shared_ptr<CombatLog>& Current() {
    static auto log = std::make_shared<CombatLog>();
    return log;
}

}  // namespace

const std::shared_ptr<CombatLog>& CombatLog::OfFight() { return Current(); }

// Creates a new log instead of clearing the old one, so whoever still holds the previous log keeps
// its records.
CombatLog& CombatLog::Begin() { return *(Current() = std::make_shared<CombatLog>()); }

base::DisposableCollection CombatLog::Follow(std::shared_ptr<CombatLog> log) {
    Runners& runners = Runners::Instance();
    base::DisposableCollection subscriptions;
    // The callbacks share ownership of the log, which therefore lives at least as long as the
    // subscriptions.
    subscriptions.Add(runners.OnEvent<EventCombatLog>(
        [log](const EventCombatLog& event, const Session& fight) {
            const Frame* const frame = fight.VerifiedFrame();
            if (!frame || log->_isComplete) return;
            try {
                log->Add(*frame, event);
            } catch (const std::exception&) {
                // An error in the log mustn't interrupt the fight.
                engine::Log::Exception(std::current_exception(),
                                       "Failed to add an event to the combat log");
            }
        },
        FIGHT_RUNNER));
    // The flag belongs to the log, so the subscriptions may stay active after the end of the fight
    // without adding records.
    subscriptions.Add(runners.OnEvent<EventGameOver>(
        [log](const EventGameOver&, const Session&) { log->_isComplete = true; }, FIGHT_RUNNER));
    return subscriptions;
}

void CombatLog::Add(const Frame& f, const EventCombatLog& event) {
    const auto& schema = CombatLogEventSchema::GetSchemaForType(event.EventType);
    Record record{.Tick = event.Tick, .Type = event.EventType, .HasTags = schema.HasTags};
    for (const Key key : schema.Args) {
        record.Args.emplace_back(key, TextOf(f, key, event.GetValue(key)));
    }
    // Pairs are compared by key first. This order is also the order of the members in the JSON.
    std::ranges::sort(record.Args);
    for (const AssetRef<Tag> reference : event.Data.Tags) {
        // The first empty reference ends the list of tags.
        if (!reference) break;
        std::string name = NameOf(f, reference.Id, "MISSING TAG");
        // Duplicates are found by name, so several missing tags leave a single "MISSING TAG".
        if (std::ranges::find(record.Tags, name) == record.Tags.end()) {
            record.Tags.push_back(std::move(name));
        }
    }
    // The record is added last. If a lookup above throws, the log keeps no half-filled record.
    _records.push_back(std::move(record));
}

// Assembles the JSON by hand to keep the exact spacing and member order that the test compares:
// there is a space after the colon of "Tick", "EventType" and "Tags", but none after the other
// keys.
std::string CombatLog::ToJson() const {
    const auto quoted = [](const std::string& text) { return base::WriteJson(text); };
    std::vector<std::string> events;
    for (const Record& record : _records) {
        std::vector<std::string> members = {"\"Tick\": " + std::to_string(record.Tick),
                                            "\"EventType\": " + quoted(NameOf(record.Type))};
        for (const auto& [key, text] : record.Args) {
            members.push_back(quoted(NameOf(key)) + ":" + (IsNumber(key) ? text : quoted(text)));
        }
        // An event type that can have tags gets an empty list if there are none. For other types
        // the member is left out.
        if (record.HasTags) {
            std::vector<std::string> tags;
            for (const std::string& tag : record.Tags) tags.push_back(quoted(tag));
            members.push_back("\"Tags\": [" + base::Join(tags, ",") + "]");
        }
        events.push_back("{" + base::Join(members, ",") + "}");
    }
    return "{ \"events\" : [" + base::Join(events, ",") + "]}";
}

std::string SummaryOf(const CombatLog::Record& record) {
    using Key = CombatLog::Key;
    const auto text = [&](Key key) {
        // A key that the event type doesn't have appears as "Invalid" in the sentence instead of
        // causing an error.
        const auto found =
            std::ranges::find(record.Args, key, [](const auto& a) { return a.first; });
        return found == record.Args.end() ? std::string("Invalid") : found->second;
    };
    const std::string source = text(Key::Source), target = text(Key::Target);
    switch (record.Type) {
        case CombatLogEventType::HitResolved: {
            const std::string flags = text(Key::HitFlags);
            const auto has = [&](const char* flag) {
                // Splitting "Hit, Crit" at spaces gives "Hit," and "Crit", and cutting at the
                // comma leaves the bare names. Whole names are compared, so a longer name that
                // contains "Hit" doesn't match.
                const auto names = base::Split(flags, ' ');
                return std::ranges::any_of(names, [&](std::string_view name) {
                    return name.substr(0, name.find(',')) == flag;
                });
            };
            // A blocked hit has both flags, so this case must come before the plain hit.
            if (has("Hit") && has("Blocked")) {
                return source + " was blocked by " + target + " and dealt " + text(Key::Damage) +
                       " chip damage";
            }
            if (has("Hit")) return source + " hit " + target + " for " + text(Key::Damage);
            return has("Missed") ? source + "'s attack missed." : "Unknown hit event";
        }
        case CombatLogEventType::ModifyHealth:
            return source + " dealt " + text(Key::Damage) + " to " + target + " via " +
                   text(Key::Script);
        case CombatLogEventType::StatusEffectAdded:
            return source + " applied " + text(Key::StatusEffect) + " to " + target;
        case CombatLogEventType::StatusEffectExpired:
            return source + "'s " + text(Key::StatusEffect) + " on " + target + " expired";
        case CombatLogEventType::StatusEffectPurged:
            return source + "'s " + text(Key::StatusEffect) + " on " + target + " was purged";
        // Attack starts end up here, as does any type without a case of its own.
        default:
            return source + " started attack " + text(Key::AttackType) + " " +
                   text(Key::AttackIndex);
    }
}

}  // namespace game
