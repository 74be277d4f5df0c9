#pragma once

#include "ui/pages/GuiGroup.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace platform {
class Canvas;
}

namespace Zephrun {

// The base class of all pages. Each page has its own scene, which is loaded when the page is needed and
// unloaded when it closes. PageElement.cpp describes the format of its layout file.
class GuiPage : public GuiGroup {
    REFLECTED
public:
    // An object of the page that code looks up by name.
    struct NamedReference {
        REFLECTED_RECORD
        std::string m_referenceName;
        Ref<Object> m_referenceValue;
    };

    void Show(const Value& parameters) override;
    void Hide() override;
    void HideComplete() override;
    // No page takes input while a payment is in progress.
    bool AllowsInput() const override;
    // Callers should check this before they navigate away from the page.
    virtual bool CanLeavePage() { return true; }

    // The page's name in PageIdentifiers.cpp. Layout files set it with `id`.
    const std::string& Identifier() const { return m_identifier; }
    const std::string& id() const { return m_identifier; }
    void SetId(const std::string& identifier) { m_identifier = identifier; }
    PageId Id() const;
    float PageTransitionDelay() const { return m_pageTransitionDelay; }
    void SetPageTransitionDelay(float seconds) { m_pageTransitionDelay = seconds; }
    // Returns null for an empty or unknown name.
    Object* GetNamedReference(std::string_view name) const;
    void AddNamedReference(Object& object) { m_namedReferences.push_back({object.Name(), &object}); }

    // Called once after the layout file has been read. Deactivates the page's children until it is shown.
    virtual void FinishLayout();

    // Raised with the page as its argument, once the page is hidden and its transition delay has passed.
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

    bool m_enableDisableBaseCanvas = false;
    std::string m_identifier;
    float m_pageTransitionDelay = 0;
    std::vector<NamedReference> m_namedReferences;
    Ref<Canvas> m_canvas;
};

} // namespace Zephrun
