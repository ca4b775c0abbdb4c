#include "social/NicknameChangePopup.h"
#include "engine/Utf8.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "network/SocialRequests.h"
#include "player/BuyItemSlot.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "player/ToastPopupWithImage.h"
#include "player/UserUtils.h"
#include "social/ChatUtils.h"
#include <algorithm>

POPUP(NicknameChangePopup)
static constexpr const char* price = "item_nickname";

// Signs, half-finished syllables, and letters that can be mistaken for others.
static constexpr std::u32string_view forbidden =
    U"＋+_<>－＜＝＞±×÷≠≤≥∞∴♂♀∠⌒∂∇≡≒≪≫√∽∝∵∫∬∈∋⊆⊇⊂⊃∪∩∧∨￢⇒⇔∀∮∑∏＄％￦°′″℃Å￠￡￥¤℉‰€㎕㎖㎗ℓ㎘㏄㎣㎤㎥㎦㎙㎚㎛㎜㎝㎞㎟㎠㎡㎢㏊㎍㎎㎏㏏"
    U"㎈㎉㏈㎧㎨㎰㎱㎲㎳㎴㎵㎶㎷㎸㎹㎀㎁㎂㎃㎄㎺㎻㎼㎽㎾㎿㎐㎑㎒㎓㎔Ω㏀㏁㎊㎋㎌㏖㏅㎭㎮㎯㏛㎩㎪㎫㎬㏝㏐㏓㏃㏉㏜㏆＃＆＊＠§※☆★○●◎◇◆□■△▲▽▼→←↑↓↔〓◁◀▷▶♤♠♡♥♧♣⊙"
    U"◈▣◐◑▒▤▥▨▧▦▩♨☏☎☜☞¶†‡↕↗↙↖↘♭♩♪♬㉿㈜№㏇™㏂㏘℡®ªº㉾─│┌┐┘└├┬┤┴┼━┃┏┓┛┗┣┳┫┻╋┠┯┨┷┿┝┰┥┸╂┒┑┚┙┖┕┎┍┞┟┡┢┦┧┩┪┭┮"
    U"┱┲┵┶┹┺┽┾╀╁╃╄╅╆╇╈╉╊㉠㉡㉢㉣㉤㉥㉦㉧㉨㉩㉪㉫㉬㉭㉮㉯㉰㉱㉲㉳㉴㉵㉶㉷㉸㉹㉺㉻㈀㈁㈂㈃㈄㈅㈆㈇㈈㈉㈊㈋㈌㈍㈎㈏㈐㈑㈒㈓㈔㈕㈖㈗㈘㈙㈚㈛ⓐⓑⓒⓓⓔⓕⓖⓗⓘⓙⓚⓛⓜⓝⓞⓟ"
    U"ⓠⓡⓢⓣⓤⓥⓦⓧⓨⓩ①②③④⑤⑥⑦⑧⑨⑩⑪⑫⑬⑭⑮⒜⒝⒞⒟⒠⒡⒢⒣⒤⒥⒦⒧⒨⒩⒪⒫⒬⒭⒮⒯⒰⒱⒲⒳⒴⒵⑴⑵⑶⑷⑸⑹⑺⑻⑼⑽⑾⑿⒀⒁⒂ⅰⅱⅲⅳⅴⅵⅶⅷⅸⅹⅠⅡⅢⅣⅤⅥⅦⅧⅨ½⅓⅔¼¾"
    U"⅛⅜⅝⅞ⁿㄱㄲㄳㄴㄵㄶㄷㄸㄹㄺㄻㄼㄽㄾㄿㅀㅁㅂㅃㅄㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎㅏㅐㅑㅒㅓㅔㅕㅖㅗㅘㅙㅚㅛㅜㅝㅞㅟㅠㅡㅢㅣㅥㅦㅧㅨㅩㅪㅫㅬㅭㅮㅯㅰㅱㅲㅳㅴㅵㅶㅷㅸㅹㅺㅻㅼㅽㅾㅿㆀㆁㆂㆃㆄㆅㆆ"
    U"ㆇㆈㆉㆊㆋㆌㆍㆎΓΔΕΖΗΘΙΚΛΜΝΞΟΠΡΣΤΥΦΧΨαβγδεζηθικλμνξοπρστυφχψωÆÐĦĲĿŁØŒÞŦŊæđðħıĳĸŀłøœßþŧŋŉБГДЕЁЖЗИЙК"
    U"ЛПУФХЦЧШЩЪЫЬЭЮЯ]['?　";

static std::string Lower(std::string text)
{
    std::ranges::transform(text, text.begin(), [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 'a' - 'A') : letter; });
    return text;
}

NameFault NicknameChangePopup::Check(const std::string& nickname)
{
    constexpr std::string_view reserved[] = { "gm", "영자", "운영자", "운영", "브람로", "bramlow" };
    if (Utf8::Length(nickname) < 2)
        return NameFault::TooShort;
    for (std::string_view left = nickname; !left.empty();)
        if (const char32_t letter = Utf8::TakeLetter(left); forbidden.find(letter) != forbidden.npos || letter == U' ' || letter == U'\t' || letter == U'\n')
            return NameFault::Signs;
    std::string filtered = nickname;
    const bool isReserved = std::ranges::any_of(reserved, [lower = Lower(nickname)](std::string_view word) { return lower.find(word) != lower.npos; });
    return isReserved || ChatUtils::TryFiltering(filtered) ? NameFault::Words : NameFault::None;
}

void NicknameChangePopup::Show()
{
    CommonPopup::Show();
    nicknameInputField->SetText("");
    priceDisplay->SetInfo(price, 1);
}

void NicknameChangePopup::OnClickChange()
{
    static constexpr const char* faults[] = { "", "nicknameNeedMoreThreeLetter", "cantSpecialCharacterInNickname", "cantBadWordFilter" };
    const std::string nickname = nicknameInputField->Text();
    if (!ItemUtils::HasItem(price))
        return ToastPopupWithImage::CreatePopupWithLackMsg(price).Forget();
    if (const NameFault fault = Check(nickname); fault != NameFault::None)
        return ToastPopup::CreatePopup(faults[static_cast<int>(fault)]).Forget();
    NetworkAPI::ChangeUserNicknameUseItem(nickname, [this, nickname](const NetworkReturnObject& reply) {
        const bool isTaken = reply.errorCode == 302 || reply.errorCode == 303;
        if (reply.isSuccess)
            Finish(nickname);
        else
            ToastPopup::CreatePopup(isTaken ? "duplicateNickname" : "notExistUser").Forget();
    }).Forget();
}

void NicknameChangePopup::Finish(const std::string& nickname)
{
    Deeds::Report(Deed::NameChanged);
    ItemUtils::AddItemWithEvent(price, -1);
    UserAccountInfo account = UserUtils::AccountInfo().value_or(UserAccountInfo());
    account.nickname = nickname;
    UserUtils::SetAccountInfo(std::move(account));
    EventUtils::TriggerEventListener(EventName::RefreshNickname);
    ServerSaveUtils::UpdateServerInfos("NicknameChange");
    ConfirmPopup::CreatePopup("NicknameChangeSuccess").Forget();
    PopupManager::Instance()->HidePopup(this);
}
