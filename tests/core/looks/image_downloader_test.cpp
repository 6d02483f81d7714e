/*
 * Checks how pictures travel from a web server through a file to a texture, and what happens when
 * one of these steps fails. A local server counts the requests, so the tests can tell a download
 * from a picture taken out of memory or a file. Completions arrive through Take, and IsDone steps
 * the application until one has come. Decoding is also tested alone, with headers that claim huge
 * sizes.
 */
#include "core/looks/image_downloader.h"

#include <gtest/gtest.h>

#include "engine/files/files.h"
#include "engine/web/local_server.h"
#include "support/temporary_folder.h"
#include "support/test_application.h"

using namespace engine;

class ImageDownloaderTest : public testing::Test {
protected:
    ServerResponse Answer(const ServerRequest& request) {
        ++asked;
        if (request.path.ends_with(".png")) return {.body = picture};
        if (request.path.ends_with(".txt")) return {.body = "no picture"};
        // The body is a good picture, so it can be refused for the status alone.
        return {.status = 404, .body = picture};
    }
    // Resets done, so it has to be called anew for each request. The former texture stays in taken
    // until the completion replaces it.
    ImageDownloader::Completion Take() {
        done = false;
        return [this](std::shared_ptr<Texture> texture) {
            taken = std::move(texture);
            done = true;
        };
    }
    bool IsDone() {
        return app.StepUntil([this] { return done; });
    }

    // The server's handler reads picture and asked, so both are declared before the server and
    // outlive it.
    const std::string picture = *ReadFile(SOURCE_FOLDER "/sample/TextureAtlas/UI/Common.png");
    std::atomic<int> asked = 0;
    LocalServer server{[this](const ServerRequest& request) { return Answer(request); }};
    TestApplication app;
    ImageDownloader& images = ImageDownloader::instance();
    std::shared_ptr<Texture> taken;
    bool done = false;
};

TEST_F(ImageDownloaderTest, FetchesAPictureOnce) {
    images.LoadOrDownloadTexture(server.url() + "/a.png", "loading/a.png", Take());
    ASSERT_TRUE(IsDone());
    ASSERT_TRUE(taken);
    EXPECT_EQ(app.files().Read("loading/a.png"), picture);

    // Holding the first texture keeps its address from being used again, which makes the
    // comparison after Clear meaningful.
    const auto first = taken;
    images.LoadOrDownloadTexture(server.url() + "/a.png", "loading/a.png", Take());
    EXPECT_TRUE(done) << "a known picture comes at once";
    EXPECT_EQ(taken, first);
    images.Clear();
    // Clear has emptied the memory but not the folder, so this reads the file and makes a
    // different texture.
    images.LoadTexture("loading/a.png", Take());
    EXPECT_TRUE(taken && taken != first);
    // The picture is stored already, so the completion comes at once, without a texture and
    // without a request.
    images.DownloadImage(server.url() + "/a.png", "loading/a.png", Take());
    EXPECT_TRUE(done && !taken);
    EXPECT_EQ(asked, 1);

    images.LoadOrDownloadTexture(server.url() + "/a.png", "", Take());
    EXPECT_TRUE(IsDone() && taken && asked == 2) << "without a path nothing is kept";
}

// A picture of a few bytes can ask for gigabytes, or for minutes.
TEST(Pixels, RefuseSizesThatNobodyNeeds) {
    using namespace std::string_literals;
    const TemporaryFolder folder;
    const std::string file = (folder / "a.png").string();
    ASSERT_TRUE(Pixels(3, 2).SavePng(file));
    std::string picture = *ReadFile(file);
    const auto read = Pixels::Decode(picture);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 3);
    // The width of a PNG stands in four bytes from offset 16, highest byte first, so this claims
    // 65536 columns.
    picture.replace(16, 4, "\0\1\0\0"s);
    EXPECT_FALSE(Pixels::Decode(picture));
    EXPECT_FALSE(Pixels::Decode("BM"s + std::string(70, '\1')));
    // A JPEG whose frame header claims 65535 by 65535 pixels. The suffix s keeps the zero bytes,
    // which would otherwise end the text.
    EXPECT_FALSE(Pixels::Decode("\xff\xd8\xff\xe0\0\4ab\xff\xc0\0\x11\x8\xff\xff\xff\xff\3"s));
    EXPECT_FALSE(Pixels::Decode("\xff\xd8\xff"s));
}

TEST_F(ImageDownloaderTest, KeepsOnlyPictures) {
    images.LoadOrDownloadTexture(server.url() + "/a.txt", "loading/a.png", Take());
    EXPECT_TRUE(IsDone() && !taken);
    // An answer that is no picture isn't asked for again, unlike the failed status below: 1
    // request here and 3 there make 4.
    EXPECT_EQ(asked, 1);
    images.LoadOrDownloadTexture(server.url() + "/lost", "loading/a.png", Take());
    EXPECT_TRUE(IsDone() && !taken);
    EXPECT_EQ(asked, 4) << "the download is tried three times";
    EXPECT_FALSE(app.files().Exists("loading/a.png"));
    images.LoadTexture("loading/a.png", Take());
    EXPECT_TRUE(done && !taken);
}

TEST_F(ImageDownloaderTest, GivesUpASilentServer) {
    const LocalServer silent([](const ServerRequest&) { return ServerResponse{.delay = 60}; });
    images.LoadOrDownloadTexture(silent.url(), "", Take());
    // Nothing is given up after 44 seconds of application time, but everything by 48, before the
    // delay of 60 has passed.
    app.Step(44, 1);
    EXPECT_FALSE(done);
    app.Step(4, 1);
    EXPECT_TRUE(done && !taken);
}
