/*
 * Checks the files below "content" against each other, so that a wrong id or number fails a test
 * instead of showing up in the game. Most tests parse the JSON config and walk it with
 * `VisitTexts`, picking out texts by the name of their field. They first collect the names that
 * exist, then report the references that aren't among them. The paths are relative, so the tests
 * must run in the folder that contains "content".
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>
#include <set>
#include <string>

#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"
#include "localserver/PackConfig.h"
#include "localserver/Stream.h"
#include "localserver/XP.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"
#include "zek/assets/data/common/chunker.pb.h"

namespace localserver {
namespace {

namespace fs = std::filesystem;
using base::Json;
using trov::assets::characters::common::Template;
using Names = std::set<std::string, std::less<>>;

/// Returns the names of all files below a folder, without their extensions.
Names FilesIn(const char* folder) {
    Names names;
    for (const auto& file : fs::recursive_directory_iterator(folder)) {
        const std::string name = file.path().filename();
        // Cuts at the first dot, so "a.b.png" gives "a". Files that differ only in what follows it
        // share one name.
        names.insert(name.substr(0, name.find('.')));
    }
    return names;
}

/// Calls `visit(name, value, object)` for each text in the JSON value.
void VisitTexts(const Json& json, const auto& visit) {
    // Elements of an array are visited with their index as the name, such as "0", so a text
    // directly in an array doesn't match a field name. `object` is the innermost object or array
    // around the text.
    for (const auto& [name, value] : json.items()) {
        if (value.is_structured()) VisitTexts(value, visit);
        if (value.is_string()) visit(name, value.template get<std::string>(), json);
    }
}

// Reads all files before it checks any, because an asset may refer to one in another file. Each
// config file maps types to ids and ids to fields.
TEST(ConfigData, HasNoMissingReferences) {
    std::map<std::string, Json> files;
    std::map<std::string, Names> assets;
    for (const auto& file : base::ListFiles("content/config")) {
        if (file.Path.extension() != ".json") continue;
        const Json& types = files[file.Path] = base::ParseJson(base::ReadFile(file.Path));
        for (const auto& [type, byId] : types.items()) {
            for (const auto& [id, fields] : byId.items()) assets[type].insert(id);
        }
    }
    Names simulation;
    for (const auto& file : base::ListFiles("content/simulation")) {
        for (const Json& each : base::ParseJson(base::ReadFile(file.Path))) {
            simulation.insert(each["path"].get<std::string>());
        }
    }
    Names pictures = FilesIn("content/icons");
    pictures.merge(FilesIn("content/pictures"));
    const Names stage = FilesIn("content/home");
    // These references and the pointers below stay valid while further lookups add types, because
    // a map doesn't move its elements. A type that no file contains gets an empty set, so each
    // reference to it fails.
    const Names& heroes = assets["trov.assets.characters.common.Template"];
    const Names& items = assets["economy.assets.inventory.client.Item"];

    // Maps the name of a field to the names that its text may have. Add a line here when a new
    // kind of field refers to an asset or picture.
    const std::map<std::string, const Names*> fields = {
        {"asset", &simulation},
        {"card_pose", &pictures},
        {"character_template_id", &heroes},
        {"default_cosmetic_item", &items},
        {"environment", &assets["trov.assets.environments.common.Environment"]},
        {"hud_icon", &pictures},
        {"hud_portrait_left", &pictures},
        {"hud_portrait_right", &pictures},
        {"icon", &pictures},
        {"image", &pictures},
        {"logo", &pictures},
        {"object_template", &stage},
        {"panel_i_d", &assets["landing.assets.home.client.Panel"]},
        {"portrait", &pictures},
        {"pose", &pictures},
        {"template", &heroes},
    };
    // Maps the "type" of an entry to the ids that its "i_d" may have.
    const std::map<std::string, const Names*> entries = {
        {"bul", &assets["messaging.assets.bulletin.client.BulletinSubtemplate"]},
        {"chr", &heroes},
        {"ger", &assets["trov.assets.gears.client.Template"]},
        {"itm", &items},
        {"rss", &assets["economy.assets.inventory.client.Resource"]},
    };
    for (const auto& [file, types] : files) {
        VisitTexts(types, [&](const std::string& name, const std::string& value, const Json& in) {
            // In {"type": "chr", "i_d": "x"}, "x" must be a hero. The type decides, since "i_d"
            // alone doesn't tell what it refers to; an "i_d" without a type isn't checked.
            const bool isEntry = name == "i_d" && in.contains("type") && in["type"].is_string();
            const auto& kinds = isEntry ? entries : fields;
            const auto kind = kinds.find(isEntry ? in["type"].get<std::string>() : name);
            // Unknown fields and types are skipped, and an empty text counts as no reference.
            if (kind == kinds.end() || value.empty() || kind->second->contains(value)) return;
            ADD_FAILURE() << file << ": " << kind->first << " " << value << " doesn't exist";
        });
    }
}

TEST(ConfigData, HasNoInvalidQuantities) {
    // The server would treat them as 0, so an offer would be free.
    for (const auto& file : base::ListFiles("content/config")) {
        if (file.Path.extension() != ".json") continue;
        const Json types = base::ParseJson(base::ReadFile(file.Path));
        VisitTexts(types, [&](const std::string& name, const std::string& value, const Json&) {
            // Only quantities written as text get here, because `VisitTexts` skips JSON numbers.
            // "1.5" is fine, "abc" is reported.
            if (name != "quantity" || base::ParseNumber<double>(value)) return;
            ADD_FAILURE() << file.Path << ": " << value << " isn't a number";
        });
    }
}

TEST(ConfigData, HasPricesForTheLevelsOfAllSpecialMoves) {
    const Json store = base::ParseJson(base::ReadFile("content/config/gamestore.json"));
    const Json& prices = store["economy.assets.gamestore.common.Price"];
    const Json heroes = base::ParseJson(base::ReadFile("content/config/characters.json"));
    VisitTexts(heroes, [&](const std::string& name, const std::string& value, const Json&) {
        if (name != "special_move_i_d") return;
        // The special move "x" needs a price with the id "specialmove/x/level".
        EXPECT_TRUE(prices.contains("specialmove/" + value + "/level")) << value;
    });
}

TEST(ConfigData, RequiresWholeNumbersOfXPForAHerosNextLevel) {
    // The game rounds them down when it shows them, but the server rounds them up.
    const auto config = ReadConfig(base::ReadFile("content/config/characters.json"));
    for (const auto& type : config.t_o_c()) {
        // The table of contents groups the entries by the full name of their protobuf type. Each
        // entry gives the place of a serialized message within `data`.
        if (type.type_i_d() != Template::descriptor()->full_name()) continue;
        for (const auto& entry : type.entries()) {
            const auto hero = Parse<Template>(config.data().substr(entry.offset(), entry.size()));
            const auto& curve = hero.level_profile().level_curve();
            for (int level = 1; level < 100; ++level) {
                // The two agree only if the value is whole: for 120.5, the game would show 120
                // while the server asks for 121. The last level checked is 99.
                EXPECT_EQ(ValueAt(curve, level), XPForNextLevel(curve, level))
                    << entry.asset_i_d() << " at level " << level;
            }
        }
    }
}

TEST(ConfigData, ListsTheStoriesOfAllMissionsInBooks) {
    // A mission tells its story only once. Afterwards, players can only read it in a book.
    Names listed;
    // The books are read first, so that `listed` is complete before the missions are compared with
    // it. A story that is listed but belongs to no mission isn't reported.
    const Json books = base::ParseJson(base::ReadFile("content/config/campaigns.json"));
    VisitTexts(books, [&](const std::string& name, const std::string& value, const Json&) {
        if (name == "mission_i_d") listed.insert(value);
    });
    const Json missions = base::ParseJson(base::ReadFile("content/config/missions.json"));
    VisitTexts(missions, [&](const std::string& name, const std::string& value, const Json&) {
        // Matches the end of the name, so it covers each kind of interlude that a mission can
        // have.
        if (name.ends_with("_interlude_mission_id")) EXPECT_TRUE(listed.contains(value)) << value;
    });
}

TEST(Texts, ExistForAllIdsInContent) {
    Names ids;
    const auto texts = ReadTexts(base::ReadFile("content/strings/en-US.txt"));
    for (const auto& text : texts.strings()) ids.insert(text.lookup());
    // Searches the raw text, so ids are found at any depth. Only a whole quoted text counts:
    // "ID_A_1" matches, "ID_a" doesn't. The group leaves out the quotes.
    const std::regex pattern("\"(ID_[A-Z0-9_]+)\"");
    for (const char* const folder : {"content/layouts", "content/simulation"}) {
        for (const auto& file : base::ListFiles(folder)) {
            // Needs a variable, because the regex iterator and its matches point into this string.
            const std::string content = base::ReadFile(file.Path);
            for (std::sregex_iterator each(content.begin(), content.end(), pattern), end;
                 each != end; ++each) {
                EXPECT_TRUE(ids.contains(each->str(1))) << file.Path << ": " << each->str(1);
            }
        }
    }
}

}  // namespace
}  // namespace localserver
