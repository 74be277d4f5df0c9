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

// A node of a JSON document. Nodes are pooled: a JSONPtr owns a node with all its descendants and returns
// them to their pools.
class IJsonObject {
public:
    virtual ~IJsonObject() = default;
    // Appends the node as JSON text.
    virtual void Encode(std::string& builder) const = 0;
    // Returns a deep copy.
    virtual JSONPtr<IJsonObject> Clone() const = 0;
    // Returns the node to its pool. Only JSONPtr should call this.
    virtual void Release() = 0;
};

inline void JSONRelease::operator()(IJsonObject* node) const { node->Release(); }

// A null pointer is encoded as JSON null.
inline void EncodeNode(const IJsonObject* node, std::string& builder) {
    if (node)
        node->Encode(builder);
    else
        builder.append("null");
}
inline JSONPtr<IJsonObject> CloneNode(const IJsonObject* node) { return node ? node->Clone() : nullptr; }

// Base class of a pooled node class T. T may declare its own PoolSize, the initial size of its pool.
template <class T>
class JSONObjectPooled : public IJsonObject {
public:
    static constexpr int PoolSize = 100;

    // Takes an empty node from the pool.
    static JSONPtr<T> Spawn() {
        [[maybe_unused]] static const bool isInitialised = (ObjectPool<T>::InitialisePool(T::PoolSize), true);
        JSONPtr<T> node(ObjectPool<T>::Spawn());
        static_cast<JSONObjectPooled&>(*node).Reset(); // it may have been despawned without Release()
        return node;
    }
    void Release() final {
        Reset();
        ObjectPool<T>::Despawn(static_cast<T*>(this));
    }

protected:
    // Clears the node and releases its children.
    virtual void Reset() {}
};

} // namespace Zephrun
