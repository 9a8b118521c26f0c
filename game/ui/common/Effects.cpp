/*
 * Runs small effects by timers and flags: objects hide or destroy themselves after a wait, and a
 * skill point bubble fills, flashes and shines. The bubble's two flags keep repeated calls of On
 * from restarting its effects until Off clears them.
 */
#include "game/ui/common/Effects.h"

#include "engine/render/ParticleSystem.h"
#include "game/screens/UIEffects.h"

void UIEffectActive::SetEffectActive()
{
	if (effectObject)
	{
		// Off and on again, so an effect already active starts over.
		effectObject->SetActive(false);
		effectObject->SetActive(true);
	}
	// An earlier Hide still waiting would end the new showing too soon.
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

// Skill points -------------------------------------------------------------------------------------------------------

void UIPlayerSpBubble::Off()
{
	sprNormal->SetFillAmount(0);
	// FullSp switches the sprite's object on, so it must run before the line that switches it off.
	FullSp();
	sprNormal->Owner().SetActive(false);
	_on = _onPossibleSkill = false;
}

void UIPlayerSpBubble::Fill(float amount, bool checkFillAmount)
{
	if (checkFillAmount && sprNormal->FillAmount() >= 1)
		return;
	sprNormal->Owner().SetActive(true);
	sprNormal->SetFillAmount(amount);
}

void UIPlayerSpBubble::On(bool possibleSkill, bool full)
{
	Fill(1, false);
	if (!std::exchange(_on, true))
		_flash.Start(Flash());
	// A full gauge also cancels the flash started just above.
	if (full)
		FullSp();
	else if (possibleSkill && !std::exchange(_onPossibleSkill, true))
		PlayParticle(*psPossibleSkill);
}

Task UIPlayerSpBubble::Flash()
{
	PlayParticle(*psOn);
	const ParticleSystem* particles = psOn->FindInTree<ParticleSystem>();
	co_await Seconds(particles ? particles->duration : 0);
	psOn->SetActive(false);
}

void UIPlayerSpBubble::FullSp()
{
	_flash.Cancel();
	sprNormal->Owner().SetActive(true);
	psOn->SetActive(false);
	psPossibleSkill->SetActive(false);
}
