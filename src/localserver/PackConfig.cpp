/*
 * Turns hand-written texts and JSON into serialized protobuf chunks. Config data passes through
 * PackSystem to Pack, which first replaces nested packed messages with bytes, then rescales
 * fixed-point numbers, and leaves checking against the schema to protobuf's JSON parser.
 * Translations are applied to the JSON before it is packed, so they also reach texts inside packed
 * messages. Text files go through ReadTexts, which the translation files share. Mistakes surface
 * as FormatError, and the callers on the way up put the asset id or the file's path in front of
 * the message.
 */
#include "localserver/PackConfig.h"

#include <google/protobuf/util/json_util.h>
#include <unicode/uloc.h>
#include <unicode/ustring.h>

#include <algorithm>
#include <cmath>
#include <set>

#include "base/AssetGuid.h"
#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"
#include "localserver/AssetsService.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"
#include "zek/assets/data/common/chunker.pb.h"
#include "zek/assets/fixedpoint/common/q4816.pb.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace localserver {

using namespace zek::assets::data::common;
using base::Json;
using google::protobuf::Descriptor;
using google::protobuf::Message;
using zek::assets::client_strings::common::StringForLookupBank;
using zek::assets::fixedpoint::common::Fixed;

namespace {

std::string Pack(const std::string& type, Json fields);

/// Replaces packed messages with their serialized bytes, and adds the GUIDs of simulation assets to
/// their paths.
void PackInner(Json& json) {
    if (!json.is_structured()) return;
    // The GUID is computed from the path, and replaces one that the JSON already contains.
    if (json.is_object() && json.contains("q_asset") && json["q_asset"].contains("asset")) {
        const auto path = json["q_asset"]["asset"].get<std::string>();
        json["q_asset"]["guid"] = base::AssetGuid::FromPath(path).ToString();
    }
    for (Json& inner : json) {
        // The children come first, so an inner packed message is already bytes when the message
        // around it is serialized. A "@type" on the outermost object isn't looked at, because only
        // children are replaced.
        PackInner(inner);
        if (!inner.is_object() || !inner.contains("@type")) continue;
        const auto type = inner["@type"].get<std::string>();
        // The marker must go before packing, since the schema has no such field and the JSON
        // parser rejects unknown ones.
        inner.erase("@type");
        // In protobuf's JSON format, bytes fields are written as base64. The right side is built
        // completely before it is assigned, so Pack still gets the old fields of `inner`.
        inner = {{"type_url_any", "type.googleapis.com/" + type},
                 {"value", base::ToBase64(Pack(type, inner))}};
    }
}

/// Converts the numbers in fixed-point fields. `type` is null for values that aren't messages.
void PackNumbers(Json& json, const Descriptor* type) {
    // Recursion ends here for scalar fields, too, as their message_type() is null.
    if (!type) return;
    if (type == Fixed::descriptor() && json.is_number()) {
        // The stored integer counts in steps of 1/65536: 1.5 becomes 98304, and -0.1 becomes
        // -6553.6, which is rounded to -6554. A fixed-point value that is written as an object
        // with "value" skips this branch, and its number is taken as it is.
        json = {{"value", std::llround(json.get<double>() * 65536)}};
    } else if (json.is_array()) {
        // The elements of a repeated field share the field's message type.
        for (Json& each : json) PackNumbers(each, type);
    } else if (json.is_object()) {
        const bool isMap = type->options().map_entry();
        for (const auto& [name, value] : json.items()) {
            // Protobuf describes a map as entries with the fields "key" and "value", whereas the
            // JSON has the keys themselves as names. So each name in a map leads to the type of
            // "value". Unknown names are skipped here and rejected later by the JSON parser.
            const auto* const field = type->FindFieldByName(isMap ? "value" : name);
            if (field) PackNumbers(value, field->message_type());
        }
    }
}

std::string Pack(const std::string& type, Json fields) {
    const auto* const descriptor =
        google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(type);
    if (!descriptor) throw base::FormatError("unknown message type " + type);
    // This must precede PackNumbers: packed messages need the descriptor of their own type, so
    // their numbers are converted in their own call of Pack.
    PackInner(fields);
    PackNumbers(fields, descriptor);
    const std::unique_ptr<Message> message(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(descriptor)->New());
    const auto status = google::protobuf::util::JsonStringToMessage(fields.dump(), message.get());
    if (!status.ok()) throw base::FormatError(type + ": " + std::string(status.message()));
    return message->SerializeAsString();
}

/// Returns the language's own name, such as "Deutsch".
std::string NameOfLanguage(const std::string& code) {
    UChar name[64];
    char utf8[256];
    UErrorCode error = U_ZERO_ERROR;
    // Passing the code twice asks for the language's name in that language. ICU functions do
    // nothing if `error` already holds a failure, so one check at the end covers both calls. If
    // either fails, the code itself serves as the name.
    uloc_getDisplayLanguage(code.c_str(), code.c_str(), name, std::size(name), &error);
    u_strToUTF8(utf8, sizeof utf8, nullptr, name, -1, &error);
    return U_SUCCESS(error) ? utf8 : code;
}

// Appends the texts of `all` whose ids `bank` lacks. Texts that are already in `bank` win, so
// adding a bank to itself changes nothing.
void AddMissing(const StringForLookupBank& all, StringForLookupBank& bank) {
    std::set<std::string> known;
    for (const auto& text : bank.strings()) known.insert(text.lookup());
    for (const auto& text : all.strings()) {
        if (!known.contains(text.lookup())) *bank.add_strings() = text;
    }
}

Chunk PackSystem(const Json& types) {
    Chunk chunk;
    for (const auto& [type, assets] : types.items()) {
        const auto* const descriptor =
            google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(type);
        // An id is only filled in where the schema has the field, because the parser would reject
        // it elsewhere. An unknown type gets past this line and is reported by Pack, as in "a:
        // unknown message type Unknown".
        const bool hasId = descriptor && descriptor->FindFieldByName("i_d");
        for (const auto& [id, fields] : assets.items()) {
            Json asset = fields;
            if (hasId && !asset.contains("i_d")) asset["i_d"] = id;
            try {
                PutAsset(chunk, type, id, Pack(type, std::move(asset)));
            } catch (const base::FormatError& error) {
                throw base::FormatError(id + ": " + error.what());
            }
        }
    }
    return chunk;
}

/// Reads the texts of a file. Errors name the file.
StringForLookupBank ReadTextFile(const std::filesystem::path& path) {
    try {
        return ReadTexts(base::ReadFile(path));
    } catch (const base::FormatError& error) {
        throw base::FormatError(path.string() + ": " + error.what());
    }
}

using Texts = std::map<std::string, std::string>;

/// Returns the translations of the texts in the config data, by language code.
std::map<std::string, Texts> ReadTranslations(const std::filesystem::path& folder) {
    std::map<std::string, Texts> translations;
    for (const auto& file : base::ListFiles(folder)) {
        // The file's stem is the language code, so "de-DE.txt" gives "de-DE".
        Texts& texts = translations[file.Path.stem()];
        const StringForLookupBank bank = ReadTextFile(file.Path);
        // In these files, the part before " = " is the original text rather than an id: "Good day
        // = Guten Tag" maps "Good day" to "Guten Tag".
        for (const auto& text : bank.strings()) texts[text.lookup()] = text.value().translated();
    }
    return translations;
}

/// Translates the texts in place. Returns false if there are no translations for them.
bool Translate(Json& json, const Texts& texts) {
    bool has = false;
    if (!json.is_structured()) return false;
    for (const auto& [key, inner] : json.items()) {
        // `|=` doesn't short-circuit, so the remaining values are translated even after a first
        // match. Texts without a translation keep their original wording.
        has |= Translate(inner, texts);
        if (key != "translated" || !inner.is_string()) continue;
        const auto found = texts.find(inner.get<std::string>());
        if (found == texts.end()) continue;
        inner = found->second;
        has = true;
    }
    return has;
}

}  // namespace

