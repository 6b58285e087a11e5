#include "engine/net/web.h"
#include "web_server.h"
#include "world_test.h"

using namespace engine;

namespace {
struct Web : WorldTest {
    void Wait(const WebRequest& request) {
        for (int i = 0; i < 2000 && !request.Done(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            world.Step(0.02f);
        }
        ASSERT_TRUE(request.Done());
        EXPECT_EQ(request.Progress(), 1);
    }
    WebRequest Fetch(WebRequest request) {
        request.Send();
        Wait(request);
        return request;
    }
    std::string seen;                                 // what the server got
    WebServer server{[this](const std::string& request) {
        seen = request;
        std::string path = request.substr(request.find(' ') + 1);
        path.resize(path.find(' '));
        if (path == "/missing") return WebServer::Answer("404 Not Found", "no such page");
        if (path == "/away") return WebServer::Answer("302 Found", "", "Location: /hello\r\n");
        if (path == "/trap") return WebServer::Answer("302 Found", "", "Location: file:///etc/hostname\r\n");
        if (path == "/long") return WebServer::Answer("200 OK", std::string(100000, 'x'));
        if (path == "/endless") return "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + std::string(100000, 'x');
        if (path == "/cut") return std::string("HTTP/1.1 200 OK\r\nContent-Length: 500\r\n\r\nhalf");
        if (path == "/slow") std::this_thread::sleep_for(std::chrono::milliseconds(300));
        return WebServer::Answer("200 OK", path == "/empty" ? "" : "hello", "X-Version: 7\r\n");
    }};
};

TEST_F(Web, AnswersInALaterFrameOnTheMainThread) {
    auto request = WebRequest::Get(server.Url("/hello"));
    request.headers["X-Player"] = "Ann";
    Task<void> sent = request.Send();
    EXPECT_FALSE(request.Done() || sent.Finished());
    EXPECT_EQ(request.Progress(), 0);
    Wait(request);
    EXPECT_TRUE(sent.Succeeded());
    EXPECT_EQ(request.Result(), WebResult::Success);
    EXPECT_EQ(request.Status(), 200);
    EXPECT_EQ(request.Text() + request.Header("x-VERSION") + request.Error(), "hello7");
    EXPECT_NE(seen.find("X-Player: Ann\r\n"), seen.npos);
}

TEST_F(Web, TellsWhatWentWrong) {
    struct { std::string url; WebResult result; int status; std::string error, text; } cases[] = {
        {server.Url("/missing"), WebResult::ProtocolError, 404, "404 Not Found", "no such page"},
        {server.Url("/away"), WebResult::Success, 200, "", "hello"},
        {server.Url("/trap"), WebResult::ConnectionError, 302, "rotocol", ""},
        {server.Url("/long"), WebResult::DataProcessingError, 200, "longer than 1000 bytes", ""},
        {server.Url("/endless"), WebResult::DataProcessingError, 200, "longer than 1000 bytes", ""},
        {server.Url("/cut"), WebResult::ConnectionError, 200, " ", "half"},
        {server.Url("/slow"), WebResult::ConnectionError, 0, "timed out", ""},
        {"ftp://127.0.0.1/x", WebResult::ConnectionError, 0, "rotocol", ""},
        {"nonsense", WebResult::ConnectionError, 0, " ", ""},
        {"http://127.0.0.1:1/", WebResult::ConnectionError, 0, "connect", ""},
        {"file:///no/such/file", WebResult::ProtocolError, 404, "no file /no/such/file", ""},
    };
    for (auto& c : cases) {
        auto request = WebRequest::Get(c.url);
        request.most = 1000;
        request.timeout = c.url != server.Url("/slow") ? 20 : 0.1f;
        request = Fetch(request);
        EXPECT_EQ(request.Result(), c.result) << c.url << " " << request.Error();
        EXPECT_EQ(request.Status(), c.status) << c.url;
        EXPECT_EQ(request.Text(), c.text) << c.url;
        EXPECT_NE(request.Error().find(c.error), std::string::npos) << c.url << " " << request.Error();
    }
}

TEST_F(Web, SendsBodiesAndForms) {
    Fetch(WebRequest::Post(server.Url("/"), "{}"));
    EXPECT_TRUE(seen.starts_with("POST / ") && seen.ends_with("\r\n\r\n{}")) << seen;
    EXPECT_NE(seen.find("Content-Type: application/json"), seen.npos);
    for (std::string method : {"PUT", "DELETE", "HEAD"}) {
        EXPECT_EQ(Fetch(WebRequest(method, server.Url("/"))).Status(), 200);
        EXPECT_TRUE(seen.starts_with(method + " ")) << seen;
    }
    WebRequest form("POST", server.Url("/"));
    form.form = {{"a b", "1&2"}, {"c", ""}};
    Fetch(form);
    EXPECT_TRUE(seen.ends_with("\r\n\r\na%20b=1%262&c=")) << seen;
    form.form.push_back({"log", std::string("\0bytes", 6), "log.bin", "application/octet-stream"});
    Fetch(form);
    EXPECT_NE(seen.find("filename=\"log.bin\""), seen.npos);
    EXPECT_NE(seen.find(std::string("\0bytes", 6)), seen.npos);

    seen.clear();
    auto broken = WebRequest::Get(server.Url("/"));
    broken.headers["X"] = "1\r\nY: 2";
    EXPECT_EQ(Fetch(broken).Result(), WebResult::DataProcessingError);
    EXPECT_EQ(seen, "");
}

TEST_F(Web, SavesWholeFilesOnly) {
    auto save = [&](std::string url, std::string to) {
        auto request = WebRequest::Get(url);
        request.saveTo = to;
        return Fetch(request);
    };
    EXPECT_EQ(save(server.Url("/long"), "new/folder/long").Result(), WebResult::Success);
    EXPECT_EQ(Files::Read("new/folder/long"), std::string(100000, 'x'));
    save(server.Url("/empty"), "empty");
    EXPECT_EQ(Files::Read("empty"), "");
    Files::Write("kept", "old");
    for (auto* path : {"/cut", "/missing"}) EXPECT_NE(save(server.Url(path), "kept").Result(), WebResult::Success);
    EXPECT_EQ(Files::Read("kept"), "old");
    EXPECT_EQ(save(server.Url("/hello"), "kept/below").Result(), WebResult::DataProcessingError);
    EXPECT_EQ(Files::List(""), (std::vector<std::string>{"empty", "kept", "new"}));

    // A file: address is a download like any other; a large one takes several frames.
    std::string large(9 << 20, 'y');
    Files::Write("a b", large);
    auto copy = WebRequest::Get("file://" + UrlEncode(Files::Path("a b")).replace(0, 3, "/") + "?p=1");
    copy.saveTo = "copy";
    copy.Send();
    for (int i = 0; i < 5000 && copy.Progress() < 0.3f; ++i) Frames(1), usleep(100);
    EXPECT_FALSE(copy.Done());
    EXPECT_EQ(Files::List("").size(), 5u);
    copy.Abort();
    EXPECT_TRUE(copy.Done() && copy.Result() != WebResult::Success);
    EXPECT_EQ(Files::List("").size(), 4u);
    copy.Send();
    Wait(copy);
    EXPECT_EQ(copy.Status(), 200);
    EXPECT_EQ(Files::Read("copy"), large);
}

TEST_F(Web, ManyAtOnceAndWhoeverWaitsGoesOn) {
    static auto fetch = [](std::string url) -> Task<std::string> {
        auto request = WebRequest::Get(url);
        co_await request.Send();
        auto next = WebRequest::Get(url);             // a new one, from inside the answer
        co_await next.Send();
        co_return request.Text() + next.Text();
    };
    std::vector<Task<std::string>> all;
    for (int i = 0; i < 20; ++i) all.push_back(fetch(server.Url("/hello")));
    auto finished = [](const Task<std::string>& task) { return task.Finished(); };
    for (int i = 0; i < 5000 && !std::all_of(all.begin(), all.end(), finished); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Frames(1);
    }
    for (auto& task : all) { ASSERT_TRUE(task.Succeeded()); EXPECT_EQ(task.await_resume(), "hellohello"); }
    WebRequest::Get(server.Url("/slow")).Send();      // still under way when the world ends
}

TEST(Url, EncodesAndDecodes) {
    EXPECT_EQ(UrlEncode("a+b c/ü~"), "a%2Bb%20c%2F%C3%BC~");
    EXPECT_EQ(UrlDecode("a%2Bb%20c%2f+%zz%4"), "a+b c/+%zz%4");
    struct { const char *page, *link, *whole; } links[] = {
        {"https://a.b/c/d.html?x=1", "e f.html", "https://a.b/c/e%20f.html"}, {"https://a.b/c/d", "/top", "https://a.b/top"},
        {"http://a.b/c", "https://d.e/", "https://d.e/"}, {"file:///home/x/a.html", "b.html", "file:///home/x/b.html"},
        {"https://a.b/", "javascript:alert(1)", ""}, {"", "x", ""}};
    for (auto& l : links) EXPECT_EQ(UrlJoin(l.page, l.link), l.whole) << l.link;
}
}  // namespace
