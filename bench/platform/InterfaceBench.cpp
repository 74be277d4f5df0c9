// Measures an idle page, a page with changing text, and opening a page.
#include "platform/data/Resources.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/Button.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/CanvasPainter.h"
#include "platform/interface/Image.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/interface/LineLayout.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/interface/effects/ShadowEffect.h"
#include "tests/TestFolder.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

namespace {

using namespace platform;

// 50 rows of six objects each: the row, an image, two text elements, and a button with its label.
class Page {
public:
    // Builds the page and brings it to rest, so that a benchmark can start timing as soon as the
    // constructor returns.
    Page() {
        m_engine.AddModule<InterfaceModule>();
        Object& page = Add<CanvasGroup>("page", nullptr);
        page.Add<Canvas>().SetCamera(&Object::Make("camera").Add<Camera>());
        Object& list = Add<VerticalLayout>("list", &page);
        for (int i = 0; i < 50; ++i) {
            Object& row = Add<Image>("row", &list);
            row.Get<Rectangle>()->SetAnchors({0, 1}, {1, 1});
            row.Get<Rectangle>()->SetSize({720, 60});
            Add<Image>("picture", &row);
            Add<Text>("name", &row).Get<Text>()->text = "Velko 的风车";
            // Each row overwrites the pointer, so after the loop it refers to the score of the
            // last row.
            m_score = Add<Text>("score", &row).Get<Text>();
            m_score->text = "12,480";
            Object& button = Add<Image>("button", &row);
            button.Add<Button>();
            Add<Text>("label", &button).Get<Text>()->text = "前往";
        }
        Frame();
        // Waits for background work that the first frame started. The three frames after it let
        // the page take in the results before anything is timed.
        Workers::Get().Wait();
        for (int i = 0; i < 3; ++i) Frame();
    }

    void Frame() {
        m_engine.RunFrame(1.0 / 60);
        // Paint returns a reference. Passing its address keeps the call from being optimised away
        // without copying the result.
        benchmark::DoNotOptimize(&m_painter.Paint());
    }

    // Call this before the timed loop, since it ends with a frame of its own in which the new
    // effects get their first run.
    void AddShadows() {
        // The score serves only as a way in: Root() climbs from it to the page, whose subtree
        // holds the graphics of all rows.
        for (Graphic* graphic : m_score->Owner().Root().GetAllInSubtree<Graphic>())
            graphic->Owner().Add<ShadowEffect>();
        Frame();
    }

    Text* m_score = nullptr;

private:
    // Adds the Rectangle before T, and returns the object instead of the component, so that
    // callers can use it as the parent of further objects.
    template <class T>
    static Object& Add(const char* name, Object* parent) {
        Object& object = Object::Make(name, parent);
        object.Add<Rectangle>();
        object.Add<T>();
        return object;
    }

    // Declared before the painter, so the engine exists first and is destroyed last.
    Engine m_engine;
    CanvasPainter m_painter;
};

// The 300 objects are 50 rows of six. The camera, the page and the list come on top of that.
void IdlePageOfThreeHundredObjects(benchmark::State& state) {
    Page page;
    for (auto _ : state) page.Frame();
}
BENCHMARK(IdlePageOfThreeHundredObjects)->Unit(benchmark::kMicrosecond);

void PageWithOneChangingText(benchmark::State& state) {
    Page page;
    int count = 0;
    for (auto _ : state) {
        // The counter gives a different string in each frame, 1, 2, 3 and so on, so the text never
        // matches that of the frame before.
        page.m_score->text = std::to_string(++count);
        page.Frame();
    }
}
BENCHMARK(PageWithOneChangingText)->Unit(benchmark::kMicrosecond);

// The effects have run before the measurement starts, so this should cost no more than their traversal.
void IdlePageWithAShadowOnEveryGraphic(benchmark::State& state) {
    Page page;
    page.AddShadows();
    for (auto _ : state) page.Frame();
}
BENCHMARK(IdlePageWithAShadowOnEveryGraphic)->Unit(benchmark::kMicrosecond);

// Measures from loading the file to the first frame, with images and glyphs already cached.
void OpenPageOfThreeHundredElements(benchmark::State& state) {
    const TestFolder folder;
    std::filesystem::create_directories(folder / "scenes");
    std::ofstream file(folder / "scenes/page.xml");
    file << "<scene><object name='camera'><Camera layers='0'/></object><canvas camera='camera'><column>";
    for (int i = 0; i < 50; ++i) {
        file << "<image rect='top 0 0 * 60' color='#FFFDF5'><image rect='left 10 0 40 40'/>"
                "<text rect='fill 60 0 300 0' align='left' text='Velko 的风车'/>"
                "<text rect='right 160 0 100 60' text='12,480'/>"
                "<button rect='right 10 0 140 50'><text bold='true' outline='#A24E05' "
                "text='前往'/></button></image>";
    }
    file << "</column></canvas></scene>";
    // The stream stays in scope until the function ends, so without this call the end of the XML
    // could still sit in its buffer when the scene is loaded.
    file.close();
    Resources::AddFolder(folder.Path());
    Engine engine;
    engine.AddModule<InterfaceModule>();
    CanvasPainter painter;
    for (auto _ : state) {
        Scenes::Load("page");
        engine.RunFrame(1.0 / 60);
        benchmark::DoNotOptimize(&painter.Paint());
        // Only loading, the first frame and painting are timed. Unloading is done with the clock
        // stopped, and the extra frame gives the engine a turn to deal with it before the page is
        // loaded again.
        state.PauseTiming();
        Scenes::Unload("page");
        engine.RunFrame(1.0 / 60);
        state.ResumeTiming();
    }
    // Resources is used through static calls, so its state is not tied to this function and has to
    // be reset by hand.
    Resources::Reset();
}
BENCHMARK(OpenPageOfThreeHundredElements)->Unit(benchmark::kMicrosecond);

} // namespace