StringForLookupBank ReadTexts(const std::string& file) {
    StringForLookupBank bank;
    std::map<std::string_view, std::string_view> known;
    size_t number = 0;
    for (const std::string_view line : base::Split(file, '\n')) {
        // Blank lines and comments count as well, so that the number matches what an editor shows.
        const std::string place = "line " + std::to_string(++number) + ": ";
        if (line.empty() || line.starts_with('#')) continue;
        // The first " = " separates, so a text may contain more of them: "ID_A = a = b" has the
        // text "a = b". An id can't contain one.
        const size_t sign = line.find(" = ");
        if (sign == line.npos) {
            throw base::FormatError(place + "expected \"ID = text\": " + std::string(line));
        }
        const std::string_view id = line.substr(0, sign);
        const std::string_view text = line.substr(sign + 3);
        const auto [earlier, isNew] = known.emplace(id, text);
        // Repeating an id with the same text is harmless and skipped below. Only a different text
        // is a mistake.
        if (!isNew && earlier->second != text) {
            throw base::FormatError(place + "duplicate text id " + std::string(id));
        }
        if (!isNew) continue;
        auto& string = *bank.add_strings();
        string.set_lookup(std::string(id));
        string.mutable_value()->set_translated(base::ReplaceAll(text, "\\n", "\n"));
    }
    bank.set_embedded(true);
    return bank;
}

