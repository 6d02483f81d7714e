/*
 * Checks that a tracked event goes out with the token of the market the build is set to. A
 * recording platform takes the place of the installed one and notes the arguments of each
 * trackEvent before passing the call on. The markets then take turns on the same settings, and
 * each compares just the entries added since its turn began.
 */
#include "net/attribution_tracking.h"

#include <gmock/gmock.h>

#include "core/build.h"
#include "engine/files/settings.h"
#include "net/platform.h"
#include "support/test_application.h"

using namespace AttributionTracking;
using EnumData::CountryCode;

TEST(AttributionTracking, EachRegionHasItsOwnTokens) {
    struct Service : DesktopPlatform {
        std::future<json::value> Call(std::string_view method, const json::array& arguments) override {
            if (method == "trackEvent") heard.push_back(ToJson(arguments));
            return DesktopPlatform::Call(method, arguments);
        }
        std::vector<std::string> heard;
    };
    TestApplication app;
    app.settings().Set("ATTRIBUTION_APP_OPEN", ",,,korapp");
    app.settings().Set("ATTRIBUTION_LOGIN", ",,jpnlog,korlog,glblog");
    app.settings().Set("ATTRIBUTION_PURCHASE", "twnpur,,jpnpur,korpur,glbpur");
    auto own = std::make_unique<Service>();
    // Moving the pointer leaves the object where it is, so this reference still reads what the
    // platform hears.
    const Service& service = *own;
    Platform::SetInstance(std::move(own));

    // A token of one market is swapped for the same event's token in the current one: under GLB,
    // korlog becomes glblog, while korapp becomes empty since its list ends at the fourth place.
    // The unlisted other1 goes out unchanged.
    const std::pair<CountryCode, std::vector<std::string>> cases[] = {
        {CountryCode::GLB,
         {R"(["glblog"])", R"([""])", R"(["glblog"])", R"(["other1"])", R"(["glbpur",1.5,"USD"])"}},
        {CountryCode::CHN, {R"([""])", R"([""])", R"([""])", R"(["other1"])", R"(["",1.5,"USD"])"}},
        {CountryCode::KOR,
         {R"(["korlog"])", R"(["korapp"])", R"(["korlog"])", R"(["other1"])", R"(["korpur",1.5,"USD"])"}},
    };
    const auto country = CurrentBundleVersion::targetMarket;
    for (const auto& [region, tracked] : cases) {
        CurrentBundleVersion::targetMarket = region;
        const std::size_t before = service.heard.size();
        Event(EventType::LOGIN);
        EventLocalization("korapp");
        EventLocalization("korlog");
        EventLocalization("other1");
        SetRevenue(1.5, "USD");
        EXPECT_THAT(
            std::vector(service.heard.begin() + static_cast<std::ptrdiff_t>(before), service.heard.end()),
            testing::ElementsAreArray(tracked));
    }
    CurrentBundleVersion::targetMarket = country;
    Platform::SetInstance(nullptr);
}
