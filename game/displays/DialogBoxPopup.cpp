#include "displays/DialogBoxPopup.h"
#include "engine/Canvas.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "framework/LocalUtils.h"
#include <algorithm>

POPUP(DialogBoxPopup)

Task<Ref<DialogBoxPopup>> DialogBoxPopup::CreatePopup(int dialogType, std::string localId, Vec2 anchoredPos, float arrowX)
{
    return PopupManager::ShowPopup<DialogBoxPopup>(dialogType, localId, anchoredPos, arrowX);
}

Task<> DialogBoxPopup::OpenSample() { co_await CreatePopup(2, "cinematic_4", { 127, 262 }, 50); }

DialogBoxPopup::Balloon DialogBoxPopup::Find(int dialogType) const
{
    switch (dialogType) {
    case 1: return { dialog1_Gbj, dialog1_RT, arrow1_RT, dialog1_Text };
    case 2: return { dialog2_Gbj, dialog2_RT, arrow2_RT, dialog2_Text };
    default: return {};
    }
}

void DialogBoxPopup::SetInfo(int dialogType, const std::string& localId, Vec2 anchoredPos, float arrowX)
{
    const Balloon balloon = Find(dialogType);
    if (!balloon.object)
        return;
    if (shown.object)
        shown.object->SetActive(false); // also when it is the same one: each line pops up anew
    shown = balloon;
    tailX = arrowX;
    speaker = nullptr;
    if (balloon.text)
        balloon.text->SetText(LocalUtils::GetLocalText(localId));
    if (balloon.place)
        balloon.place->SetAnchoredPosition(anchoredPos);
    if (balloon.arrow)
        balloon.arrow->SetAnchoredPosition({ arrowX, balloon.arrow->AnchoredPosition().y });
    balloon.object->SetActive(true);
}

void DialogBoxPopup::Follow(GameObject& who, Vec2 distance)
{
    speaker = who;
    margin = distance;
}

void DialogBoxPopup::OnLateFrame()
{
    if (!speaker || !shown.place)
        return;
    if (!camera)
        camera = State<Scene>().Find<Camera>();
    const Canvas* canvas = Object().GetInParents<Canvas>();
    if (!camera || !canvas)
        return;
    const Vec2 foot = canvas->FromPixels(camera->ToPixels().Point(speaker->Position().XY() + margin));

    // The whole balloon stays on the screen, while its tail still points at the speaker.
    constexpr float edge = 24;
    const Vec2 screen = Object().Rect()->Size(), size = shown.text ? shown.text->Object().Parent()->Rect()->Size() : Vec2{};
    const float most = std::max(0.0f, (screen.x - size.x) / 2 - edge);
    const float x = std::clamp(foot.x, -most, most);
    shown.place->SetAnchoredPosition({ x, std::min(foot.y, screen.y / 2 - size.y - edge) });
    if (shown.arrow) {
        const float reach = std::max(0.0f, size.x / 2 - 60);
        shown.arrow->SetAnchoredPosition({ std::clamp(tailX + foot.x - x, -reach, reach), shown.arrow->AnchoredPosition().y });
    }
}
