#pragma once
#include "engine/DateTime.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Name.h"
#include "engine/Reactive.h"
#include "engine/Ref.h"
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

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
    template<class U> Quiet& operator+=(const U& by)
    {
        Reactive<T>::operator=(this->Get() + by);
        return *this;
    }
    template<class U> Quiet& operator-=(const U& by)
    {
        Reactive<T>::operator=(this->Get() - by);
        return *this;
    }
};

template<class T>
class Loaded : public Reactive<T> {
public:
    using Reactive<T>::Reactive;
    using Reactive<T>::operator=;
};

template<class> inline constexpr bool isLoadedOnly = false;
template<class T> inline constexpr bool isLoadedOnly<Loaded<T>> = true;

// A list that marks its record when its count changes.
template<class T>
class SavedList : public ObservableList<T> {
public:
    bool Contains(const T& item) const { return std::ranges::find(this->Items(), item) != this->Items().end(); }
    void MarksChangesOf(ServerInfo& owner)
    {
        counting = this->SubscribeCount([&owner](std::size_t) { owner.isChangedValue = true; });
    }

private:
    Subscription counting;
};

// How a field stands in a row: a bool as 1 or 0, a moment as "2024-03-05 07:08:09", a list as one text with commas.
namespace RecordField {
void Read(const Json& row, std::string_view column, int& value);
void Read(const Json& row, std::string_view column, std::int64_t& value);
void Read(const Json& row, std::string_view column, double& value);
void Read(const Json& row, std::string_view column, bool& value);
void Read(const Json& row, std::string_view column, std::string& value);
void Read(const Json& row, std::string_view column, Name& value);
void Read(const Json& row, std::string_view column, DateTime& value);
void Read(const Json& row, std::string_view column, std::vector<std::string>& value);
void Read(const Json& row, std::string_view column, std::vector<int>& value);
template<NamedEnum E> void Read(const Json& row, std::string_view column, E& value)
{
    int number = 0;
    Read(row, column, number);
    value = static_cast<E>(number);
}
template<class T> void Read(const Json& row, std::string_view column, Reactive<T>& value)
{
    T read{};
    Read(row, column, read);
    value = std::move(read);
}
template<class T> void Read(const Json& row, std::string_view column, ObservableList<T>& list)
{
    std::vector<T> read;
    Read(row, column, read);
    list.Clear();
    for (T& item : read)
        list.Add(std::move(item));
}

inline Json Write(int value) { return value; }
inline Json Write(std::int64_t value) { return value; }
inline Json Write(double value) { return value; }
inline Json Write(bool value) { return value ? 1 : 0; }
inline Json Write(const std::string& value) { return value; }
inline Json Write(Name value) { return value.Text(); }
inline Json Write(DateTime value) { return value.Text(); }
Json Write(const std::vector<std::string>& value);
Json Write(const std::vector<int>& value);
template<NamedEnum E> Json Write(E value) { return static_cast<int>(value); }
template<class T> Json Write(const Reactive<T>& value) { return Write(value.Get()); }
template<class T> Json Write(const ObservableList<T>& list) { return Write(list.Items()); }
}
