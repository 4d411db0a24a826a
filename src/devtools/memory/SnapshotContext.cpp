/*
 * Collects the state of the game for a memory snapshot and converts it to and from JSON. Writing
 * and reading both go through the field list of `SnapshotContext`, so a field added there is saved
 * and restored without changes here. `WriteJson` puts each member on its own line, and `ReadJson`
 * depends on that layout to recover what it can from a damaged file.
 */
#include "devtools/memory/SnapshotContext.h"

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "game/flow/GameStateManager.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace devtools {

namespace {

std::string ValueText(const base::Field& field, const void* record) {
    // The cast requires each floating-point field of the record to be a `float`; a `double` would
    // be misread. Three fixed decimals turn 812.25 into 812.250.
    if (field.Type->Kind == base::TypeInfo::Kinds::Real) {
        return base::CompositeFormat("{0:F3}", *static_cast<const float*>(field.In(record)));
    }
    return base::WriteJson(base::ToJson(*field.Type, field.In(record)));
}

/// Parses the text. If it is damaged, returns each member that is intact and on a line of its own.
base::Json Members(const std::string& text) {
    try {
        return base::ParseJson(text);
    } catch (const base::FormatError&) {
        // Ends the recursion. A single line that can't be parsed, such as the lone "{" that opens
        // the file, contributes no members.
        if (text.find('\n') == std::string::npos) return base::Json::object();
    }
    base::Json members = base::Json::object();
    for (const std::string_view line : base::Split(text, '\n')) {
        std::string member(base::Trim(line));
        // The comma separates members in the file but would be invalid before the added brace:
        // `"playMode": true,` becomes `{"playMode": true}`.
        if (member.ends_with(',')) member.pop_back();
        members.update(Members("{" + member + "}"));
    }
    return members;
}

}  // namespace

SnapshotContext SnapshotContext::Capture(uint32_t flags, bool preGcRan) {
    const engine::Device& device = engine::Device::Current();
    SnapshotContext context;
    context.wallTime = base::CompositeFormat("{0:yyyy-MM-dd HH:mm:ss}Z", base::Clock::Now());
    context.secondsInPlayMode = static_cast<float>(engine::World::Current().Clock.realtime);
    context.playMode = true;
    // Either manager may be absent; the state or the screen then stays an empty string.
    if (const auto* const states = game::GameStateManager::Instance()) {
        context.currentGameState = states->CurrentStateName();
    }
    const auto* const screens = ui::ScreenManager::Instance();
    if (const auto screen = screens ? screens->CurrentScreen() : nullptr) {
        context.currentScreen = screen->Id();
    }
    context.addressablesPlayMode = "Packed";
    context.captureFlags = FlagsToString(flags);
    context.preSnapshotGCRan = preGcRan;
    context.methodologyVersion = CurrentMethodologyVersion;
    context.engineVersion = device.AppVersion;
    context.buildTarget = device.OperatingSystemFamily;
    context.isDevelopmentBuild = true;  // only development builds have this module
    return context;
}

std::string SnapshotContext::FlagsToString(uint32_t flags, const char* between) {
    std::vector<std::string> names;
    for (const auto& [name, flag] : EnumNamesOf(CaptureFlags{})) {
        if (flags & flag) names.push_back(name);
    }
    return names.empty() ? "<none>" : base::Join(names, between);
}

std::filesystem::path SnapshotContext::SidecarPathForSnapshot(
    const std::filesystem::path& snapshot) {
    // Only the last extension is replaced: "boss.snap" becomes "boss.context.json".
    return std::filesystem::path(snapshot).replace_extension(".context.json");
}

std::filesystem::path SnapshotContext::SidecarPathForDistillation(
    const std::filesystem::path& folder) {
    // A path that ends in a slash has no file name. Both "reports/run1" and "reports/run1/" must
    // give "reports/run1/run1.context.json".
    const auto plain = folder.has_filename() ? folder : folder.parent_path();
    return plain / (plain.filename().string() + ".context.json");
}

void SnapshotContext::WriteJson(const std::filesystem::path& path) const {
    std::string text;
    base::ForEachField(*base::TypeOf<SnapshotContext>, [&](const base::Field& field) {
        // The text is empty only before the first field, which therefore opens the object; each
        // later one is preceded by a comma and a line break. Keep one member per line, because
        // recovery in `Members` relies on it.
        text += std::string(text.empty() ? "{\n" : ",\n") + "  \"" + field.Name +
                "\": " + ValueText(field, this);
    });
    base::WriteFile(path, text + "\n}\n");
}

std::optional<SnapshotContext> SnapshotContext::ReadJson(const std::filesystem::path& path) {
    const auto text = base::ReadFileIfThere(path);
    // Only an absent file gives no result. An empty or unreadable text gives a context with
    // default values.
    if (!text) return {};
    SnapshotContext context;
    const base::TypeInfo& type = *base::TypeOf<SnapshotContext>;
    const base::Json members = Members(*text);
    for (const auto& [name, value] : members.items()) {
        const base::Field* const field = base::FindField(type, name);
        try {
            // Members with an unknown name are skipped. The `try` is inside the loop so that one
            // value of the wrong type doesn't prevent the others from being read.
            if (field) base::ReadJson(value, *field->Type, field->In(&context));
        } catch (const base::FormatError&) {
            // Keep the default.
        }
    }
    return context;
}

}  // namespace devtools
