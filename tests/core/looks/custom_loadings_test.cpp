/*
 * Checks the pictures for loading screens from the server's announcement to the choice of one to
 * show. Reading an announcement drops unusable entries, clears old files from the "loading" folder
 * and leads to downloads; a picture is offered once its file is there. A local server answers any
 * request with the same image, so the tests depend on names and dates and not on content. Its
 * address and the server's time are set before the first Read.
 */
#include "core/looks/custom_loadings.h"

#include <gtest/gtest.h>

#include "engine/files/files.h"
#include "engine/web/local_server.h"
#include "net/server_time.h"
#include "player/user_options.h"
#include "support/test_application.h"

using namespace engine;

TEST(CustomLoadings, AreDownloadedAheadAndShownOnceTheyAreThere) {
    const std::string picture = *ReadFile(SOURCE_FOLDER "/sample/TextureAtlas/UI/Common.png");
    const LocalServer server([&](const ServerRequest&) { return ServerResponse{.body = picture}; });
    TestApplication app;
    using Type = CustomLoadings::LoadingType;
    UserOptions::instance().customLoadingFIlePath = server.url();
    // 1 May lies after the end of the past picture and before that of the spring one.
    ServerTime::Set(*DateTime::Make(2020, 5, 1, 0, 0, 0, DateTimeKind::Utc));
    // No announcement names this file, so the first Read has to delete it.
    ASSERT_TRUE(app.files().Write("loading/old.png", "x"));
    const auto announce = [](std::string_view list) {
        return ParseJson(R"({"customLoading":{"upserted":[)" + std::string(list) + "]}}");
    };
    // The number comes as text here and as a number below, and both must be read. The start date
    // of zeros sets no lower limit.
    const std::string spring =
        R"({"srl":"1","image_path":"event/spring.png","type":0,"start_date":"0000-00-00 00:00:00",
            "end_date":"2020-06-01 00:00:00"})";
    const std::string past = R"({"srl":2,"image_path":"past.png","type":0,"end_date":"2020-04-01 00:00:00"})";
    // Its date is still to come, so the path alone can be the reason for leaving it out.
    const std::string bad = R"({"srl":3,"image_path":"..","type":0,"end_date":"2021-04-01 00:00:00"})";

    CustomLoadings loadings;
    loadings.Read(announce(spring + "," + past + "," + bad));
    ASSERT_EQ(loadings.pictures().size(), 1u)
        << "pictures that are over or would leave the folder are left out";
    EXPECT_FALSE(app.files().Exists("loading/old.png"));

    EXPECT_EQ(loadings.GetRandomLoadingCachedPath(Type::Product), "");
    EXPECT_EQ(loadings.GetRandomLoadingCachedPath(Type::Event), "")
        << "the picture hasn't been downloaded yet";
    // Just the last part of the path is kept: event/spring.png is stored as loading/spring.png.
    ASSERT_TRUE(app.StepUntil([&] { return app.files().Exists("loading/spring.png"); }));
    EXPECT_EQ(loadings.GetRandomLoadingCachedPath(Type::Event), "loading/spring.png");

    loadings.Read(
        announce(spring + R"(,{"srl":4,"image_path":"summer.png","end_date":"2020-08-01 00:00:00"})"));
    loadings.CheckUndownloaded();
    EXPECT_TRUE(app.StepUntil([&] { return app.files().Exists("loading/summer.png"); }));
    // A reply without the list leaves the pictures alone, whereas an empty list, as below, removes
    // them together with their files.
    loadings.Read(ParseJson("{}"));
    EXPECT_EQ(loadings.pictures().size(), 2u);
    loadings.Read(announce(""));
    EXPECT_TRUE(loadings.pictures().empty());
    EXPECT_TRUE(app.files().List("loading").empty());
    // The server's time is shared, so it is cleared for the tests that follow.
    ServerTime::Set({});
}

TEST(CustomLoadings, SuitTheirTimeAndLevels) {
    const DateTime may(1000), june(2000);
    CustomLoadings::Picture picture;
    picture.startDate = may;
    picture.endDate = june;
    // Both ends of a range belong to it: 2000 still suits and 2001 doesn't, and levels 10 and 20
    // suit their limits. A rank of 0 sets no limit.
    const struct {
        DateTime now;
        int level, minRank, maxRank;
        bool suits;
    } cases[] = {
        {may, 1, 0, 0, true},    {june, 1, 0, 0, true},  {DateTime(2001), 1, 0, 0, false},
        {may, 9, 10, 0, false},  {may, 10, 10, 0, true}, {may, 20, 0, 20, true},
        {may, 21, 0, 20, false},
    };
    for (const auto& [now, level, minRank, maxRank, suits] : cases) {
        picture.minRank = minRank;
        picture.maxRank = maxRank;
        EXPECT_EQ(picture.IsFor(now, level), suits) << now.ticks() << " " << level;
    }
}
