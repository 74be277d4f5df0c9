#pragma once

#include "core/Platform.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

// Base of the publisher SDK's components: one of each, found in the loaded scenes or made on a persistent
// object of its class's name when it is first asked for.
template <class T>
class MarovoMoveBehaviourSingleton : public Component {
public:
    static T& Instance() {
        Ref<T>& instance = Engine::State<Ref<T>>();
        if (instance) return *instance;
        instance = Scenes::FindFirst<T>(Object::Include::Inactive);
        if (instance) return *instance;

        const std::string name(T::s_class.Name());
        Object* object = Scenes::FindObject(name);
        if (!object) object = &Object::Make(name);
        object->SetPose({0, 0, 0}, {1, 0, 0, 0});
        object->SetLocalScale({1, 1, 1});
        instance = &object->Add<T>();
        instance->Init();
        Scenes::Keep(*object);
        return *instance;
    }

    // When the component is made.
    virtual void Init() {}
    // After the first successful login.
    virtual void InitData() {}
};

} // namespace Zephrun
