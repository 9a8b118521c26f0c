#pragma once

/// Whether something is going on in which no screen may be closed: a cut scene, a running request, the tutorial's pointer.
bool IsBackKeyLocked();

/// Whether the tutorial decides which windows open and close. In its battles and stories the player does.
bool IsTutorialStep();
