/*
 * Runs WebViewController against a web view that writes down what it is told instead of showing
 * anything. The fixture puts its own factory into WebView::Create, opens a page and steps the
 * world; the tests then call the callbacks that a device would call. Closing takes effect in a
 * later step, which is why each close is followed by one before Page::shown is checked.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/world.h"
#include "foundation/constant.h"
#include "publisher/web_view_controller.h"

namespace Game {
namespace {

/// What a device's web view is told, and the page inside it.
struct Page : WebView {
  // Set by the constructor and cleared by the destructor, so null means that the controller has
  // let go of its view.
  static inline Page* shown = nullptr;
  std::string told;

  Page() { shown = this; }
  ~Page() override { shown = nullptr; }
  void SetFrame(engine::Rect pixels) override {
    told += fmt::format("frame {} {} {} {}, ", pixels.min.x, pixels.min.y, pixels.size.x, pixels.size.y);
  }
  void SetBackButtonEnabled(bool enabled) override { told += enabled ? "back, " : ""; }
  void SetJavaScriptEnabled(bool enabled) override { told += enabled ? "scripts, " : ""; }
  void Load(const std::string& url) override { told += "load " + url + ", "; }
  void Show(bool fade, float seconds) override { told += fmt::format("show {} {}", fade, seconds); }
  void AddJavaScript(const std::string& script, std::function<void(const std::string&)> done) override {
    // Replaces the record instead of adding to it, so a script that is added twice for one page
    // would not show here.
    told = script;
    done("0");
  }
  std::string Url() const override { return "here"; }
};

class WebPages : public testing::Test {
 protected:
  WebPages() {
    // Has to be in place before the controller makes its view, or it would ask the usual factory.
    WebView::Create = [] { return std::make_unique<Page>(); };
    Constant::ScreenResolutionOriginal = {2340, 1080};
    controller = &engine::Object::Create("Page").Add<WebViewController>();
    controller->Open("https://example.org");
    world.Step(0.01f);
  }
  ~WebPages() override { WebView::Create = usual; }

  // Initialised before the constructor's body replaces the factory, so it holds the one that the
  // destructor has to put back.
  const std::function<std::unique_ptr<WebView>()> usual = WebView::Create;
  engine::World world;
  engine::Ref<WebViewController> controller;
};

TEST_F(WebPages, FillTheScreenAndLearnToCloseThemselves) {
  ASSERT_TRUE(Page::shown);
  EXPECT_EQ(Page::shown->told,
            "frame 0 0 2340 1080, back, scripts, load https://example.org, show false 0.4");
  for (int page = 0; page < 2; ++page) {  // a link leads to the next one
    Page::shown->told.clear();
    // A new page starts without the objects of the last one, so halvex has to be defined after
    // every load.
    Page::shown->OnPageFinished(200, "");
    EXPECT_EQ(Page::shown->told,
              "var halvex = new Object();halvex.onClose = function()"
              "{ window.location.href =\"uniwebview://close\";};");
  }
}

TEST_F(WebPages, CloseByThePageTheButtonOrTheirOwner) {
  Page::shown->OnMessageReceived("open");
  world.Step(0.01f);
  ASSERT_TRUE(Page::shown);
  Page::shown->OnMessageReceived("close");
  world.Step(0.01f);
  EXPECT_FALSE(Page::shown);
  // Closing once more when the view is already gone must do no harm.
  controller->CloseWebView();

  controller->Start();
  Page::shown->OnMessageReceived("close");
  // The view lives until the next step, so a page can still finish loading after it has asked to
  // be closed.
  Page::shown->OnPageFinished(200, "");  // it still was loading
  world.Step(0.01f);

  controller->Start();
  EXPECT_TRUE(Page::shown->OnShouldClose());
  world.Step(0.01f);
  EXPECT_FALSE(Page::shown);

  controller->Start();
  // Destroying the owner must take the view along, although nobody has closed it.
  controller->Object().Destroy();
  world.Step(0.01f);
  world.Step(0.01f);
  EXPECT_FALSE(Page::shown);
}

}  // namespace
}  // namespace Game
