/*
 * Measures the time and memory that asset delivery takes, relative to plain protobuf parsing and
 * to the size of the chunk bytes. Data builds an index and serialized chunks in memory and acts as
 * the downloader, so no server is needed. Each measurement creates a fresh root, subscribes to
 * terms, hands over the index as login data and runs frames until assets arrive. The root is shut
 * down before the next one is created.
 */
#include <malloc.h>

#include <cstdio>
#include <cstdlib>

#include "base/Bench.h"
#include "base/testing/Waiting.h"
#include "localserver/AssetsService.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace platform {
namespace {

using zek::assets::data::common::Chunk;
using zek::assets::localization::common::Language;
using zek::assets::localization::common::Term;
using GetAssetsResponse = AssetManager::GetAssetsResponse;

constexpr int chunkCount = 200;
// Should stay even: each chunk gets half as many terms and the same number of languages, here 125
// of each.
constexpr int assetsPerChunk = 250;

/// 200 chunks with 50,000 assets. Half of the assets are terms, and only these are observed.
class Data : public IDownloader {
public:
    Data() {
        auto& list = *_index->add_chunk_lists();
        list.set_system("reader");
        // 2^36 seconds after 1970 lies more than two thousand years ahead, so the index doesn't
        // expire during a run.
        _index->mutable_expires_at()->set_seconds(int64_t{1} << 36);
        for (int c = 0; c < chunkCount; ++c) {
            Chunk chunk;
            auto& ref = *list.add_chunks();
            ref.set_chunk_i_d("chunk-" + std::to_string(c));
            // The id doubles as the address, which lets Download find the chunk in `Bytes` by its
            // url.
            ref.set_chunk_url(ref.chunk_i_d());
            auto& terms = *ref.add_assets();
            auto& languages = *ref.add_assets();
            terms.set_type_i_d(Term::descriptor()->full_name());
            languages.set_type_i_d(Language::descriptor()->full_name());
            for (int i = 0; i < assetsPerChunk / 2; ++i) {
                const std::string id = "asset_" + std::to_string(c) + "_" + std::to_string(i);
                Term term;
                term.set_i_d(id);
                term.mutable_default_()->set_translated("{0} wins in a row in this tournament");
                for (int n = 1; n <= 4; ++n) {
                    auto& variant = *term.add_variants();
                    variant.set_arguments(n);
                    variant.mutable_variant()->set_translated(std::string(60, 'x'));
                }
                localserver::PutAsset(chunk, terms.type_i_d(), id, term.SerializeAsString());
                terms.add_asset_i_ds(id);
                Language language;
                // A term carries 276 characters of translated text, 36 plus four times 60, so 300
                // here make the unobserved half of the data about as large.
                language.set_name(std::string(300, 'x'));
                localserver::PutAsset(chunk, languages.type_i_d(), id,
                                      language.SerializeAsString());
                languages.add_asset_i_ds(id);
            }
            Bytes[ref.chunk_i_d()] = chunk.SerializeAsString();
            Size += Bytes[ref.chunk_i_d()].size();
        }
    }

    base::Task<std::string> Download(std::string url) override { co_return Bytes.at(url); }
    std::shared_ptr<const GetAssetsResponse> Index() const { return _index; }

    std::map<std::string, std::string> Bytes;
    size_t Size = 0;

private:
    const std::shared_ptr<GetAssetsResponse> _index = std::make_shared<GetAssetsResponse>();
};

class Reader : public Manager {
public:
    explicit Reader(platform::Root& root) : Manager(root, "reader") {}
};

std::shared_ptr<Root> CreateRoot(const std::shared_ptr<Data>& data) {
    Config config;
    // Nothing has to listen here, because the index comes through OnLoginData and the chunks from
    // the downloader.
    config.URL = "https://127.0.0.1:1";
    config.Downloader = data;
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<AssetManager>,
                           CreateManager<Reader>};
    return Root::Create(std::move(config));
}

/// Loads the chunks that the index lists, and returns the parsed assets.
std::vector<TypedAsset<Term>> Load(Root& root, const Data& data,
                                   AssetBehaviorSubject::IdFilter filter = {}) {
    std::vector<TypedAsset<Term>> result;
    const TypedAssetBehaviorSubject<Term> terms(root.MustGetManagerOfType<Reader>());
    // The observer is in place before the index arrives, since chunks are loaded only for observed
    // assets.
    const auto subscription =
        terms.Filter(std::move(filter)).Subscribe([&result](const auto& found) { result = found; });
    root.MustGetManagerOfType<AssetManager>().OnLoginData(data.Index());
    base::RunFramesUntil([&] {
        // Chunk loads start and are published in updates, so the wait has to drive the root
        // itself.
        root.Update();
        return !result.empty();
    });
    return result;
}

