/// What nearly every screen includes. It is precompiled: a change to one of these compiles them all.
#pragma once

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/widget/Button.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/base/FLocalizeString.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/screens/FManager.h"
#include "game/screens/FSlot.h"
#include "game/screens/FTab.h"
#include "game/screens/FUnit.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"
