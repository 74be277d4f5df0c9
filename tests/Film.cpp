/*
 * Watches the game frame by frame for pops, which are sudden changes that belong to no movement,
 * fade or blinking. Shoot() stores a frame's picture, the mean colours of its cells and a list of
 * what was drawn. Once enough frames are there, Judge() looks at one that has others before and
 * after it, finds the cells that changed abruptly, and blames listed items that cover them.
 * Report() gathers the findings by moment and name, and the destructor writes them to a text file.
 */
#include "tests/Film.h"

#include "platform/drawing/pictures/Workers.h"
#include "platform/files/Files.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "platform/particles/ParticleSystem.h"
#include "platform/text/Format.h"
#include "platform/window/Screen.h"
#include "platform/world/MeshRenderer.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <unordered_set>

using namespace Zephrun;

namespace {

constexpr int cellSize = 10;      // in pixels; 40 units of the interface
constexpr float visibleStep = 14; // of a cell's mean colour, out of 255
constexpr int smallestPop = 8;    // in cells

// Takes the largest difference of the three channels, so a change of a single colour counts in
// full.
float Distance(const glm::vec3& a, const glm::vec3& b) {
    const glm::vec3 step = glm::abs(a - b);
    return std::max({step.x, step.y, step.z});
}

// The farthest that any edge has moved, so growing counts as much as moving.
float Distance(const Area& a, const Area& b) {
    const glm::vec2 step = glm::max(glm::abs(a.Min - b.Min), glm::abs(a.Max - b.Max));
    return std::max(step.x, step.y);
}

// Keeps a running counter from looking like a new text: "1,250 m" and "1,251 m" both become " m".
std::string WithoutNumbers(std::string text) {
    std::erase_if(text, [](char letter) { return letter == ',' || (letter >= '0' && letter <= '9'); });
    return text;
}

Area PlaceOnScreen(const Camera& camera, const glm::mat4& matrix, const Bounds& bounds) {
    const glm::vec2 screen = Screen::Size();
    // Starts inside out, so the first corner sets both ends. If no corner lies in front of the
    // camera, it stays that way and counts as empty.
    Area place{glm::vec2(1e9f), glm::vec2(-1e9f)};
    for (int corner = 0; corner < 8; ++corner) {
        // Each bit of the number picks a side: corner 5, binary 101, is at (1, -1, 1).
        const glm::vec3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        const glm::vec3 point =
            camera.WorldToViewport(matrix * glm::vec4(bounds.Center + side * bounds.Extents, 1));
        if (point.z < camera.near) { // below the picture, because the camera looks down
            place.Min.y = 0;
            continue;
        }
        place.Min = glm::min(place.Min, glm::vec2(point) * screen);
        place.Max = glm::max(place.Max, glm::vec2(point) * screen);
    }
    return place;
}

// The page that is open, or what the runner does.
std::string CurrentMoment() {
    // Asks the dialogs first, because they lie over the menu pages.
    const DialogSystem* dialogs = DialogSystem::Instance();
    if (dialogs && dialogs->CurrentPage()) return dialogs->CurrentPage()->Identifier();
    const MenuSystem* menus = MenuSystem::Instance();
    if (menus && menus->CurrentPage()) return menus->CurrentPage()->Identifier();
    const Character* runner = GameFlow::RunInProgress() ? Team::RunningCharacter() : nullptr;
    return runner ? std::string(EnumName(runner->MainTrackMovementController().CurrentState())) : "loading";
}

} // namespace

// The grid is rounded up, so a width of 405 pixels gives 41 columns and the pixels at the edge
// have a cell too.
Film::Film(std::string name, glm::ivec2 size)
    : m_name(std::move(name)),
      m_context(size),
      m_world(m_renderer),
      m_interface(&m_renderer),
      m_grid((size + cellSize - 1) / cellSize) {
    // Places are worked out from Screen::Size() and cells from the picture, so both must have the
    // same size.
    Screen::Set(size);
    m_renderer.SetSamples(1);
}

Film::~Film() { Files::WriteWhole("build/film_" + m_name + ".txt", Report()); }

// --- Each frame ---

void Film::Shoot() {
    // Room for eight frames on either side of the judged one. The search for blinking looks up to
    // seven frames away.
    constexpr std::size_t length = 17;
    Frame& frame = m_frames.emplace_back();
    frame.Number = m_nextNumber++;
    frame.Moment = CurrentMoment();
    frame.Picture = TakePicture();
    frame.Cells = FindCells(frame.Picture);
    ListInterface(frame.Drawn);
    ListWorld(frame.Drawn);
    // The first 16 calls judge nothing. After that each call judges one frame and drops the
    // oldest, so findings come some frames late.
    if (m_frames.size() < length) return;
    Judge();
    m_frames.pop_front();
}