void ParseWithProtobufAlone(const Data& data) {
    std::vector<std::shared_ptr<const Term>> terms;
    std::vector<std::unique_ptr<Chunk>> chunks;
    for (const auto& [id, bytes] : data.Bytes) {
        Chunk& chunk = *chunks.emplace_back(std::make_unique<Chunk>());
        chunk.ParseFromString(bytes);
        // The entries of the first table are read as terms, which relies on Data putting a term
        // into each chunk before a language. Offsets count from the start of the chunk's data.
        for (const auto& entry : chunk.t_o_c(0).entries()) {
            auto term = std::make_shared<Term>();
            term->ParseFromArray(chunk.data().data() + entry.offset(), entry.size());
            terms.push_back(std::move(term));
        }
    }
}

/// Compares the time to that of parsing the same chunks and assets directly.
void DeliveryOfOneType(benchmark::State& state) {
    const auto data = std::make_shared<Data>();
    for (auto _ : state) {
        std::vector<double> ratios;
        for (int i = 0; i < 15; ++i) {
            // Both times are taken in the same round, so a slowdown of the machine that lasts
            // through it largely cancels out in the ratio.
            const double alone = base::MedianSeconds(1, [&] { ParseWithProtobufAlone(*data); });
            // Created outside the timed part, and anew in each round, so that no chunk loaded
            // earlier shortens the measurement.
            const auto root = CreateRoot(data);
            ratios.push_back(base::MedianSeconds(1, [&] { Load(*root, *data); }) / alone);
            root->Shutdown().Get();
        }
        // Puts the median of the 15 ratios at index 7, with seven values on either side, so a few
        // outliers don't matter.
        std::ranges::nth_element(ratios, ratios.begin() + 7);
        base::Goal(state, ratios[7], 1.5);
    }
}
BENCHMARK(DeliveryOfOneType)->Iterations(1);

/// Returns how many bytes the program has allocated and not freed, on all threads.
double MemoryInUse() {
    base::MainThread::Pump();  // runs queued jobs, which keep their data allocated
    char* text = nullptr;
    size_t size = 0;
    FILE* const file = open_memstream(&text, &size);
    malloc_info(0, file);
    // Closing the stream flushes it and makes `text` and `size` final, so both may be read only
    // afterwards. The buffer then belongs to this function, which frees it.
    fclose(file);
    // The totals of all threads are at the end of the report.
    const std::string report(text, size);
    free(text);
    const auto sum = [&report](const char* type) {
        // Finds the last element of this type and reads the number after its `size="`, which is 6
        // characters long. For example, `size="4096"` gives 4096.
        const size_t at = report.find("size=\"", report.rfind(type));
        return std::stod(report.substr(at + 6));
    };
    // Memory obtained from the system, in heaps and in separate mappings, minus the freed blocks
    // that malloc keeps in its fast and other bins.
    return sum("<system type=\"current\"") + sum("<total type=\"mmap\"") -
           sum("<total type=\"fast\"") - sum("<total type=\"rest\"");
}

/// Compares the memory used by chunks, after parsing one asset of each, to the size of their bytes.
/// The assets are small, so that the tables take up a large part.
void MemoryOfChunks(benchmark::State& state) {
    const auto data = std::make_shared<Data>();
    for (auto _ : state) {
        const auto root = CreateRoot(data);
        // The data and the new root already exist here, so neither counts towards the result.
        const double before = MemoryInUse();
        // Ids end in the asset's number, so the filter picks only number 0 of each chunk:
        // "asset_5_0" matches, "asset_5_10" doesn't. The variable keeps these 200 terms alive
        // while memory is measured.
        const auto terms =
            Load(*root, *data, [](const AssetId& id) { return id.Id().ends_with("_0"); });
        base::Goal(state, (MemoryInUse() - before) / static_cast<double>(data->Size), 2);
        root->Shutdown().Get();
    }
}
BENCHMARK(MemoryOfChunks)->Iterations(1);

}  // namespace
}  // namespace platform
