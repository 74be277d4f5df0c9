#pragma once

#include "ui/pages/GuiGroup.h"
#include "ui/pages/PageIdentifiers.h"

namespace platform {
class Canvas;
class Raycaster;
} // namespace platform

namespace Zephrun {

// One page: it lives alone in a scene of its own, which comes when the page is first needed and goes when it
// closes. Its layout file describes it; PageElement.cpp tells how.
class GuiPage : public GuiGroup {
    REFLECTED
public:
    // A part of the page that its code asks for by name.
    struct NamedReference {
        REFLECTED_RECORD
        std::string m_referenceName;
        Ref<Object> m_referenceValue;
    };

    void Show(const Value& parameters) override;
    void Hide() override;
    void ShowComplete() override;
    void HideComplete() override;
    // Whoever leads the player elsewhere asks first.
    virtual bool CanLeavePage() { return true; }

    // The name of its member in the identifiers of its kind; `id` in layout files.
    const std::string& Identifier() const { return m_identifier; }
    const std::string& id() const { return m_identifier; }
    void SetId(const std::string& identifier) { m_identifier = identifier; }
    PageId Id() const;
    float PageTransitionDelay() const { return m_pageTransitionDelay; }
    void SetPageTransitionDelay(float seconds) { m_pageTransitionDelay = seconds; }
    // None without a name, or when nothing has it.
    Object* GetNamedReference(std::string_view name) const;

    // Called once for a page that has been read from its layout file: what stands on it is off until it
    // shows.
    virtual void FinishLayout();

    // With the page, once it is hidden and its transition delay has passed.
    EventList OnPageTransitionDelayElapsed;

protected:
    GuiPage();
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    virtual std::string_view CameraTagForCanvas() const = 0;
    void StartCameraSearch();

private:
    Routine FindCamera();
    Routine EndTransitionDelay();
    void SetRaycastersEnabled(bool enabled);

    bool m_enableDisableBaseCanvas = false;
    std::string m_identifier;
    float m_pageTransitionDelay = 0;
    std::vector<NamedReference> m_namedReferences;
    Ref<Canvas> m_canvas;
    std::vector<Ref<Raycaster>> m_raycasters;
};

} // namespace Zephrun
