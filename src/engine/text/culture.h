#pragma once
#include <array>
#include <string>

// What formats need to know of a culture. Only the files of text/ look in here.
namespace engine::detail {

struct Symbols {
    std::string tag;
    std::string point = ".", group = ",", minus = "-", plus = "+", notANumber = "NaN", infinity = "Infinity";
    std::string percent = "%", beforePercent, afterPercent = " %";       // the sign alone, and what stands round a number
    std::string am = "AM", pm = "PM";
    std::array<std::string, 12> months{
        "January", "February", "March", "April", "May", "June", "July", "August", "September", "October", "November", "December"};
    std::array<std::string, 12> shortMonths{"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    std::array<std::string, 7> days{"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    std::array<std::string, 7> shortDays{"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    std::string shortDate = "MM/dd/yyyy", shortTime = "HH:mm", longTime = "HH:mm:ss";
};
const Symbols& SymbolsOf(const std::string& tag);                        // read from ICU once for each culture

}  // namespace engine::detail
