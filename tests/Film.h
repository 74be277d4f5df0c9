#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/interface/Area.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/objects/Object.h"
#include "platform/window/Offscreen.h"
#include "platform/world/World.h"

#include <deque>
#include <map>
#include <string>
#include <unordered_map>

// Films the game in small pictures, and finds pops: what appears, vanishes, changes or jumps from one frame
// to the next, without a transition. The pictures decide what a player sees, and the lists of what was drawn
// say what it was. So nothing is reported that is hidden behind something else, or moves as fast before and
// after.
//
//     RunFrame();
//     m_film.Shoot(); // after each frame
//     EXPECT_EQ(m_film.Report(), "");
//
// The report is also written to build/film_NAME.txt. With ZEPHRUN_FILM=1, the frames around each pop are
// saved in build/film/NAME.
class Film {
public:
    // Makes the screen small, so create it before the game starts.
    explicit Film(std::string name, glm::ivec2 size = {180, 320});
    ~Film();

    void Shoot();
    // One line for each kind of pop since the film began: the moment, what it was, how often, and the first
    // frame. Leaves out those whose names contain one of the `known` texts, and those that never had as many
    // cells as `smallest`.
    std::string Report(std::span<const std::string_view> known = {}, int smallest = 0) const;

private:
    // What can be seen of a graphic, a model or a particle system. A name is a path in the scene.
    struct Item {
        std::vector<const platform::Object*> Path; // from the root; only for comparisons
        platform::Area Place;                      // in cells
        std::size_t Content = 0;                   // another value is another text or picture
        float Opacity = 1;                         // of a graphic
        bool IsEffect = false;
    };
    using Items = std::unordered_map<const platform::Component*, Item>;
    struct Frame {
        platform::Pixels Picture;
        std::vector<glm::vec3> Cells; // the mean colours of small squares, row by row
        Items Drawn;
        std::string Moment;
        int Number = 0;
    };
    struct Kind {
        int Count = 0;
        int First = 0; // frame
        int Cells = 0; // of the largest
    };

    platform::Pixels TakePicture();
    std::vector<glm::vec3> FindCells(const platform::Pixels& picture) const;
    void ListInterface(Items& items);
    void ListWorld(Items& items);
    Item* Add(Items& items, const platform::Component& component, const platform::Area& pixels);

    const Frame& FrameAt(int offset) const {
        return m_frames[m_frames.size() / 2 + static_cast<std::size_t>(offset)];
    }
    void Judge();
    std::vector<bool> FindChangedCells() const;
    std::string NameOf(const std::vector<const platform::Object*>& path, std::size_t length) const;
    void Report(const std::string& what, int cells);
    void SaveStrip(const std::string& name) const;

    std::string m_name;
    platform::Offscreen m_context;
    platform::Renderer m_renderer;
    platform::WorldDrawing m_world;
    platform::InterfaceModule m_interface;
    glm::ivec2 m_grid;
    std::deque<Frame> m_frames; // the one in the middle is judged
    int m_nextNumber = 0;
    std::map<std::string, Kind> m_kinds;
    std::unordered_map<const platform::Object*, std::string> m_names; // also of objects that are destroyed
};
