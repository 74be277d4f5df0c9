#pragma once

#include "core/json/ObjectPool.h"

#include <memory>
#include <string>

namespace Zephrun {

class IJsonObject;
struct JSONRelease {
    void operator()(IJsonObject* node) const;
};
template <class T>
using JSONPtr = std::unique_ptr<T, JSONRelease>;

// A node of a JSON text. Nodes come from pools: a JSONPtr owns one with everything below it and gives all of
// it back.
class IJsonObject {
public:
    virtual ~IJsonObject() = default;
    // Appends the node's text.
    virtual void Encode(std::string& builder) const = 0;
    // With everything below it.
    virtual JSONPtr<IJsonObject> Clone() const = 0;
    // Only for JSONPtr.
    virtual void Release() = 0;
};

inline void JSONRelease::operator()(IJsonObject* node) const { node->Release(); }

// A place without a node is a null.
inline void EncodeNode(const IJsonObject* node, std::string& builder) {
    if (node)
        node->Encode(builder);
    else
        builder.append("null");
}
inline JSONPtr<IJsonObject> CloneNode(const IJsonObject* node) { return node ? node->Clone() : nullptr; }

// What a class T of nodes derives from. T may declare how many its pool begins with.
template <class T>
class JSONObjectPooled : public IJsonObject {
public:
    static constexpr int PoolSize = 100;

    // An empty node.
    static JSONPtr<T> Spawn() {
        [[maybe_unused]] static const bool isInitialised = (ObjectPool<T>::InitialisePool(T::PoolSize), true);
        return JSONPtr<T>(ObjectPool<T>::Spawn());
    }
    void Release() final {
        Reset();
        ObjectPool<T>::Despawn(static_cast<T*>(this));
    }

protected:
    // Empties the node and gives back what it owns.
    virtual void Reset() {}
};

} // namespace Zephrun
