#include "platform/animation/ClipReader.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/drawing/Color.h"

#include <algorithm>

namespace platform {
namespace {

// An object with clips gets a ClipPlayer unless it already has a ClipHolder, such as an Animator.
void ReadClip(TreeReader& tree, pugi::xml_node node, Object& on) {
    auto* holder = on.Get<ClipHolder>();
    if (!holder) holder = &on.Add<ClipPlayer>();
    holder->AddClip(ClipReader(tree, on).Read(node));
}
[[maybe_unused]] const bool isElement = TreeReader::AddElement("clip", &ReadClip);

bool ParseChannels(std::string_view text, const ValueType& type, glm::vec4& channels) {
    if (type.Tag == &typeTag<glm::vec4> || type.Tag == &typeTag<Color>) return ParseColor(text, channels);
    return ParseFloats(text, {&channels.x, static_cast<std::size_t>(Clip::ChannelCount(type))});
}

// Gives each key the harmonic mean of the slopes to its neighbours, or 0 at a peak, so that the curve never
// overshoots. A cycle is smooth across its ends. Any other curve starts at full speed and eases out.
void SmoothSlopes(std::vector<Curve::Key>& keys, bool isCycle) {
    if (keys.size() < 2) return;
    const auto slopeAfter = [&keys](std::size_t i) {
        const float duration = keys[i + 1].Time - keys[i].Time;
        return duration > 0 ? (keys[i + 1].Value - keys[i].Value) / duration : 0;
    };
    const std::size_t last = keys.size() - 1;
    for (std::size_t i = 0; i <= last; ++i) {
        const float before = slopeAfter(i > 0 ? i - 1 : isCycle ? last - 1 : 0);
        const float after = i < last ? slopeAfter(i) : isCycle ? slopeAfter(0) : 0;
        keys[i].SlopeBefore = keys[i].SlopeAfter =
            before * after > 0 ? 2 * before * after / (before + after) : 0;
    }
}

} // namespace

std::shared_ptr<const Clip> ClipReader::Read(pugi::xml_node node) {
    Clip& clip = *m_clip;
    clip.Name = node.attribute("name").value();
    clip.Loops = m_tree.ReadValue<bool>(node, node.attribute("loop").as_string("false"));
    m_isSmooth = m_tree.ReadValue<bool>(node, node.attribute("smooth").as_string("false"));
    for (const pugi::xml_node child : node.children()) {
        const std::string_view name = child.name();
        if (name == "keys")
            ReadKeys(child);
        else if (name == "call")
            ReadCalls(child);
        else if (child.type() == pugi::node_element)
            m_tree.Fail(child, "a clip can only contain <keys> and <call>, not <" + std::string(name) + ">");
    }
    std::ranges::stable_sort(clip.Calls, {}, &Clip::TimedCalls::Time);
    const pugi::xml_attribute length = node.attribute("length");
    clip.Length = length ? m_tree.ReadValue<float>(node, length.value()) : clip.LastTime();
    if (!clip.Calls.empty() && clip.Calls.back().Time > clip.Length)
        m_tree.Fail(node, "a call after the end of \"" + clip.Name + "\" would never fire");
    return m_clip;
}

void ClipReader::ReadKeys(pugi::xml_node node) {
    const auto [owner, property] = m_tree.FindProperty(node, m_animated, node.attribute("of").value());
    const ValueType& type = *property.WriteType();
    Clip::Track& track = m_clip->Tracks.emplace_back(Clip::Track{LocatorOf(node, *owner), property, {}, {}});
    const int channels = Clip::ChannelCount(type);
    for (const pugi::xml_attribute attribute : node.attributes()) {
        const std::string_view name = attribute.name();
        const std::size_t channel =
            channels > 1 ? std::string_view("xyzw").substr(0, channels).find(name) : std::string_view::npos;
        if (name == "of" || name == "repeat") continue;
        if (channel != std::string_view::npos)
            track.Channels[channel] = ReadCurve(node, attribute.value());
        else if (name != "value")
            m_tree.Fail(node, "these keys have no \"" + std::string(name) + "\"");
        else if (channels == 0)
            ReadSteps(node, attribute.value(), type, track);
        else if (channels == 1)
            track.Channels[0] = ReadCurve(node, attribute.value());
        else
            ReadWholeKeys(node, attribute.value(), type, track.Channels);
    }
    if (Repeats(node)) track.Period = track.LastTime();
}

bool ClipReader::Repeats(pugi::xml_node keys) const {
    return m_tree.ReadValue<bool>(keys, keys.attribute("repeat").as_string("false"));
}

Curve ClipReader::ReadCurve(pugi::xml_node node, std::string_view text) const {
    if (!m_isSmooth) return m_tree.ReadValue<Curve>(node, text);
    Curve curve;
    ReadWholeKeys(node, text, valueType<float>, {&curve, 1});
    return curve;
}

// Reads pairs of time and value: "0 #FF0000, 0.5 #00FF00".
void ClipReader::ReadWholeKeys(pugi::xml_node node, std::string_view text, const ValueType& type,
                               std::span<Curve> curves) const {
    const int channels = Clip::ChannelCount(type);
    std::array<std::vector<Curve::Key>, 4> keys;
    while (!text.empty()) {
        std::string_view value = TakeToken(text, ',');
        const auto time = m_tree.ReadValue<float>(node, TakeToken(value, ' '));
        if (!keys[0].empty() && time < keys[0].back().Time) m_tree.Fail(node, "keys must be sorted by time");
        glm::vec4 numbers(0);
        if (!ParseChannels(value, type, numbers)) {
            m_tree.Fail(node, "\"" + std::string(value) + "\" is not " + DescribeExpected(type));
        }
        for (int i = 0; i < channels; ++i) keys[i].push_back({time, numbers[i]});
    }
    for (int i = 0; i < channels; ++i) {
        if (m_isSmooth) SmoothSlopes(keys[i], m_clip->Loops || Repeats(node));
        curves[i] = Curve(std::move(keys[i]));
    }
}

void ClipReader::ReadSteps(pugi::xml_node node, std::string_view text, const ValueType& type,
                           Clip::Track& track) {
    if (!type.Parse) m_tree.Fail(node, "a " + std::string(type.Tag->Name) + " cannot be keyed");
    while (!text.empty()) {
        std::string_view value = TakeToken(text, ',');
        Clip::Step& step = track.Steps.emplace_back();
        step.Time = m_tree.ReadValue<float>(node, TakeToken(value, ' '));
        if (track.Steps.size() > 1 && step.Time < track.Steps.end()[-2].Time)
            m_tree.Fail(node, "keys must be sorted by time");
        step.To.Make(type);
        m_tree.ReadText(node, Unquote(value), type, step.To.Address());
    }
}

void ClipReader::ReadCalls(pugi::xml_node node) {
    Clip::TimedCalls& timed = m_clip->Calls.emplace_back();
    timed.Time = m_tree.ReadValue<float>(node, node.attribute("at").as_string("0"));
    for (EventList::AuthoredCall& call : m_tree.FindCalls(node, m_animated, node.attribute("do").value())) {
        if (!call.Constants && !call.Operation->Operation->Parameters.empty())
            m_tree.Fail(node, std::string(call.Operation->Name) + " needs constants");
        timed.Calls.emplace_back(LocatorOf(node, *call.Target), std::move(call));
    }
}

Clip::Locator ClipReader::LocatorOf(pugi::xml_node node, Entity& entity) const {
    const bool isObject = &entity.Class() == &Object::s_class;
    const Object& object = isObject ? static_cast<Object&>(entity) : static_cast<Component&>(entity).Owner();
    if (!object.IsInSubtreeOf(m_animated)) {
        m_tree.Fail(node, "a clip can only animate its own object and its descendants, not \"" +
                              object.Name() + "\"");
    }
    return {&object == &m_animated ? std::string() : object.Name(), isObject ? nullptr : &entity.Class()};
}

} // namespace platform