Pixels Film::TakePicture() {
    Workers::Get().Wait();
    m_renderer.BeginFrame(Screen::Size());
    m_world.Draw();
    // Drawn after the world, so that it lies over it.
    m_interface.Draw();
    return m_renderer.ReadScreen();
}

std::vector<glm::vec3> Film::FindCells(const Pixels& picture) const {
    std::vector<glm::vec3> cells(static_cast<std::size_t>(m_grid.x * m_grid.y), glm::vec3(0));
    for (int y = 0; y < picture.Size.y; ++y) {
        for (int x = 0; x < picture.Size.x; ++x) {
            const uint32_t pixel = picture.At(x, y);
            // With 41 columns, the pixel at (37, 12) is in column 3 of row 1, and so goes to cell
            // 44.
            cells[static_cast<std::size_t>(y / cellSize * m_grid.x + x / cellSize)] +=
                glm::vec3(pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255);
        }
    }
    for (glm::vec3& cell : cells) cell /= cellSize * cellSize;
    return cells;
}

void Film::ListInterface(Items& items) {
    Canvas::VisitAll([&](Graphic& graphic, const InheritedState& inherited) {
        const auto* text = dynamic_cast<const platform::Text*>(&graphic);
        const auto* image = dynamic_cast<const Image*>(&graphic);
        const float opacity = (graphic.Tint() * inherited.Tint).A;
        // A graphic that fades in enters the list only once it passes this limit. Judge()
        // therefore has to tell a fade from a sudden appearance.
        if (opacity < 0.02f || (text && text->text.empty())) return;
        const glm::mat3x2 toPixels = inherited.Canvas->ToPixels(graphic.Owner());
        const Area area = graphic.Get<Rectangle>()->LocalArea();
        // The matrix can turn or mirror the rectangle, so the two corners are sorted again below.
        const glm::vec2 a = toPixels * glm::vec3(area.Min, 1), b = toPixels * glm::vec3(area.Max, 1);
        Item* item = Add(items, graphic, Area{glm::min(a, b), glm::max(a, b)}.Intersect(inherited.Clip));
        if (item) item->Opacity = opacity;
        if (item && text) item->Content = std::hash<std::string>()(WithoutNumbers(text->text));
        // Compares the sprite by its address, so another sprite in the same image counts as a
        // change.
        if (item && image) item->Content = std::hash<const void*>()(image->sprite.get());
    });
}

void Film::ListWorld(Items& items) {
    const Camera* const camera = Camera::Main();
    if (!camera || !camera->IsActiveAndEnabled()) return;
    for (const MeshRenderer* renderer : Scenes::FindAll<MeshRenderer>()) {
        if (!renderer->IsActiveAndEnabled() || !renderer->CurrentMesh()) continue;
        const DrawItem item = renderer->MakeItem();
        // What leaves the picture past the camera does not vanish, so it stays in the list without a place.
        if (!Add(items, *renderer, PlaceOnScreen(*camera, item.Matrix, item.Mesh->BoundingBox())))
            items.try_emplace(renderer);
    }
    for (ParticleSystem* system : ParticleSystem::AllEnabled()) {
        Area place{glm::vec2(1e9f), glm::vec2(-1e9f)};
        for (const MeshCopy& copy : system->MakeItem(camera->MakeView()).Copies) {
            // The copy holds the first three rows of its matrix, while glm builds from columns, so
            // the completed matrix is transposed.
            const glm::mat4 matrix =
                glm::transpose(glm::mat4(copy.Rows[0], copy.Rows[1], copy.Rows[2], {0, 0, 0, 1}));
            const Area particle = PlaceOnScreen(*camera, matrix, system->model->Geometry().BoundingBox());
            if (particle.IsEmpty()) continue;
            // All particles of a system share one item, whose place encloses them.
            place = {glm::min(place.Min, particle.Min), glm::max(place.Max, particle.Max)};
        }
        if (Item* item = Add(items, *system, place)) item->IsEffect = true;
    }
}

Film::Item* Film::Add(Items& items, const Component& component, const Area& pixels) {
    const Area visible = pixels.Intersect({glm::vec2(0), glm::vec2(Screen::Size())});
    // Nothing is added for what lies outside the picture, so callers must check for null.
    if (visible.IsEmpty()) return nullptr;
    Item& item = items[&component];
    item.Place = {visible.Min / float(cellSize), visible.Max / float(cellSize)};
    for (const Object* object = &component.Owner(); object; object = object->Parent()) {
        item.Path.push_back(object);
        // Names are kept apart from the items, because an object may be gone by the time its frame
        // is judged. The pointers in a path then serve only as keys and must not be followed.
        std::string& name = m_names[object];
        if (name != object->Name()) name = object->Name();
    }
    std::ranges::reverse(item.Path);
    return &item;
}

