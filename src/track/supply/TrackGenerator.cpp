/*
 * Lays the track one segment at a time. GenerateNextSegment asks FindNextSection for the section,
 * reads the segment at the mode's own cursor, has the Track lay it, and calls FinishSection once
 * the section is complete. The setters store a queued mode, which FinishSection makes current, or
 * switch at once when forced. Since each mode has its own cursor, a normal section can be
 * interrupted and resumed.
 */
#include "track/supply/TrackGenerator.h"

#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "track/supply/MissingContent.h"
#include "track/supply/TrackGeneratorTemplates.h"

DESCRIBE_ENUM(Zephrun::TrackGenerator::GenerationType, Normal, OrderedTrack, SpecificSection)

namespace Zephrun {
namespace {

// Works on a copy, so the caller's list keeps its entries.
TemplateGroups::TemplateSectionList WithoutEmptySections(TemplateGroups::TemplateSectionList sections) {
    std::erase_if(sections, [](const Ref<TemplateSection>& section) { return !section->CanBeLaid(); });
    return sections;
}

} // namespace

DESCRIBE(TrackGenerator, Component)

void TrackGenerator::OnStart() {
    m_track = Get<Track>();
    // The templates component must have started by now, or its list is still empty. The list for
    // normal mode is not built here, so HasSectionToLay returns false in that mode until a method
    // such as Reset builds it.
    m_allSections = WithoutEmptySections(Get<TrackGeneratorTemplates>()->TemplateSections());
    m_isLoaded = true;
}

// --- Laying ---

bool TrackGenerator::HasSectionToLay() const {
    // Answers true without looking at the section, because this mode has no list to check.
    if (m_generationType == GenerationType::SpecificSection) return true;
    return !(m_generationType == GenerationType::OrderedTrack ? m_orderedTrack
                                                              : m_currentDifficultyAvailableSections)
                .empty();
}

Routine TrackGenerator::GenerateNextSegment(TrackPiece::Lane lane, bool restrictGaps, bool blocking) {
    // Kept in a local variable because the mode can change while the routine waits for the laying.
    const GenerationType type = m_generationType;
    const Ref<TemplateSection> section = FindNextSection();
    if (!section) co_return;
    Cursor& cursor = CursorOf(type);
    // The second test covers a track that was cleared in the middle of a section: its remaining
    // segments still need a section to belong to.
    if (cursor.Segment == 0 || m_track->Sections().empty()) m_track->StartSection(*section, lane);
    const Ref<TemplateSegment> prototype =
        section->TemplateSegments()[static_cast<std::size_t>(cursor.Segment)];
    // Advanced before laying, so that a section requested meanwhile starts at its first segment.
    ++cursor.Segment;
    // Recorded as soon as the last segment is chosen, so a list rebuilt while it is being laid can
    // already leave this section out.
    if (type == GenerationType::Normal && IsAtEnd(cursor, *section)) {
        m_currentDifficultyUsedSections.push_back(section);
    }
    // After a fork the normal list is rebuilt when FinishSection returns to normal mode, even if
    // the difficulty is the same.
    if (type == GenerationType::SpecificSection && TrackSegment::IsFork(prototype->SegmentType())) {
        m_pendingForcedRegeneration = true;
    }

    Routine laying = m_track->CreateNextSegmentLike(section, prototype, lane, restrictGaps, blocking);
    co_await laying;
    m_lastSection = section;
    // Tested again after the wait. If a new specific section was requested meanwhile, its cursor
    // is back at 0, so the end of the old section does not count against the new amount.
    if (m_generationType == type && IsAtEnd(cursor, *section)) FinishSection();
}

TemplateSection* TrackGenerator::FindNextSection() {
    Cursor& cursor = CursorOf(m_generationType);
    const auto at = [&](const TemplateSectionList& list) -> TemplateSection* {
        const auto index = static_cast<std::size_t>(cursor.Section);
        return index < list.size() ? list[index].Get() : nullptr;
    };
    if (m_generationType == GenerationType::SpecificSection) {
        // Rewinds for the next repetition. FinishSection decides when the repetitions stop.
        if (m_specificSection && IsAtEnd(cursor, *m_specificSection)) cursor.Segment = 0;
        return m_specificSection.Get();
    }
    if (m_generationType == GenerationType::OrderedTrack) {
        TemplateSection* section = at(m_orderedTrack);
        if (!section || !IsAtEnd(cursor, *section)) return section;
        // Wraps around, so the ordered list repeats. With three sections, index 2 is followed by
        // (2 + 1) % 3 = 0.
        cursor = {(cursor.Section + 1) % static_cast<int>(m_orderedTrack.size()), 0};
        return at(m_orderedTrack);
    }
    TemplateSection* section = at(m_currentDifficultyAvailableSections);
    // StartNextSection can replace the list and reset the cursor, so the section is looked up
    // again afterwards.
    if (!section || IsAtEnd(cursor, *section)) StartNextSection();
    return at(m_currentDifficultyAvailableSections);
}

void TrackGenerator::FinishSection() {
    // Compares the count before decrementing it. An amount of 2 passes here once as 2 and ends the
    // mode when it passes as 1. An amount of 0 goes on to -1 and below, so it does not match and
    // the section repeats.
    if (m_generationType == GenerationType::SpecificSection && m_remainingSpecificSectionsToGenerate-- == 1) {
        m_nextGenerationType = GenerationType::Normal;
        if (m_resetSegmentIndexWhenReturningToNormal) CursorOf(GenerationType::Normal).Segment = 0;
    }
    // A queued mode takes effect here, between two sections. Without a request both values are
    // already equal.
    m_generationType = m_nextGenerationType;
    if (m_generationType == GenerationType::Normal &&
        (CurrentDifficulty() != NextDifficulty() || m_pendingForcedRegeneration)) {
        UpdateForNewDifficulty(NextDifficulty(), false);
    }
}

void TrackGenerator::DespawnFirstSegment() {
    if (!m_track->Segments().empty()) m_track->DespawnSegmentAtIndex(0);
}

// --- Generation modes ---

void TrackGenerator::SetGenerationToSpecific(TemplateSection& section, int amount, bool forceNow,
                                             bool restartsSection) {
    // An unusable section leaves the current mode and any queued request untouched.
    if (!section.CanBeLaid()) return;
    m_specificSection = &section;
    m_remainingSpecificSectionsToGenerate = amount;
    m_resetSegmentIndexWhenReturningToNormal = restartsSection;
    // Starts the requested section at its first segment, even if an earlier specific section was
    // only partly laid.
    CursorOf(GenerationType::SpecificSection) = {};
    m_nextGenerationType = GenerationType::SpecificSection;
    if (forceNow) m_generationType = GenerationType::SpecificSection;
}

void TrackGenerator::SetGenerationToOrdered(const TemplateSectionList& orderedTrack, bool forceNow,
                                            bool resetToBeginning) {
    m_orderedTrack = WithoutEmptySections(orderedTrack);
    if (resetToBeginning) CursorOf(GenerationType::OrderedTrack) = {};
    m_nextGenerationType = GenerationType::OrderedTrack;
    if (forceNow) m_generationType = GenerationType::OrderedTrack;
}

void TrackGenerator::SetGenerationToNormal(bool forceNow) {
    m_nextGenerationType = GenerationType::Normal;
    if (forceNow) {
        m_generationType = GenerationType::Normal;
        // A forced switch does not pass through FinishSection, so a waiting difficulty change has
        // to be applied here.
        if (CurrentDifficulty() != NextDifficulty()) UpdateForNewDifficulty(NextDifficulty(), false);
    }
    if (m_resetSegmentIndexWhenReturningToNormal) CursorOf(GenerationType::Normal).Segment = 0;
}

void TrackGenerator::GenerateGroundRails() { QueueOneOf(m_currentDifficultyGroundRailsSections, false); }

void TrackGenerator::GenerateTunnelExit() {
    if (!m_currentDifficultTunnelExitsSections.empty()) {
        return QueueOneOf(m_currentDifficultTunnelExitsSections, true);
    }
    ReportMissingContent("There is no tunnel exit at difficulty " + ToText(CurrentDifficulty()));
    // FinishSection returns to normal mode when it sees a count of 1, so even an endless section
    // stops after its current pass.
    m_remainingSpecificSectionsToGenerate = 1; // the tunnel must still end
}

void TrackGenerator::QueueOneOf(const TemplateSectionList& sections, bool restartsSection) {
    if (sections.empty()) return;
    // The upper bound is exclusive, which keeps the index inside the list. The empty list was
    // ruled out above.
    const int index = Random::Range(0, static_cast<int>(sections.size()));
    SetGenerationToSpecific(*sections[static_cast<std::size_t>(index)], 1, false, restartsSection);
}

void TrackGenerator::Reset(bool isOrdered) {
    m_pendingForcedRegeneration = false;
    // Clears the position of all three modes, as UpdateForNewDifficulty resets only the normal
    // one.
    m_cursors = {};
    m_currentDifficultyUsedSections.clear();
    if (isOrdered)
        m_generationType = m_nextGenerationType = GenerationType::OrderedTrack;
    else
        UpdateForNewDifficulty(CurrentDifficulty(), false);
    m_track->Clear();
}

void TrackGenerator::OverrideTemplates(const TemplateSectionList& templates,
                                       bool regenerateCurrentAvailableSections) {
    m_allSections = WithoutEmptySections(templates);
    // An immediate rebuild also forgets which sections were used. Otherwise the old list stays in
    // use and the flag makes FinishSection rebuild it on reaching normal mode.
    if (regenerateCurrentAvailableSections)
        UpdateForNewDifficulty(CurrentDifficulty(), true);
    else
        m_pendingForcedRegeneration = true;
}

void TrackGenerator::UseStandardTemplates(bool regenerateCurrentAvailableSections) {
    OverrideTemplates(Get<TrackGeneratorTemplates>()->TemplateSections(), regenerateCurrentAvailableSections);
}

} // namespace Zephrun
