#pragma once

#include "core/Platform.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

// Singleton base class for the publisher SDK's components. Instance() searches the loaded scenes; if it finds
// no component, it creates one on a persistent object named after the class.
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
        Scenes::MakePersistent(*object);
        return *instance;
    }

    // Called when Instance() creates the component.
    virtual void Init() {}
    // Called after the first successful login.
    virtual void InitData() {}
};

} // namespace Zephrun
