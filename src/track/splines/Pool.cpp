/*
 * Moves objects along splines from one list of pairs kept in the engine state. Add() fills a free
 * pair, OnFrame() advances the occupied ones, and a pair is free whenever its object reference is
 * null. Access goes through Pairs(), which creates the component on first use.
 */
#include "track/splines/Pool.h"

#include "platform/objects/Time.h"
#include "track/splines/Spline.h"

namespace Zephrun {

DESCRIBE(Pool, Component)

void Pool::Add(Object& poolObject, Spline& spline, const Curve& curve) {
    FindFreePair() = {&poolObject, &spline, curve, 0, curve.EndTime()};
}

void Pool::Remove(const Object& poolObject) {
    const auto pair =
        std::ranges::find(Pairs(), &poolObject, [](const Pair& each) { return each.m_object.Get(); });
    if (pair != Pairs().end()) pair->m_object = nullptr;
}

void Pool::OnCreate() {
    constexpr std::size_t initialPairs = 10;
    Engine::State<Statics>() = {this, std::vector<Pair>(initialPairs)};
}

void Pool::OnFrame() {
    // The receiver of a message may add a pair, which invalidates iterators.
    for (std::size_t i = 0; i < Pairs().size(); ++i) {
        if (Pairs()[i].m_object) UpdatePair(Pairs()[i]);
    }
}

std::vector<Pool::Pair>& Pool::Pairs() {
    Statics& statics = Engine::State<Statics>();
    if (!statics.s_poolObject) InitialisePool();
    return statics.s_splinePool;
}

void Pool::InitialisePool() { Object::Make("Spline Pool").Add<Pool>(); }

Pool::Pair& Pool::FindFreePair() {
    std::vector<Pair>& pairs = Pairs();
    const auto free = std::ranges::find_if(pairs, [](const Pair& pair) { return !pair.m_object; });
    // Growing the list can move the existing pairs, so references to them must not be kept across
    // an Add().
    return free != pairs.end() ? *free : pairs.emplace_back();
}

void Pool::UpdatePair(Pair& pair) {
    Object& object = *pair.m_object;
    pair.m_time += Time::Delta();
    // If the spline is gone the object stays put, but its time runs on and the message is still
    // sent.
    if (pair.m_spline) object.SetPosition(pair.m_spline->PointOnSpline(pair.m_curve.At(pair.m_time)));
    if (pair.m_time < pair.m_endTime) return;
    // The pair is freed first, so that the receiver can start the next traversal.
    pair.m_object = nullptr;
    object.Send("SplinePoolTraversalFinished");
}

} // namespace Zephrun