// --- Judging ---

// A cell changes if it does so much more than in the frames before and after, so a movement or a fade is
// none. It also changes if it is back in the next frame.
std::vector<bool> Film::FindChangedCells() const {
    std::vector<bool> changed(FrameAt(0).Cells.size());
    for (std::size_t cell = 0; cell < changed.size(); ++cell) {
        const auto step = [&](int from, int to) {
            return Distance(FrameAt(from).Cells[cell], FrameAt(to).Cells[cell]);
        };
        const float size = step(-1, 0);
        if (size < visibleStep) continue;
        // For a step of 50, the steps around it must stay below 20.
        const float usual = 0.4f * size;
        const bool isQuietBefore = std::max(step(-2, -1), step(-3, -2)) < usual;
        const bool isQuietAfter = std::max(step(0, 1), step(1, 2)) < usual;
        // After a flash of one frame the way back is as large as the way there, so the test for
        // quiet afterwards fails. This one compares with the colour before the flash.
        const bool isBack = step(-1, 1) < usual && step(-1, 2) < usual;
        // If a step of 20 ends up more than 40 away from the old colour, it was the start of a
        // larger change.
        const bool goesOn = std::max(step(-1, 3), step(-1, 5)) > 2 * size;
        changed[cell] = isQuietBefore && (isQuietAfter || isBack) && !goesOn;
    }
    return changed;
}

void Film::Judge() {
    std::vector<bool> changed = FindChangedCells();
    const auto total = static_cast<int>(std::ranges::count(changed, true));
    if (total < smallestPop) return;

    // Takes the changed cells of a place, if they are a good part of it.
    const auto count = [&](const Area& place, bool takes) {
        // Rounds outwards, so cells that the place covers only in part are counted too.
        const glm::ivec2 min = place.Min, max = glm::min(glm::ivec2(glm::ceil(place.Max)), m_grid);
        int cells = 0;
        for (int y = min.y; y < max.y; ++y) {
            for (int x = min.x; x < max.x; ++x) {
                auto cell = changed[static_cast<std::size_t>(y * m_grid.x + x)];
                cells += cell;
                // The elements of a vector<bool> are proxies, so despite the plain auto this
                // clears the cell in `changed` itself.
                if (takes) cell = false;
            }
        }
        const glm::ivec2 size = max - min;
        // At least a third of the place must have changed. In one of 4 by 4 cells, five are too
        // few and six are enough.
        return 3 * cells >= size.x * size.y ? cells : 0;
    };

    using Objects = std::unordered_set<const Object*>;
    const auto listObjects = [](const Items& items) {
        Objects objects;
        for (const auto& [component, item] : items) objects.insert(item.Path.begin(), item.Path.end());
        return objects;
    };
    const Items &before = FrameAt(-1).Drawn, &now = FrameAt(0).Drawn;
    const Objects objectsBefore = listObjects(before), objectsNow = listObjects(now);
    struct Pop {
        int Cells = 0;
        Area Place;
    };
    std::map<std::string, Pop> pops;
    // What is back within a moment blinks, but a single frame or two is a fault.
    const auto blinks = [&](const Component* component, int direction) {
        int frames = 3;
        while (frames < 8 && !FrameAt(direction * frames).Drawn.contains(component)) ++frames;
        // Being there at the third frame leaves 3, and not being there up to the seventh gives 8.
        // Neither is blinking, but a first return at frames 4 to 7 is.
        return frames > 3 && frames < 8;
    };
    // The first or last step of a fade is no pop, even if it is the only one that shows: over the road, a
    // dark shade and a bright panel can cancel each other out in the others.
    const auto fades = [&](const Component* component, int nearest, int next) {
        const auto opacity = [&](int frame) {
            const Items& drawn = FrameAt(frame).Drawn;
            const auto found = drawn.find(component);
            return found == drawn.end() ? 0 : found->second.Opacity;
        };
        // Appearing at 0.2 and going on to 0.4 is a fade, as 0.2 is less than 0.4. Appearing at 1
        // and staying there is not. A missing component has opacity 0.
        return opacity(nearest) < 2 * (opacity(next) - opacity(nearest));
    };
    const auto add = [&](const Item& item, const char* how, const Objects* others) {
        // Only looks at the cells without taking them, since the order of the items must not
        // decide who gets them.
        const int cells = count(item.Place, false);
        if (cells < smallestPop) return;
        std::size_t length = item.Path.size();
        while (others && length > 1 && !others->contains(item.Path[length - 2])) --length;
        // The path was cut to the topmost object that the other frame lacks, so a panel that
        // appears with twenty children becomes one pop under its own name.
        Pop& pop = pops[NameOf(item.Path, length) + how];
        if (cells > pop.Cells) pop = {cells, item.Place};
    };
    for (const auto& [component, item] : now) {
        const auto old = before.find(component);
        if (old == before.end()) {
            if (!item.IsEffect && !blinks(component, -1) && !fades(component, 0, 1))
                add(item, " appears", &objectsBefore);
            continue;
        }
        if (item.IsEffect) continue;
        if (item.Content != old->second.Content) add(item, " changes", nullptr);
        const auto step = [&, component = component](int from, int to) {
            const Items &a = FrameAt(from).Drawn, &b = FrameAt(to).Drawn;
            const auto first = a.find(component), second = b.find(component);
            const bool isInBoth = first != a.end() && second != b.end() && !first->second.Place.IsEmpty() &&
                                  !second->second.Place.IsEmpty();
            return isInBoth ? Distance(first->second.Place, second->second.Place) : 0;
        };
        const float jump = step(-1, 0);
        // The steps before and after must be much smaller, so steady fast movement is no jump.
        if (jump > 1 && std::max(step(-2, -1), step(0, 1)) < 0.4f * jump) add(item, " jumps", nullptr);
    }
    for (const auto& [component, item] : before) {
        // Effects are not exempt here: they may appear at once, but should not vanish at once.
        if (!now.contains(component) && !blinks(component, 1) && !fades(component, -1, -2))
            add(item, " vanishes", &objectsNow);
    }

    std::vector<std::pair<std::string, Pop>> sorted(pops.begin(), pops.end());
    std::ranges::stable_sort(sorted, std::greater<>(), [](const auto& pop) { return pop.second.Cells; });
    for (const auto& [what, pop] : sorted) {
        // Counts again, because larger pops have already taken the cells that they share with this
        // one. Each changed cell is thus blamed on one pop at most.
        if (count(pop.Place, false) >= smallestPop) Report(what, count(pop.Place, true));
    }
    const auto rest = static_cast<int>(std::ranges::count(changed, true));
    // Changes that no item explains are reported only if they are large: of 1200 cells, more than
    // 100 must be left.
    if (rest > static_cast<int>(changed.size()) / 12) Report("the picture changes", rest);
}

