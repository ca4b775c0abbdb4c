// A screen that names things that don't exist.
void Screen::OnBuy()
{
    if (!ItemUtils::HasItem(isDear ? "item_skillPage" : "item_skilPage", 5)) // the second one is wrong
        return ToastPopup::CreatePopup("notEnough");
    button->SetPicture("pictures/ui/nobody");
}
