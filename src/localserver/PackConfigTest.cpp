/*
 * Tests the packing of texts and config data by parsing the results again. The first tests give
 * JSON to ReadConfig and decode the chunk's bytes, and the later ones write small content folders
 * and run the whole packing. One test also loads the packed files into AssetsService, to check
 * that packing and serving agree on the file layout. The error tests compare complete messages, so
 * rewording an error means changing them as well.
 */
#include "localserver/PackConfig.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "zek/assets/client_configs/client/client_configs.pb.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace localserver {
namespace {

using zek::assets::client_configs::client::ClientConfig;
using zek::assets::localization::common::Term;

TEST(PackConfig, ReadsAssetsByTypeAndId) {
    const auto chunk = ReadConfig(R"({
        "zek.assets.client_configs.client.ClientConfig": {
            "a": {"presentables": {"sources": [{"version": "1", "data": {
                "@type": "zek.assets.localization.common.Term", "i_d": "inner"}}]}},
            "b": {"i_d": "other"}
        }})");
    // The table of contents tells where each asset's bytes lie in `data`. The first asset starts
    // at 0 and is cut off by its size, the second reaches from its offset to the end.
    const auto& entries = chunk.t_o_c(0).entries();
    ASSERT_EQ(entries.size(), 2);
    ClientConfig a;
    ClientConfig b;
    ASSERT_TRUE(a.ParseFromString(chunk.data().substr(0, entries[0].size())));
    ASSERT_TRUE(b.ParseFromString(chunk.data().substr(entries[1].offset())));
    // "a" has no "i_d" and gets its key, while "b" keeps the given "other". Together they make
    // "aother".
    EXPECT_EQ(a.i_d() + b.i_d(), "aother");
    const auto& packed = a.presentables().sources(0).data();
    EXPECT_EQ(packed.type_url_any(), "type.googleapis.com/zek.assets.localization.common.Term");
    Term inner;
    EXPECT_TRUE(inner.ParseFromString(packed.value()));
    EXPECT_EQ(inner.i_d(), "inner");

    // The first input fails because the type isn't found, the second because the schema lacks the
    // field.
    for (const char* wrong :
         {R"({"Unknown": {"a": {}}})",
          R"({"zek.assets.localization.common.Term": {"a": {"unknown": 1}}})"}) {
        EXPECT_THROW(ReadConfig(wrong), base::FormatError) << wrong;
    }
}

TEST(PackConfig, ReadsOrdinaryNumbersInFixedPointFields) {
    const auto chunk = ReadConfig(R"({
        "trov.assets.fighting.common.encounters.FightMissionData": {"a": {"team_characters": [
            {"health": 1.5, "mission_scoped_activity_vars": {"rage": -0.1}}]}}})");
    trov::assets::fighting::common::encounters::FightMissionData a;
    // There is only one asset, so all of `data` is this message.
    ASSERT_TRUE(a.ParseFromString(chunk.data()));
    EXPECT_EQ(a.team_characters(0).health().value(), 98304);
    // -0.1 * 65536 is -6553.6. Cutting off the fraction would give -6553, so this also checks the
    // rounding, and that values in maps are converted.
    EXPECT_EQ(a.team_characters(0).mission_scoped_activity_vars().at("rage").value(), -6554);
}

TEST(PackConfig, ServesEachPlayerTheirLanguage) {
    const base::TestFolder folder;
    const auto put = [&](const char* system, const char* text) {
        base::WriteFile(folder / "config" / (std::string(system) + ".json"),
                        R"({"zek.assets.localization.common.Term": {"a": {"default": )"
                        R"({"translated": ")" +
                            std::string(text) + R"("}}}})");
    };
    put("greetings", "Good day");
    put("others", "Other");
    // Only the text of "greetings" has a translation, so German should get its own chunk for that
    // system and share the one of "others".
    base::WriteFile(folder / "config/texts/de-DE.txt", "Good day = Guten Tag\n");
    PackConfig(folder.Path(), folder / "out");

    Server server;
    auto& assets = server.Add<AssetsService>();
    assets.Load(folder / "out/server/config");
    const auto german = assets.Index("de-DE");
    const auto english = assets.Index();
    // No texts exist for French, so its index must equal the default one.
    EXPECT_EQ(assets.Index("fr-FR").dataset_i_d(), english.dataset_i_d());
    ASSERT_EQ(german.chunk_lists_size(), 2);
    const auto id = [](const auto& index, int list) {
        return index.chunk_lists(list).chunks(0).chunk_i_d();
    };
    // List 0 belongs to "greetings" and list 1 to "others".
    EXPECT_NE(id(german, 0), id(english, 0));
    EXPECT_EQ(id(german, 1), id(english, 1));
    EXPECT_EQ(assets.Find<Term>("a")->default_().translated(), "Good day");
}

TEST(PackConfig, NamesTheLineOfAMistakeInTheTexts) {
    const base::TestFolder folder;
    const auto file = folder / "strings/en-US.txt";
    // The comment in the first case and the blank line in the second must be counted, or the line
    // numbers would be too low by one.
    const std::pair<const char*, const char*> cases[] = {
        {"# English\nID_A: a\n", ": line 2: expected \"ID = text\": ID_A: a"},
        {"ID_A = a\n\nID_A = b\n", ": line 3: duplicate text id ID_A"}};
    for (const auto& [texts, message] : cases) {
        base::WriteFile(file, texts);
        try {
            PackTexts(folder.Path(), folder / "out");
            // Reached only if nothing was thrown.
            ADD_FAILURE() << texts;
        } catch (const base::FormatError& error) {
            EXPECT_EQ(error.what(), file.string() + message);
        }
    }
}

TEST(PackConfig, ReadsTexts) {
    // The C++ literal "\\n" puts a backslash and an "n" into the file, which ReadTexts turns into
    // a line break. ID_B has an empty text, which is allowed. The last line repeats ID_A with the
    // same text, so two texts remain.
    const auto bank = ReadTexts("# comment\n\nID_A = a = b\\nc\nID_B = \nID_A = a = b\\nc\n");
    ASSERT_EQ(bank.strings_size(), 2);
    EXPECT_EQ(bank.strings(0).value().translated(), "a = b\nc");
    EXPECT_EQ(bank.strings(1).value().translated(), "");
}

}  // namespace
}  // namespace localserver
