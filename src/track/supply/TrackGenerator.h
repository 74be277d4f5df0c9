#pragma once

#include "track/segments/TemplateGroups.h"

namespace Zephrun {

// Chooses the next segment for the Track on the same object. It has three modes: random sections by
// difficulty and theme, one specific section, or an ordered list.
class TrackGenerator : public Component {
    REFLECTED
public:
    using TemplateSectionList = TemplateGroups::TemplateSectionList;
    enum class GenerationType { Normal = 0, OrderedTrack = 1, SpecificSection = 2 };
    static constexpr int StartOrder = 1; // after TrackGeneratorTemplates has loaded the sections

    // All generators share the difficulty. A change takes effect at each generator's next section.
    static float CurrentDifficulty();
    static void ChangeDifficulty(float newDifficulty);

    // True once the section templates have been loaded.
    bool IsLoaded() const { return m_isLoaded; }

    // False if the current mode's list of sections is empty.
    bool HasSectionToLay() const;
    // Lays one segment at the end of the given lane. Does nothing if there is no section to lay.
    Routine GenerateNextSegment(TrackPiece::Lane lane, bool restrictGaps, bool blocking);
    // The section of the segment that was laid last.
    TemplateSection* LastSection() const { return m_lastSection.Get(); }
    void DespawnFirstSegment();

    // Skips the rest of the current section in normal mode.
    void StartNextSection();
    // Lays the section `amount` times (0: endlessly) and then returns to normal mode. With `restartsSection`,
    // the interrupted section is then laid again from its start. The request replaces another specific
    // section at once. In the other modes it waits for the current section to end, unless `forceNow` is set.
    void SetGenerationToSpecific(TemplateSection& section, int amount, bool forceNow,
                                 bool restartsSection = true);
    void SetGenerationToOrdered(const TemplateSectionList& orderedTrack, bool forceNow,
                                bool resetToBeginning);
    void SetGenerationToNormal(bool forceNow);
    // True if a specific section is being laid or is queued.
    bool IsLayingSpecificSection() const {
        return m_generationType == GenerationType::SpecificSection ||
               m_nextGenerationType == GenerationType::SpecificSection;
    }
    bool IsLayingJunction() const {
        return IsLayingSpecificSection() && m_specificSection && m_specificSection->ContainsJuntion();
    }
    // Each queues one section of its kind after the current section.
    void GenerateGroundRails();
    void GenerateTunnelExit();

    // Clears the track and restarts generation.
    void Reset(bool isOrdered);
    void OverrideTemplates(const TemplateSectionList& templates, bool regenerateCurrentAvailableSections);
    void UseStandardTemplates(bool regenerateCurrentAvailableSections);

protected:
    void OnStart() override;

private:
    static float NextDifficulty();

    // The position of the next segment in one generation mode.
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
    std::array<Cursor, 3> m_cursors; // indexed by GenerationType
    Ref<TemplateSection> m_lastSection;

    TemplateSectionList m_allSections;
    TemplateSectionList m_currentDifficultyAvailableSections; // in laying order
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
