#pragma once

/// Whether something is going on in which no screen may be closed: a cut scene, a running request, the tutorial's pointer.
bool IsBackKeyLocked();
