#pragma once

#include "platform/animation/Clip.h"
#include "platform/data/TreeReader.h"

#include <memory>
#include <span>

namespace platform {

// Reads one <clip> element for the object that contains it.
class ClipReader {
public:
    ClipReader(TreeReader& tree, Object& animated) : m_tree(tree), m_animated(animated) {}

    std::shared_ptr<const Clip> Read(pugi::xml_node node);

private:
    void ReadKeys(pugi::xml_node node);
    Curve ReadCurve(pugi::xml_node node, std::string_view text) const;
    void ReadWholeKeys(pugi::xml_node node, std::string_view text, const ValueType& type,
                       std::span<Curve> curves) const;
    bool Repeats(pugi::xml_node keys) const;
    void ReadSteps(pugi::xml_node node, std::string_view text, const ValueType& type, Clip::Track& track);
    void ReadCalls(pugi::xml_node node);
    Clip::Locator LocatorOf(pugi::xml_node node, Entity& entity) const;

    TreeReader& m_tree;
    Object& m_animated;
    bool m_isSmooth = false;
    std::shared_ptr<Clip> m_clip = std::make_shared<Clip>();
};

} // namespace platform
