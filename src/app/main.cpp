#include <cstdio>
#include <cstdlib>

#include <glm/gtc/matrix_transform.hpp>

#include "platform/Errors.h"
#include "platform/drawing/MeshBuilder.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/fonts/TextLayout.h"
#include "platform/window/Touches.h"
#include "platform/window/Window.h"

using namespace platform;

namespace {

void BuildRoad(Mesh& road) {
    MeshBuilder builder;
    for (int row = 0; row < 120; ++row) {
        const auto box = [&](float x, float width, uint32_t colour) {
            builder.Paint(Colour::Rgb(colour));
            builder.Place(glm::translate(glm::mat4(1), {x, -0.2f, row * 2})).Box({width, 0.2f, 2});
        };
        for (int lane = -1; lane <= 1; ++lane) box(lane * 2, 2, (row + lane) % 2 ? 0xE7D9B4 : 0xDCC9A0);
        for (const float side : {-1.0f, 1.0f}) {
            box(side * 3.25f, 0.5f, row % 2 ? 0xF7EEDC : 0xC8643C);
            box(side * 33.5f, 60, row % 2 ? 0x57A676 : 0x4E9C6D);
        }
    }
    builder.Build(road);
}

// Opens the window on a piece of road. `picturePath`: where the picture after so many frames goes.
int Run(const char* picturePath, int frames) {
    Font::Prepare();
    Window window("Zephrun", {720, 1280});
    Touches touches;
    Renderer renderer;
    Mesh road;
    BuildRoad(road);
    const Material lit;
    Material sky;
    sky.Kind = Material::Shader::Sky;
    View view;
    view.Position = {0, 4, -4};
    view.ClearMode = View::Clear::Sky;
    view.Sky = &sky;
    ShaderValues globals;
    globals.Set(ShaderName("_FogParameters"), glm::vec4(50, 1 / 150.0f, 0, 0));
    const DrawItem items[] = {{&road, &lit}};
    TextLayout title;
    InterfaceList page;

    for (int frame = 1; !window.IsCloseRequested(); ++frame) {
        touches.NextFrame();
        window.ReadEvents(touches, std::chrono::milliseconds(window.IsHidden() ? 100 : 0));
        const glm::vec2 size = window.Size();
        const float scale = std::min(size.x / 720, size.y / 1280);
        title.Set("ZEPHRUN 风",
                  {.Size = 84, .IsBold = true, .Outline = 9, .OutlineTint = Colour::Rgb(0x1B2F66)},
                  size / scale);
        page.Clear();
        page.Add(title.Pieces(scale), {{scale, 0}, {0, scale}, {0, size.y / 3}});

        renderer.BeginFrame(window.Size());
        renderer.DrawWorld(view, globals, items);
        renderer.DrawInterface(page, glm::ortho(0.0f, size.x, 0.0f, size.y));
        if (picturePath && frame == frames) {
            renderer.ReadScreen().SavePng(picturePath);
            return 0;
        }
        window.Swap();
        if (frame == 1) {
            std::puts("first picture");
            std::fflush(stdout);
        }
    }
    return 0;
}

} // namespace

int main(int count, char** arguments) {
    try {
        return Run(count > 1 ? arguments[1] : nullptr, count > 2 ? std::atoi(arguments[2]) : 1);
    } catch (const Error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
