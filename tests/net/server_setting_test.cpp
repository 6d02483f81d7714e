/*
 * Checks which setting each market and environment gets. From the live setting it walks down the
 * fallbacks and switches to one of them. The current setting is shared static state, so Reset runs
 * before the first look at it and again at the end.
 */
#include "net/server_setting.h"

#include <gtest/gtest.h>

#include "engine/files/settings.h"
#include "support/test_application.h"

using enum EnumData::CountryCode;
using Environment = ServerSetting::Environment;

TEST(ServerSetting, EachMarketAndEnvironmentHasItsOwn) {
    TestApplication app;
    ServerSetting::Reset();
    EXPECT_EQ(ServerSetting::instance().NAME, "Live");
    EXPECT_TRUE(ServerSetting::instance().USE_PACKET_ENCRYPT);
    EXPECT_FALSE(ServerSetting::GetServerSetting(KOR, Environment::LOCAL)->USE_PACKET_ENCRYPT);
    EXPECT_TRUE(ServerSetting::GetServerSetting(KOR, Environment::DEV_AS_LIVE));
    EXPECT_FALSE(ServerSetting::GetServerSetting(JPN, Environment::DEV_AS_LIVE));
    EXPECT_FALSE(ServerSetting::GetServerSetting(NONE, Environment::LOCAL));

    app.settings().Set("CDN_URL_ReviewGLB", "https://review");
    app.settings().Set("BRX_SERVICE_ID_ReviewGLB", "7");
    const auto review = ServerSetting::instance().GetFallback();
    ASSERT_TRUE(review);
    EXPECT_EQ(review->CDN_URL, "https://review");
    // The chain goes from live to review to stage and ends there with an empty result.
    EXPECT_FALSE(review->GetFallback()->GetFallback()) << "the stage setting has no fallback";
    ServerSetting::ChangeServer(*review);
    EXPECT_EQ(ServerSetting::instance().CDN_URL, "https://review");
    // The 7 given to the review setting mustn't show here: changing servers takes over the address
    // but not this id.
    EXPECT_EQ(ServerSetting::instance().BRX_SERVICE_ID, "10000") << "the setting of the start stays";
    ServerSetting::Reset();
    EXPECT_EQ(ServerSetting::instance().NAME, "Live");
}
