#include "platform/core/net/UploadToStorage.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Gzip.h"
#include "base/HttpClient.h"
#include "base/WorkerPool.h"
#include "zek/services/storage/common/v1/storage.pb.h"

namespace platform::UploadToStorage {

using zek::services::storage::common::v1::UploadContent;

namespace {

std::string ContentTypeOf(const UploadToStorageOptions& options) {
    return options.ContentType.empty() ? "application/octet-stream" : options.ContentType;
}

}  // namespace

std::string PrepareForUpload(std::string buffer, bool zip) {
    return zip ? base::Gzip(buffer) : buffer;
}

UploadContent ContentForUpload(std::string buffer, const UploadToStorageOptions& options) {
    UploadContent content;
    content.set_buffer(PrepareForUpload(std::move(buffer), options.UseGzipCompression));
    content.set_content_type(ContentTypeOf(options));
    if (options.UseGzipCompression) content.set_compressed("gzip");
    content.set_version(options.Version);
    return content;
}

std::optional<UploadContent> JSONContentForUpload(std::string json,
                                                  UploadToStorageOptions options) {
    if (json.empty()) return std::nullopt;
    options.ContentType = "application/json";
    return ContentForUpload(std::move(json), options);
}

base::Task<> UploadJSON(std::string signedUrl, std::string json, UploadToStorageOptions options,
                        base::CancellationToken cancellationToken) {
    options.ContentType = "application/json";
    return UploadBuffer(std::move(signedUrl), std::move(json), std::move(options),
                        cancellationToken);
}

base::Task<> UploadBuffer(std::string signedUrl, std::string buffer, UploadToStorageOptions options,
                          base::CancellationToken cancellationToken) {
    if (signedUrl.empty()) throw base::ArgumentError("signedUrl is missing");
    base::HttpRequest request{.Url = std::move(signedUrl), .Method = "PUT"};
    request.Headers = {{"Content-Type", ContentTypeOf(options)}};
    if (options.UseGzipCompression) request.Headers.emplace_back("Content-Encoding", "gzip");
    request.Body = co_await base::RunOnWorker(
        [&] { return PrepareForUpload(std::move(buffer), options.UseGzipCompression); });
    if (options.Progress) {
        request.Progress = [progress = options.Progress](int64_t sent, int64_t all) {
            if (all > 0) progress(static_cast<float>(sent) / static_cast<float>(all));
        };
    }
    try {
        co_await base::SendHttp(std::move(request), cancellationToken);
    } catch (const base::HttpError& error) {
        if (error.Failure != base::HttpFailure::Status) throw;
        throw base::HttpError(error.Failure,
                              base::CompositeFormat("Upload failed: {0} {1}; {2}", error.Status,
                                                    error.Reason, error.Body),
                              error.Status, error.Reason, error.Body);
    }
}

}  // namespace platform::UploadToStorage
