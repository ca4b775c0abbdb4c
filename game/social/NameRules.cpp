#include "social/NameRules.h"
#include "engine/Utf8.h"
#include "social/ChatUtils.h"
#include <algorithm>

// Signs, half-finished syllables, and letters that can be mistaken for others. With a space or a hidden letter a name could look like another one.
static constexpr std::u32string_view forbidden =
    U"＋+_<>－＜＝＞±×÷≠≤≥∞∴♂♀∠⌒∂∇≡≒≪≫√∽∝∵∫∬∈∋⊆⊇⊂⊃∪∩∧∨￢⇒⇔∀∮∑∏＄％￦°′″℃Å￠￡￥¤℉‰€㎕㎖㎗ℓ㎘㏄㎣㎤㎥㎦㎙㎚㎛㎜㎝㎞㎟㎠㎡㎢㏊㎍㎎㎏㏏"
    U"㎈㎉㏈㎧㎨㎰㎱㎲㎳㎴㎵㎶㎷㎸㎹㎀㎁㎂㎃㎄㎺㎻㎼㎽㎾㎿㎐㎑㎒㎓㎔Ω㏀㏁㎊㎋㎌㏖㏅㎭㎮㎯㏛㎩㎪㎫㎬㏝㏐㏓㏃㏉㏜㏆＃＆＊＠§※☆★○●◎◇◆□■△▲▽▼→←↑↓↔〓◁◀▷▶♤♠♡♥♧♣⊙"
    U"◈▣◐◑▒▤▥▨▧▦▩♨☏☎☜☞¶†‡↕↗↙↖↘♭♩♪♬㉿㈜№㏇™㏂㏘℡®ªº㉾─│┌┐┘└├┬┤┴┼━┃┏┓┛┗┣┳┫┻╋┠┯┨┷┿┝┰┥┸╂┒┑┚┙┖┕┎┍┞┟┡┢┦┧┩┪┭┮"
    U"┱┲┵┶┹┺┽┾╀╁╃╄╅╆╇╈╉╊㉠㉡㉢㉣㉤㉥㉦㉧㉨㉩㉪㉫㉬㉭㉮㉯㉰㉱㉲㉳㉴㉵㉶㉷㉸㉹㉺㉻㈀㈁㈂㈃㈄㈅㈆㈇㈈㈉㈊㈋㈌㈍㈎㈏㈐㈑㈒㈓㈔㈕㈖㈗㈘㈙㈚㈛ⓐⓑⓒⓓⓔⓕⓖⓗⓘⓙⓚⓛⓜⓝⓞⓟ"
    U"ⓠⓡⓢⓣⓤⓥⓦⓧⓨⓩ①②③④⑤⑥⑦⑧⑨⑩⑪⑫⑬⑭⑮⒜⒝⒞⒟⒠⒡⒢⒣⒤⒥⒦⒧⒨⒩⒪⒫⒬⒭⒮⒯⒰⒱⒲⒳⒴⒵⑴⑵⑶⑷⑸⑹⑺⑻⑼⑽⑾⑿⒀⒁⒂ⅰⅱⅲⅳⅴⅵⅶⅷⅸⅹⅠⅡⅢⅣⅤⅥⅦⅧⅨ½⅓⅔¼¾"
    U"⅛⅜⅝⅞ⁿㄱㄲㄳㄴㄵㄶㄷㄸㄹㄺㄻㄼㄽㄾㄿㅀㅁㅂㅃㅄㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎㅏㅐㅑㅒㅓㅔㅕㅖㅗㅘㅙㅚㅛㅜㅝㅞㅟㅠㅡㅢㅣㅥㅦㅧㅨㅩㅪㅫㅬㅭㅮㅯㅰㅱㅲㅳㅴㅵㅶㅷㅸㅹㅺㅻㅼㅽㅾㅿㆀㆁㆂㆃㆄㆅㆆ"
    U"ㆇㆈㆉㆊㆋㆌㆍㆎΓΔΕΖΗΘΙΚΛΜΝΞΟΠΡΣΤΥΦΧΨαβγδεζηθικλμνξοπρστυφχψωÆÐĦĲĿŁØŒÞŦŊæđðħıĳĸŀłøœßþŧŋŉБГДЕЁЖЗИЙК"
    U"ЛПУФХЦЧШЩЪЫЬЭЮЯ]['";

static std::string Lower(std::string text)
{
    std::ranges::transform(text, text.begin(), [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 'a' - 'A') : letter; });
    return text;
}

NameFault NameRules::Check(const std::string& name, const NameRule& rule)
{
    if (Utf8::Length(name) < rule.fewestLetters)
        return NameFault::TooShort;
    for (std::string_view left = name; !left.empty();)
        if (const char32_t letter = Utf8::TakeLetter(left);
            Utf8::IsBlank(letter) || forbidden.find(letter) != forbidden.npos || rule.signs.find(letter) != rule.signs.npos)
            return NameFault::Signs;
    std::string filtered = name;
    const bool isReserved = std::ranges::any_of(rule.reserved, [&, compared = rule.mindsCase ? name : Lower(name)](std::string_view word) {
        return compared.find(rule.mindsCase ? std::string(word) : Lower(std::string(word))) != compared.npos;
    });
    return isReserved || ChatUtils::TryFiltering(filtered) ? NameFault::Words : NameFault::None;
}
