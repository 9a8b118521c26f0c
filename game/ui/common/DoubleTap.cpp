/*
 * Holds the shared input block for 0.4 real seconds, until the coroutine ends.
 */
#include "game/ui/common/DoubleTap.h"

#include "game/screens/CommonUIManager.h"

Task IgnoreSecondTap()
{
	const std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock();
	co_await RealSeconds(0.4f);
}
