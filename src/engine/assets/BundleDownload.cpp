/*
 * Fetches a list of bundles, up to four at a time. Each of the four tasks takes the next index
 * from the shared state until none is left. An error in one task moves `Next` to the end, so that
 * the others finish their current bundle and start no more.
 */
#include "engine/assets/BundleDownload.h"

namespace engine {
namespace {

constexpr int AtATime = 4;

}  // namespace

struct BundleDownload::State {
    std::vector<LocationPtr> Bundles;
    std::vector<std::shared_ptr<BundleFetch>> Fetches;  // null unless the transfer is under way
    size_t Next = 0;
    std::int64_t FinishedBytes = 0;
};

BundleDownload::BundleDownload(std::vector<LocationPtr> bundles)
    : _state(std::make_shared<State>()) {
    for (const auto& bundle : bundles) _totalBytes += bundle->Options->BundleSize;
    _state->Fetches.resize(bundles.size());
    _state->Bundles = std::move(bundles);
    std::vector<base::AnyTask> tasks;
    for (int i = 0; i < AtATime; ++i) tasks.push_back(FetchSome(_state));
    _done = base::WhenAll(std::move(tasks));
}

// The tasks share the state and may outlive this object. They find no further bundle, and dropping
// the fetches gives up this object's hold on the transfers.
BundleDownload::~BundleDownload() {
    _state->Next = _state->Bundles.size();
    _state->Fetches.assign(_state->Bundles.size(), nullptr);
}

base::Task<> BundleDownload::FetchSome(std::shared_ptr<State> state) {
    while (state->Next < state->Bundles.size()) {
        const size_t index = state->Next++;
        state->Fetches[index] = AssetSystem::Current().Fetch(state->Bundles[index]);
        // This keeps the result alive, not the transfer.
        const auto opened = state->Fetches[index]->Opened;
        co_await opened.Ended();
        // Cleared before the full size is added, without a suspension in between, so that progress
        // never counts a bundle twice.
        state->Fetches[index] = nullptr;
        if (opened.Error()) {
            state->Next = state->Bundles.size();
            std::rethrow_exception(opened.Error());
        }
        state->FinishedBytes += state->Bundles[index]->Options->BundleSize;
    }
}

std::int64_t BundleDownload::DownloadedBytes() const {
    std::int64_t bytes = _state->FinishedBytes;
    for (const auto& fetch : _state->Fetches) {
        if (fetch && fetch->Request) bytes += fetch->Request->DownloadedBytes();
    }
    return bytes;
}

float BundleDownload::Percent() const {
    // Covers an empty list too, whose total of 0 would otherwise give 0.
    if (IsDone() && !Error()) return 1;
    return _totalBytes > 0 ? static_cast<float>(DownloadedBytes()) / static_cast<float>(_totalBytes)
                           : 0;
}

}  // namespace engine
