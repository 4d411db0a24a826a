#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Cancellation.h"
#include "base/Task.h"
#include "zek/services/storage/common/v1/storage.fwd.h"

/// Packs content for the platform's storage and, on request, uploads it.
namespace platform::UploadToStorage {

struct UploadToStorageOptions {
    std::string ContentType = "application/octet-stream";
    bool UseGzipCompression = true;
    std::function<void(float fractionSent)>
        Progress;  ///< called on the network thread; must return quickly
    std::string Version;
};

std::string PrepareForUpload(std::string buffer, bool zip);

zek::services::storage::common::v1::UploadContent ContentForUpload(
    std::string buffer, const UploadToStorageOptions& options = {});

/// Returns nullopt if `json` is empty.
std::optional<zek::services::storage::common::v1::UploadContent> JSONContentForUpload(
    std::string json, UploadToStorageOptions options = {});

/// Both functions send an HTTP PUT request to a presigned URL.
base::Task<> UploadJSON(std::string signedUrl, std::string json,
                        UploadToStorageOptions options = {},
                        base::CancellationToken cancellationToken = {});
base::Task<> UploadBuffer(std::string signedUrl, std::string buffer,
                          UploadToStorageOptions options = {},
                          base::CancellationToken cancellationToken = {});

}  // namespace platform::UploadToStorage
