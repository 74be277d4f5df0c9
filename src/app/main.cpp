#include <cstdio>
#include <cstdlib>

#include <glm/gtc/matrix_transform.hpp>

#include "platform/Errors.h"
#include "platform/drawing/MeshBuilder.h"
#include "platform/drawing/Renderer.h"
#include "platform/window/Touches.h"
#include "platform/window/Window.h"

using namespace platform;

namespace {

void BuildRoad(Mesh& road) {
    MeshBuilder builder;
    for (int row = 0; row < 120; ++row) {
        for (int lane = -1; lane <= 1; ++lane) {
            builder.Paint(Colour::Rgb((row + lane) % 2 ? 0xE7D9B4 : 0xDCC9A0));
            builder.Place(glm::translate(glm::mat4(1), {lane * 2, -0.2f, row * 2})).Box({2, 0.2f, 2});
        }
    }
    builder.Build(road);
}

// Opens the window on a piece of road. `picturePath`: where the picture after `frames` frames goes.
int Run(const char* picturePath, int frames) {
    Window window("Zephrun", {720, 1280});
    Touches touches;
    Renderer renderer;
    Mesh road;
    BuildRoad(road);
    const Material lit;
    Material sky;
    sky.Kind = Material::Shader::Sky;
    View view;
    view.Position = {0, 3, -4};
    view.ClearMode = View::Clear::Sky;
    view.Sky = &sky;
    ShaderValues globals;
    const DrawItem items[] = {{&road, &lit}};

    for (int frame = 1; !window.IsCloseRequested(); ++frame) {
        touches.NextFrame();
        window.ReadEvents(touches, std::chrono::milliseconds(window.IsHidden() ? 100 : 0));
        renderer.BeginFrame(window.Size());
        renderer.DrawWorld(view, globals, items);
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
