/*
 * Builds the section lists that the normal mode draws from. StartNextSection moves the cursor on
 * and calls UpdateForNewDifficulty when the difficulty has changed or the list is used up. That
 * method filters all sections by difficulty, earlier use and a random theme, falls back to the
 * nearest sections if none fit, then shuffles the result and resets the cursor. The difficulty is
 * shared by the generators, while the lists belong to each one.
 */
#include "track/supply/TrackGenerator.h"

#include "core/objects/Utilities.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "track/supply/MissingContent.h"

#include <bit>

namespace Zephrun {
namespace {

using Themes = TemplateSection::Themes;

// The first generator that switches to the next difficulty makes it the current one for all generators.
struct SharedDifficulty {
    float Current = 1;
    // Written by ChangeDifficulty. It becomes Current when a generator next runs
    // UpdateForNewDifficulty with it.
    float Next = 1;
};
SharedDifficulty& Shared() { return Engine::State<SharedDifficulty>(); }

// Picks one of the themes, or no theme, each with the same probability.
Themes PickTheme(Themes possible) {
    unsigned themes = static_cast<unsigned>(possible);
    // The upper bound is exclusive, and the extra value 0 stands for no theme. With the bits 1011
    // the draw is 0 to 3. A draw of 2 clears the lowest bit once, giving 1010, and the lowest bit
    // left is 0010.
    const int draw = Random::Range(0, std::popcount(themes) + 1);
    if (draw == 0) return {};
    for (int i = 1; i < draw; ++i) themes &= themes - 1;
    return static_cast<Themes>(themes & -themes);
}

float DistanceTo(const TemplateSection& section, float difficulty) {
    // Zero inside the range, otherwise the gap to the nearer end. For a range of 3 to 5,
    // difficulty 7 gives max(-4, 2, 0) = 2.
    return std::max({section.DifficultyMin() - difficulty, difficulty - section.DifficultyMax(), 0.0f});
}

} // namespace

float TrackGenerator::CurrentDifficulty() { return Shared().Current; }
float TrackGenerator::NextDifficulty() { return Shared().Next; }
void TrackGenerator::ChangeDifficulty(float newDifficulty) { Shared().Next = newDifficulty; }

void TrackGenerator::StartNextSection() {
    Cursor& cursor = CursorOf(GenerationType::Normal);
    // The second test catches the case where another generator has already made the new difficulty
    // current: the shared values then agree, but this generator's list is still the old one.
    if (CurrentDifficulty() != NextDifficulty() || m_currentAvailableSectionsDifficulty != NextDifficulty())
        return UpdateForNewDifficulty(NextDifficulty(), false);
    // When the list runs out, the sections are allowed again and get a new order.
    cursor = {cursor.Section + 1, 0};
    if (cursor.Section >= static_cast<int>(m_currentDifficultyAvailableSections.size()))
        UpdateForNewDifficulty(CurrentDifficulty(), true);
}

void TrackGenerator::UpdateForNewDifficulty(float newDifficulty, bool ignoredUsed) {
    // The exchange stores the new value and returns the old one, so the flag is true only if the
    // value really changes.
    const bool hasChanged = std::exchange(Shared().Current, newDifficulty) != newDifficulty;
    m_pendingForcedRegeneration = false;
    if (hasChanged || ignoredUsed) m_currentDifficultyUsedSections.clear();
    std::erase_if(m_currentDifficultyUsedSections,
                  [&](const Ref<TemplateSection>& used) { return used->DifficultyMax() < newDifficulty; });

    // The first attempt leaves out used sections. If nothing remains, the second one admits them.
    const bool hasSections = GenerateCurrentSections(newDifficulty, ignoredUsed) ||
                             (!ignoredUsed && GenerateCurrentSections(newDifficulty, true));
    // An empty list has already been reported when it was loaded.
    if (!hasSections && !m_allSections.empty()) {
        ReportMissingContent(
            Format("The generator {0} cannot find any templates at difficulty {1} even with IgnoredUsed.",
                   Name(), newDifficulty));
        TakeNearestSections(newDifficulty);
    }
    m_currentAvailableSectionsDifficulty = newDifficulty;
    Utilities::Shuffle(m_currentDifficultyAvailableSections);
    Utilities::Shuffle(m_currentDifficultyGroundRailsSections);
    Utilities::Shuffle(m_currentDifficultTunnelExitsSections);
    // The old position has no meaning in the newly shuffled list.
    CursorOf(GenerationType::Normal) = {};
}

// Returns false if no normal section is left to lay.
bool TrackGenerator::GenerateCurrentSections(float difficulty, bool ignoredUsed) {
    for (TemplateSectionList* list :
         {&m_currentDifficultyAvailableSections, &m_currentDifficultyGroundRailsSections,
          &m_currentDifficultTunnelExitsSections}) {
        list->clear();
        list->reserve(m_allSections.size());
    }
    m_currentDifficultyUsedSections.reserve(m_allSections.size());
    Themes possible{};
    for (const Ref<TemplateSection>& section : m_allSections) {
        const bool isUsed = std::ranges::find(m_currentDifficultyUsedSections, section) !=
                            m_currentDifficultyUsedSections.end();
        if (!section->IsForDifficulty(difficulty) || (isUsed && !ignoredUsed)) continue;
        (section->IsGroundRails()  ? m_currentDifficultyGroundRailsSections
         : section->IsTunnelExit() ? m_currentDifficultTunnelExitsSections
                                   : m_currentDifficultyAvailableSections)
            .push_back(section);
        possible = possible | section->SectionThemes();
    }
    // The theme narrows only the normal sections. Ground rails and tunnel exits stay available
    // whatever theme is drawn, and with no theme nothing is removed.
    if (const Themes theme = PickTheme(possible); theme != Themes{}) {
        std::erase_if(m_currentDifficultyAvailableSections, [&](const Ref<TemplateSection>& section) {
            return !HasFlag(section->SectionThemes(), theme);
        });
    }
    return !m_currentDifficultyAvailableSections.empty();
}

// The fallback: takes the normal sections whose difficulty range is nearest, whatever their theme.
void TrackGenerator::TakeNearestSections(float difficulty) {
    float minDistance = std::numeric_limits<float>::max();
    for (const Ref<TemplateSection>& section : m_allSections) {
        if (section->IsGroundRails() || section->IsTunnelExit()) continue;
        const float distance = DistanceTo(*section, difficulty);
        // Ties are kept and a closer section discards what was collected before. Distances of 3,
        // 1, 1 and 2 leave the second and third sections.
        if (distance > minDistance) continue;
        if (distance < minDistance) m_currentDifficultyAvailableSections.clear();
        minDistance = distance;
        m_currentDifficultyAvailableSections.push_back(section);
    }
}

} // namespace Zephrun