Chunk ReadConfig(const std::string& file) { return PackSystem(base::ParseJson(file)); }

void PackTexts(const std::filesystem::path& content, const std::filesystem::path& out) {
    constexpr const char* primary = "en-US";
    const auto english = content / "strings" / (std::string(primary) + ".txt");
    // Without an English file, there is nothing to fill in, and the other languages are packed as
    // they are.
    const StringForLookupBank all =
        std::filesystem::exists(english) ? ReadTextFile(english) : StringForLookupBank();
    zek::assets::localization::common::Languages languages;
    const auto folder = out / "embedded/Packages/com.marbolen.zek-trov.sdk-embedded/Runtime/chunks";
    for (const auto& file : base::ListFiles(content / "strings")) {
        const std::string code = file.Path.stem();
        auto& language = *languages.add_languages();
        language.set_code(code);
        language.set_name(NameOfLanguage(code));
        language.set_is_primary(code == primary);
        StringForLookupBank bank = ReadTextFile(file.Path);
        AddMissing(all, bank);
        Chunk chunk;
        PutAsset(chunk, bank.GetTypeName(), "client_strings", bank.SerializeAsString());
        ChunkList list;
        list.set_system("client_strings");
        // The list must name the same chunk, type and asset id as the chunk built above.
        list.add_chunks()->set_chunk_i_d("client_strings");
        AssetList& assets = *list.mutable_chunks(0)->add_assets();
        assets.set_type_i_d(bank.GetTypeName());
        assets.add_asset_i_ds("client_strings");

        base::WriteFile(folder / code / "client_strings.chunk", chunk.SerializeAsString());
        base::WriteFile(folder / code / "chunks.chunklist", list.SerializeAsString());
    }
    // False sorts before true, so the primary language comes first and the others follow by code:
    // de-DE, en-US, fr-FR becomes en-US, de-DE, fr-FR.
    std::ranges::sort(*languages.mutable_languages(), {}, [](const auto& language) {
        return std::pair(!language.is_primary(), language.code());
    });
    base::WriteFile(out / "server/languages", languages.SerializeAsString());
}

void PackConfig(const std::filesystem::path& content, const std::filesystem::path& out) {
    // This is outside the `try` below because ReadTextFile already adds the path to its errors.
    const auto translations = ReadTranslations(content / "config/texts");
    for (const auto& file : base::ListFiles(content / "config")) {
        if (file.Path.extension() != ".json") continue;
        try {
            const Json types = base::ParseJson(base::ReadFile(file.Path));
            const std::string name = file.Path.stem().string() + ".chunk";
            const auto folder = out / "server/config";
            base::WriteFile(folder / name, PackSystem(types).SerializeAsString());
            for (const auto& [language, texts] : translations) {
                // Translate changes the JSON in place, so each language starts from a fresh copy
                // of the original.
                Json translated = types;
                if (!Translate(translated, texts)) continue;
                base::WriteFile(folder / language / name,
                                PackSystem(translated).SerializeAsString());
            }
        } catch (const base::FormatError& error) {
            throw base::FormatError(file.Path.string() + ": " + error.what());
        }
    }
}

}  // namespace localserver
