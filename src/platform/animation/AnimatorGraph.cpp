/*
 * Builds the graph that an animator runs, either from an XML file or from a list of clip names.
 * Names are turned into indexes into States and Parameters while building, so the order of both
 * lists must stay fixed afterwards. Reading a file takes two passes: the first creates the states,
 * the second their transitions and the initial parameter values. Lookups return the first match,
 * or None.
 */
#include "platform/animation/AnimatorGraph.h"

#include "platform/animation/Animator.h"
#include "platform/data/FieldReader.h"

#include <algorithm>

namespace platform {

DESCRIBE_ASSET(AnimatorGraph, Asset)

namespace {

// Fills the given graph from the file. It keeps references to both, so it must not outlive either.
class GraphReader {
public:
    GraphReader(const DataFile& file, AnimatorGraph& graph) : m_file(file), m_values(file), m_graph(graph) {}

    void Read() {
        // Read all states first, because a transition may refer to a later state.
        for (const pugi::xml_node node : m_file.Root().children("state")) ReadState(node);
        std::size_t state = 0;
        for (const pugi::xml_node node : m_file.Root().children()) {
            const std::string_view name = node.name();
            // The states were created in document order, so counting the same nodes again pairs
            // each with its state.
            if (name == "state")
                ReadTransitions(node, m_graph.States[state++].Transitions);
            else if (name == "any")
                ReadTransitions(node, m_graph.GlobalTransitions);
            else if (name == "parameter")
                ReadParameter(node);
            else if (node.type() == pugi::node_element)
                m_file.Fail(node, "an animator can only contain <parameter>, <state> and <any>");
        }
        // An animator enters state 0 first, so there has to be one.
        if (m_graph.States.empty()) m_file.Fail(m_file.Root(), "an animator needs a state");
    }

private:
    void ReadParameter(pugi::xml_node node) {
        // The parameter may exist already, because a state's speed or time, or an earlier
        // condition, creates it on first mention; its index then stays the same.
        const int parameter = ParameterOf(node.attribute("name").value());
        m_graph.Parameters[parameter].Initial =
            m_values.ReadValue<float>(node, node.attribute("value").value());
    }

    void ReadState(pugi::xml_node node) {
        AnimatorGraph::State& state = m_graph.States.emplace_back();
        for (const pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view name = attribute.name();
            if (name == "name")
                state.Name = attribute.value();
            else if (name == "clip")
                state.Clip = attribute.value();
            else if (name == "speed")
                state.Speed = ParameterOf(attribute.value());
            else if (name == "time")
                state.Time = ParameterOf(attribute.value());
            else if (name == "range")
                state.TimeRange = m_values.ReadValue<glm::vec2>(node, attribute.value());
            else if (name == "damping")
                state.Damping = m_values.ReadValue<float>(node, attribute.value());
            else if (name == "tempo")
                state.Tempo = m_values.ReadValue<Curve>(node, attribute.value());
            else
                m_file.Fail(
                    node, "a state's attributes are name, clip, speed, tempo, time, range and damping, not " +
                              std::string(name));
        }
    }

    void ReadTransitions(pugi::xml_node node, std::vector<AnimatorGraph::Transition>& transitions) {
        for (const pugi::xml_node element : node.children("transition")) {
            AnimatorGraph::Transition& transition = transitions.emplace_back();
            transition.To = StateOf(element, element.attribute("to").value());
            for (std::string_view rest = element.attribute("except").value(); !rest.empty();) {
                if (const std::string_view name = TakeToken(rest, ' '); !name.empty())
                    transition.Except.push_back(StateOf(element, name));
            }
            transition.Blend = m_values.ReadValue<float>(element, element.attribute("blend").as_string("0"));
            for (std::string_view rest = element.attribute("when").value(); !rest.empty();) {
                if (const std::string_view term = TakeToken(rest, ' '); !term.empty())
                    transition.Conditions.push_back(ReadCondition(element, term));
            }
            // An empty list of conditions would count as met, and the transition would fire
            // without a cause.
            if (transition.Conditions.empty())
                m_file.Fail(element, "a transition needs a condition in \"when\"");
        }
    }

    AnimatorGraph::Condition ReadCondition(pugi::xml_node node, std::string_view term) {
        using enum AnimatorGraph::Condition::Test;
        // Tested first, so "end" means the clip's end even if a parameter has that name.
        if (term == "end") return {ClipEnd};
        if (term.starts_with('!')) return {Off, ParameterOf(term.substr(1))};
        const std::size_t sign = term.find_first_of("<>");
        if (sign == std::string_view::npos) return {On, ParameterOf(term)};
        // For "Falling_Value>0" the sign is at index 13: the text before it names the parameter
        // and the text after it is the threshold.
        return {term[sign] == '>' ? Above : Below, ParameterOf(term.substr(0, sign)),
                m_values.ReadValue<float>(node, term.substr(sign + 1))};
    }

    int StateOf(pugi::xml_node node, std::string_view name) const {
        const int state = m_graph.FindState(name);
        if (state == AnimatorGraph::None)
            m_file.Fail(node, "there is no state \"" + std::string(name) + "\"");
        return state;
    }

    // A name not seen before adds a parameter that starts at 0, so parameters need no declaration,
    // while StateOf rejects unknown states. Names are compared by hash, with the same function
    // that callers of the animator use.
    int ParameterOf(std::string_view name) {
        const int32_t hash = Animator::Hash(name);
        const int known = m_graph.FindParameter(hash);
        if (known != AnimatorGraph::None) return known;
        m_graph.Parameters.push_back({hash});
        return static_cast<int>(m_graph.Parameters.size()) - 1;
    }

    const DataFile& m_file;
    FieldReader m_values;
    AnimatorGraph& m_graph;
};

} // namespace

std::shared_ptr<Asset> AnimatorGraph::LoadFile(const std::filesystem::path& path) {
    const DataFile file(path);
    auto graph = std::make_shared<AnimatorGraph>();
    GraphReader(file, *graph).Read();
    return graph;
}

std::shared_ptr<const AnimatorGraph> AnimatorGraph::FromClips(std::span<const std::string> clips) {
    auto graph = std::make_shared<AnimatorGraph>();
    for (const std::string& clip : clips) {
        // Taken before the additions, so the clip's state, parameter and transition share one
        // index. For the clips "idle" and "run", the trigger "run" sets parameter 1, which leads
        // to state 1. If a name occurs twice, lookups find the first.
        const auto index = static_cast<int>(graph->States.size());
        graph->Parameters.push_back({Animator::Hash(clip)});
        graph->States.push_back({clip, clip});
        graph->GlobalTransitions.push_back({index, 0, {{Condition::Test::On, index}}});
    }
    return graph;
}

int AnimatorGraph::FindState(std::string_view name) const {
    const auto found = std::ranges::find(States, name, &State::Name);
    return found == States.end() ? None : static_cast<int>(found - States.begin());
}

int AnimatorGraph::FindParameter(int32_t hash) const {
    const auto found = std::ranges::find(Parameters, hash, &Parameter::Hash);
    return found == Parameters.end() ? None : static_cast<int>(found - Parameters.begin());
}

} // namespace platform
