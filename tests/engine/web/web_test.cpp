/*
 * Sends requests through Web to a LocalServer whose handler answers by path, and checks results,
 * files, cookies, aborting and progress. Web needs steps: a call gets done, and its handler is
 * called, while the test's loop waits and steps. Fetch wraps this for tests that want just the
 * answer, while others keep the WebCall to watch or abort it. Local files go through the same
 * calls, but need mayBeFile.
 */
#include "engine/web/web.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/files/files.h"
#include "engine/web/local_server.h"
#include "support/temporary_folder.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// WaitForAnswer lets the loop sleep between steps, and 500 rounds bound the wait if the condition
// never comes true.
bool StepUntil(Web& web, const std::function<bool()>& condition) {
    for (int i = 0; i < 500 && !condition(); ++i) {
        web.WaitForAnswer(0.01);
        web.Step();
    }
    return condition();
}

// Returns the answer by value, since the call it belongs to ends with this function.
WebAnswer Fetch(Web& web, WebRequest request) {
    const WebCall call = web.Send(std::move(request));
    EXPECT_TRUE(StepUntil(web, [&] { return call.IsDone(); }));
    return call.answer();
}

}  // namespace

TEST(Web, CarriesBytesAndHeadersBothWays) {
    const std::string reply(600'000, '\xee');
    ServerRequest seen;
    const LocalServer server([&](const ServerRequest& request) {
        seen = request;
        return ServerResponse{.body = reply, .headers = {{"UUID", "17"}}};
    });
    Web web;
    // The length is given to keep the zero byte, which must arrive like any other.
    const std::string body("a\0b", 3);
    const WebAnswer answer = Fetch(web, {.url = server.url() + "/그림 1?a=b",
                                         .method = "POST",
                                         .headers = {{"service_zone", "10"}},
                                         .body = body});
    EXPECT_EQ(answer.result, WebResult::ok);
    EXPECT_TRUE(answer.body == reply);
    // The server wrote "UUID": header names are found whatever their case.
    EXPECT_EQ(FindHeader(answer.headers, "uuid"), "17");
    EXPECT_EQ(seen.method, "POST");
    // The Korean letters and the space are escaped as UTF-8 bytes, the space as %20 before the 1,
    // while the question mark still parts path and query.
    EXPECT_EQ(seen.path, "/%ea%b7%b8%eb%a6%bc%201");
    EXPECT_EQ(seen.query, "a=b");
    EXPECT_EQ(seen.body, body);
    EXPECT_EQ(FindHeader(seen.headers, "service_zone"), "10");
}

TEST(Web, TellsFailuresApartAndLeavesNoHalfFile) {
    const LocalServer server([](const ServerRequest& request) {
        if (request.path == "/lost") return ServerResponse{.status = 404, .body = "sorry"};
        if (request.path == "/late") return ServerResponse{.body = "x", .delay = 5};
        if (request.path == "/cut") return ServerResponse{.body = std::string(100, 'x'), .cutAfter = 50};
        if (request.path == "/long") return ServerResponse{.body = std::string(2000, 'x')};
        return ServerResponse{.body = "whole"};
    });
    // The temporary server is gone at the end of this statement, so nobody listens at its address
    // any more.
    const std::string nobody = LocalServer({}).url();
    const TemporaryFolder folder;
    const auto file = folder / "sub" / "a.zip";
    Web web;
    // The order matters. The first case finds no file and must not make one; the second stores
    // "whole"; those after it fail and must leave that file as it was.
    const struct {
        std::string url;
        WebResult result;
        std::string body;
        std::optional<std::string> file;
    } cases[] = {
        {server.url() + "/lost", WebResult::status, "sorry", {}},
        {server.url() + "/", WebResult::ok, "", "whole"},
        {server.url() + "/long", WebResult::tooLong, "", "whole"},
        {server.url() + "/late", WebResult::timeout, "", "whole"},
        {server.url() + "/cut", WebResult::failed, "", "whole"},
        {nobody, WebResult::failed, "", "whole"},
        {"file://" + (folder / "missing").string(), WebResult::failed, "", "whole"},
        {"no address", WebResult::failed, "", "whole"},
    };
    for (const auto& [url, result, body, stored] : cases) {
        // The limit of 1000 lets the 100 bytes of "/cut" pass but not the 2000 of "/long". A delay
        // of 5 outlasts a timeout of 200, as the two count in different units.
        const WebAnswer answer =
            Fetch(web, {.url = url, .timeout = 200, .file = file, .most = 1000, .mayBeFile = true});
        EXPECT_EQ(answer.result, result) << url;
        EXPECT_EQ(answer.error.empty(), result == WebResult::ok) << url;
        // An answer that went into the file leaves the body empty, while the text of a 404 stays
        // in the body.
        EXPECT_EQ(answer.body, body) << url;
        EXPECT_EQ(ReadFile(file), stored) << url;
    }
    // The folder "sub" was made on the way, and no partly written file lies beside the finished
    // one.
    EXPECT_THAT(Files(folder.path()).List("", true), ElementsAre("sub/a.zip"));
    // Percent and hash have a meaning in addresses; in the address of a local file they must be
    // taken as they are.
    ASSERT_TRUE(WriteFile(folder / "50%#1", "local"));
    const std::string local = "file://" + (folder / "50%#1").string();
    EXPECT_EQ(Fetch(web, {.url = local, .mayBeFile = true}).body, "local");
    EXPECT_EQ(Fetch(web, {.url = local}).result, WebResult::failed)
        << "a server could name any file of the device";
    for (const std::string& url : {server.url(), local})
        EXPECT_EQ(Fetch(web, {.url = url, .file = file / "below", .mayBeFile = true}).result,
                  WebResult::unwritable)
            << url;
}

TEST(Web, CookiesStayInTheirStore) {
    const LocalServer server([](const ServerRequest& request) {
        if (request.path == "/user/login" || request.path == "/town/info")
            return ServerResponse{.headers = {{"Set-Cookie", request.body + "; HttpOnly"}}};
        // Sends back the cookies it was given, so that the body shows what the client has sent.
        return ServerResponse{.body = std::string(FindHeader(request.headers, "Cookie"))};
    });
    Web web;
    auto cookies = std::make_shared<CookieStore>();
    for (const auto& [path, cookie] : {std::pair("/user/login", "id=6"), {"/town/info", "id=7"}}) {
        Fetch(web, {.url = server.url() + path, .method = "POST", .body = cookie, .cookies = cookies});
        // The cookie names no path, and a browser would keep that of /user/login to /user. The
        // store sends it to every path tried here, so the one from /town/info replaces id=6 and
        // doesn't join it.
        for (const char* const next : {"/user/info", "/town/harvest", "/"})
            EXPECT_EQ(Fetch(web, {.url = server.url() + next, .cookies = cookies}).body, cookie) << next;
    }
    EXPECT_EQ(Fetch(web, {.url = server.url(), .cookies = std::make_shared<CookieStore>()}).body, "");
    EXPECT_EQ(Fetch(web, {.url = server.url()}).body, "");

    EXPECT_TRUE(cookies->Get("http://elsewhere/").empty());
    const auto held = cookies->Get(server.url());
    ASSERT_EQ(held.size(), 1u);
    EXPECT_EQ(held[0].name + "=" + held[0].value, "id=7");
    const auto own = std::make_shared<CookieStore>();
    // A cookie set for a deep path is sent to the root as well: the path of the address doesn't
    // count.
    own->Set(server.url() + "/deep/path", {"copy", held[0].value});
    EXPECT_EQ(Fetch(web, {.url = server.url(), .cookies = own}).body, "copy=7");
}

TEST(Web, NobodyIsCalledAfterAbort) {
    const LocalServer server([](const ServerRequest& request) {
        return ServerResponse{.delay = request.path == "/late" ? 10.0 : 0.0};
    });
    struct Owner : Living {};
    // A handler given together with an owner is dropped when the owner dies, though the call
    // itself still gets done.
    auto owner = std::make_unique<Owner>();
    Web web;
    std::string calls;
    WebCall late = web.Send({.url = server.url() + "/late"}, [&](WebAnswer&) { calls += "late "; });
    WebCall second;
    // The returned call is thrown away, which doesn't abort the request: "first " is still
    // expected below.
    web.Send({.url = "file:///dev/null", .mayBeFile = true}, [&](WebAnswer&) {
        calls += "first ";
        // The second answer may already be waiting when this runs, and even then its handler must
        // not be called.
        second.Abort();
    });
    second =
        web.Send({.url = "file:///dev/null", .mayBeFile = true}, [&](WebAnswer&) { calls += "second "; });
    const WebCall orphan =
        web.Send({.url = server.url()}, {owner.get(), [&](WebAnswer&) { calls += "orphan "; }});
    owner.reset();
    // No step is taken meanwhile, so the answers pile up and the first handler runs before the
    // second has been told.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // all answers but the late one have come
    EXPECT_TRUE(StepUntil(web, [&] { return orphan.IsDone(); }));
    EXPECT_EQ(second.answer().result, WebResult::aborted);
    late.Abort();
    EXPECT_TRUE(late.IsDone());
    // A further step shows that the aborted request has left nothing behind to be told.
    web.Step();
    EXPECT_EQ(calls, "first ");
}

TEST(Web, TellsProgress) {
    const LocalServer server([](const ServerRequest&) {
        return ServerResponse{.body = std::string(100'000, 'x'), .duration = 0.3};
    });
    Web web;
    const WebCall call = web.Send({.url = server.url()});
    double last = 0;
    int growths = 0;
    // The condition also measures: each round compares the progress with that of the round before.
    // The extra question at the end adds no growth, as the progress stays at 1.
    EXPECT_TRUE(StepUntil(web, [&] {
        if (call.progress() > last) ++growths;
        last = call.progress();
        return call.IsDone();
    }));
    EXPECT_GT(growths, 3);
    EXPECT_EQ(last, 1);
    EXPECT_EQ(call.received(), 100'000u);
}
