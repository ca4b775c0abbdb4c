#include "hud/JoystickPopup.h"

POPUP(JoystickPopup)
