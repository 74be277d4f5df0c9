#pragma once

namespace Corvane {

// The bridge between the game's store and the payment service.
// PENDING: Store. Placeholder: it handles no payments.
class Store {
public:
    static void Initalise() {}
    static void Start() {}
    // Called every frame.
    static void Update() {}
};

} // namespace Corvane
