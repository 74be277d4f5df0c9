#pragma once

#include "core/Platform.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

// A component of the publisher's layer.
class MarovoBehaviour : public Component {
public:
    // Called when MarovoMoveBehaviourSingleton creates the component.
    virtual void Init() {}
    // Called after the first successful login.
    virtual void InitData() {}
};

// Makes such a component a singleton. Instance() searches the loaded scenes; if it finds no component, it
// creates one on a persistent object named after the class.
template <class T, class Base = MarovoBehaviour>
class MarovoMoveBehaviourSingleton : public Base {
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
};

} // namespace Zephrun
