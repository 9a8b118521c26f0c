#include "game/ui/common/Effects.h"

void UIEffectActive::SetEffectActive()
{
	if (effectObject)
	{
		effectObject->SetActive(false);
		effectObject->SetActive(true);
	}
	StopRoutines();
	StartRoutine(Hide());
}

Task UIEffectActive::Hide()
{
	if (Duration > 0)
		co_await Seconds(Duration);
	Owner().SetActive(false);
}

Task UIObjectDestroy::Destroy()
{
	co_await Seconds(duration);
	Owner().Destroy();
}

void UIBossName::Show(const std::string& midName, const std::string& name)
{
	Owner().SetActive(true);
	LbMidName->SetText(midName);
	LbName->SetText(name);
}
