/*
 * Shows a dungeon challenge's steps as emblems, with the chosen ones lit, and opens the detail
 * popup on a tap. The unit keeps the stage and the chosen steps so that the popup can start from
 * them.
 */
#include "game/ui/stages/ChallengeEmblems.h"

#include "game/rules/StageChoice.h"
#include "game/rules/StageNames.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/stages/UIDungeonChallengeDetailPopup.h"

void UIChallengeEmblemUnit::UpdateUnit(int slotIdx, bool isSelect, std::function<void(int)> callBack)
{
	SlotIndex = slotIdx;
	_callBack = std::move(callBack);
	kIconSpr->SetSprite(GetChallengeIcon(slotIdx));
	ShowMark(isSelect);
}

void UIChallengeEmblemUnit::StartTween()
{
	// ShowMark sends the fade to its end, so the restart has to come after it.
	ShowMark(true);
	Fade().Restart();
}

void UIChallengeEmblemUnit::ShowMark(bool isShown)
{
	kSelectSpr->SetActive(isShown);
	kIconSpr->SetAlpha(isShown ? 1 : 0.45f);
	Fade().JumpToEnd();
}

void UIBattleDetailDungeonChallengeUnit::InitUnit(int stageID, std::vector<int> selectedIndexList)
{
	SetActive(true);
	_stageID = stageID;
	_selList = std::move(selectedIndexList);
	const GameInfo& info = GameInfo::Instance();
	const StageRow* stage = info.GameTable->FindStage(stageID);
	// An unknown stage gives no emblems.
	FillRows(
		kEmblemUnitList, stage ? GetChallengeSteps(info, *stage).size() : 0, [this](UIChallengeEmblemUnit& emblem, size_t i) {
			// Rows count from 0 and steps from 1: the emblem at index 2 is step 3, lit when
			// _selList contains 3.
			const int step = static_cast<int>(i) + 1;
			emblem.UpdateUnit(step, std::ranges::count(_selList, step) > 0, [this](int) { OnCallback_EmblemUnit(); });
		});
}

void UIBattleDetailDungeonChallengeUnit::OnCallback_EmblemUnit()
{
	FManager::Instance().ShowUI<UIDungeonChallengeDetailPopup>(
		[id = _stageID, steps = _selList](UIDungeonChallengeDetailPopup& popup) { popup.SetData(id, steps); });
}
