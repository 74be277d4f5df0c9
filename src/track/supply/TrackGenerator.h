#pragma once

#include "track/segments/TemplateGroups.h"

namespace Zephrun {

// Decides what comes next on the track beside it: sections drawn by difficulty and theme, one given section,
// or a given list in its order.
class TrackGenerator : public Component {
    REFLECTED
public:
    using TemplateSectionList = TemplateGroups::TemplateSectionList;
    enum class GenerationType { Normal = 0, OrderedTrack = 1, SpecificSection = 2 };
    static constexpr int StartOrder = 1; // after its templates are loaded

    // All generators share the difficulty. A change takes effect with their next sections.
    static float CurrentDifficulty();
    static void ChangeDifficulty(float newDifficulty);

    // Its templates are there.
    bool IsLoaded() const { return m_isLoaded; }

    // False when the list that it would take the next section from is empty.
    bool HasSectionToLay() const;
    // Lays one segment at the end of a lane; nothing when there is nothing to lay.
    Routine GenerateNextSegment(TrackPiece::Lane lane, bool restrictGaps, bool blocking);
    // The section of the segment that was laid last.
    TemplateSection* LastSection() const { return m_lastSection.Get(); }
    void DespawnFirstSegment();

    // Ends a section of normal generation early.
    void StartNextSection();
    // So many times, 0 without end, then normally again; `restartsSection` lays the interrupted section anew.
    // Takes the place of another specific section at once, of others when these have ended, or with
    // `forceNow`.
    void SetGenerationToSpecific(TemplateSection& section, int amount, bool forceNow,
                                 bool restartsSection = true);
    void SetGenerationToOrdered(const TemplateSectionList& orderedTrack, bool forceNow,
                                bool resetToBeginning);
    void SetGenerationToNormal(bool forceNow);
    // Now, or when the present section has ended.
    bool IsLayingSpecificSection() const {
        return m_generationType == GenerationType::SpecificSection ||
               m_nextGenerationType == GenerationType::SpecificSection;
    }
    // One section of the kind, after the present one.
    void GenerateGroundRails();
    void GenerateTunnelExit();

    // Empties the track and begins anew.
    void Reset(bool isOrdered);
    void OverrideTemplates(const TemplateSectionList& templates, bool regenerateCurrentAvailableSections);
    void UseStandardTemplates(bool regenerateCurrentAvailableSections);

protected:
    void OnStart() override;

private:
    static float NextDifficulty();

    // The next segment in one of the ways to generate.
    struct Cursor {
        int Section = 0;
        int Segment = 0;
    };
    static bool IsAtEnd(const Cursor& cursor, const TemplateSection& section) {
        return cursor.Segment >= static_cast<int>(section.TemplateSegments().size());
    }

    Cursor& CursorOf(GenerationType type) { return m_cursors[static_cast<std::size_t>(type)]; }

    TemplateSection* FindNextSection();
    void FinishSection();
    void QueueOneOf(const TemplateSectionList& sections, bool restartsSection);

    void UpdateForNewDifficulty(float newDifficulty, bool ignoredUsed);
    bool GenerateCurrentSections(float difficulty, bool ignoredUsed);
    void TakeNearestSections(float difficulty);

    Ref<Track> m_track;
    bool m_isLoaded = false;
    GenerationType m_generationType = GenerationType::Normal;
    GenerationType m_nextGenerationType = GenerationType::Normal;
    std::array<Cursor, 3> m_cursors; // by GenerationType
    Ref<TemplateSection> m_lastSection;

    TemplateSectionList m_allSections;
    TemplateSectionList m_currentDifficultyAvailableSections; // in the order in which they come
    TemplateSectionList m_currentDifficultyUsedSections;
    TemplateSectionList m_currentDifficultTunnelExitsSections;
    TemplateSectionList m_currentDifficultyGroundRailsSections;
    float m_currentAvailableSectionsDifficulty = 1;
    bool m_pendingForcedRegeneration = false;

    TemplateSectionList m_orderedTrack;
    Ref<TemplateSection> m_specificSection;
    int m_remainingSpecificSectionsToGenerate = 0;
    bool m_resetSegmentIndexWhenReturningToNormal = false;
};

} // namespace Zephrun
