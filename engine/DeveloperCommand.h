#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// What stands behind a command's name, cut at blanks; "a text in quotes" is one. A missing or unreadable one is an error that
// shows the command's help.
class Arguments {
public:
    explicit Arguments(std::string_view line);
    std::size_t Count() const { return parts.size(); }
    std::string Text(std::size_t place) const;
    std::string Text(std::size_t place, std::string otherwise) const { return place < parts.size() ? parts[place] : std::move(otherwise); }
    double Number(std::size_t place) const;
    double Number(std::size_t place, double otherwise) const { return place < parts.size() ? Number(place) : otherwise; }
    std::string Rest(std::size_t place) const; // as typed, from there to the end

private:
    std::vector<std::string> parts;
    std::vector<std::size_t> starts;
    std::string line;
};

// Something that developers and scripts can do to the running game. Each feature registers its own beside its rules:
//     static const DeveloperCommand give{ "give", "ITEM AMOUNT: puts it into the bag", [](const Arguments& a) {
//         ItemUtils::AddItemWithEvent(a.Text(0), a.Number(1));
//     } };
// It answers with a text or nothing, and throws when it can't be done. What players get has no such commands.
class DeveloperCommand {
public:
    template<class F>
    DeveloperCommand([[maybe_unused]] const char* name, [[maybe_unused]] const char* help, [[maybe_unused]] F run)
    {
#if QUORVANE_DRIVER
        if constexpr (std::is_void_v<std::invoke_result_t<F, const Arguments&>>)
            Register({ name, help, [run](const Arguments& arguments) {
                          run(arguments);
                          return std::string();
                      } });
        else
            Register({ name, help, run });
#endif
    }

    struct Entry {
        std::string_view name, help;
        std::function<std::string(const Arguments&)> run;
    };
    static const std::vector<Entry>& All();          // by name
    static std::string Run(const std::string& line); // "give gold 500"

private:
    static void Register(Entry entry);
};
