#pragma once
#include "engine/Fields.h"
#include "engine/Reactive.h"
#include "engine/Ref.h"
#include <utility>

// Base of the player's records. A record is a row of one of the player's tables; it names its columns once and says of each
// how a change is saved:
//
//     class ItemInfo : public ServerInfo {
//     public:
//         int itemId = 0;            // saved; whoever changes it marks the record
//         Saved<double> itemAmount;  // a change marks the record, so that it goes with the next save
//         FIELDS(ServerInfo, itemId, itemAmount)
//     };
//
// Quiet fields are saved without marking, Loaded ones are read and never written. All three can be subscribed to.
// Its manager (ServerManager.h) makes records, reads them and collects the marked ones.
class ServerInfo : public Referable {
public:
    bool isChangedValue = false; // holds changes that no accepted save has carried yet
    FIELDS_ROOT()
};

template<class T>
class Saved : public Reactive<T> {
public:
    using Reactive<T>::Reactive;
    Saved& operator=(T next)
    {
        if (record && next != this->Get())
            record->isChangedValue = true;
        Reactive<T>::operator=(std::move(next));
        return *this;
    }
    Saved& operator=(const Saved& other) { return *this = T(other.Get()); }
    Saved(const Saved& other) : Reactive<T>(other) {}
    template<class U> Saved& operator+=(const U& by) { return *this = this->Get() + by; }
    template<class U> Saved& operator-=(const U& by) { return *this = this->Get() - by; }
    Saved& operator++() { return *this = this->Get() + 1; }

    void MarksChangesOf(ServerInfo& owner) { record = &owner; } // once the record has been read

private:
    ServerInfo* record = nullptr;
};

template<class T>
class Quiet : public Reactive<T> {
public:
    using Reactive<T>::Reactive;
    using Reactive<T>::operator=;
    template<class U> Quiet& operator+=(const U& by) { Reactive<T>::operator=(this->Get() + by); return *this; }
    template<class U> Quiet& operator-=(const U& by) { Reactive<T>::operator=(this->Get() - by); return *this; }
};

template<class T>
class Loaded : public Reactive<T> {
public:
    using Reactive<T>::Reactive;
    using Reactive<T>::operator=;
};
