#pragma once

namespace Corvane {

// Will stand between the game's store and the payments.
class Store {
public:
    static void Initalise() {}
    static void Start() {}
    // Every frame.
    static void Update() {}
};

} // namespace Corvane
