#include "framework/HelpButton.h"

COMPONENT(HelpButton)
