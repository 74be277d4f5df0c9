#include "publisher/plugin/PQWebView.h"

#include "platform/files/Files.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <filesystem>
#include <thread>

namespace {

using namespace Corvane;

// Replaces the desktop's browser by a script that writes down the address.
class WebView : public EngineTest {
protected:
    WebView() {
        Files::SetDataFolder(m_folder.Path());
        const std::string browser = m_folder / "xdg-open";
        Files::WriteWhole(browser, "#!/bin/sh\necho \"$1\" >'" + m_folder / "opened.part" + "' && mv '" +
                                       m_folder / "opened.part" + "' '" + m_folder / "opened" + "'\n");
        std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
        setenv("PATH", (m_folder.Path() + ":" + m_path).c_str(), 1);
    }
    ~WebView() override {
        setenv("PATH", m_path.c_str(), 1);
        Files::SetDataFolder("");
    }
    std::string OpenedAddress() {
        const std::string file = m_folder / "opened";
        for (int i = 0; i < 5000 && !Files::Exists(file); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const std::string address = Files::ReadText(file).value_or("nothing");
        Files::Delete(file);
        return address;
    }
    void Receive(std::string message, std::string text) {
        m_engine.PostMessage("web", std::move(message), std::move(text));
        RunFrames(1);
    }

    const std::string m_path = std::getenv("PATH");
    const TestFolder m_folder;
    PQWebView& m_view = Object::Make("web").Add<PQWebView>();
};

TEST_F(WebView, OpensAddressesAndPagesInTheBrowser) {
    m_view.OpenWebView("https://a.test/x?y", true, "exit", false, {});
    EXPECT_EQ(OpenedAddress(), "https://a.test/x?y\n");
    m_view.OpenWebViewWithHTML(R"(<img src="a.png"><script src="b.js"><link href="c.css"><a href="d">)",
                               "https://a.test//pages", true, "exit", {});
    const std::string address = OpenedAddress();
    ASSERT_TRUE(address.starts_with("file:///")) << address;
    EXPECT_EQ(Files::ReadText(address.substr(7, address.size() - 8)),
              R"(<img src="https://a.test/pages/a.png"><script src="https://a.test/pages/b.js">)"
              R"(<link href="https://a.test/pages/c.css"><a href="d">)");
}

TEST_F(WebView, ReportsViewsAndTheExitOfTheLastPage) {
    std::string reports;
    PQWebView::AddOnPageViewedAnalytics(
        [&](const std::string& url, const std::string& start, const std::string& end) {
            reports += url + "|" + start + "|" + end;
        });
    Receive("Native_PageViewedAnalytics", "a,b,1,2");
    EXPECT_EQ(reports, "a,b|1|2");
    for (const char* bad : {"1,2", "a,x,y"}) Receive("Native_PageViewedAnalytics", bad);
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_EQ(errors.size(), 2u);
    EXPECT_TRUE(errors[0].ends_with("containing at least 3 items")) << errors[0];
    EXPECT_TRUE(errors[1].ends_with("invalid: y")) << errors[1];
    EXPECT_EQ(reports, "a,b|1|2");

    // The callback may open the next page.
    std::string exits;
    m_view.OpenWebView("", true, "", false, [&](const std::string& code) {
        m_view.OpenWebView("", true, "", false, [&](const std::string& next) { exits += next; });
        exits += code;
    });
    Receive("Native_WebViewClosed", "first ");
    Receive("Native_WebViewClosed", "second");
    EXPECT_EQ(exits, "first second");
}

} // namespace
