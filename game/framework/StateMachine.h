#pragma once
#include "engine/GameObject.h"

// The behaviour of the battle's actors. States hold nothing of their own: one object of each state class serves all
// owners, which are passed to every operation. The owner decides when to tick.
namespace QueltAssets::StateMachine {

template<class T>
class Singleton {
public:
    static T& Instance()
    {
        static T instance;
        return instance;
    }
};

template<class Owner>
class IState {
public:
    virtual ~IState() = default;
    virtual void OnEnter(Owner& owner) = 0;
    virtual void OnUpdate(Owner& owner) = 0;
    virtual void OnExit(Owner& owner) = 0;
};

template<class Self, class Owner>
class StateSingleton : public Singleton<Self>, public IState<Owner> {};

template<class Owner>
class StateMachine {
public:
    using State = IState<Owner>;
    explicit StateMachine(Owner& owner) : entityType(owner) {}

    // Leaves the running state and enters the new one inside the call; changing to the running one enters it again.
    void ChangeState(State* next)
    {
        if (!next)
            return;
        if (currentState)
            currentState->OnExit(entityType);
        prevState = currentState;
        currentState = next;
        currentState->OnEnter(entityType);
    }
    void ChangeState(State& next) { ChangeState(&next); }
    void RevertToPrevState() { ChangeState(prevState); }
    void SetGlobalState(State* state) { globalState = state; } // runs beside the current one, before it
    void OnUpdate()
    {
        if (globalState)
            globalState->OnUpdate(entityType);
        if (currentState)
            currentState->OnUpdate(entityType);
    }
    State* CurrentState() const { return currentState; }
    State* PrevState() const { return prevState; }
    State* GlobalState() const { return globalState; }

private:
    Owner& entityType;
    State* currentState = nullptr;
    State* prevState = nullptr;
    State* globalState = nullptr;
};

// Ticks a machine once a frame.
template<class Owner>
class StateMachineHost : public Component {
public:
    void SetInfo(StateMachine<Owner>* machine) { stateMachine = machine; }
    void OnFrame() override
    {
        if (stateMachine)
            stateMachine->OnUpdate();
    }

private:
    StateMachine<Owner>* stateMachine = nullptr;
};
}
