#include "publisher/plugin/PQWebView.h"

#include "platform/files/Files.h"
#include "tests/FakeBrowser.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Corvane;

class ViewListener : public Component {
    REFLECTED
public:
    void OnView(const std::string& url, const std::string& start, const std::string& end) {
        m_reports += url + "|" + start + "|" + end;
    }
    std::string m_reports;
};
DESCRIBE(ViewListener, Component)

class WebView : public EngineTest {
protected:
    WebView() { Files::SetDataFolder(m_folder.Path()); }
    ~WebView() override { Files::SetDataFolder(""); }
    void Receive(std::string message, std::string text) {
        m_engine.PostMessage("web", std::move(message), std::move(text));
        RunFrames(1);
    }

    const TestFolder m_folder;
    FakeBrowser m_browser;
    PQWebView& m_view = Object::Make("web").Add<PQWebView>();
};

TEST_F(WebView, OpensAddressesAndPagesInTheBrowser) {
    m_view.OpenWebView("https://a.test/x?y", true, "exit", false, {});
    EXPECT_EQ(m_browser.TakeAddress(), "https://a.test/x?y");
    m_view.OpenWebViewWithHTML(R"(<img src="a.png"><script src="b.js"><link href="c.css"><a href="d">)",
                               "https://a.test//pages", true, "exit", {});
    const std::string address = m_browser.TakeAddress();
    ASSERT_TRUE(address.starts_with("file:///")) << address;
    EXPECT_EQ(Files::ReadText(address.substr(7)),
              R"(<img src="https://a.test/pages/a.png"><script src="https://a.test/pages/b.js">)"
              R"(<link href="https://a.test/pages/c.css"><a href="d">)");
    // The third slash of such an address begins its path.
    m_view.OpenWebViewWithHTML(R"(<img src="a.png">)", "file:///pages//", true, "exit", {});
    EXPECT_EQ(Files::ReadText(m_browser.TakeAddress().substr(7)), R"(<img src="file:///pages/a.png">)");
}

TEST_F(WebView, ReportsViewsAndTheExitOfTheLastPage) {
    auto& listener = Object::Make("listener").Add<ViewListener>();
    const std::string& reports = listener.m_reports;
    PQWebView::OnPageViewedAnalytics() += {&listener, &ViewListener::OnView};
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
