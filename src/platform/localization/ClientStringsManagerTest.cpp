/*
 * Tests how packed strings are loaded, using an in-memory loader in place of the app's files, and
 * how texts that aren't ids pass through the lookup. The loading test works on the process-wide
 * managers, so the order of its steps matters and it disposes of both managers at the end.
 */
#include "platform/localization/ClientStringsManager.h"

#include <gtest/gtest.h>

#include "localserver/AssetsService.h"
#include "platform/data/EmbeddedDataManager.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"

namespace platform {
namespace {

using namespace zek::assets::data::common;
using zek::assets::client_strings::common::StringForLookupBank;

class Files : public IEmbeddedAssetLoader {
public:
    base::Task<std::optional<std::string>> LoadAssetAsync(std::string path) override {
        // Records each requested path, so that the test can prove that a call read nothing.
        Read += path + " ";
        const auto found = Contents.find(path);
        co_return found == Contents.end() ? std::nullopt : std::optional(found->second);
    }

    std::map<std::string, std::string> Contents;
    std::string Read;
};

TEST(ClientStringsManager, LoadsThePackedTextsOfOneLanguage) {
    const auto files = std::make_shared<Files>();
    const auto load = [&files](const char* language) {
        ClientStringsManager::InitializeAndLoadEmbeddedStringBanks(files, "sdk", language).Get();
        return ClientStringsManager::Instance().GetStringForID("ID_OK");
    };
    const auto pack = [&files](const std::string& language, const std::string& text) {
        StringForLookupBank bank;
        bank.add_strings()->set_lookup("ID_OK");
        bank.mutable_strings(0)->mutable_value()->set_translated(text);
        Chunk chunk;
        localserver::PutAsset(chunk, bank.GetTypeName(), "bank", bank.SerializeAsString());
        ChunkList list;
        // Both chunks are listed, but only "texts" gets a file. The strings must load although the
        // other chunk is absent.
        for (const char* id : {"missing", "texts"}) {
            list.add_chunks()->set_chunk_i_d(id);
            list.mutable_chunks()->rbegin()->add_assets()->set_type_i_d(bank.GetTypeName());
        }
        const std::string folder = "sdk/Runtime/chunks/" + language;
        files->Contents[folder + "/chunks.chunklist"] = list.SerializeAsString();
        files->Contents[folder + "/texts.chunk"] = chunk.SerializeAsString();
    };
    pack("en-US", "OK");
    pack("de-DE", "Gut");
    // A lone 0xff byte is the start of a varint that never ends, so the list can't be parsed.
    files->Contents["sdk/Runtime/chunks/xx/chunks.chunklist"] = "\xff";

    // The two failing languages come first, because they must leave the manager able to load
    // "en-US" afterwards.
    EXPECT_EQ(load("fr-FR"), "MISSING: ID_OK");
    EXPECT_THROW(load("xx"), base::FormatError);
    EXPECT_EQ(load("en-US"), "OK");
    files->Read = "";
    // "OK" instead of "Gut" shows that the first successful load is final, and the empty `Read`
    // below shows that the call returned before it touched a file.
    EXPECT_EQ(load("de-DE"), "OK");
    EXPECT_EQ(files->Read, "");
    ClientStringsManager::Instance().Dispose();
    EmbeddedDataManager::Instance().Dispose();
}

TEST(ClientStringsManager, ReturnsTextsThatArentIdsUnchanged) {
    const ClientStringsManager strings;
    // "ID_Mike" has the prefix, but its lower-case letters make it ordinary text. "ID_PVP_2" below
    // is an id, since digits are allowed.
    for (const char* text : {"", "Maya", "ID_Mike", "ID_Mike's Profile"}) {
        EXPECT_EQ(strings.GetStringForID(text), text);
    }
    EXPECT_EQ(strings.GetStringForID("ID_PVP_2"), "MISSING: ID_PVP_2");
}

}  // namespace
}  // namespace platform
