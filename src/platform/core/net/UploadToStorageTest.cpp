#include "platform/core/net/UploadToStorage.h"

#include <gtest/gtest.h>

#include "base/Gzip.h"
#include "base/HttpClient.h"
#include "localserver/ContentServer.h"
#include "zek/services/storage/common/v1/storage.pb.h"

namespace platform::UploadToStorage {
namespace {

TEST(UploadToStorage, CompressesContent) {
    EXPECT_FALSE(JSONContentForUpload(""));
    const auto json = JSONContentForUpload("{}");
    EXPECT_EQ(base::Gunzip(json->buffer()), "{}");
    EXPECT_EQ(json->content_type(), "application/json");
    EXPECT_EQ(json->compressed(), "gzip");

    const auto plain =
        ContentForUpload("ab", {.ContentType = "", .UseGzipCompression = false, .Version = "7"});
    EXPECT_EQ(plain.ShortDebugString(),
              R"(buffer: "ab" content_type: "application/octet-stream" version: "7")");
}

TEST(UploadToStorage, UploadsToASignedUrl) {
    localserver::ContentServer server;
    const std::string body(100'000, 'x');
    std::vector<float> steps;
    UploadBuffer(
        server.Url("/signed"), body,
        {.UseGzipCompression = false, .Progress = [&](float sent) { steps.push_back(sent); }})
        .Get();
    EXPECT_EQ(server.Get("/signed"), body);
    EXPECT_EQ(steps.back(), 1.0f);

    UploadJSON(server.Url("/json"), "{}").Get();
    EXPECT_EQ(base::Gunzip(server.Get("/json").value()), "{}");
    const std::string head = server.Requests().back();
    EXPECT_NE(head.find("Content-Encoding: gzip"), std::string::npos);
    EXPECT_NE(head.find("Content-Type: application/json"), std::string::npos);

    server.SetFault("/signed", localserver::Fault::NotFound);
    try {
        UploadBuffer(server.Url("/signed"), body).Get();
        ADD_FAILURE();
    } catch (const base::HttpError& error) {
        EXPECT_TRUE(std::string_view(error.what()).starts_with("Upload failed: 404 Not Found; "))
            << error.what();
    }
}

}  // namespace
}  // namespace platform::UploadToStorage
