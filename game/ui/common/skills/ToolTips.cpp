/*
 * Fills two tooltips and hides them again from OnFrame, which watches for a pointer press. Show
 * sets _isNew, and the next OnFrame uses it up without closing, since the press that opened the
 * tooltip may still be reported in that frame.
 */
#include "game/ui/common/skills/ToolTips.h"

#include "engine/device/Input.h"
#include "engine/widget/UIEvents.h"
#include "game/battle/model/Fighter.h"
#include "game/rules/Artifacts.h"
#include "game/ui/common/widgets/Fill.h"

void SetOptionUI::Show(eArtifactSetType type)
{
	const GameInfo& info = GameInfo::Instance();
	const ArtifactsSetRow* set = info.GameTable->FindArtifactsSet(static_cast<int>(type));
	// A type without a row hides this entry.
	SetActive(set != nullptr);
	if (!set)
		return;
	kIcon->SetSprite(GetArtifactSetTypeSprName(type));
	// The required count stands on both sides, as the set is complete: 4 gives (4/4).
	kName->SetText(Format("{0} ({1}/{2})", Text(set->Name), set->SetReqCnt, set->SetReqCnt));
	ShowText(kDesc.Get(), info.Texts.GetText_ArtifactsSetDesc(*set));
}

void UISetArtifactToolTipUnit::Show(std::span<const eArtifactSetType> sets)
{
	constexpr int kMargins = 36;
	SetActive(true);
	_isNew = true;
	FillRows(kSetOptionList, sets.size(), [sets](SetOptionUI& row, size_t i) { row.Show(sets[i]); });
	kTable->Reposition();
	// Measured after Reposition, or the background would fit the old layout.
	kBack->SetHeight(static_cast<int>(Widget::BoundsOf(kTable->Owner(), Owner()).Size().y) + kMargins);
}

void UISetArtifactToolTipUnit::OnFrame()
{
	if (!std::exchange(_isNew, false) && GetWorld().Get<Input>().PointerWentDown())
		SetActive(false);
}

void UIWeakDebuffToolTipUnit::Show(const Fighter& boss)
{
	SetActive(true);
	_isNew = true;
	ShowBuffs(kWeakDebuffSlotList, boss.WeakBuffList);
	kDescLabel->SetText(Text("BossWeakDebuff_Desc", FormatNumber(boss.GetWeakNessPoint(), "F1")));
	kGrid->Reposition();
}

void UIWeakDebuffToolTipUnit::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	// The flag is exchanged first, so it is cleared even if another condition would end the check.
	if (std::exchange(_isNew, false) || !input.PointerWentDown() || FManager::Instance().IsActiveUI(eScreen::BuffInfoPopup))
		return;
	const Object* hit = GetWorld().Get<UIEvents>().ObjectAt(input.PointerPosition());
	// A press on nothing, or on an object outside this one, closes it.
	if (!hit || (hit != &Owner() && !hit->IsBelow(Owner())))
		SetActive(false);
}