std::string Film::NameOf(const std::vector<const Object*>& path, std::size_t length) const {
    std::string name;
    for (std::size_t i = 0; i < length; ++i) {
        const std::string& part = m_names.at(path[i]);
        name += (i ? "/" : "") + part.substr(0, part.find(" (")); // pooled objects are numbered
    }
    return name;
}

void Film::Report(const std::string& what, int cells) {
    const Frame& frame = FrameAt(0);
    Kind& kind = m_kinds[frame.Moment + ": " + what];
    if (kind.Count++ == 0) kind.First = frame.Number;
    kind.Cells = std::max(kind.Cells, cells);
    // Saves pictures only the first time that a kind occurs, and only if the environment variable
    // is set.
    if (kind.Count == 1 && std::getenv("ZEPHRUN_FILM")) {
        std::string name = Format("{0:00000} {1}", frame.Number, what);
        // The slashes of an object's path would otherwise be read as folders.
        std::ranges::replace(name, '/', '.');
        SaveStrip(name);
    }
}

void Film::SaveStrip(const std::string& name) const {
    const glm::ivec2 size = m_frames.front().Picture.Size;
    // Puts the frames side by side with gaps of 4 pixels. At a width of 400, frame 2 starts at
    // 808.
    Pixels strip({(size.x + 4) * static_cast<int>(m_frames.size()), size.y});
    for (std::size_t i = 0; i < m_frames.size(); ++i) {
        for (int y = 0; y < size.y; ++y) {
            for (int x = 0; x < size.x; ++x)
                strip.At(static_cast<int>(i) * (size.x + 4) + x, y) = m_frames[i].Picture.At(x, y);
        }
    }
    const std::string folder = "build/film/" + m_name;
    Files::MakeFolder(folder);
    strip.SavePng(folder + "/" + name + ".png");
}

std::string Film::Report(std::span<const std::string_view> known, int smallest) const {
    std::string report;
    for (const auto& [what, kind] : m_kinds) {
        const auto isIn = [&what = what](std::string_view name) {
            // Matches any part of the entry, including the moment before the colon, so a known
            // page name hides all that happens on that page.
            return what.find(name) != std::string::npos;
        };
        if (kind.Cells < smallest || std::ranges::any_of(known, isIn)) continue;
        report += Format("{0} ({1} x, {2} cells, frame {3})\n", what, kind.Count, kind.Cells, kind.First);
    }
    return report;
}
